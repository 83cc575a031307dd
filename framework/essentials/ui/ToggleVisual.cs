namespace Norvane;

/// <summary>Shows a toggle with an animator: without an animation when it appears, with one when it is switched.</summary>
[Toolkit]
public class ToggleVisual : Component
{
    [Authored] Animator _toggleAnimator;
    [Authored] Toggle _toggle;
    [Authored] string _activeStateName = "ToggleActive";
    [Authored] string _inactiveStateName = "ToggleInactive";
    [Authored] string _activeTriggerName = "DoActive";
    [Authored] string _inactiveTriggerName = "DoInactive";

    protected override void WhenEnabled() => ShowState();

    protected override void WhenStarted()
    {
        _toggle.Changed += OnValueChanged;
        ShowState();
    }

    protected override void WhenDestroyed() => _toggle.Changed -= OnValueChanged;

    void ShowState() => _toggleAnimator.Play(_toggle.IsOn ? _activeStateName : _inactiveStateName);
    void OnValueChanged(bool isOn) => _toggleAnimator.SetTrigger(_toggle.IsOn ? _activeTriggerName : _inactiveTriggerName);
}
