/*
 * Finds completed missions and turns them into badges, pocket money, titles and a notification.
 * OnServiceBegin loads the data sets that the other methods read, so it has to run first. Mission
 * completions, tutorial stages, player levels, boost tokens and an optional timer lead to
 * EvaluateBadges, which checks the missions itself instead of using the event's arguments. It
 * passes finished ones to TryUnlockBadge and then lets EvaluateTitles count the result.
 * OnServiceStop undoes the subscriptions.
 */
namespace Blastrix;

/// <summary>
/// Awards badges for completed missions, and titles for the number of badges. Missions that are completed during the first tutorial are
/// awarded after it.
/// </summary>
public class APS_BadgesController : ApplicationMonoService<IBadgesController>, IBadgesController
{
    const string NotificationID = "BadgeUnlocked";

    [Authored] bool _enablePeriodicEvaluation;
    [Authored] float _evaluationIntervalSeconds = 10;
    /// <summary>
    /// Has to be sorted by ascending BadgeCondition, because EvaluateTitles stops at the first
    /// title that is out of reach.
    /// </summary>
    [Authored] List<PlayerTitle> _playerTitles = [];
    [Authored] DSGetter<DS_PointNotifications> _pointNotifications = new();
    /// <summary>The button that shows new badges.</summary>
    [Authored] SceneObject _notificationBlueprint;
    [Authored] EventField<ItemKeyProvider> _badgeUnlockedEvent = new();
    [Authored] ItemKeyProvider _pocketMoney;

    /// <summary>
    /// The missions subscribed to, so that OnServiceStop can unsubscribe from the same ones.
    /// </summary>
    readonly List<ICompleteFirstTimeInforming> _completionHandlers = [];
    DS_BadgeGlobal _badgeGlobal = null!;
    DS_BadgeGlobalPersistent _badgeGlobalPersistent = null!;
    DS_PlayerDBPersistent _playerDBPersistent = null!;
    DS_TutorialPersistent _tutorialPersistent = null!;
    DS_PlayerExpGlobalPersistent _playerExpGlobalPersistent = null!;
    IInventory _inventory = null!;
    PointNotificationRequestArgs? _lastNotificationRequestArgs;
    float _evaluationTimer;

    public event Action<int>? OnTitleUnlocked;

    public IReadOnlyList<PlayerTitle> PlayerTitles => _playerTitles;
    protected override IBadgesController Service => this;
    bool EvaluatesPeriodically => _enablePeriodicEvaluation && _evaluationIntervalSeconds > 0;

    public override void OnServiceBegin()
    {
        _badgeGlobal = DS_BadgeGlobal.GlobalSingle;
        _badgeGlobalPersistent = GlobalDataSets.GetDataSet<DS_BadgeGlobalPersistent>();
        _playerDBPersistent = GlobalDataSets.GetDataSet<DS_PlayerDBPersistent>();
        _tutorialPersistent = GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
        _playerExpGlobalPersistent = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        _pointNotifications.GetDataSet(null);

        _inventory.onItemAdded += OnItemAddedToInventory;
        _tutorialPersistent.onInitialStageChanged += OnInitialStageChanged;
        _playerExpGlobalPersistent.OnPlayerLevelChanged += OnPlayerLevelChanged;
        RegisterBadgeMissions();
        // Missions that were completed before the service began are found here, since the
        // subscriptions report just later completions.
        EvaluateBadges();
        _evaluationTimer = 0;
        if (EvaluatesPeriodically) StaticUpdater.onUpdate += OnUpdate;
    }

    public override void OnServiceStop()
    {
        if (EvaluatesPeriodically) StaticUpdater.onUpdate -= OnUpdate;
        _inventory.onItemAdded -= OnItemAddedToInventory;
        _tutorialPersistent.onInitialStageChanged -= OnInitialStageChanged;
        _playerExpGlobalPersistent.OnPlayerLevelChanged -= OnPlayerLevelChanged;
        foreach (var mission in _completionHandlers) mission.OnCompletedFirstTime -= OnBadgeMissionCompleted;
        _completionHandlers.Clear();
    }

    public bool IsBadgeCompleted(ItemKeyProvider badgeKey) => IsBadgeCompleted(badgeKey.MinimizedKey);
    public bool IsBadgeCompleted(string badgeMinimizedKey) => _badgeGlobalPersistent.IsBadgeCompleted(badgeMinimizedKey);
    public IReadOnlyList<string> GetCompletedBadgeMinimizedKeys() => _badgeGlobalPersistent.CompletedBadgeMinimizedKeys.Value;

    public string? GetSelectedBadgeId() => _playerDBPersistent.SelectedBadgeId.Value;
    public void SetSelectedBadgeId(string badgeMinimizedKey) => _playerDBPersistent.SelectedBadgeId.Value = badgeMinimizedKey;
    public int GetSelectedTitleIndex() => _playerDBPersistent.SelectedTitleIndex.Value;
    public void SetSelectedTitleIndex(int index) => _playerDBPersistent.SelectedTitleIndex.Value = index;
    public int GetCurrentTitleIndex() => _playerDBPersistent.CurrentTitleIndex.Value;
    public void SetCurrentTitleIndex(int index) => _playerDBPersistent.CurrentTitleIndex.Value = index;

    public bool CanUnlockBadgesAndTitles() => _tutorialPersistent.InitialStage == InitialTutorialStage.Completed;

    /// <summary>
    /// Forgetting the request lets the next badge create a new one. The list of pending badges is
    /// left as it is.
    /// </summary>
    public void RemoveBadgePointNotifications()
    {
        if (_lastNotificationRequestArgs is not null)
            _pointNotifications.Required.TryRemoveNotification(_lastNotificationRequestArgs.RequestID);
        _lastNotificationRequestArgs = null;
    }

    /// <summary>
    /// Can be repeated at will, because TryUnlockBadge rejects earned badges. Titles come last, so
    /// that badges earned in this pass count towards them.
    /// </summary>
    public void EvaluateBadges()
    {
        if (!CanUnlockBadgesAndTitles()) return;
        foreach (var badge in _badgeGlobal.AllBadges?.OwnItems() ?? [])
            if (badge.GetDataSet<DS_Badge>().Mission?.IsCompleted() == true) TryUnlockBadge(badge);
        EvaluateTitles();
    }

    public void EvaluateTitles()
    {
        if (_playerTitles.Count == 0 || !CanUnlockBadgesAndTitles()) return;
        var badges = _badgeGlobalPersistent.CompletedBadgeMinimizedKeys.Count;
        // With conditions 0, 3 and 10, 5 badges pass two titles, which gives index 1. If even the
        // first is out of reach, the result is -1.
        var reached = _playerTitles.TakeWhile(title => badges >= title.BadgeCondition).Count() - 1;
        // A lower result does not take a title away. A jump over several titles raises one event,
        // with the highest index, and replaces the player's selection.
        if (reached > GetCurrentTitleIndex())
        {
            SetCurrentTitleIndex(reached);
            SetSelectedTitleIndex(reached);
            OnTitleUnlocked?.Invoke(reached);
        }
        // After a download, the selected title may be one that the player has not reached.
        if (GetSelectedTitleIndex() > GetCurrentTitleIndex()) SetSelectedTitleIndex(GetCurrentTitleIndex());
    }

    void RegisterBadgeMissions()
    {
        _completionHandlers.Clear();
        foreach (var badge in _badgeGlobal.AllBadges?.OwnItems() ?? [])
        {
            // Missions without this event are still found whenever EvaluateBadges runs.
            if (badge.GetDataSet<DS_Badge>().Mission is not ICompleteFirstTimeInforming mission) continue;
            mission.OnCompletedFirstTime += OnBadgeMissionCompleted;
            _completionHandlers.Add(mission);
        }
    }

    /// <summary>
    /// Does not check the mission, which is up to the caller, and does not update the titles, so
    /// EvaluateTitles has to follow. Returns false for an empty key, before the tutorial is
    /// completed, and for a badge that is already earned.
    /// </summary>
    internal bool TryUnlockBadge(ItemKeyProvider badge)
    {
        var key = badge.MinimizedKey;
        if (string.IsNullOrEmpty(key) || !CanUnlockBadgesAndTitles() || IsBadgeCompleted(key)) return false;
        // Recorded before the reward and the event, so that an evaluation that they set off finds
        // the badge completed and does not pay twice.
        _badgeGlobalPersistent.AddCompletedBadge(key);
        SetSelectedBadgeId(key); // other players see the latest one
        if (badge.GetDataSet<DS_Badge>().PocketMoney is > 0 and var cents)
            DefaultPlayerInventory.AddItem(_pocketMoney, cents, saveImmediately: true);
        AddBadgePointNotification(key);
        _badgeUnlockedEvent.Raise(null, badge);
        return true;
    }

    /// <summary>There is a single notice for all new badges.</summary>
    void AddBadgePointNotification(string minimizedKey)
    {
        var pending = _badgeGlobal.BadgePointNotificationPendings;
        if (pending.Contains(minimizedKey)) return;
        pending.Add(minimizedKey);
        // Kept and reused, because RemoveBadgePointNotifications needs its RequestID.
        _lastNotificationRequestArgs ??= new(NotificationID, _notificationBlueprint);
        _pointNotifications.Required.TryAddNotification(_lastNotificationRequestArgs);
    }

    // Some missions report the item that completed them instead of the badge.
    void OnBadgeMissionCompleted(string itemKey) => EvaluateBadges();
    /// <summary>
    /// EvaluateBadges reads the stage itself, so a change to a stage other than Completed awards
    /// nothing.
    /// </summary>
    void OnInitialStageChanged(InitialTutorialStage old, InitialTutorialStage now) => EvaluateBadges();
    void OnPlayerLevelChanged(int old, int now) => EvaluateBadges();

    void OnItemAddedToInventory(string itemKey, int addedCount)
    {
        // Removals do not count, so the tokens add up to what was received, not to the current
        // stock.
        if (addedCount <= 0 || !HInventoryExtensions.TryGetItemKeyProviderFromItemKey(itemKey, out var item)) return;
        if (!item.TryGetDataSet<DS_BoostTokenItem>(out _)) return;
        // Stored first, so that the evaluation works with the new total. This also happens during
        // the tutorial, when badges are held back.
        _badgeGlobalPersistent.AddCollectedBoostTokens(item.MinimizedKey, addedCount);
        EvaluateBadges();
    }

    void OnUpdate()
    {
        _evaluationTimer += Clock.Delta;
        if (_evaluationTimer < _evaluationIntervalSeconds) return;
        // The excess is dropped: with an interval of 10, a timer of 10.02 restarts at 0.
        _evaluationTimer = 0;
        EvaluateBadges();
    }
}
