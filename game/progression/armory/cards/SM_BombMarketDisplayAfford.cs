/*
 * Runs a small state machine with one child state for each kind of offer. Entering resolves the
 * first offer, then subscribes to the inventory and the ad service, and each relevant change runs
 * Evaluate again. Evaluate asks Offer for the best choice and switches only if that state is not
 * already entered. The bomb's datasets are read once in OnGetData and reused by all these checks.
 */
namespace Blastrix;

/// <summary>
/// Selects what a bomb's card offers: nothing if the player cannot carry more, else a purchase with coins, else an ad or a ticket, else a
/// way to get more coins.
/// </summary>
public class SM_BombMarketDisplayAfford : BranchMonoStateComponent
{
    /// <summary>
    /// Indexes into the bomb's list of alternative prices.
    /// </summary>
    const int CoinPrice = 0, TicketPrice = 1;

    [Authored] StateField _coinAffordable = new();
    [Authored] StateField _rvAffordable = new();
    [Authored] StateField _showMoreCoin = new();
    [Authored] StateField _maxStackReached = new();
    [Authored, Resolved] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _itemKeyDataset = new();
    BuyAbleItemDataset _buyAbleItemDataset = null!;
    IBlastrixAdsService _adsService = null!;
    DS_BombAttributesItem? _bombAttributesItem;
    UpgradeAbleItemDataset? _upgradeAbleItemDataset;
    HashSet<string?> _watchedKeys = [];

    protected override IActorState? InitialState => _showMoreCoin.State;

    IInventory Inventory => _inventory.Required;
    ItemKeyProvider Bomb => _itemKeyDataset.Value;

    /// <summary>
    /// Bombs without attributes have no limit. The limit depends on the upgrade level, with level 0
    /// for bombs that cannot be upgraded: at a MaxStack of 5, owning 5 counts as reached, and an
    /// upgrade that raises it to 6 makes the card offer a purchase again.
    /// </summary>
    bool IsMaxStackReached => _bombAttributesItem is { } numbers
        && Inventory.GetItemCount(Bomb)
            >= numbers.GetBaseBomAttributesAtLevel(_upgradeAbleItemDataset?.GetUpgradeLevel(Inventory) ?? 0).MaxStack;

    // Some bombs are worth more than an ad or a ticket, and would give none for it.
    bool IsRewardedBoostOffered => _buyAbleItemDataset.SpecialBuyCountMultiplier > 0
        && _adsService.IsRewardedBoostAllowed(RewardedPlacementType.Purchase)
        && (_adsService.IsRewardedAvailable || IsTicketAffordable);

    /// <summary>
    /// The index is checked first, because a bomb may have only a coin price.
    /// </summary>
    bool IsTicketAffordable =>
        _buyAbleItemDataset.IsValidIndex(TicketPrice) && _adsService.HasRemoveAdsTicket
        && _buyAbleItemDataset.IsAffordAble(Inventory, TicketPrice);

    protected override void OnInitialize(ISOPool? pool)
    {
        foreach (var child in new[] { _coinAffordable, _rvAffordable, _showMoreCoin, _maxStackReached })
            child.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        _buyAbleItemDataset = Bomb.GetDataSet<BuyAbleItemDataset>();
        _adsService = GlobalServices.GetService<IBlastrixAdsService>();
        // Leaves the field null for bombs without attributes, which IsMaxStackReached then treats
        // as unlimited.
        Bomb.TryGetDataSet(out _bombAttributesItem);
        _upgradeAbleItemDataset = Bomb.Upgrades();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        Evaluate();
        var currencies = _buyAbleItemDataset.GetBuyCostPacks().SelectMany(price => price).Select(pack => pack.ItemKey.Key);
        // The bomb's own count and its upgrade level are watched next to the currencies, because
        // both decide whether the stack is full. The last entry is null for bombs without upgrades
        // and matches no item.
        _watchedKeys = [.. currencies, Bomb.Key, _upgradeAbleItemDataset?.UpgradeKey];
        // Kept in a local, so that the exit unsubscribes from the same object, or from nothing if
        // there is no placement data.
        var placement = _adsService.GetRewardedBoostData(RewardedPlacementType.Purchase);
        Inventory.onItemChanged += OnItemChanged;
        placement?.onRewardedBoostAllowedChanged += OnAdValuesChanged;
        DS_BlastrixAds.onRewardedBoostAvailableChanged += OnAdValuesChanged;
        UntilExit(() =>
        {
            Inventory.onItemChanged -= OnItemChanged;
            placement?.onRewardedBoostAllowedChanged -= OnAdValuesChanged;
            DS_BlastrixAds.onRewardedBoostAvailableChanged -= OnAdValuesChanged;
        });
    }

    void OnItemChanged(string itemKey, int count)
    {
        if (_watchedKeys.Contains(itemKey)) Evaluate();
    }

    void OnAdValuesChanged(bool value) => Evaluate();

    void Evaluate()
    {
        // Data changes may only switch the child state while this state machine is running.
        if (IsRunning) SwitchStateIfNotEntered(Offer().State);
    }

    StateField Offer()
    {
        // The order is the priority. A full stack wins even over enough coins, and an ad or ticket
        // is offered only when the coins do not suffice.
        if (IsMaxStackReached) return _maxStackReached;
        if (_buyAbleItemDataset.IsAffordAble(Inventory, CoinPrice)) return _coinAffordable;
        return IsRewardedBoostOffered ? _rvAffordable : _showMoreCoin;
    }
}
