namespace Blastrix;

/// <summary>Spins a propeller, and leaves it to the animator while an upgrade animation plays.</summary>
public class RotateBlastrixPropeller : Component
{
    [Authored] EventField<IActor> _bombUpgradedEvent = new();
    [Authored] Transform? _propeller;
    /// <summary>Degrees a second.</summary>
    [Authored] float _turnSpeed = 10;
    [Authored] Animator? _animator;
    /// <summary>Ignores how its parent is turned.</summary>
    [Authored] bool _absoluteRotation;
    bool _isDisabled;
    float _lastRot;

    protected override void WhenEnabled()
    {
        if (_propeller.IsAlive()) _bombUpgradedEvent.Register(null, OnBombUpgraded);
    }

    protected override void WhenLateTicked()
    {
        if (_isDisabled || !_propeller.IsAlive()) return;
        if (_absoluteRotation) _propeller.DrawnRotation = Rotations.AboutZ(_lastRot);
        else _propeller.LocalRotation = Rotations.AboutZ(_lastRot);
        _lastRot = (_lastRot + Clock.Delta * _turnSpeed) % 360;
    }

    protected override void WhenDisabled()
    {
        _bombUpgradedEvent.Unregister(null, OnBombUpgraded);
        _isDisabled = false; // the pause routine has just been ended
    }

    void OnBombUpgraded(EventArgs args, IActor upgraded)
    {
        if (_animator.IsAlive()) StartRoutine(Pause(_animator));
    }

    IEnumerator Pause(Animator animator)
    {
        _isDisabled = true;
        do yield return null;
        while (animator.enabled);
        _isDisabled = false;
    }
}
