namespace Blastrix;

/// <summary>Passes the value of a switch to its animator.</summary>
[Toolkit]
public class ToggleAnimator : Component
{
    [Authored] string _toggleName = "Toggled";
    Animator _animator = null!;
    Toggle _toggle = null!;

    protected override void WhenCreated()
    {
        _animator = GetComponent<Animator>()!;
        _toggle = GetComponent<Toggle>()!;
    }

    protected override void WhenEnabled()
    {
        Call(_toggle.IsOn);
        _toggle.Changed += Call;
    }

    protected override void WhenDisabled() => _toggle.Changed -= Call;

    public void Call(bool isOn) => _animator.SetBool(_toggleName, _toggle.IsOn);
}
