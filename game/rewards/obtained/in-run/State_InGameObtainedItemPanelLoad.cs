namespace Blastrix;

/// <summary>Keeps the panel for rewards loaded during a run. Its states present the rewards.</summary>
public class State_InGameObtainedItemPanelLoad : MonoStateComponent
{
    [Authored] EventField _playerReleased = new();
    [Authored] AsyncEventField _preBaseEvent = new();
    [Authored] GenericKey _panelKey;

    PanelHold Hold => field ??= new(this);

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_playerReleased, OnPlayerReleased);
        _preBaseEvent.TryRegisterEvent(Actor, OnPlayerRebased, PreBaseDelegationPriorities.ClearGameMode,
            nameof(State_InGameObtainedItemPanelLoad));
    }

    protected override void OnExit()
    {
        base.OnExit();
        _preBaseEvent.TryUnregisterEvent(Actor);
        Hold.Release();
    }

    void OnPlayerReleased(EventArgs args)
    {
        if (Hold.Panel is null) Hold.Prepare(_panelKey);
    }

    void OnPlayerRebased(IEventContext? context)
    {
        Hold.Release();
        _preBaseEvent.FinishOperation();
    }
}
