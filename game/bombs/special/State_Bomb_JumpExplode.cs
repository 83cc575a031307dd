namespace Blastrix;

/// <summary>
/// Explodes and throws the unit upwards. If the unit hits something while rising, it explodes again; the harder the impact, the larger the
/// blast.
/// </summary>
public class State_Bomb_JumpExplode : State_SpecialBomb
{
    /// <summary>Contacts are ignored during these frames, because the unit still touches the ground.</summary>
    const int UnwatchedFrames = 3;

    [Authored, Resolved] DSGetter<IBlastrixJumpservice> _jumperService = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    /// <summary>The factor for the second blast's radius, by the speed of the impact.</summary>
    [Authored] AnimationCurve _collisionSpeedExplosionRadiusCurve = AnimationCurve.Constant(0, 1, 1);

    Collision2DCollector Collisions => Lease.Physics.Collision2DCollector!;

    protected override void OnEnter()
    {
        base.OnEnter();
        Lease.OnEnd(() => Collisions.Unregister(OnCollidedSomething));
        Explode(finishAfterExplosion: false, onExplosionEnded: OnExplosionEnded);
    }

    void OnExplosionEnded()
    {
        if (IsRunning) StartRoutine(MainRoutine());
    }

    IEnumerator MainRoutine()
    {
        while (IsUnitFrozen) yield return null;
        _jumperService.Required.Jump(BombAttributes.Range);
        for (var i = 0; i < UnwatchedFrames; i++) yield return null;
        Collisions.Register(OnCollidedSomething);
        while (UnitBody.Velocity.Y > 0) yield return null;
        Finish();
    }

    void OnCollidedSomething(Contact contact)
    {
        StopAllRoutines();
        Collisions.Unregister(OnCollidedSomething);
        MoveToUnit();
        Explode(radiusMultiplier: _collisionSpeedExplosionRadiusCurve.Evaluate(contact.RelativeVelocity.Length()));
    }
}
