namespace Blastrix;

/// <summary>Spins the propeller on a tab while the tab is selected, and puffs smoke when it starts.</summary>
public class MenuTabButtonBlastrixAnimations : Component
{
    const float Responsiveness = 5;

    [Authored] BlastrixSwitchButtonAnimation _stateSwitcher = null!;
    [Authored] RectTransform _propeller = null!;
    [Authored] ParticleSystem _smokeParticle = null!;
    /// <summary>In degrees a second. A negative speed stops at once when the tab is left; a positive one runs down.</summary>
    [Authored] float _propellerSpeed = -180;
    float speed;

    protected override void WhenEnabled()
    {
        speed = 0;
        _stateSwitcher.onIsActiveChanged += OnSwitched;
    }

    protected override void WhenDisabled() => _stateSwitcher.onIsActiveChanged -= OnSwitched;

    protected override void WhenTicked()
    {
        var isOn = _stateSwitcher.IsActive;
        speed = float.Lerp(speed, isOn ? _propellerSpeed : 0, Math.Min(Responsiveness * Clock.Delta, 1));
        if (isOn || speed > 0.01f) _propeller.LocalRotation *= Rotations.AboutZ(speed * Clock.Delta);
    }

    void OnSwitched(bool isOn)
    {
        if (isOn) _smokeParticle.Play();
    }
}
