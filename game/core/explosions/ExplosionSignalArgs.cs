namespace Blastrix;

/// <summary>One blast as whoever causes it asks for it: where, how large, in which shape, and what it may touch.</summary>
public struct ExplosionSignalArgs(Vector3 position, float explosionRadius, int explosionShapeIndex, Color color, float rotation,
    Action<ExplosionCalculatedArgs>? onExplosionCalculated, float shakeScreen, bool isUrgent = false, IActor? requestingActor = null,
    SceneObject? damageBlueprint = null, bool hapticVibrate = true, bool giveScore = true, float damage = 1,
    float? originalExplosionRadius = null, bool deformTerrainOnly = false)
{
    /// <summary>In world units, after every multiplier.</summary>
    public float ExplosionRadius = explosionRadius;
    /// <summary>Before the depth took its share; far above the radius it tells that the bomb needs an upgrade.</summary>
    public float OriginalExplosionRadius = originalExplosionRadius ?? explosionRadius;
    /// <summary>The number under which the map offers the shape that is cut out.</summary>
    public int ExplosionShape = explosionShapeIndex;
    /// <summary>The damage effect for actors that are hit; without one nobody is hurt.</summary>
    public SceneObject? DamageBlueprint = damageBlueprint;
    public float Damage = damage;
    public Color Color = color;
    public Vector3 Position = position;
    /// <summary>Called once, when the blast has been applied.</summary>
    public Action<ExplosionCalculatedArgs>? OnExplosionCalculated = onExplosionCalculated;
    /// <summary>Of the shape, in degrees.</summary>
    public float Rotation = rotation;
    /// <summary>How strongly the screen shakes; 0 is not at all.</summary>
    public float ShakeScreen = shakeScreen;
    public bool HapticVibrate = hapticVibrate;
    /// <summary>Whether all its steps happen within one frame.</summary>
    public bool IsUrgent = isUrgent;
    /// <summary>Who caused it; without one the screen doesn't shake and nobody scores.</summary>
    public IActor? RequestingActor = requestingActor;
    public bool GiveScore = giveScore;
    /// <summary>Whether it cuts the ground and touches nothing else.</summary>
    public bool DeformTerrainOnly = deformTerrainOnly;

    /// <summary>The radius that it would have in soft rock. Hard rock holds a blast back, but does not shelter the enemies in the open.</summary>
    public float OpenRadius;

    /// <summary>The share of its radius within which it breaks ore and hurts; null for the usual half.</summary>
    public float? InnerShare;

    /// <summary>Width and height of the stamp that cuts the ground.</summary>
    public readonly Vector2 Size => new(2 * ExplosionRadius);
}

/// <summary>What a blast did.</summary>
public struct ExplosionCalculatedArgs
{
    /// <summary>The pieces of ground that it cut.</summary>
    public List<IActor> CutForegrounds;
    /// <summary>The other actors that it reached.</summary>
    public List<IActor> ExplosionEffected;
    public ExplosionSignalArgs Explosion;
}
