/*
 * Picks the child state of a boost offer and picks again while the display is open. OnGetData
 * fetches the ads service and the boost data, InitialState asks GetCurrentState for the first
 * state, and OnEnter subscribes to two events that both ask it again. The subclasses put a
 * condition about their item in front: if it fails they return the unavailable state, otherwise
 * the base class decides.
 */
namespace Blastrix;

/// <summary>Runs one of three states for a display that offers a boost: for a ticket, for an ad, or unavailable.</summary>
public class SM_RewardedBoostAvailable : BranchMonoStateComponent
{
    [Authored] StateField _ticketAvailable = new();
    [Authored] StateField _rvAvailable = new();
    [Authored] protected StateField _unavailable = new();
    [Authored] RewardedPlacementType _rewardedPlacementType;
    IBlastrixAdsService _adsService = null!;
    RewardedBoostData _rewardedBoostData = null!;

    /// <summary>
    /// Relies on the fields that OnGetData fills, so it can only be read after that.
    /// </summary>
    protected override IActorState InitialState => GetCurrentState();

    protected override void OnInitialize(ISOPool? pool)
    {
        _ticketAvailable.InitializeIfNeedsInitialize(pool);
        _rvAvailable.InitializeIfNeedsInitialize(pool);
        _unavailable.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        _adsService = GlobalServices.GetService<IBlastrixAdsService>();
        // Without an entry, OnEnter would have nothing to subscribe to, so the setup stops here
        // with a message that names the placement.
        _rewardedBoostData = _adsService.GetRewardedBoostData(_rewardedPlacementType)
            ?? throw new InvalidOperationException($"The boost table has no entry for {_rewardedPlacementType}. Add one to AdsData.");
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        // This event is static and outlives the state. Without the removal on exit, it would keep
        // this object in memory and switch the states of a machine that has been left.
        DS_BlastrixAds.onRewardedBoostAvailableChanged += OnRewardedBoostAvailableChanged;
        UntilExit(() => DS_BlastrixAds.onRewardedBoostAvailableChanged -= OnRewardedBoostAvailableChanged);
        _rewardedBoostData.onRewardedBoostAllowedChanged += OnRewardedBoostAvailableChanged;
        UntilExit(() => _rewardedBoostData.onRewardedBoostAllowedChanged -= OnRewardedBoostAvailableChanged);
    }

    protected virtual IActorState GetCurrentState()
    {
        // Both conditions are checked before the ticket, so even a player with a ticket gets the
        // unavailable state if one of them is false.
        if (!_adsService.IsRewardedBoostAllowed(_rewardedPlacementType) || !_adsService.IsRewardedAvailable) return _unavailable.State;
        return _adsService.HasRemoveAdsTicket ? _ticketAvailable.State : _rvAvailable.State;
    }

    protected static bool IsTicket(ItemKeyProvider item) => item.Key == DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey.Key;

    /// <summary>
    /// The value is ignored because each event covers only a part of the decision; the state is
    /// worked out again from all the conditions.
    /// </summary>
    void OnRewardedBoostAvailableChanged(bool value) => SwitchStateIfNotEntered(GetCurrentState());
}

/// <summary>Only offers the boost if the item has a price in tickets.</summary>
[Toolkit]
public class SM_PurchaseWithRewardedAvailable : SM_RewardedBoostAvailable
{
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _itemKeyProvider = new();
    BuyAbleItemDataset _buyableItemDataset = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _buyableItemDataset = _itemKeyProvider.Value.GetDataSet<BuyAbleItemDataset>();
    }

    /// <summary>
    /// One pack of tickets in any of the prices is enough: an item that costs either coins, or gems
    /// and a ticket, qualifies through the second price. A multiplier of 0 rules the item out
    /// first, as the ad would give nothing.
    /// </summary>
    protected override IActorState GetCurrentState() =>
        _buyableItemDataset.SpecialBuyCountMultiplier > 0
        && _buyableItemDataset.GetBuyCostPacks().Any(price => price.Any(pack => IsTicket(pack.ItemKey)))
            ? base.GetCurrentState()
            : _unavailable.State;
}

/// <summary>Only offers the boost if the item's next upgrade has a price in tickets.</summary>
[Toolkit]
public class SM_UpgradeWithRewardedAvailable : SM_RewardedBoostAvailable
{
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _itemKeyProvider = new();
    UpgradeAbleItemDataset _upgradeAbleItemDataset = null!;
    IInventory _inventory = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        _upgradeAbleItemDataset = _itemKeyProvider.Value.GetDataSet<UpgradeAbleItemDataset>();
    }

    protected override IActorState GetCurrentState()
    {
        // The level is read on each call, so a check after an upgrade uses the cost of the
        // following level.
        var level = _upgradeAbleItemDataset.GetUpgradeLevel(_inventory);
        // Looks at the first ticket pack of each price and asks for the cost of one more level. A
        // price without such a pack yields null, and null > 0 is false, so it does not count;
        // neither does a pack that costs 0 tickets at this level.
        var costsTickets = _upgradeAbleItemDataset.GetAllUpgradeCostPacks()
            .Any(price => price.FirstOrDefault(pack => IsTicket(pack.RequiredItemKey))?.UpgradeCost(level, 1) > 0);
        return costsTickets ? base.GetCurrentState() : _unavailable.State;
    }
}
