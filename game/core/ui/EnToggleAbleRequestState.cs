namespace Blastrix;

/// <summary>Asks for a panel when it is entered, perhaps a moment later, when it is left, or both.</summary>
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
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_onExit) Request();
        StopAllRoutines();
    }

    IEnumerator RequestLater()
    {
        yield return Wait.Seconds(_onEnterDelay);
        Request();
    }

    void Request() => _event.Raise(Actor, new(_requestedPanelID, null, _handling));
}
