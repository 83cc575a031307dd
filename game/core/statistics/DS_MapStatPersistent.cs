namespace Blastrix;

/// <summary>The statistics of every map that the player has been on, by its minimized key.</summary>
public class DS_MapStatPersistent : DS_CloudSaveFileContent
{
    public Dictionary<string, MapStatPack> MapStat = [];

    public MapStatPack? ActiveMapStat { get; set; }
    /// <summary>The statistics of the map that was last requested.</summary>
    public MapStatPack? RequestedMapStat { get; set; }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        Repair();
    }

    /// <summary>The download replaces all entries, so look up the selected ones again.</summary>
    public override void OnSaveFileUpdated()
    {
        var (active, requested) = (KeyOf(ActiveMapStat), KeyOf(RequestedMapStat));
        base.OnSaveFileUpdated();
        Repair();
        if (active is not null) ActiveMapStat = GetOrAddStat(active);
        if (requested is not null) RequestedMapStat = GetOrAddStat(requested);
    }

    /// <summary>A new entry is saved at once.</summary>
    public MapStatPack GetOrAddStat(ItemKeyProvider savedMapKey) => GetOrAddStat(savedMapKey.MinimizedKey);

    public bool TryGetMapStat(ItemKeyProvider? mapKey, [NotNullWhen(true)] out MapStatPack? mapStatPack)
    {
        mapStatPack = null;
        if (mapKey is null)
        {
            Log.Error("MapKey is null!");
            return false;
        }
        if (MapStat is null)
        {
            MapStat = [];
            Log.Error("MapStat dictionary was null, initialized new dictionary.");
        }
        return MapStat.TryGetValue(mapKey.MinimizedKey, out mapStatPack);
    }

    public void SaveStats() => SaveData(null);

    void Repair()
    {
        MapStat ??= [];
        foreach (var map in MapStat.Keys.ToArray()) (MapStat[map] ??= new()).MakeSureDictionariesNotNull();
    }

    string? KeyOf(MapStatPack? pack) => MapStat.FirstOrDefault(entry => entry.Value == pack).Key;

    MapStatPack GetOrAddStat(string map)
    {
        if (MapStat.TryGetValue(map, out var pack)) return pack;
        MapStat[map] = pack = new();
        SaveStats();
        return pack;
    }
}
