namespace Blastrix;

/// <summary>The base class of an event's rules. An event has one result, even if the player leaves or something else happens after it.</summary>
public abstract class EventGameState : MonoStateComponent
{
    [Authored, Resolved] protected DSGetter<DS_EventMapGlobal> _eventMapGlobal = DSGetter<DS_EventMapGlobal>.SingleGlobal();
    [Authored] EventField _levelWin = new();
    [Authored] EventField _levelLose = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        UntilExit(StopAllRoutines);
    }

    /// <summary>Ends the level after a delay, in seconds. Returns false if the result was already decided.</summary>
    protected bool End(bool isWon, float delay)
    {
        if (!_eventMapGlobal.Required.TryDecide()) return false;
        StartRoutine(EndLater(isWon, delay));
        return true;
    }

    protected virtual IEnumerator EndLater(bool isWon, float delay)
    {
        yield return Wait.Seconds(delay);
        (isWon ? _levelWin : _levelLose).Raise(Actor);
    }
}
