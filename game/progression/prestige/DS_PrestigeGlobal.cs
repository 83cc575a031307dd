namespace Blastrix;

/// <summary>The unlock condition of the prestige reset, and its events.</summary>
public class DS_PrestigeGlobal : DataSet<DS_PrestigeGlobal>
{
    [RunTime] public Action? OnPrestigeRequested;
    [RunTime] public Action? OnPrestigeDeclined;
    /// <summary>Called with the map when its reset has been recorded.</summary>
    [RunTime] public Action<ItemKeyProvider>? OnPrestigeEnded;
    public ItemKeyProvider PrestigeUnlockedMissionKey;
}

/// <summary>The number of resets and the last reset of each map, by minimized key.</summary>
public class DS_PrestigeGlobalPersistent : DS_CloudDatabaseSynced
{
    [CloudSyncedVariable] public SyncedDictionaryVar<string, int> MapPrestigeLevels = new();
    /// <summary>In UTC ticks.</summary>
    [CloudSyncedVariable] public SyncedDictionaryVar<string, long> LastPrestigeTime = new();
    [CloudSyncedVariable] public BoolSyncVar IsPrestigeResetPopupShown = new();
    /// <summary>For development: makes the reset available without its mission.</summary>
    public bool PrestigeResetForcedToUnlock;

    /// <summary>Raised with the map and its new level.</summary>
    public event Action<ItemKeyProvider, int>? onMapPrestigeLevelChanged;

    public override string TableName => "Environment";

    public int GetMapPrestigeLevel(ItemKeyProvider mapKey) => MapPrestigeLevels.TryGetValue(mapKey.MinimizedKey, out var level) ? level : 0;

    public void SetMapPrestigeLevel(ItemKeyProvider mapKey, int prestigeLevel)
    {
        if (prestigeLevel == GetMapPrestigeLevel(mapKey)) return;
        MapPrestigeLevels[mapKey.MinimizedKey] = prestigeLevel;
        onMapPrestigeLevelChanged?.Invoke(mapKey, prestigeLevel);
    }

    /// <summary>Returns the minimum date if the map was never reset.</summary>
    public DateTime GetLastPrestigeTime(ItemKeyProvider mapKey) =>
        LastPrestigeTime.TryGetValue(mapKey.MinimizedKey, out var ticks) ? new(ticks, DateTimeKind.Utc) : DateTime.MinValue;

    public void SetLastPrestigeTime(ItemKeyProvider mapKey, DateTime prestigeTime) =>
        LastPrestigeTime[mapKey.MinimizedKey] = prestigeTime.Ticks;

    public void ReportPrestigeReset(ItemKeyProvider mapKey)
    {
        SetMapPrestigeLevel(mapKey, GetMapPrestigeLevel(mapKey) + 1);
        SetLastPrestigeTime(mapKey, Clock.UtcTime);
        SaveData(null);
    }
}

public class MNF_PrestigeGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_PrestigeGlobal> _prestige = new();
    [Authored] DSInstaller<DS_PrestigeGlobalPersistent> _prestigePersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _prestige.InstallField(actor);
        _prestigePersistent.InstallField(actor);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_prestige, _prestigePersistent];
}
