/*
 * Takes experience in AddExp and, when the requirement of the current level is met, starts
 * LevelUp, which raises one level after another through RaiseLevel. CollectLevelUpRewards later
 * sums and pays the levels since LastCollectedLevelRewardIndex and shows them. Both paths read and
 * write the same persistent data, which OnServiceBegin has to load before the other members are
 * used. Levels count from 0.
 */
namespace Blastrix;

/// <summary>
/// Converts experience to levels. Each level's reward is paid twice on purpose: when the level is reached, and when it is collected in the
/// level-up panel. Each payment is saved in the same frame as the progress that it belongs to.
/// </summary>
public class APS_PlayerExp : ApplicationMonoService<IPlayerExpService>, IPlayerExpService
{
    [Authored] AsyncEventField<PlayerLevelChangedArgs> _onLevelChangedAsync = new();
    [Authored] AsyncEventField<ItemKeyProvider> _showItemUnlocked = new();
    [Authored] AsyncEventField<ItemObtainShowRequest> _showObtainedItems = new();
    DS_PlayerExpGlobalPersistent _playerExpGlobalPersistent = null!;
    DS_PlayerExpGlobal _playerExpGlobal = null!;
    IInventory _inventory = null!;
    /// <summary>Null unless the level-up loop is running.</summary>
    CancellationTokenSource? _levelUpToken;

    public event Action<(List<ItemKeyProvider> UnlockedItems, Dictionary<ItemKeyProvider, int> Rewards)>? OnLevelUpRewardsCollected;
    public event Action<int, int>? OnLevelChanged;
    public event Action<int>? OnExpGained;
    public event Action<int, int>? OnExpCountInLevelChanged;

    public int PlayerLevel => _playerExpGlobalPersistent.PlayerLevel;
    public long TotalExpCount => _playerExpGlobalPersistent.TotalExpCount;
    public int TotalExpRequirementToNextLevel => _playerExpGlobal.GetRequiredExp(PlayerLevel);
    public bool IsCollectingLevelUpRewards { get; private set; }
    protected override IPlayerExpService Service => this;

    public int ExpCountInLevel
    {
        get => _playerExpGlobalPersistent.ExpCountInLevel;
        private set
        {
            var old = ExpCountInLevel;
            if (old == value) return;
            _playerExpGlobalPersistent.ExpCountInLevel = value;
            OnExpCountInLevelChanged.InvokeSafe(old, value);
        }
    }

    public override void OnServiceBegin()
    {
        _playerExpGlobal = DS_PlayerExpGlobal.GlobalSingle;
        _playerExpGlobalPersistent = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
    }

    public override void OnServiceStop()
    {
        _levelUpToken = _levelUpToken.CancelAndDispose();
        IsCollectingLevelUpRewards = false;
    }

    public (List<ItemKeyProvider>? UnlockedItems, Dictionary<ItemKeyProvider, int> Rewards) GetLevelUpRewards(int level) =>
        (_playerExpGlobal.LevelUpUnlockedItems.GetValueOrDefault(level), _playerExpGlobal.LevelRewardData.GetRewardItemsByLevel(level));

    public bool IsAnyLevelUpRewardAvailable() => _playerExpGlobalPersistent.LastCollectedLevelRewardIndex < PlayerLevel;
    public int GetPlayerLevelBasedCoinCount() => _playerExpGlobal.PlayerLevelBaseCurrencyCurve.Evaluate(PlayerLevel).RoundToInt();

    public void AddExp(int exp)
    {
        // Blocked experience is dropped, also from the total, not kept for later.
        if (_playerExpGlobal.IsExpGainBlocked) return;
        _playerExpGlobalPersistent.TotalExpCount += exp;
        OnExpGained.InvokeSafe(exp);
        // Added as long, because the int sum could overflow: 2,147,483,000 + 1,000 is cut to
        // 2,147,483,647 instead of turning negative. A negative exp lowers the count to 0 at most.
        ExpCountInLevel = (int)Math.Clamp((long)ExpCountInLevel + exp, 0, int.MaxValue);
        // A running loop checks the experience again after each level, so it picks up this gain
        // without a second loop. LevelUp runs up to its first await inside this call, so the first
        // level is reached before AddExp returns.
        if (_levelUpToken is null && ExpCountInLevel >= TotalExpRequirementToNextLevel) LevelUp().Forget(this);
    }

    /// <summary>Processes one level at a time, and waits for its listeners before the next.</summary>
    async Task LevelUp()
    {
        var source = _levelUpToken = new();
        var token = source.Token;
        try
        {
            // Example: 250 experience with requirements of 100 and then 120 gives two levels, with
            // 150 left after the first and 30 after the second.
            while (ExpCountInLevel >= TotalExpRequirementToNextLevel)
            {
                // RaiseLevel runs as an argument, so the level is raised and paid before this
                // event starts.
                _onLevelChangedAsync.TryStartSequencedEvent(null, null, RaiseLevel());
                do await Wait.Frame.For(token);
                while (_onLevelChangedAsync.IsOperating(null));
            }
        }
        finally
        {
            // OnServiceStop may have ended this loop and a new one may have started since; the
            // check keeps this one from cancelling its successor.
            if (_levelUpToken == source) _levelUpToken = source.CancelAndDispose();
        }
    }

    PlayerLevelChangedArgs RaiseLevel()
    {
        var level = PlayerLevel + 1;
        // Has to come before PlayerLevel changes, because the requirement is read for the current
        // level.
        ExpCountInLevel -= TotalExpRequirementToNextLevel;
        _playerExpGlobalPersistent.PlayerLevel = level;
        OnLevelChanged.InvokeSafe(level - 1, level);

        var (unlocked, rewards) = GetLevelUpRewards(level);
        Pay(rewards);
        return new(level - 1, level, rewards, unlocked);
    }

    public async Task CollectLevelUpRewards()
    {
        if (IsCollectingLevelUpRewards) return;
        var last = _playerExpGlobalPersistent.LastCollectedLevelRewardIndex;
        if (last >= PlayerLevel)
        {
            Log.Warning($"No level up rewards to collect. Last collected level: {last}, Current level: {PlayerLevel}");
            return;
        }

        // With 2 as the last collected level and a PlayerLevel of 5, levels 3 to 5 are summed.
        var (unlocked, totals) = SumRewards(last + 1, PlayerLevel);
        IsCollectingLevelUpRewards = true;
        try
        {
            // Set before the wait in Show. A level reached meanwhile stays above this index and is
            // left for the next collection.
            _playerExpGlobalPersistent.LastCollectedLevelRewardIndex = PlayerLevel;
            Pay(totals);
            await Show(unlocked, totals);
        }
        finally
        {
            // Also reset if showing fails. It precedes the event, so that a listener can start
            // another collection.
            IsCollectingLevelUpRewards = false;
        }
        OnLevelUpRewardsCollected.InvokeSafe((unlocked, totals));
    }

    (List<ItemKeyProvider>, Dictionary<ItemKeyProvider, int>) SumRewards(int firstLevel, int lastLevel)
    {
        List<ItemKeyProvider> allUnlocked = [];
        Dictionary<ItemKeyProvider, int> totals = [];
        for (var level = firstLevel; level <= lastLevel; level++)
        {
            var (unlocked, rewards) = GetLevelUpRewards(level);
            allUnlocked.AddRange(unlocked ?? []);
            foreach (var (item, count) in rewards) totals[item] = totals.GetValueOrDefault(item) + count;
        }
        return (allUnlocked, totals);
    }

    void Pay(Dictionary<ItemKeyProvider, int> rewards) =>
        _inventory.AddItem(rewards.Select(reward => (reward.Key, reward.Value)), saveImmediately: true);

    async Task Show(List<ItemKeyProvider> unlocked, Dictionary<ItemKeyProvider, int> rewards)
    {
        // Only the last unlocked item is presented, which belongs to the highest level with
        // unlocks.
        if (unlocked is [.., var newest])
        {
            _showItemUnlocked.TryStartSequencedEvent(null, null, newest);
            await Wait.Until(() => !_showItemUnlocked.IsOperating(null));
        }
        if (rewards.Count == 0) return;

        var isShown = false;
        // The wait below ends when the queue invokes this callback.
        _showObtainedItems.Enqueue(new ItemKeyProviderCountPackArray(rewards), () => isShown = true);
        await Wait.Until(() => isShown);
    }
}
