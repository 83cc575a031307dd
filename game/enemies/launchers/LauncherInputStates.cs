namespace Blastrix;

/// <summary>The base of states that react when the finger on a launcher's platform goes down or up.</summary>
public abstract class LauncherTouchState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_InputDataset> _inputDataset = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);

    protected override void OnEnter()
    {
        base.OnEnter();
        var input = _inputDataset.Required;
        input.onHasInputChanged += OnHasInputChanged;
        UntilExit(() => input.onHasInputChanged -= OnHasInputChanged);
    }

    protected abstract void OnHasInputChanged(IActor platform, bool had, bool hasInput);
}

/// <summary>Launches once when the finger is lifted.</summary>
public class LauncherFireOnInputState : LauncherTouchState
{
    [Authored] EventField<LauncherSpawnArgs> _launchArgs = new();

    protected override void OnHasInputChanged(IActor platform, bool had, bool hasInput)
    {
        if (!hasInput) _launchArgs.Raise(Actor, default);
    }
}

/// <summary>Fires while the finger is down.</summary>
public class LauncherAutomatedFireInputState : LauncherTouchState
{
    [Authored] EventField _startShootingEvent = new();
    [Authored] EventField _stopShootingEvent = new();

    protected override void OnHasInputChanged(IActor platform, bool had, bool hasInput) =>
        (hasInput ? _startShootingEvent : _stopShootingEvent).Raise(Actor);
}

/// <summary>Turns a launcher in the joystick's direction, limited to an angle on either side of its mount's up axis.</summary>
public class LauncherRotationControlState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<LauncherDataset> _launcherDataset = new();
    [Authored, Resolved] DSGetter<DS_InputDataset> _inputDataset = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored] float _maxAngle = 30;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, Turn);
    }

    void Turn()
    {
        var input = _inputDataset.Required;
        if (!input.HasDirectionalInput || input.InputDirection.LengthSquared() < 1e-10f) return;
        var turning = _launcherDataset.Required.DirectionTransform!;
        var (rest, wanted) = (turning.Parent!.Up.XY(), input.InputDirection);
        var angle = MathF.Atan2(rest.X * wanted.Y - rest.Y * wanted.X, Vector2.Dot(rest, wanted)) * HMath.RadiansToDegrees;
        turning.Rotation = GunShots.Facing(rest.Rotate(Math.Clamp(angle, -_maxAngle, _maxAngle)).XYZ());
    }
}
