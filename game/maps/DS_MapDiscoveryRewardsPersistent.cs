namespace Blastrix;

/// <summary>Records which rewards of a track have been collected.</summary>
public interface IRewardIndexCollectProvider
{
    List<int> CollectedRewardPointIndexes { get; }
    event Action<int> OnRewardPointCollected;
    void AddCollectedRewardPointIndex(int rewardIndex);
}

/// <summary>The discovery stars of each map whose reward has been collected.</summary>
public class DS_MapDiscoveryRewardsPersistent : DS_CloudDatabaseSynced
{
    public List<MapRewardIndexCollectData> MapRewardCollectDataList = [];

    public override string TableName => "DiscoveryAndEvent";

    /// <summary>Returns the record of the map with this minimized key, and creates it if needed.</summary>
    public IRewardIndexCollectProvider GetOrCreateMapSave(string itemKey)
    {
        if (MapRewardCollectDataList.Find(record => record.MapMinimizedKey == itemKey) is { } known)
        {
            Log.Info("Save found for item key: " + itemKey);
            return known;
        }
        var made = new MapRewardIndexCollectData { MapMinimizedKey = itemKey };
        MapRewardCollectDataList.Add(made);
        DeclareLocalDataIsUpdated();
        made.RegisterToGlobal();
        made.OnRewardPointCollected += SaveMark;
        Log.Info("New save created for item key: " + itemKey);
        return made;
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        foreach (var record in MapRewardCollectDataList)
        {
            Guard.Run(record.RegisterToGlobal);
            record.OnRewardPointCollected += SaveMark;
        }
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        foreach (var record in MapRewardCollectDataList)
        {
            Guard.Run(record.UnRegisterFromGlobal);
            record.OnRewardPointCollected -= SaveMark;
        }
    }

    // Save in the same frame as the reward, or a restart would pay it again.
    void SaveMark(int rewardIndex)
    {
        if (IsPersistent) SaveData(null);
    }
}

/// <summary>One map's record. It has its own field in the player's cloud document.</summary>
public class MapRewardIndexCollectData : SimpleCloudDatabaseSyncedImplementation, IRewardIndexCollectProvider
{
    [Authored] IntListSyncVar _collectedRewardPointIndexes = new();
    public string MapMinimizedKey = "";

    public event Action<int>? OnRewardPointCollected;

    public override string TableName => "DiscoveryAndEvent";
    public override string DataSetNameIdentifier { get => MapMinimizedKey; set => MapMinimizedKey = value; }
    public List<int> CollectedRewardPointIndexes => _collectedRewardPointIndexes.Value;

    public void AddCollectedRewardPointIndex(int rewardIndex)
    {
        if (_collectedRewardPointIndexes.Contains(rewardIndex)) return;
        _collectedRewardPointIndexes.Add(rewardIndex);
        OnRewardPointCollected?.Invoke(rewardIndex);
    }

    protected override IEnumerable<(string Name, ISyncVar Variable)> GetSyncedVariables()
    {
        if (!string.IsNullOrEmpty(MapMinimizedKey))
            yield return ($"{MapMinimizedKey}_{CloudSyncExtension.BeautifyPropertyName(nameof(_collectedRewardPointIndexes))}",
                _collectedRewardPointIndexes);
    }
}
