/*
 * Keeps two sets of content IDs per map, the discovered and the selected ones, and passes them to
 * the base class for saving. Lookups and changes use the active map's set, found by its minimized
 * key, and have no effect without an active map; only IsItemDiscovered can also search all maps.
 * Changed selections raise an event and save at once, while discoveries only set the change flag
 * and wait for the next save. SaveData writes nothing unless that flag is set.
 */
namespace Blastrix;

/// <summary>The minimap contents that the player has discovered or marked, by the minimized key of their map.</summary>
public class DS_MiniMapGlobalPersistent : DS_CloudSaveFileContent, ISaveSnapshot
{
    public Dictionary<string, HashSet<string>> DiscoveredMinimapContentsPerMap = [];
    public Dictionary<string, HashSet<string>> SelectedNavigationContentIdsPerMap = [];
    DS_MapLoad? _mapLoad;
    bool _hasChanged;

    /// <summary>Arguments: the map's minimized key, the content ID.</summary>
    public event Action<string, string>? OnNavigationContentSelected, OnNavigationContentDeselected;
    public event Action<string>? OnNavigationContentSelectionCleared;

    public static DS_MiniMapGlobalPersistent GlobalSingle => DataSetRegistry<DS_MiniMapGlobalPersistent>.GetGlobalData();

    /// <summary>
    /// The map data set is looked up until it is found and then kept, so an early call without it
    /// returns null and a later one can still succeed.
    /// </summary>
    public ItemKeyProvider? ActiveMap => _mapLoad is not null || GlobalDataSets.TryGetDataSet(out _mapLoad) ? _mapLoad.ActiveMap : null;

    public bool IsItemDiscovered(string key, bool considerAnyMap) => considerAnyMap
        ? DiscoveredMinimapContentsPerMap.Values.Any(discovered => discovered.Contains(key))
        : OfActiveMap(DiscoveredMinimapContentsPerMap)?.Contains(key) == true;

    /// <summary>Returns true if the key is new for the active map. It is saved with the next save.</summary>
    public bool AddDiscoveredItem(string key)
    {
        if (ActiveMap is not { } map) return false;
        // The map's set is created on its first discovery. Adding a key that is already there
        // returns false and leaves the change flag as it was.
        var discovered = OfActiveMap(DiscoveredMinimapContentsPerMap) ?? (DiscoveredMinimapContentsPerMap[map.MinimizedKey] = []);
        var isNews = discovered.Add(key);
        _hasChanged |= isNews;
        return isNews;
    }

    /// <summary>
    /// The |= operator evaluates its right side even if the flag is already true, so the removal
    /// still runs; a short-circuiting || would skip it while a change is pending.
    /// </summary>
    public void RemoveDiscoveredItem(string key) => _hasChanged |= OfActiveMap(DiscoveredMinimapContentsPerMap)?.Remove(key) == true;

    /// <summary>Returns the set itself, not a copy; null if no map is active.</summary>
    public HashSet<string>? GetSelectedNavigationContentsForActiveMap()
    {
        if (ActiveMap is not { } map) return null;
        if (OfActiveMap(SelectedNavigationContentIdsPerMap) is { } selected) return selected;
        // The new set is stored before it is returned, so what the caller adds to it ends up in
        // the saved dictionary.
        selected = SelectedNavigationContentIdsPerMap[map.MinimizedKey] = [];
        Save();
        return selected;
    }

    public bool AddSelectedNavigationContent(string? contentId)
    {
        if (string.IsNullOrEmpty(contentId) || GetSelectedNavigationContentsForActiveMap()?.Add(contentId) != true) return false;
        // The Add above succeeded, so a map is active and ActiveMap is not null here. A duplicate
        // ID has already returned false, without event or save.
        OnNavigationContentSelected?.Invoke(ActiveMap!.MinimizedKey, contentId);
        Save();
        return true;
    }

    public bool RemoveSelectedNavigationContent(string? contentId)
    {
        if (string.IsNullOrEmpty(contentId) || OfActiveMap(SelectedNavigationContentIdsPerMap)?.Remove(contentId) != true) return false;
        OnNavigationContentDeselected?.Invoke(ActiveMap!.MinimizedKey, contentId);
        Save();
        return true;
    }

    public void ClearSelectedNavigationContents()
    {
        if (OfActiveMap(SelectedNavigationContentIdsPerMap) is not { Count: > 0 } selected) return;
        selected.Clear();
        OnNavigationContentSelectionCleared?.Invoke(ActiveMap!.MinimizedKey);
        Save();
    }

    /// <summary>Also call it after changing the sets directly.</summary>
    public void Save()
    {
        _hasChanged = true;
        SaveData(null);
    }

    /// <summary>Only saves after a change, because there can be thousands of discoveries.</summary>
    public override void SaveData(string? category)
    {
        if (!_hasChanged) return;
        _hasChanged = false;
        base.SaveData(category);
    }

    public object TakeSnapshot()
    {
        // MemberwiseClone copies only the references to the dictionaries, so both are replaced by
        // copies with new sets; otherwise later discoveries would show up in the snapshot.
        var snapshot = (DS_MiniMapGlobalPersistent)MemberwiseClone();
        (snapshot.DiscoveredMinimapContentsPerMap, snapshot.SelectedNavigationContentIdsPerMap) =
            (Copy(DiscoveredMinimapContentsPerMap), Copy(SelectedNavigationContentIdsPerMap));
        return snapshot;

        static Dictionary<string, HashSet<string>> Copy(Dictionary<string, HashSet<string>> perMap) =>
            perMap.ToDictionary(map => map.Key, map => new HashSet<string>(map.Value));
    }

    HashSet<string>? OfActiveMap(Dictionary<string, HashSet<string>> perMap) =>
        ActiveMap is { } map ? perMap.GetValueOrDefault(map.MinimizedKey) : null;
}

public class MNF_MiniMapMapGlobalPersistent : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_MiniMapGlobalPersistent> _miniMapGlobal = new();

    public override void OnInstallManifestData(IActor? actor) => _miniMapGlobal.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_miniMapGlobal];
}
