namespace Blastrix;

/// <summary>One chapter of the discovery book: its items, the reward for each of them, and the rewards along its progress bar.</summary>
public class DS_DiscoveryEventGlobal : DataSet
{
    const int RewardStep = 5;

    /// <summary>Collected rewards are saved by an item's position in this list: append, never reorder.</summary>
    public ItemRepresentationList IncludedItems;
    /// <summary>Spread evenly along the progress. The last one needs every item.</summary>
    public List<ItemKeyProviderCountPackArray> RewardPoints = [];
    /// <summary>The reward for discovering an item, by the item's index.</summary>
    public AnimationCurve SingularDiscoveryRewardCountCurve = new();
    public ItemKeyProvider SingularDiscoveryRewardKey;

    public int ItemCount => IncludedItems.Pairs.Count;
    public int DiscoveredCount => Discovery.GetDiscoveredItemCountOfType(IncludedItems);
    /// <summary>The highest reward point reached, or -1. A chapter without items has none.</summary>
    public int ReachedPointIndex => ItemCount == 0 ? -1 : GetRewardPointIndex(DiscoveredCount);
    public bool HasCollectableRewards => GetCollectableItems() is var (points, items) && points.Count + items.Count > 0;

    static DS_ItemDiscoveryGlobalPersistent Discovery => GlobalDataSets.GetDataSet<DS_ItemDiscoveryGlobalPersistent>();

    DS_DiscoveryEventGlobalPersistent Collected => InstallType == DataSetInstallType.Single
        ? DataSetRegistry<DS_DiscoveryEventGlobalPersistent>.GetGlobalData()
        : DataSetRegistry<DS_DiscoveryEventGlobalPersistent>.GetGlobalData(Key!);

    public int GetRewardPointIndex(int discoveredItemCount) => discoveredItemCount >= ItemCount
        ? RewardPoints.Count - 1
        : (int)(discoveredItemCount / ((float)ItemCount / RewardPoints.Count)) - 1;

    /// <summary>Returns the indexes of the reward points and the items whose rewards can be collected now.</summary>
    public (List<int> Points, List<int> Items) GetCollectableItems()
    {
        var points = Enumerable.Range(0, ReachedPointIndex + 1).Except(Collected.CollectedRewardPointIndexes);
        var found = Enumerable.Range(0, ItemCount).Where(index => Discovery.IsItemDiscovered(IncludedItems.Pairs[index].KeyProvider!));
        return ([.. points], [.. found.Except(Collected.CollectedItemRewardIndexes)]);
    }

    public int GetSingularRewardCount(int index) => SingularDiscoveryRewardCountCurve.Evaluate(index).RoundToInt(RewardStep);
}

/// <summary>The collected rewards of one chapter. The caller saves after adding an index.</summary>
public class DS_DiscoveryEventGlobalPersistent : DS_CloudDatabaseSynced, IRewardIndexCollectProvider
{
    [Authored] IntListSyncVar _collectedRewardPointIndexes = new();
    [Authored] IntListSyncVar _collectedItemRewardIndexes = new();

    public event Action<int>? OnRewardPointCollected;
    public event Action<int>? OnSingularRewardCollected;

    public override string TableName => "DiscoveryAndEvent";
    public List<int> CollectedRewardPointIndexes => _collectedRewardPointIndexes.Value;
    public List<int> CollectedItemRewardIndexes => _collectedItemRewardIndexes.Value;

    public void AddCollectedRewardPointIndex(int index) => Record(_collectedRewardPointIndexes, index, OnRewardPointCollected);
    public void AddCollectedItemRewardIndex(int index) => Record(_collectedItemRewardIndexes, index, OnSingularRewardCollected);

    // All chapters share one table, so their fields carry the chapter's key.
    protected override IEnumerable<(string Name, ISyncVar Variable)> GetSyncedVariables()
    {
        var prefix = InstallType == DataSetInstallType.Key ? Key : "Single";
        yield return ($"{prefix}_{nameof(CollectedRewardPointIndexes)}", _collectedRewardPointIndexes);
        yield return ($"{prefix}_{nameof(CollectedItemRewardIndexes)}", _collectedItemRewardIndexes);
    }

    static void Record(IntListSyncVar collected, int index, Action<int>? onCollected)
    {
        if (collected.Contains(index)) return;
        collected.Add(index);
        onCollected?.Invoke(index);
    }
}

public class MNF_DiscoveryEventGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_DiscoveryEventGlobal> _discoveryEventGlobalData = new();
    [Authored] DSInstaller<DS_DiscoveryEventGlobalPersistent> _discoveryEventGlobalPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _discoveryEventGlobalData.InstallField(actor);
        _discoveryEventGlobalPersistent.InstallField(actor);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() =>
        [_discoveryEventGlobalData, _discoveryEventGlobalPersistent];

    /// <summary>For development: discovers the next items of the chapter.</summary>
    public void TestDiscover(int discoverCount)
    {
        var discovery = GlobalDataSets.GetDataSet<DS_ItemDiscoveryGlobalPersistent>();
        var items = _discoveryEventGlobalData.DataSet!.IncludedItems.KeyDictionary.Values;
        foreach (var item in items.Where(item => !discovery.IsItemDiscovered(item)).Take(discoverCount)) discovery.AddToDiscovered(item);
    }
}
