namespace Engine;

/// <summary>Friction and bounce of colliders. Several colliders can share a surface, and it can be replaced at run time.</summary>
public sealed class Surface : DataAsset
{
    public float Friction = DefaultFriction;
    /// <summary>
    /// The share of the speed that is kept when bouncing. The higher value of both surfaces is used. Collisions below 1 unit/s never
    /// bounce.
    /// </summary>
    public float Bounce;

    internal const float DefaultFriction = 0.4f;
}
