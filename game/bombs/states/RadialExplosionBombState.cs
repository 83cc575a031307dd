namespace Blastrix;

/// <summary>A bomb that explodes several times around itself, along an arc.</summary>
public class RadialExplosionBombState : State_BombExplosionControlBase
{
    /// <summary>Seconds between two explosions.</summary>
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
            // High pressure shrinks the blast, so move it closer to the bomb.
            var share = ExplodeService.GetRadiusMultiplierAtDepth(center + direction * ExpladedDistance);
            var isDone = false;
            Explode(0, false, center + direction * (share * share * ExpladedDistance), () => isDone = true,
                radiusMultiplier: share * share);
            while (!isDone) yield return Wait.Frame;
            yield return Wait.Seconds(DelayPerExplosion);
        }
        Actor.CheckoutFinished(nameof(RadialExplosionBombState));
        FinishIfNot();
    }
}

static class RadialSteps
{
    /// <summary>Returns the angle between two neighbours if the first and the last are at the ends of an arc; 0 for a single one.</summary>
    public static float Between(int count, float arc) => count > 1 ? arc / (count - 1) : 0;
}
