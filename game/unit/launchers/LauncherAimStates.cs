/*
 * Turns launchers towards the player's steering. Both states create a LauncherAim on their first
 * entry, call Follow each frame while the launcher is controllable, and call Reset on exit. The
 * aim object is kept between entries, so its smoothed direction carries over to the next one.
 */
namespace Blastrix;

/// <summary>Rotates a launcher in the steering direction, and mirrors it when it points left.</summary>
sealed class LauncherAim(Transform launcher, float turnSpeed, float lowerLimit = 90, float upperLimit = 90)
{
    /// <summary>
    /// Read at construction, so the object must be created before the launcher is first mirrored.
    /// </summary>
    readonly Vector3 _initialScale = launcher.LocalScale;
    Vector2 _lastDir;

    public void Follow(DS_InputDataset input)
    {
        // Moves part of the way each frame: 0.02 seconds at speed 10 gives 0.2. The clamp keeps
        // long frames from overshooting. Without input the last direction is held.
        if (input.HasDirectionalInput) _lastDir = Vector2.Lerp(_lastDir, input.InputDirection, (Clock.Delta * turnSpeed).Clamp01());
        // Points right until the player has steered for the first time.
        var direction = _lastDir == default ? Vector2.UnitX : _lastDir;
        var isRight = direction.X > 0;
        // Using the size of X makes the limits equal on both sides. With limits of 30 and 45, (-1,
        // -1) is -45 degrees and becomes -30, while (-1, 1) stays at 45.
        var height = Math.Clamp(MathF.Atan2(direction.Y, MathF.Abs(direction.X)) * HMath.RadiansToDegrees, -lowerLimit, upperLimit)
            / HMath.RadiansToDegrees;
        // The sign of the cosine restores the side that the absolute value removed.
        launcher.Up = new(isRight ? MathF.Cos(height) : -MathF.Cos(height), MathF.Sin(height), 0);
        launcher.LocalScale = isRight ? _initialScale : _initialScale with { X = -_initialScale.X };
    }

    public void Reset() => (launcher.LocalScale, launcher.LocalRotation) = (_initialScale, Quaternion.Identity);
}

/// <summary>Makes a launcher point in the steering direction.</summary>
public class State_BrixItemLauncher_LookAtInputDirection : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BlastrixUsableItemLauncher> _launcherDataset = new();
    [Resolved] public DSGetter<DS_InputDataset> PlayerInput = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] float _turnSpeed = 10;
    LauncherAim? _aim;

    protected override void OnEnter()
    {
        base.OnEnter();
        _aim ??= new(Actor.MovementTransform, _turnSpeed);
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _aim!.Reset();
    }

    protected virtual void OnUpdate()
    {
        // A launcher that is not controllable keeps its present pose.
        if (_launcherDataset.Required.IsControlable) _aim!.Follow(PlayerInput.Required);
    }
}

/// <summary>A launcher that points in the steering direction, within limits.</summary>
[Toolkit]
public class State_BrixItemLauncher_LimitedLookAtInputDirection : State_BrixItemLauncher
{
    [Authored] float _turnSpeed = 10;
    /// <summary>Degrees below the horizon.</summary>
    [Authored] float _lowerAngleLimit = 30;
    /// <summary>Degrees above it.</summary>
    [Authored] float _upperAngleLimit = 45;
    LauncherAim? _aim;

    protected override void OnEnter()
    {
        base.OnEnter();
        _aim ??= new(Actor.MovementTransform, _turnSpeed, _lowerAngleLimit, _upperAngleLimit);
        RegisterUpdate(UpdateMode.Update, Follow);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _aim!.Reset();
    }

    void Follow()
    {
        if (LauncherDataset.IsControlable) _aim!.Follow(PlayerInput.Required);
    }
}
