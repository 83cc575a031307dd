using static Blastrix.BrixLayersHelper;

namespace Blastrix;

/// <summary>Finds what stops the player's unit in a direction.</summary>
static class ObstacleAhead
{
    /// <summary>A little less than the unit's own radius, so that walls at its sides do not count as being in front of it.</summary>
    public const float Width = 0.27f;

    public static readonly int Solid =
        GetLayer(KnownLayers.ForeGround, KnownLayers.Environment, KnownLayers.BoundWalls)
        | GetLayer(KnownLayers.ExplosionEffected, KnownLayers.Enemy);

    static readonly List<CastHit> _hits = [];

    /// <summary>Returns what the unit would hit first.</summary>
    public static CastHit Find(Vector2 from, Vector2 direction, float distance) =>
        FindAll(from, direction, distance) is [var first, ..] ? first : default;

    /// <summary>Returns what is exactly in front of the unit's centre.</summary>
    public static CastHit FindInMiddle(Vector2 from, Vector2 direction, float distance)
    {
        Physics.Raycast(from, direction, distance, Solid, _hits);
        _hits.RemoveAll(LetsPass);
        return _hits is [var first, ..] ? first : default;
    }

    /// <summary>Returns everything that the unit would hit, the nearest first. The list is reused by the next call.</summary>
    public static List<CastHit> FindAll(Vector2 from, Vector2 direction, float distance)
    {
        Physics.CircleCast(from, Width, direction, distance, Solid, _hits);
        _hits.RemoveAll(LetsPass);
        return _hits;
    }

    // In front of the map's side walls are others without a mark, which only keep the unit inside.
    static bool LetsPass(CastHit hit) => hit.Collider!.GetComponentInParent<Unbreakable>() is { } marked
        ? marked.GetComponentInChildren<IPassable>() is { IsPassable: true }
        : hit.Collider.sceneObject.Layer == (int)KnownLayers.BoundWalls
            || hit.Collider.GetComponentInParent<DestructablePlatform>() is not null;
}
