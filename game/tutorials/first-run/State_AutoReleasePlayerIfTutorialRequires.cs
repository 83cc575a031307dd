namespace Blastrix;

/// <summary>Starts a run automatically until the first tutorials are completed, because they take place in a run.</summary>
public class State_AutoReleasePlayerIfTutorialRequires : MonoStateComponent
{
    [Authored] EventField _releaseRequestedEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (GlobalDataSets.GetDataSet<DS_TutorialPersistent>().ShouldReleaseOnStart) StartRoutine(Release());
        UntilExit(StopAllRoutines);
    }

    // The state is already "Base" before the level has started.
    IEnumerator Release()
    {
        yield return Wait.Until(() => BrixGameStateProvider.GameState == BlastrixGameState.Base);
        _releaseRequestedEvent.Raise(Actor);
    }
}
