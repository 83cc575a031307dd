namespace Blastrix;

/// <summary>The guess was right if the unit comes to rest in the goal. It is lost when the unit falls below it.</summary>
public class State_GuessEventCheckWinCondition : EventGameState
{
    const float EndDelay = 1;

    [Authored, Resolved] DSGetter<DS_GuessEventWinTrigger> _winTrigger = new();
    [Authored, Resolved] DSGetter<DS_GuessEventControl> _guessEventControl = DSGetter<DS_GuessEventControl>.SingleGlobal();
    [Authored] EventField _guessEventOnWaitEnter = new();
    [Authored] Trigger2DFilter _enterTriggerFilter, _exitTriggerFilter, _loseTriggerFilter;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_guessEventOnWaitEnter, _ => Decide(_winTrigger.Required.IsInsideBoundaries));
        _enterTriggerFilter.Register(OnGoalEntered);
        UntilExit(() => _enterTriggerFilter.Unregister(OnGoalEntered));
        _exitTriggerFilter.Register(OnGoalLeft);
        UntilExit(() => _exitTriggerFilter.Unregister(OnGoalLeft));
        _loseTriggerFilter.Register(OnFallen);
        UntilExit(() => _loseTriggerFilter.Unregister(OnFallen));
    }

    void OnGoalEntered(Collider collider, IActor? unit) => _winTrigger.Required.IsInsideBoundaries = true;
    void OnGoalLeft(Collider collider, IActor? unit) => _winTrigger.Required.IsInsideBoundaries = false;
    void OnFallen(Collider collider, IActor? unit) => Decide(isWon: false);

    void Decide(bool isWon) => End(isWon, EndDelay, $"The right answer was {_guessEventControl.Required.CorrectExplosionCount} bombs.");
}
