namespace Blastrix;

/// <summary>Spins a propeller while the component is enabled.</summary>
public class RotateBlastrixPropeller : Component
{
    [Authored] EventField<IActor> _bombUpgradedEvent = new();
    [Authored, Inlined] PropellerSpin _spin = new();

    protected override void WhenEnabled() => _bombUpgradedEvent.Register(null, _spin.OnBombUpgraded);
    protected override void WhenLateTicked() => _spin.Turn();

    protected override void WhenDisabled()
    {
        _bombUpgradedEvent.Unregister(null, _spin.OnBombUpgraded);
        _spin.Resume();
    }
}

/// <summary>Spins a propeller while the state runs.</summary>
public class State_BlastrixPropeller : MonoStateComponent
{
    [Authored] EventField<IActor> _bombUpgradedEvent = new();
    [Authored, Inlined] PropellerSpin _spin = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_bombUpgradedEvent, _spin.OnBombUpgraded);
        RegisterUpdate(UpdateMode.LateUpdate, _spin.Turn);
        UntilExit(_spin.Resume);
    }
}

/// <summary>Rotates a propeller, except while the animator plays an upgrade animation.</summary>
public class PropellerSpin
{
    [Authored] Transform? _propeller;
    /// <summary>Degrees per second.</summary>
    [Authored] float _turnSpeed = 10;
    [Authored] Animator? _animator;
    /// <summary>If true, ignores the rotation of the parent.</summary>
    [Authored] bool _absoluteRotation;
    bool _isDisabled;
    float _lastRot;
    long _pausedFrame;

    public void Turn()
    {
        // The animator may only be enabled in the frame after the event.
        if (_isDisabled && Clock.Frame > _pausedFrame && !(_animator.IsAlive() && _animator.enabled)) Resume();
        if (_isDisabled || !_propeller.IsAlive()) return;
        if (_absoluteRotation) _propeller.DrawnRotation = Rotations.AboutZ(_lastRot);
        else _propeller.LocalRotation = Rotations.AboutZ(_lastRot);
        _lastRot = (_lastRot + Clock.Delta * _turnSpeed) % 360;
    }

    public void OnBombUpgraded(EventArgs args, IActor upgraded) => (_isDisabled, _pausedFrame) = (_animator.IsAlive(), Clock.Frame);
    public void Resume() => _isDisabled = false;
}
