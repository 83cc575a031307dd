namespace Blastrix;

/// <summary>
/// Explodes a charge in a shaft. Rock that is too hard holds it back like any other bomb; otherwise, drills would replace the upgrades of
/// Power.
/// </summary>
public class DrillChargeState : EventTriggeredBombExplosionState
{
    protected override float RadiusAt(Vector3 position) => ExplodeService.GetCalculatedRadius(position);
}
