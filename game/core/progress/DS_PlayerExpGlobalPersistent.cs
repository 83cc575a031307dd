namespace Blastrix;

/// <summary>
/// The player's saved level and experience. Errors of listeners are caught, so that a level always gets its reward. Values from the cloud
/// raise no events.
/// </summary>
public class DS_PlayerExpGlobalPersistent : DS_CloudDatabaseSynced
{
    /// <summary>True once the level from an older version's save has been migrated.</summary>
    public bool IsSaveMigrated;
    [Authored, CloudSyncedVariable] IntSyncVar _playerLevel = new();
    [Authored, CloudSyncedVariable] IntSyncVar _expCountInLevel = new();
    [Authored, CloudSyncedVariable] LongSyncVar _totalExpCount = new();
    [Authored, CloudSyncedVariable] IntSyncVar _lastCollectedLevelRewardIndex = new();

    // Each is raised with the old and the new value.
    public event Action<int, int>? OnPlayerLevelChanged;
    public event Action<int, int>? OnExpCountInLevelChanged;
    public event Action<long, long>? OnTotalExpCountChanged;
    public event Action<int, int>? OnLastCollectedLevelRewardIndexChanged;

    public override string TableName => "Common";

    /// <summary>Starts at 0. A change is saved at once.</summary>
    public int PlayerLevel
    {
        get => _playerLevel.Value;
        set
        {
            if (Set(_playerLevel, value, OnPlayerLevelChanged)) SaveIfPersistent();
        }
    }

    public int ExpCountInLevel { get => _expCountInLevel.Value; set => Set(_expCountInLevel, value, OnExpCountInLevelChanged); }
    public long TotalExpCount { get => _totalExpCount.Value; set => Set(_totalExpCount, value, OnTotalExpCountChanged); }

    /// <summary>The highest level that has been collected in the level-up panel. A change is saved at once.</summary>
    public int LastCollectedLevelRewardIndex
    {
        get => _lastCollectedLevelRewardIndex.Value;
        set
        {
            if (Set(_lastCollectedLevelRewardIndex, value, OnLastCollectedLevelRewardIndexChanged)) SaveIfPersistent();
        }
    }

    static bool Set<T>(SyncVar<T> variable, T value, Action<T, T>? changed)
    {
        var old = variable.Value;
        if (EqualityComparer<T>.Default.Equals(old, value)) return false;
        variable.Value = value;
        changed.InvokeSafe(old, value);
        return true;
    }
}
