namespace Blastrix;

/// <summary>A bomb that explodes again and again around itself, one blast after another along an arc.</summary>
public class RadialExplosionBombState : State_BombExplosionControlBase
{
    /// <summary>Seconds from one blast to the next.</summary>
    public float DelayPerExplosion;
    /// <summary>The arc in degrees, counter-clockwise.</summary>
    public float TotalRadius = 360;
    public Vector3 InitialDirection = Vector3.UnitY;

    public int ExplosionCount => BombAttributes.SpawnCount;
    public float ExpladedDistance => BombAttributes.Range;

    protected override void OnEnter()
    {
        var entry = Entry;
        base.OnEnter();
        if (entry != Entry) return;
        InitialDirection = HVectorMath.Normalize(InitialDirection, out _);
        _routine = StartRoutine(ExplodeAround());
    }

    IEnumerator ExplodeAround()
    {
        yield return Wait.Frame;
        var step = RadialSteps.Between(ExplosionCount, TotalRadius);
        for (var i = 0; i < ExplosionCount; i++)
        {
            var (center, direction) = (Actor.MovementTransform.Position, Vector3.Transform(InitialDirection, Rotations.AboutZ(step * i)));
            // Where the pressure would narrow the blast, it comes closer to the bomb.
            var share = ExplodeService.GetRadiusMultiplierAtDepth(center + direction * ExpladedDistance);
            var isDone = false;
            Explode(0, false, center + direction * (share * share * ExpladedDistance), () => isDone = true, radiusMultiplier: share * share);
            while (!isDone) yield return Wait.Frame;
            yield return Wait.Seconds(DelayPerExplosion);
        }
        Actor.CheckoutFinished(nameof(RadialExplosionBombState));
        FinishIfNot();
    }
}

static class RadialSteps
{
    /// <summary>The angle from one to the next if the first and the last stand at the ends of an arc. A single one stands at its beginning.</summary>
    public static float Between(int count, float arc) => count > 1 ? arc / (count - 1) : 0;
}
