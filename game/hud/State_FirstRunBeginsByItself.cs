namespace Blastrix;

/// <summary>Whoever plays for the first time is not kept at a base that has nothing to offer yet: the run begins at once.</summary>
public class State_FirstRunBeginsByItself : MonoStateComponent
{
    [Authored] DSGetter<IProgressionDataSet> _progression = DSGetter<IProgressionDataSet>.SingleGlobal();
    [Authored] EventField _releaseEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_progression.GetDataSet(Actor)!.CurrentLevelIndex == 0) StartRoutine(Release());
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
