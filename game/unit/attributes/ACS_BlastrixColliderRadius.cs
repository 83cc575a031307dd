/*
 * Keeps the radius of the unit's collider equal to the original radius times the factors of all
 * current modifiers. The collider is fetched when the service begins, so the other methods must
 * not be called earlier.
 */
namespace Blastrix;

/// <summary>Scales the unit's radius by the factors of several modifiers.</summary>
public interface IBlastrixColliderRadiusService
{
    void SetOriginalRadius(float radius);
    /// <summary>Replaces the modifier's previous factor. The factor must not be 0.</summary>
    void AddRadiusMultiplication(object modifier, float factor);
    void RemoveRadiusMultiplication(object modifier);
    float GetCurrentRadius();
    CircleCollider GetCollider();
}

public class ACS_BlastrixColliderRadius : ActorMonoService<IBlastrixColliderRadiusService>, IBlastrixColliderRadiusService
{
    CircleCollider _collider = null!;
    readonly Dictionary<object, float> _radiusModifiers = [];

    /// <summary>
    /// The radius without any factors; the scaled one is only in the collider.
    /// </summary>
    public float OriginalRadius { get; private set; }

    protected override bool BeginOnActorInitialize => true;
    protected override IBlastrixColliderRadiusService Service => this;

    public override void OnServiceBegin()
    {
        _collider = Actor.GetDataSet<BasePhysicsDataSet>().CircleCollider!;
        OriginalRadius = _collider.Radius;
    }

    public override void OnServiceStop() { }

    public void SetOriginalRadius(float radius)
    {
        OriginalRadius = radius;
        // The factors stay in force: a new radius of 0.5 with factors 2 and 1.5 gives 1.5.
        foreach (var factor in _radiusModifiers.Values) radius *= factor;
        _collider.Radius = radius;
    }

    public void AddRadiusMultiplication(object modifier, float factor)
    {
        // Without this, the previous factor would stay in the radius. Replacing 2 by 3 at a radius
        // of 1 first restores 0.5, then gives 1.5.
        RemoveRadiusMultiplication(modifier);
        _radiusModifiers[modifier] = factor;
        _collider.Radius *= factor;
    }

    public void RemoveRadiusMultiplication(object modifier)
    {
        // Dividing undoes the factor, which is why it must not be 0. An unknown modifier changes
        // nothing.
        if (_radiusModifiers.Remove(modifier, out var factor)) _collider.Radius /= factor;
    }

    public float GetCurrentRadius() => _collider.Radius;
    public CircleCollider GetCollider() => _collider;
}
