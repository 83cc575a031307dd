namespace Blastrix;

/// <summary>Plays a preset on entry.</summary>
[Toolkit]
public class State_VibrateOnEnter : MultiStateComponent
{
    [Authored] QuibHapticPresets _preset = QuibHapticPresets.Light;

    protected override void OnEnter()
    {
        base.OnEnter();
        Vibrator.PlayOneShot(_preset);
    }
}

/// <summary>Plays a preset whenever an event is raised while it runs.</summary>
[Toolkit]
public class State_VibrateOnEvent : MultiStateComponent
{
    [Authored] QuibHapticPresets _preset = QuibHapticPresets.Light;
    [Authored] EventField _event = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_event, OnEventRaised);
    }

    void OnEventRaised(EventArgs args) => Vibrator.PlayOneShot(_preset);
}

/// <summary>Plays a preset when its object is clicked.</summary>
public class VibrateOnClick : Component, IPointerClick
{
    [Authored] QuibHapticPresets _preset = QuibHapticPresets.Light;

    public void OnPointerClick(PointerEvent pointer) => Vibrator.PlayOneShot(_preset);
}

/// <summary>Plays a preset when the button on its object is pressed.</summary>
public class VibrateButton : Component
{
    [Authored] QuibHapticPresets _preset = QuibHapticPresets.Light;
    Button? _button;

    protected override void WhenCreated()
    {
        _button = GetComponent<Button>()!;
        _button.Clicked += OnButtonClick;
    }

    protected override void WhenDestroyed() => _button?.Clicked -= OnButtonClick;

    void OnButtonClick() => Vibrator.PlayOneShot(_preset);
}
