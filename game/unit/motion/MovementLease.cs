namespace Blastrix;

/// <summary>
/// Records all temporary changes that a bomb or launcher makes to its unit: control, body, camera, aim and skin. <see cref="Dispose"/>
/// reverts them all, at whatever step the bomb was interrupted.
/// </summary>
/// <remarks>Keep it in an authored field, call <see cref="Begin"/> on entry and dispose it on exit. It can be begun again.</remarks>
public sealed class MovementLease : IDisposable
{
    [Authored] EventField<CameraChangeArgs> _changeCamera = new();
    [Authored] EventField<string> _endCamera = new();
    [Authored] EventField<FollowTargetChangeArgs> _followTargetChange = new();
    [Authored] EventField<Transform> _endFollowTarget = new();
    [Authored] EventField _returnDefaultFollow = new();
    [Authored] EventField<CameraRigImpulseArgs> _impulse = new();
    [Authored] EventField _endInput = new();
    readonly List<Action> _undoActions = [];
    IActor _borrower = null!, _unit = null!;
    DS_BlastrixMovementModule? _module;
    Action? _onControlLost;
    (bool Position, bool Rotation)? _constraints;
    bool _isHoldingBody;

    public IBlastrixMovementController Movement { get; private set; } = null!;
    public BasePhysicsDataSet Physics { get; private set; } = null!;
    public Body Body => Physics.Rigidbody!;
    public bool HasControl => Movement.ActiveModule == _borrower;

    /// <summary>The unit's skin instance; null if it has none.</summary>
    public IActor? SkinInstance => _unit.TryGetDataSet<DS_BlastrixSkinOwner>()?.ActiveSkinInstance;

    /// <summary>In events, rivals use the same bombs. These must not affect the player's camera and keys.</summary>
    bool IsRivals => BRIXPlayerHelper_Blastrix.BlastrixActor is { } player && player.IsAlive() && player != _unit;

    /// <summary>Starts a lease on the borrower's final user.</summary>
    public void Begin(IActor borrower)
    {
        Dispose();
        (_borrower, _unit) = (borrower, borrower.FinalUser);
        Movement = _unit.GetDataSet<IBlastrixMovementController>();
        Physics = _unit.GetDataSet<BasePhysicsDataSet>();
    }

    /// <summary>Reverts everything, last change first. Calling it again does nothing.</summary>
    public void Dispose()
    {
        _onControlLost = null;
        while (_undoActions is [.., var undo])
        {
            _undoActions.RemoveAt(_undoActions.Count - 1);
            if (_unit.IsAlive()) Guard.Run(undo, _unit.sceneObject);
        }
        (_module, _constraints, _isHoldingBody) = (null, null, false);
    }

    /// <summary>Runs the action when the lease ends, for changes without a method of their own.</summary>
    public void OnEnd(Action undo) => _undoActions.Add(undo);

    /// <summary>
    /// Requests control of the unit, with the borrower as the movement module. A refused request stays in the queue until it is released.
    /// </summary>
    /// <param name="onLost">Called once if another module takes control. Not called when control is released through the lease.</param>
    public bool TryTakeControl(Action? onLost = null)
    {
        if (_module is null) OnEnd(ReleaseControl);
        else _module.onIsControllingChanged -= OnIsControllingChanged;
        _module = _borrower.GetDataSet<DS_BlastrixMovementModule>();
        if (!Movement.TryRequestTakeControl(_borrower)) return false;
        _onControlLost = onLost;
        _module.onIsControllingChanged += OnIsControllingChanged;
        return true;
    }

    public void ReleaseControl()
    {
        if (_module is null) return;
        _module.onIsControllingChanged -= OnIsControllingChanged;
        _module = null;
        Movement.RequestReleaseControl(_borrower);
    }

    /// <summary>Freezes the unit through its movement controller, which makes the body static.</summary>
    public void Freeze(string requestID, bool resetVelocity = true)
    {
        Movement.RequestFreezeMovement(requestID, resetVelocity);
        OnEnd(() => Unfreeze(requestID));
    }

    public void Unfreeze(string requestID) => Movement.RequestUnFreezeMovement(requestID);

    /// <summary>Stops the body and makes it kinematic, so that it stays where it is or is moved by code.</summary>
    public void HoldBody()
    {
        if (!_isHoldingBody) OnEnd(ReleaseBody);
        _isHoldingBody = true;
        Body.Type = BodyType.Kinematic;
        Body.ResetVelocities();
    }

    public void ReleaseBody()
    {
        if (!_isHoldingBody) return;
        _isHoldingBody = false;
        // The unit may have been frozen in the meantime, for example on its way home.
        Physics.IsStatic = Movement.IsMovementFrozen || !_unit.IsRunning;
    }

    /// <summary>Locks the body's position, its rotation, or both.</summary>
    public void Constrain(bool position, bool rotation)
    {
        if (_constraints is null) OnEnd(ReleaseConstraints);
        _constraints ??= (Body.FreezePosition, Body.FreezeRotation);
        (Body.FreezePosition, Body.FreezeRotation) = (position, rotation);
    }

    public void ReleaseConstraints()
    {
        if (_constraints is { } before) (Body.FreezePosition, Body.FreezeRotation) = before;
        _constraints = null;
    }

    /// <summary>Turns the unit upright and returns the seconds this takes.</summary>
    public float SettleUpright()
    {
        var seconds = MathF.Sqrt(MathF.Abs(Body.Rotation) % 180) / 20;
        Own(Body.transform.TurnTo(0, seconds).Eased(Ease.OutCubic));
        return seconds;
    }

    /// <summary>Kills the tween if it still runs when the lease ends.</summary>
    public Tween Own(Tween tween)
    {
        OnEnd(tween.Kill);
        return tween;
    }

    /// <summary>Shows a camera until the request is ended, or for a duration above zero.</summary>
    /// <param name="outlastsLease">If true, a timed request ends by itself instead of with the lease.</param>
    public void ChangeCamera(GenericKey camera, float duration = 0, bool outlastsLease = false)
    {
        if (IsRivals) return;
        _changeCamera.Raise(_borrower, new(camera, duration, 0));
        if (!outlastsLease) OnEnd(() => EndCamera(camera));
    }

    public void EndCamera(GenericKey camera)
    {
        if (!IsRivals) _endCamera.Raise(_borrower, camera.ID);
    }

    /// <summary>Makes the camera follow another target than the unit.</summary>
    public void Follow(Transform target)
    {
        if (IsRivals) return;
        _followTargetChange.Raise(_borrower, new(target, 0, 0));
        OnEnd(() => EndFollowing(target));
    }

    public void EndFollowing(Transform target) => _endFollowTarget.Raise(_borrower, target);

    public void ReturnDefaultFollow()
    {
        if (!IsRivals) _returnDefaultFollow.Raise(_borrower);
    }

    public void Shake(float strength)
    {
        if (!IsRivals) _impulse.Raise(_borrower, new(strength));
    }

    /// <summary>Ends the player's current press, so that holding it does not fire again.</summary>
    public void EndInput() => _endInput.Raise(_unit);

    /// <summary>
    /// Ends the press that went to the bomb. A key that is still held steers the unit again, and the next shot can be fired.
    /// </summary>
    public void RestartInput()
    {
        EndInput();
        PressKeysAgain();
    }

    /// <summary>Makes a key that is still held steer the unit again.</summary>
    public void PressKeysAgain()
    {
        if (!IsRivals) KeyFinger.PressAgain();
    }

    /// <summary>Stops a launcher from following the player's aim.</summary>
    public void LockAim(DS_BlastrixUsableItemLauncher launcher)
    {
        launcher.IsControlable = false;
        OnEnd(() => launcher.IsControlable = true);
    }

    /// <summary>Sets the position of the skin's parts. They are dynamic again when the lease ends.</summary>
    public void SetSkinStatus(ShellVisualPartsStatus status)
    {
        if (SkinInstance?.TryGetDataSet<DS_BlastrixSkin>() is not { } skin) return;
        skin.Status = status;
        OnEnd(() => skin.Status = ShellVisualPartsStatus.Dynamic);
    }

    /// <summary>Draws the unit with the rotation of its body, instead of upright.</summary>
    public void ShowTurning()
    {
        if (SkinInstance?.TryGetDataSet<DS_BlastrixSkin>() is not { } skin) return;
        skin.BeginTurning(this, Body);
        OnEnd(() => skin.EndTurning(this));
    }

    void OnIsControllingChanged(IActor? actor, bool was, bool isControlling)
    {
        if (isControlling || _onControlLost is not { } onLost) return;
        _onControlLost = null;
        onLost();
    }
}
