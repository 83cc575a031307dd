namespace Blastrix;

/// <summary>How often each kind of chest has been opened, by its minimized key.</summary>
public class DS_ChestStatPersistent : DS_CloudSaveFileContent
{
    public Dictionary<string, ChestStat> OpenedChests = [];

    public ChestStat GetOrAddStat(string chestMinimizedKey) =>
        OpenedChests.TryGetValue(chestMinimizedKey, out var stat) ? stat : OpenedChests[chestMinimizedKey] = new();
}

public class ChestStat
{
    public int OpenCount;
}
