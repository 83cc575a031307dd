namespace Blastrix;

/// <summary>An actor's damage and the effect that applies it.</summary>
public class DamagerDataset : DataSet
{
    public float Damage;
    public SceneObject? DamageBlueprint;
}

public class DamagerManifest : EffectManifest<DamagerDataset>;

/// <summary>Details of a hit, for the reactions to it.</summary>
public class DamageDataset : DataSet
{
    public Contact3D? Collision { get; set; }
    public Contact? Collision2D { get; set; }
    /// <summary>The source of the damage, such as the centre of a blast or the tip of a spear.</summary>
    public Vector3? DamagePosition { get; set; }
    public Vector3? DamageNormal { get; set; }

    public void Set(Contact3D? collision, Contact? collision2D, Vector3? damagePosition) =>
        (Collision, Collision2D, DamagePosition) = (collision, collision2D, damagePosition);
}

public class DamageManifest : EffectManifest<DamageDataset>;

/// <summary>The area in which an actor damages everything.</summary>
[Toolkit]
public class GlobalDamagerDataset : DataSet
{
    /// <summary>In seconds.</summary>
    public float DamageDelay;
    /// <summary>If true, the area is the collider's shape instead of a circle.</summary>
    public bool UseCollider;
    public Collider? OverlapCollider;
    public float DamageRadius;
}

[Toolkit]
public class GlobalDamagerManifest : EffectManifest<GlobalDamagerDataset>;

/// <summary>A request to damage everything in an area.</summary>
public readonly record struct GlobalDamageArgs
{
    /// <summary>Within a circle.</summary>
    public GlobalDamageArgs(float damageAmount, float damageDelay, SceneObject damageBlueprint, IActor? damagerFinalActor,
        IActor damagerActor,
        Vector3 damagePosition, float damageRadius) : this(damageAmount, damageDelay, damageBlueprint, damagerFinalActor, damagerActor) =>
        (DamagePosition, DamageRadius) = (damagePosition, damageRadius);

    /// <summary>Within the shape of a collider.</summary>
    public GlobalDamageArgs(float damageAmount, float damageDelay, SceneObject damageBlueprint, IActor? damagerFinalActor,
        IActor damagerActor,
        Collider overlapCollider) : this(damageAmount, damageDelay, damageBlueprint, damagerFinalActor, damagerActor) =>
        (UseCollider, OverlapCollider) = (true, overlapCollider);

    GlobalDamageArgs(float amount, float delay, SceneObject blueprint, IActor? finalActor, IActor actor) =>
        (DamageAmount, DamageDelay, DamageBlueprint, DamagerFinalActor, DamagerActor) = (amount, delay, blueprint, finalActor, actor);

    public bool UseCollider { get; }
    public Vector3 DamagePosition { get; }
    public float DamageRadius { get; }
    public Collider? OverlapCollider { get; }
    public SceneObject DamageBlueprint { get; }
    public float DamageAmount { get; }
    /// <summary>In seconds.</summary>
    public float DamageDelay { get; }
    public IActor? DamagerFinalActor { get; }
    public IActor DamagerActor { get; }
}
