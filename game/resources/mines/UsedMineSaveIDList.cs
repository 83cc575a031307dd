namespace Blastrix;

/// <summary>Remembers which placement numbers are given away, those of deleted placements too: old saves may still name them.</summary>
public class UsedMineSaveIDList : DataAsset
{
    public List<int> UsedIDList = [];

    /// <summary>The lowest free number. It is not given away by asking.</summary>
    public int GetNewID(List<ITerrainSpawnedItemPlacement> placements)
    {
        var id = 0;
        while (UsedIDList.Contains(id)) id++;
        return id;
    }
}
