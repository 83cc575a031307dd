namespace Blastrix;

/// <summary>Resets the run's score on the way home.</summary>
public class SyncAndCompareBestScoreState : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<int> _score = new();
    [Authored] AsyncEventField _beforeRebaseEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _beforeRebaseEvent.TryRegisterEvent(Actor, OnBeforeRebase, PreBaseDelegationPriorities.ClearGameMode, "ResetScore");
        UntilExit(() => _beforeRebaseEvent.TryUnregisterEvent(Actor));
    }

    void OnBeforeRebase(IEventContext? context)
    {
        _score.Value = 0;
        _beforeRebaseEvent.FinishOperation();
    }
}
