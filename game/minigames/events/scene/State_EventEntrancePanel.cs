namespace Blastrix;

/// <summary>
/// Introduces the event. One button starts the game, or opens the panel that comes first. The other one leads back, which costs nothing.
/// </summary>
public class State_EventEntrancePanel : EventPanelState
{
    [Authored, Resolved] DSGetter<DS_EventMapGlobal> _eventMapGlobal = DSGetter<DS_EventMapGlobal>.SingleGlobal();
    [Authored] Button _startButton, _backButton;
    [Authored] Label[] _names = [], _descriptions = [];
    [Authored] Image _picture;
    [Authored] EventField _releaseRequest = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_eventMapGlobal.Required.ActiveEventMapItem is { } item)
        {
            var data = item.GetDataSet<DS_EventMapItem>();
            _names.Write(data.EventName.ToUpperInvariant());
            _descriptions.Write(data.Instructions);
            _picture.Sprite = data.Picture;
        }
        _startButton.Clicked += OnStart;
        UntilExit(() => _startButton.Clicked -= OnStart);
        _backButton.Clicked += GoHome;
        UntilExit(() => _backButton.Clicked -= GoHome);
        RegisterUpdate(UpdateMode.Update, WaitForLevel);
        WaitForLevel();
    }

    // The panel appears while the loading screen is still closing.
    void WaitForLevel() =>
        _startButton.IsInteractable = _backButton.IsInteractable = BrixGameStateProvider.GameState == BlastrixGameState.Base;

    void OnStart()
    {
        GlobalServices.GetService<IEventMapProvider>().PayEntry();
        ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
        var next = _eventMapGlobal.Required.ActiveEventMapItem?.GetDataSet<DS_EventMapItem>().NextPanel;
        if (string.IsNullOrEmpty(next)) _releaseRequest.Raise(Actor);
        else ToggleableRequestProvider.OpenToggleable(next);
    }
}

/// <summary>The button for leaving an event before its end, without a prize.</summary>
public class State_LeaveEvent : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_EventMapGlobal> _eventMapGlobal = DSGetter<DS_EventMapGlobal>.SingleGlobal();
    [Authored] Button _button;
    [Authored] EventField _levelLose = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _button.Clicked += Leave;
        UntilExit(() => _button.Clicked -= Leave);
    }

    void Leave()
    {
        if (_eventMapGlobal.Required.TryDecide()) _levelLose.Raise(Actor);
    }
}
