namespace Blastrix;

/// <summary>Pulls the unit to the harpoon's hook and explodes there. The faster it arrives, the larger the blast.</summary>
public class State_Bomb_Hook : State_SpecialBomb
{
    const float RadiusBonusAtTopSpeed = 2;

    [Authored, Resolved] DSGetter<DS_BlastrixMovementModule> _movementModule = new();
    [Authored, Resolved] DSGetter<BrixTimelineDataset> _stabSound = new();
    [Authored] HookFlight _flight = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (TakeControl()) StartRoutine(MainRoutine(Actor.UserActor!.GetDataSet<DS_HarpoonGun>()));
    }

    protected override void OnControlLost()
    {
        Log.Info("HOOK is controlling changed");
        base.OnControlLost();
    }

    IEnumerator MainRoutine(DS_HarpoonGun gun)
    {
        gun.Hook.transform.SetParent(null);
        Lease.OnEnd(() => gun.Hook.OrNull()?.Retract());
        UnitBody.SetVelocity(default);
        Lease.Constrain(position: true, rotation: true);
        Log.Info("HOOK DURATION " + _flight.ThrowSeconds(gun, UnitBody));
        yield return _flight.Throw(Actor, gun, UnitBody, _stabSound.Required);

        Lease.ReleaseConstraints();
        yield return _flight.Pull(Actor, gun, UnitBody, _movementModule.Required);

        Explode(customPosition: UnitBody.Position.XYZ(), radiusMultiplier: 1 + RadiusBonusAtTopSpeed * _flight.SpeedShare);
        Finish();
    }
}
