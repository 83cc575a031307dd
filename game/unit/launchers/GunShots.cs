namespace Blastrix;

/// <summary>Helpers for the unit's guns: scatter, hit selection, muzzle flashes and cartridge cases.</summary>
static class GunShots
{
    /// <summary>Shifts a shot sideways. To the right it becomes longer, to the left shorter; the angle does not change.</summary>
    public static void Scatter(ref Vector3 direction, ref Vector3 origin, float positionRandomness, float directionRandomness)
    {
        if (positionRandomness <= 0) return;
        var shift = Chance.Range(-positionRandomness, positionRandomness);
        var stretch = Chance.Range(0, directionRandomness) * (shift > 0 ? 1 : -1);
        origin += Vector3.Cross(direction, Vector3.UnitZ) * shift;
        direction *= 1 + stretch;
    }

    /// <summary>Returns the nearest hit that is not the shooter, because every shot starts inside the shooter.</summary>
    public static CastHit NearestHit(ReadOnlySpan<CastHit> hits, IActor shooter)
    {
        CastHit nearest = default;
        foreach (var hit in hits)
            if (hit.Collider!.TouchedObject() != shooter.MovementTransform.sceneObject && (!nearest || hit.Distance < nearest.Distance))
                nearest = hit;
        return nearest;
    }

    /// <summary>Shows a muzzle flash, which follows the muzzle until it returns to its pool.</summary>
    public static IEnumerator FlashMuzzle(IGOPool pool, SceneObject blueprint, DS_BlastrixUsableItemLauncher gun)
    {
        var flash = pool.Retrieve(blueprint, gun.GunEndPoint.DrawnPosition, Facing(gun.GunDirection))!;
        flash.SetActive(true);
        var membership = flash.GetComponent<IGOPoolMember>()!.PoolMembership;
        while (membership.IsActive && gun.GunEndPoint.IsAlive())
        {
            flash.transform.SetPositionAndRotation(gun.GunEndPoint.DrawnPosition, Facing(gun.GunDirection));
            yield return Wait.Frame;
        }
    }

    /// <param name="speedOffset">y is added to the case's sideways speed; x is the maximum random vertical speed.</param>
    public static void EjectShell(IGOPool pool, SceneObject blueprint, DS_BlastrixUsableItemLauncher gun, Vector2 unitVelocity,
        Vector2 speedOffset)
    {
        var shell = pool.Retrieve(blueprint, gun.GunEndPoint.Position, Facing(-gun.GunDirection))!;
        shell.SetActive(true);
        shell.GetComponent<Body>().SetVelocity(unitVelocity + new Vector2(speedOffset.Y, Chance.Range(-speedOffset.X, speedOffset.X)));
    }

    /// <summary>Returns the 2D rotation whose up axis points in the direction.</summary>
    public static Quaternion Facing(Vector3 direction) => Rotations.AboutZ(MathF.Atan2(-direction.X, direction.Y) * HMath.RadiansToDegrees);
}
