namespace Blastrix;

/// <summary>Counts treasure bugs and mine bugs.</summary>
public class DS_TreasureBugStatPersistent : DS_CloudSaveFileContent
{
    public int CaughtTreasureBugCount;
    public int SpawnedTreasureBugCount;
    public int UniqueCaughtTreasureBugCount;
    public int UniqueSpawnedTreasureBugCount;
    public int CompletedMineSpawnAreaCount;
    public int KilledMineBugCount;

    public event Action? OnTreasureBugCaughtFirstTime;
    public event Action? OnTreasureBugCaught;
    /// <summary>Raised with the ID of the spawn area.</summary>
    public event Action<string>? OnMineBugSpawnCompleted;

    public void AddCompletedMineSpawnArea(string id)
    {
        CompletedMineSpawnAreaCount++;
        OnMineBugSpawnCompleted?.Invoke(id);
    }

    public void AddCaughtTreasureBug(bool isUnique)
    {
        CaughtTreasureBugCount++;
        OnTreasureBugCaught?.Invoke();
        if (!isUnique) return;
        UniqueCaughtTreasureBugCount++;
        OnTreasureBugCaughtFirstTime?.Invoke();
    }
}
