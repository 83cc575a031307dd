namespace Blastrix;

/// <summary>The first lessons are taught in a run, so the unit leaves the base by itself until they are over.</summary>
public class State_AutoReleasePlayerIfTutorialRequires : MonoStateComponent
{
    [Authored] EventField _releaseRequestedEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (GlobalDataSets.GetDataSet<DS_TutorialPersistent>().ShouldReleaseOnStart) StartRoutine(Release());
        UntilExit(StopAllRoutines);
    }

    // Before the level has started the player only seems to be at the base.
    IEnumerator Release()
    {
        yield return Wait.Until(() => BrixGameStateProvider.GameState == BlastrixGameState.Base);
        _releaseRequestedEvent.Raise(Actor);
    }
}
