namespace Norvane;

/// <summary>The source and the target position of an effect.</summary>
public record struct PositionalEffectData
{
    public Vector3 SourcePoint { get; set; }
    public Collider3D? SourceCollider { get; set; }
    /// <summary>What was hit.</summary>
    public Collider3D? OtherCollider { get; set; }
    public Vector3 Point { get; set; }
    public Vector3 EffectDirection { get; set; }
}
