namespace Blastrix;

/// <summary>A harpoon's hook. Its owner runs <see cref="FireHook"/>, then one of the two pulls.</summary>
public class HookBehaviour : ActorBehaviour
{
    const float EmptyReelSeconds = 1;

    [Authored] DSGetter<BasePhysicsDataSet> _playerPhysics = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] DSGetter<BrixTimelineDataset> _stabSound = new();
    [Authored] DSGetter<DS_BlastrixMovementModule> _movementModule = new();
    [Authored] HookFlight _flight = new();
    Transform? _hookInitialParent;
    DS_HarpoonGun? _harpoonGunData;

    public Vector3 HookDelta => transform.Position - _playerPhysics.Required.Position;

    DS_HarpoonGun Gun => _harpoonGunData!;
    Body Unit => _playerPhysics.Required.Rigidbody!;

    protected override void OnRegisterActor()
    {
        _harpoonGunData = Actor.GetDataSet<DS_HarpoonGun>();
        _movementModule.GetDataSet(Actor);
        // A launcher has no sound of its own; its bombs do.
        _stabSound.TryGetDataSet(Actor);
        _hookInitialParent = transform.Parent;
    }

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _playerPhysics.GetDataSet(Actor);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        Retract();
    }

    protected override void WhenDisabled()
    {
        _harpoonGunData?.HideRope();
        base.WhenDisabled();
    }

    public IEnumerator FireHook(bool didHit)
    {
        transform.SetParent(null);
        return _flight.Throw(Actor, Gun, Unit, didHit ? _stabSound.Required : null);
    }

    public IEnumerator PullHookAndMove()
    {
        Unit.FreezePosition = Unit.FreezeRotation = false;
        yield return _flight.Pull(Actor, Gun, Unit, _movementModule.Required);
        Retract();
    }

    /// <summary>Reels the rope back to the unit after a miss.</summary>
    public IEnumerator PullEmptyHook()
    {
        var timer = new Timer(EmptyReelSeconds);
        for (timer.Tick(); _movementModule.Required.IsControlling && timer.IsRunning; timer.Tick())
        {
            var unit = Unit.Position.XYZ();
            Gun.FollowTransform.Position = transform.Position;
            Gun.Grapple.UpdateReelPhaseRendering(unit, Vector3.Lerp(transform.Position, unit, timer.Percentage), timer.Percentage,
                isLineerPull: true);
            yield return Wait.Frame;
        }
        Unit.SetAngularVelocity(0);
        Retract();
    }

    /// <summary>Hides the rope and attaches the hook to its gun again.</summary>
    public void Retract()
    {
        _harpoonGunData?.HideRope();
        if (_hookInitialParent.IsAlive() && transform.Parent != _hookInitialParent) transform.SetParent(_hookInitialParent);
    }
}
