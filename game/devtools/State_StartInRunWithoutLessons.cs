namespace Blastrix;

/// <summary>For tests and play scripts: a new game that skips the lessons still begins in a run.</summary>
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

    // Before the level has started the player only seems to be at the base.
    IEnumerator Release()
    {
        yield return Wait.Until(() => BrixGameStateProvider.GameState == BlastrixGameState.Base);
        _releaseEvent.Raise(Actor);
    }
}
