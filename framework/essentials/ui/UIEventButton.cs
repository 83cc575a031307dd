namespace Norvane;

/// <summary>Reports the clicks of the button on its object as a global event, at most one in each cooldown.</summary>
public class UIEventButton : AmbrelApplicationBehaviour
{
    [Authored] string _buttonName = "Button_";
    [Authored] float _eventCooldown = 0.05f;
    [Authored] EventField<UIButtonClickEvent> _uiButtonEventSignal = new();
    double _lastEventFiredTime;
    Button? _assignedButton;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _lastEventFiredTime = Clock.NowExact;
        if (_assignedButton is null && TryGetComponent(out _assignedButton)) _assignedButton.Clicked += OnClicked;
    }

    void OnClicked()
    {
        if (!IsActiveAndEnabled || Clock.NowExact - _lastEventFiredTime <= _eventCooldown) return;
        _lastEventFiredTime = Clock.NowExact;
        _uiButtonEventSignal.Raise(null, new(_buttonName));
    }
}

public record struct UIButtonClickEvent(string ButtonName)
{
    /// <summary>The name under which analytics records the click.</summary>
    public readonly string GetEventName(int level) => $"UIClickEvent:{ButtonName}:Level_{level:D3}";
}
