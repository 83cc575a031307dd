namespace Blastrix;

/// <summary>Handles rewarded boosts: pays for them with a ticket or an ad, and updates the cooldown flag of each placement.</summary>
public class APS_BlastrixAds : ApplicationMonoService<IBlastrixAdsService>, IBlastrixAdsService
{
    // Real time, because cooldowns continue while a panel pauses the game.
    static readonly Wait CooldownPoll = Wait.RealSeconds(1);

    [Authored] DSGetter<IVideoAdHandlingData> _rvDataset = new();
    [Authored] EventField<AdEventArgs> _rvReceivedRewardSignal = new();
    [Authored] EventField<ItemPurchaseArgs> _itemPurchased = new();
    readonly Dictionary<RewardedBoostData, Routine?> _cooldownRoutines = [];
    DS_BlastrixCurrencyProvider _currencyProvider = null!;
    DS_BlastrixAds _blastrixAds = null!;
    DS_TutorialPersistent _tutorialPersistent = null!;
    IInventory _inventory = null!;
    Routine? _rewardedAdAvailableRoutine;
    /// <summary>The frame in which a ticket was last used for a purchase.</summary>
    int _ticketUsedIn = -1;

    public RewardedBoostData[] RewardedBoosts => _blastrixAds.RewardedBoosts;
    public bool HasRemoveAdsTicket => _inventory.GetItemCount(Ticket) > 0;
    public bool IsRewardedVideoAvailable => _rvDataset.Required.IsReady;
    public bool IsRewardedAvailable
    {
        get => DS_BlastrixAds.IsRewardedBoostAvailable;
        set => DS_BlastrixAds.IsRewardedBoostAvailable = value;
    }

    protected override IBlastrixAdsService Service => this;
    ItemKeyProvider Ticket => _currencyProvider.Ticket_RewardedVideo;

    public override void OnServiceBegin()
    {
        _currencyProvider = DS_BlastrixCurrencyProvider.GlobalSingle;
        _blastrixAds = DS_BlastrixAds.GlobalSingle;
        _tutorialPersistent = GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        _rvDataset.GetDataSet(null);
        Log.Info("Blastrix Ads Service Started, Initial Stage: " + _tutorialPersistent.InitialStage);

        if (_tutorialPersistent.InitialStage == InitialTutorialStage.Completed) AllowBoosts(WatchCooldown);
        else
        {
            BlockBoosts();
            _tutorialPersistent.onInitialStageChanged += OnTutorialStageChanged;
        }
        WatchAvailability();
        _itemPurchased.Register(null, OnItemPurchased);
    }

    public override void OnServiceStop()
    {
        _rvReceivedRewardSignal.Unregister(null, OnRewardReceived);
        _itemPurchased.Unregister(null, OnItemPurchased);
        _tutorialPersistent.onInitialStageChanged -= OnTutorialStageChanged;
        StopAllRoutines();
        BlockBoosts();
        IsRewardedAvailable = false;
    }

    public RewardedBoostData? GetRewardedBoostData(RewardedPlacementType placement) => _blastrixAds.GetRewardedBoostData(placement);
    public bool IsRewardedBoostAllowed(RewardedPlacementType placement) =>
        GetRewardedBoostData(placement) is { IsRewardedBoostAllowed: true };
    public float GetRemainingRewardedBoostCooldown(RewardedPlacementType placement) =>
        GetRemainingRewardedBoostCooldown(GetRewardedBoostData(placement));
    public float GetRemainingRewardedBoostCooldown(RewardedBoostData? boost) => boost?.GetRemainingCooldown() ?? 0;

    public void TryUseRewardedBoost(RewardedPlacementType placement, OnRewardedBoostFinished? onAdFinished)
    {
        if (!HasRemoveAdsTicket || !IsRewardedBoostAllowed(placement)) TryShowRewardedAd(placement, onAdFinished);
        else if (GlobalServices.TryGetService<IBlastrixOverlayUIItemAnimation>(out var overlay))
            overlay.PlayItemConsumeAnimation(Ticket, Pay);
        else Pay();

        // Take the ticket after its animation, in the same frame as the reward, so that both are saved together.
        void Pay()
        {
            var isPaid = TryConsumeRemoveAdsTicket(placement);
            onAdFinished?.Invoke(isPaid, isPaid);
        }
    }

    public void TryShowRewardedAd(RewardedPlacementType placement, OnRewardedBoostFinished? onAdFinished)
    {
        if (!IsRewardedVideoAvailable || !IsRewardedBoostAllowed(placement)) onAdFinished?.Invoke(false, false);
        else EnRewardedVideoProvider.TryShowRewarded(placement.ToString(), isRewarded => onAdFinished?.Invoke(isRewarded, false));
    }

    public bool TryConsumeRemoveAdsTicket(RewardedPlacementType placement)
    {
        if (!HasRemoveAdsTicket || GetRewardedBoostData(placement) is not { IsRewardedBoostAllowed: true } boost) return false;
        _inventory.RemoveItem(Ticket, 1, saveImmediately: true);
        if (placement == RewardedPlacementType.Purchase) _ticketUsedIn = Clock.Frame;
        RefreshCooldown(boost);
        UpdateAvailability();
        return true;
    }

    public void RecordUse(RewardedPlacementType placement)
    {
        if (GetRewardedBoostData(placement) is { } boost) RefreshCooldown(boost);
    }

    // All boosts start with their cooldown, so that the player does not get all offers at once after the tutorial.
    void OnTutorialStageChanged(InitialTutorialStage old, InitialTutorialStage stage)
    {
        if (stage != InitialTutorialStage.Completed) return;
        _tutorialPersistent.onInitialStageChanged -= OnTutorialStageChanged;
        AllowBoosts(RefreshCooldown);
    }

    void AllowBoosts(Action<RewardedBoostData> begin)
    {
        _rvReceivedRewardSignal.Register(null, OnRewardReceived);
        foreach (var boost in RewardedBoosts)
        {
            boost.IsBlockedByRule = false;
            begin(boost);
        }
    }

    void BlockBoosts()
    {
        foreach (var boost in RewardedBoosts)
        {
            boost.IsBlockedByRule = true;
            boost.CalculateIsRewardedBoostAllowed();
        }
    }

    void OnRewardReceived(EventArgs args, AdEventArgs ad)
    {
        foreach (var boost in RewardedBoosts)
            if (boost.PlacementType.ToString() == ad.Placement) RefreshCooldown(boost);
        WatchAvailability();
    }

    void OnItemPurchased(EventArgs args, ItemPurchaseArgs purchase)
    {
        var isPaidWithTicket = purchase.RequiredItems is { } price && price.Any(pack => pack.ItemKey.Key == Ticket.Key);
        var isCounted = _ticketUsedIn == Clock.Frame; // the item is given in the frame in which the ticket is taken
        if (isPaidWithTicket && !isCounted && GetRewardedBoostData(RewardedPlacementType.Purchase) is { } boost) RefreshCooldown(boost);
        UpdateAvailability();
    }

    void RefreshCooldown(RewardedBoostData boost)
    {
        boost.RefreshCooldown();
        WatchCooldown(boost);
    }

    void WatchCooldown(RewardedBoostData boost)
    {
        StopRoutine(_cooldownRoutines.GetValueOrDefault(boost));
        _cooldownRoutines[boost] = StartRoutine(CooldownRoutine(boost));
    }

    static IEnumerator CooldownRoutine(RewardedBoostData boost)
    {
        while (!boost.CalculateIsRewardedBoostAllowed()) yield return CooldownPoll;
    }

    void UpdateAvailability()
    {
        if (IsRewardedVideoAvailable) IsRewardedAvailable = true;
        else WatchAvailability();
    }

    void WatchAvailability()
    {
        IsRewardedAvailable = HasRemoveAdsTicket;
        StopRoutine(_rewardedAdAvailableRoutine);
        _rewardedAdAvailableRoutine = StartRoutine(RewardedAdAvailableRoutine());
    }

    IEnumerator RewardedAdAvailableRoutine()
    {
        Log.Info("Waiting for a rewarded video to load");
        while (!IsRewardedVideoAvailable) yield return null;
        Log.Info("A rewarded video has loaded");
        IsRewardedAvailable = true;
    }
}
