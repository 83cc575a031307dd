namespace Blastrix;

public interface IIAPProgressiveRewardGlobalService
{
    /// <summary>
    /// Returns whether a pack can be bought or has gifts left. The first call at the required player level starts the time in which the
    /// packs can be bought.
    /// </summary>
    bool IsOfferAvailable();
    DateTime GetOfferEndDate();
    IAPProgressiveRewardData[] IAPProgressiveRewards { get; }
    List<IAPProgressiveRewardData> GetPurchasedIAPProgressiveRewards();
    int GetProgressiveRewardCollectCount(IAPProgressiveRewardData pack);
    /// <summary>Grants the next gift and returns its items, or an empty list if it is not collectable yet.</summary>
    ItemKeyProviderCountPackArray CollectProgressiveReward(IAPProgressiveRewardData pack);
    bool IsProgressiveRewardCollectable(IAPProgressiveRewardData pack);
    bool IsProgressiveRewardPurchased(IAPProgressiveRewardData pack);
    /// <summary>Recalculates the pack's <see cref="IAPProgressiveRewardData.RewardAvailableDates"/>.</summary>
    void SetRewardAvailableDate(IAPProgressiveRewardData pack);
}

/// <summary>Manages the packs that give a reward on each of several days.</summary>
public class APS_IAPProgressiveRewardGlobal : ApplicationMonoService<IIAPProgressiveRewardGlobalService>, IIAPProgressiveRewardGlobalService
{
    static readonly TimeSpan _betweenGifts = TimeSpan.FromDays(1);

    DS_IAPProgressiveRewardGlobal _global = null!;
    DS_IAPProgressiveRewardGlobalPersistent _saved = null!;
    IInventory _inventory = null!;

    protected override IIAPProgressiveRewardGlobalService Service => this;

    public IAPProgressiveRewardData[] IAPProgressiveRewards => _global.IAPProgressiveRewards;

    public override void OnServiceBegin()
    {
        _global = GlobalDataSets.GetDataSet<DS_IAPProgressiveRewardGlobal>();
        _saved = GlobalDataSets.GetDataSet<DS_IAPProgressiveRewardGlobalPersistent>();
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        foreach (var pack in IAPProgressiveRewards)
        {
            if (IsProgressiveRewardPurchased(pack)) _saved.IntroducePurchasedReward(pack.IAPKey);
            SetRewardAvailableDate(pack);
        }
    }

    public override void OnServiceStop() { }

    public bool IsOfferAvailable()
    {
        foreach (var pack in GetPurchasedIAPProgressiveRewards())
        {
            InitializeOfferFirstShownDate();
            _saved.IntroducePurchasedReward(pack.IAPKey);
            if (GetProgressiveRewardCollectCount(pack) < pack.OfferRewardDayCount) return true;
        }
        if (!BlastrixFeatureUnlockLevels.IsIAPProgressiveRewardUnlocked(GlobalServices.GetService<IPlayerExpService>().PlayerLevel))
            return false;
        InitializeOfferFirstShownDate();
        return Clock.LocalTime < GetOfferEndDate();
    }

    public DateTime GetOfferEndDate() =>
        _saved.IAPProgressiveRewardFirstShownDate.Value.AddDays(_global.IAPProgressiveRewardAvailableDayCount);

    public List<IAPProgressiveRewardData> GetPurchasedIAPProgressiveRewards() =>
        [.. IAPProgressiveRewards.Where(IsProgressiveRewardPurchased)];

    public bool IsProgressiveRewardPurchased(IAPProgressiveRewardData pack) => _inventory.GetItemCount(pack.IAPKey.Key) > 0;

    public int GetProgressiveRewardCollectCount(IAPProgressiveRewardData pack) =>
        _saved.IAPProgressiveRewardCollectCounts.TryGetValue(pack.IAPKey.MinimizedKey, out var count) ? count : 0;

    public bool IsProgressiveRewardCollectable(IAPProgressiveRewardData pack) =>
        IsProgressiveRewardPurchased(pack) && GetProgressiveRewardCollectCount(pack) < pack.OfferRewardDayCount
        && Clock.LocalTime >= NextDateOf(pack);

    // The count, the date and the items change within one frame, so they are saved together.
    public ItemKeyProviderCountPackArray CollectProgressiveReward(IAPProgressiveRewardData pack)
    {
        ItemKeyProviderCountPackArray given = [];
        if (!IsProgressiveRewardCollectable(pack)) return given;
        var day = GetProgressiveRewardCollectCount(pack);
        _saved.IAPProgressiveRewardCollectCounts[pack.IAPKey.MinimizedKey] = day + 1;
        _saved.IAPProgressiveRewardCollectableDates[pack.IAPKey.MinimizedKey] = (Clock.LocalTime + _betweenGifts).Ticks;
        foreach (var reward in pack.Rewards[day])
        {
            given.Add(new(reward.ItemKey, reward.Count));
            if (reward.ItemKey.TryGetDataSet<DS_LockedItem>(out var locked) && !locked.IsUnlocked) locked.Lock?.Unlock();
        }
        _inventory.AddItem(given.Select(reward => (reward.ItemKey, reward.Count)), saveImmediately: true);
        SetRewardAvailableDate(pack);
        _saved.SaveData(null);
        return given;
    }

    public void SetRewardAvailableDate(IAPProgressiveRewardData pack)
    {
        var (now, isPurchased) = (Clock.LocalTime, IsProgressiveRewardPurchased(pack));
        var collected = isPurchased ? GetProgressiveRewardCollectCount(pack) : 0;
        var first = isPurchased && NextDateOf(pack) is var next && next > now ? next : now;
        for (var day = 0; day < pack.OfferRewardDayCount; day++)
            pack.RewardAvailableDates[day] = day < collected ? DateTime.MinValue : first.AddDays(day - collected);
    }

    void InitializeOfferFirstShownDate()
    {
        var shown = _saved.IAPProgressiveRewardFirstShownDate;
        if (shown.Value.UnlessAhead(Clock.LocalTime) == DateTime.MinValue) shown.Value = Clock.LocalTime;
    }

    /// <summary>
    /// The next gift is at most a day away. If the saved date is later, the clock has been set back since the last gift. Then the wait
    /// restarts, because it could otherwise last for years.
    /// </summary>
    DateTime NextDateOf(IAPProgressiveRewardData pack)
    {
        if (!_saved.IAPProgressiveRewardCollectableDates.TryGetValue(pack.IAPKey.MinimizedKey, out var ticks)) return DateTime.MinValue;
        var latest = Clock.LocalTime + _betweenGifts;
        if (ticks <= latest.Ticks) return new(ticks);
        _saved.IAPProgressiveRewardCollectableDates[pack.IAPKey.MinimizedKey] = latest.Ticks;
        return latest;
    }
}
