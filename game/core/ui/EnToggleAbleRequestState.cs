/*
 * Raises an event that asks for the panel with the configured ID, at once or from a routine that
 * waits first.
 */
namespace Blastrix;

/// <summary>Requests a panel on entry, on exit, or both, optionally after a delay.</summary>
public class EnToggleAbleRequestState : MonoStateComponent
{
    [Authored] string _requestedPanelID = "GamePlay";
    [Authored] OtherToggleableGroupHandling _handling;
    [Authored] EventField<ToggleableRequestArgs> _event = new();
    [Authored] bool _onEnter;
    [Authored] float _onEnterDelay;
    [Authored] bool _onExit;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_onEnter && _onEnterDelay > 0) StartRoutine(RequestLater());
        else if (_onEnter) Request();
        // Reached while a delayed request is still waiting, so the state finishes without holding
        // up for it.
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_onExit) Request();
        // Cancels a delayed request that has not been sent yet, so leaving early drops it.
        StopAllRoutines();
    }

    IEnumerator RequestLater()
    {
        yield return Wait.Seconds(_onEnterDelay);
        Request();
    }

    void Request() => _event.Raise(Actor, new(_requestedPanelID, null, _handling));
}
