namespace Blastrix;

/// <summary>Moves a buried object to a free position, if there is one nearby.</summary>
public static class ImportantBuryPositionSetter
{
    const int Directions = 8;
    const float TestRadius = 0.1f;

    static readonly QueryFilter ForeGroundFilter = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    public static Vector2 FindBestPosition(DS_TerrainSpawnedItemPack pack, int index)
    {
        var position = pack.SpawnedItemsSave.Positions[index];
        if (TestPosition(position) == 0) return position;
        for (var i = 0; i < Directions; i++)
        {
            var beside = position + Vector2.UnitX.Rotate(360f / Directions * i);
            if (TestPosition(beside) == 0) return beside;
        }
        return position;
    }

    /// <summary>Returns 1 in rock, 0 in free space.</summary>
    public static int TestPosition(Vector2 position) => Physics.OverlapCircle(position, TestRadius, ForeGroundFilter) is null ? 0 : 1;
}
