namespace Blastrix;

/// <summary>
/// The layers of the game's colliders, masks that combine them, and raycasts against them. The rays pass through triggers.
/// </summary>
public static class BrixLayersHelper
{
    /// <summary>The numbers must match the layers in the content.</summary>
    public enum KnownLayers
    {
        Default = 0,
        /// <summary>Destructible rock.</summary>
        ForeGround = 6,
        Player = 7,
        BoundWalls = 8,
        Missile = 9,
        Resource = 10,
        ResourcePiece = 11,
        Environment = 12,
        ExtraBomb = 13,
        PlayerInteractable = 14,
        Enemy = 15,
        /// <summary>Anything that reacts to a blast.</summary>
        ExplosionEffected = 16,
        Fluid = 19,
    }

    /// <summary>Everything that stops a shot: rock, units, enemies and anything that reacts to blasts.</summary>
    public static readonly int PhysicsInteractables =
        GetLayer(KnownLayers.ForeGround, KnownLayers.Player) | GetLayer(KnownLayers.Enemy, KnownLayers.ExplosionEffected);

    public static int GetLayer(KnownLayers layer) => 1 << (int)layer;
    public static int GetLayer(KnownLayers layer1, KnownLayers layer2) => GetLayer(layer1) | GetLayer(layer2);
    public static int GetLayer(KnownLayers layer1, KnownLayers layer2, KnownLayers layer3) => GetLayer(layer1, layer2) | GetLayer(layer3);

    public static CastHit Raycast(Vector3 origin, Vector3 direction, float distance, int layer) =>
        Physics.Raycast(origin.XY(), direction.XY(), distance, layer);

    public static CastHit Raycast(Vector3 origin, Vector3 direction, float distance, KnownLayers layer1) =>
        Raycast(origin, direction, distance, GetLayer(layer1));
    public static CastHit Raycast(Vector3 origin, Vector3 direction, float distance, KnownLayers layer1, KnownLayers layer2) =>
        Raycast(origin, direction, distance, GetLayer(layer1, layer2));
    public static CastHit Raycast(Vector3 origin, Vector3 direction, float distance, KnownLayers layer1, KnownLayers layer2,
        KnownLayers layer3) =>
            Raycast(origin, direction, distance, GetLayer(layer1, layer2, layer3));

    /// <summary>Hits rock, units, enemies and anything that reacts to blasts.</summary>
    public static CastHit RaycastPhysicsInteractables(Vector3 origin, Vector3 direction, float distance) =>
        Raycast(origin, direction, distance, PhysicsInteractables);
}
