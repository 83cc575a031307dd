namespace Engine;

/// <summary>How a collider feels to what touches it: shared by all colliders that name it, exchanged at run time.</summary>
public sealed class Surface : DataAsset
{
    public float Friction = DefaultFriction;
    /// <summary>The share of the speed that comes back from an impact; the livelier side decides. Impacts below 1 unit/s never bounce.</summary>
    public float Bounce;

    internal const float DefaultFriction = 0.4f;
}
