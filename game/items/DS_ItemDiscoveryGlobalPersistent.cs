namespace Blastrix;

/// <summary>Every item that the player has ever found, on any device.</summary>
public class DS_ItemDiscoveryGlobalPersistent : DS_CloudDatabaseSynced
{
    /// <summary>Minimized keys, in the order of the discoveries.</summary>
    [Authored, CloudSyncedVariable] StringListSyncVar _discoveredItems = new();
    // Every visible piece of ore checks this, so keep a copy of the list as a set.
    HashSet<string>? _lookup;

    public event Action<string>? OnNewItemDiscovered;
    /// <summary>Raised when the whole list is replaced. Arguments: old list, new list.</summary>
    public event Action<List<string>, List<string>>? OnDiscoveredItemsChanged;

    public override string TableName => "DiscoveryAndEvent";

    public bool IsItemDiscovered(ItemKeyProvider item) => (_lookup ??= [.. _discoveredItems.Value]).Contains(item.MinimizedKey);

    /// <summary>Returns true if the item is new. The caller has to save.</summary>
    public bool AddToDiscovered(ItemKeyProvider item)
    {
        if (IsItemDiscovered(item)) return false;
        _lookup = null;
        _discoveredItems.Add(item.MinimizedKey);
        OnNewItemDiscovered?.Invoke(item.MinimizedKey);
        return true;
    }

    public int GetDiscoveredItemCountOfType(ItemRepresentationList list) => list.KeyDictionary.Values.Count(IsItemDiscovered);

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _lookup = null;
        _discoveredItems.onValueChanged += OnListReplaced;
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        _discoveredItems.onValueChanged -= OnListReplaced;
    }

    void OnListReplaced(List<string> old, List<string> now)
    {
        _lookup = null;
        OnDiscoveredItemsChanged?.Invoke(old, now);
    }
}

public class MNF_ItemDiscoveryGlobal : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ItemDiscoveryGlobalPersistent> _mineDiscoveryPersistent = new();

    public override void OnInstallManifestData(IActor? actor) => _mineDiscoveryPersistent.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_mineDiscoveryPersistent];

    public void AddDiscoveryItem(ItemKeyProvider item)
    {
        if (GlobalDataSets.TryGetDataSet<DS_ItemDiscoveryGlobalPersistent>(out var discovery)) discovery.AddToDiscovered(item);
    }
}
