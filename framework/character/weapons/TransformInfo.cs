namespace Norvane;

/// <summary>A snapshot of a transform.</summary>
public record struct TransformInfo(Vector3 Position, Quaternion Rotation, Vector3 Scale);
