namespace Blastrix;

/// <summary>The list of all badges, and the newly earned ones that the player has not looked at yet.</summary>
public class DS_BadgeGlobal : DataSet<DS_BadgeGlobal>
{
    /// <summary>Sorted as the badge panel shows them.</summary>
    public ItemRepresentationList? AllBadges;
    /// <summary>The minimized keys of the earned badges that wait for the player to click the notification.</summary>
    [RunTime] public List<string> BadgePointNotificationPendings = [];
    /// <summary>
    /// How many of the pending badges have already been announced. If the player ignores the notification, it reappears on the next return
    /// to the base, but without its sound.
    /// </summary>
    [RunTime] public int AnnouncedCount;

    public bool HasUnannouncedBadge => BadgePointNotificationPendings.Count > AnnouncedCount;

    public ItemKeyProvider? GetBadgeItemKpByMinimizedKey(string minimizedKey) =>
        AllBadges?.OwnItems().FirstOrDefault(badge => badge.MinimizedKey == minimizedKey);
}

/// <summary>Saves which badges the player has earned, and which badges and titles they have seen. Entries are never removed.</summary>
public class DS_BadgeGlobalPersistent : DS_CloudDatabaseSynced
{
    [CloudSyncedVariable] public StringListSyncVar CompletedBadgeMinimizedKeys = new();
    /// <summary>One entry for each boost token that the player has ever received, so the same key can occur several times.</summary>
    [CloudSyncedVariable] public StringListSyncVar CollectedBoostTokenKeys = new();
    [CloudSyncedVariable] public StringListSyncVar SeenBadgeMinimizedKeys = new();
    [CloudSyncedVariable] public StringListSyncVar SeenTitleIndexes = new();

    public event Action<string>? OnBadgeCompleted;
    /// <summary>Raised when a badge is earned, and when a badge or title is marked as seen.</summary>
    public event Action? OnNotificationStateChanged;

    public override string TableName => "Badge";

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        CompletedBadgeMinimizedKeys.onElementAdded += OnCompletedBadgeKeyAdded;
        SeenBadgeMinimizedKeys.onElementAdded += OnNotificationSeenStateChanged;
        SeenTitleIndexes.onElementAdded += OnNotificationSeenStateChanged;
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        CompletedBadgeMinimizedKeys.onElementAdded -= OnCompletedBadgeKeyAdded;
        SeenBadgeMinimizedKeys.onElementAdded -= OnNotificationSeenStateChanged;
        SeenTitleIndexes.onElementAdded -= OnNotificationSeenStateChanged;
    }

    public bool IsBadgeCompleted(string minimizedKey) => CompletedBadgeMinimizedKeys.Contains(minimizedKey);
    public void AddCompletedBadge(string minimizedKey) => AddOnce(CompletedBadgeMinimizedKeys, minimizedKey);

    public void AddCollectedBoostTokens(string itemKey, int count)
    {
        if (count <= 0 || string.IsNullOrEmpty(itemKey)) return;
        for (var i = 0; i < count; i++) CollectedBoostTokenKeys.Add(itemKey);
        SaveData(null);
    }

    public bool IsBadgeSeen(string minimizedKey) => SeenBadgeMinimizedKeys.Contains(minimizedKey);
    public void MarkBadgeSeen(string minimizedKey) => AddOnce(SeenBadgeMinimizedKeys, minimizedKey);

    /// <summary>Index 0 means that the player has no title, so it always counts as seen.</summary>
    public bool IsTitleSeen(int titleIndex) => titleIndex < 1 || SeenTitleIndexes.Contains($"{titleIndex}");

    public void MarkTitleSeen(int titleIndex)
    {
        if (titleIndex >= 0) AddOnce(SeenTitleIndexes, $"{titleIndex}");
    }

    void AddOnce(StringListSyncVar list, string entry)
    {
        if (string.IsNullOrEmpty(entry) || list.Contains(entry)) return;
        list.Add(entry);
        SaveData(null);
    }

    void OnCompletedBadgeKeyAdded(string minimizedKey)
    {
        OnBadgeCompleted?.Invoke(minimizedKey);
        OnNotificationStateChanged?.Invoke();
    }

    void OnNotificationSeenStateChanged(string entry) => OnNotificationStateChanged?.Invoke();
}

public class MNF_BadgeGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BadgeGlobal> _badgeGlobal = new();
    [Authored] DSInstaller<DS_BadgeGlobalPersistent> _badgeGlobalPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _badgeGlobalPersistent.InstallField(actor);
        _badgeGlobal.InstallField(actor);
    }
}
