namespace Blastrix;

/// <summary>Spins the propeller on a tab while the tab is selected, and shows smoke when it starts.</summary>
public class MenuTabButtonBlastrixAnimations : Component
{
    const float Responsiveness = 5;

    [Authored] BlastrixSwitchButtonAnimation _stateSwitcher;
    [Authored] RectTransform _propeller;
    [Authored] ParticleSystem _smokeParticle;
    /// <summary>
    /// In degrees per second. With a negative speed it stops at once when the tab is deselected; with a positive one it slows down.
    /// </summary>
    [Authored] float _propellerSpeed = -180;
    float _speed;

    protected override void WhenEnabled()
    {
        _speed = 0;
        _stateSwitcher.onIsActiveChanged += OnSwitched;
    }

    protected override void WhenDisabled() => _stateSwitcher.onIsActiveChanged -= OnSwitched;

    protected override void WhenTicked()
    {
        var isOn = _stateSwitcher.IsActive;
        _speed = float.Lerp(_speed, isOn ? _propellerSpeed : 0, Math.Min(Responsiveness * Clock.Delta, 1));
        if (isOn || _speed > 0.01f) _propeller.LocalRotation *= Rotations.AboutZ(_speed * Clock.Delta);
    }

    void OnSwitched(bool isOn)
    {
        if (isOn) _smokeParticle.Play();
    }
}
