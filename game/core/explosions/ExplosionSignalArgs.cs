namespace Blastrix;

/// <summary>A request for one blast: where, how large, in which shape, and what it affects.</summary>
public struct ExplosionSignalArgs(Vector3 position, float explosionRadius, int explosionShapeIndex, Color color, float rotation,
    Action<ExplosionCalculatedArgs>? onExplosionCalculated, float shakeScreen, bool isUrgent = false, IActor? requestingActor = null,
    SceneObject? damageBlueprint = null, bool hapticVibrate = true, bool giveScore = true, float damage = 1,
    float? originalExplosionRadius = null, bool deformTerrainOnly = false)
{
    /// <summary>In world units, after every multiplier.</summary>
    public float ExplosionRadius = explosionRadius;
    /// <summary>
    /// The bomb's usual radius in soft rock. If it is far above this blast's radius, the rock is too hard for the bomb.
    /// </summary>
    public float OriginalExplosionRadius = originalExplosionRadius ?? explosionRadius;
    /// <summary>Index of the cut shape in the map's list.</summary>
    public int ExplosionShape = explosionShapeIndex;
    /// <summary>The damage effect for actors that are hit; null for no damage.</summary>
    public SceneObject? DamageBlueprint = damageBlueprint;
    public float Damage = damage;
    public Color Color = color;
    public Vector3 Position = position;
    /// <summary>Called once, when the blast has been applied.</summary>
    public Action<ExplosionCalculatedArgs>? OnExplosionCalculated = onExplosionCalculated;
    /// <summary>Rotation of the shape in degrees.</summary>
    public float Rotation = rotation;
    /// <summary>Strength of the camera shake; 0 for none.</summary>
    public float ShakeScreen = shakeScreen;
    public bool HapticVibrate = hapticVibrate;
    /// <summary>If true, all steps run within one frame.</summary>
    public bool IsUrgent = isUrgent;
    /// <summary>The actor that caused it. Without one, the camera doesn't shake and nobody gets the score.</summary>
    public IActor? RequestingActor = requestingActor;
    public bool GiveScore = giveScore;
    /// <summary>If true, it only cuts the ground.</summary>
    public bool DeformTerrainOnly = deformTerrainOnly;

    /// <summary>The share of the radius within which it breaks ore and deals damage; null for the default of one half.</summary>
    public float? InnerShare;

    public readonly float DamageShare => InnerShare ?? 0.5f;

    /// <summary>Width and height of the stamp that cuts the ground.</summary>
    public readonly Vector2 Size => new(2 * ExplosionRadius);
}

/// <summary>The result of a blast.</summary>
public struct ExplosionCalculatedArgs
{
    /// <summary>The pieces of ground that were cut.</summary>
    public List<IActor> CutForegrounds;
    /// <summary>Other actors that were hit.</summary>
    public List<IActor> ExplosionEffected;
    public ExplosionSignalArgs Explosion;
}
