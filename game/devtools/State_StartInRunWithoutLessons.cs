namespace Blastrix;

/// <summary>For tests and play scripts: starts a new game in a run even if the tutorials are skipped.</summary>
public class State_StartInRunWithoutLessons : MonoStateComponent
{
    [Authored] DSGetter<IProgressionDataSet> _progression = DSGetter<IProgressionDataSet>.SingleGlobal();
    [Authored] EventField _releaseEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Lessons.AreSkipped && _progression.GetDataSet(Actor)!.CurrentLevelIndex == 0) StartRoutine(Release());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
    }

    // The state is already "Base" before the level has started.
    IEnumerator Release()
    {
        yield return Wait.Until(() => BrixGameStateProvider.GameState == BlastrixGameState.Base);
        _releaseEvent.Raise(Actor);
    }
}
