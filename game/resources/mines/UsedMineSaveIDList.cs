namespace Blastrix;

/// <summary>The placement IDs that are in use. It includes those of deleted placements, because old saves may still contain them.</summary>
[Toolkit]
public class UsedMineSaveIDList : DataAsset
{
    public List<int> UsedIDList = [];

    /// <summary>Returns the lowest free ID without reserving it.</summary>
    public int GetNewID(List<ITerrainSpawnedItemPlacement> placements)
    {
        var id = 0;
        while (UsedIDList.Contains(id)) id++;
        return id;
    }
}
