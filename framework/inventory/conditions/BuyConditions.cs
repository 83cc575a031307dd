/*
 * Chooses child states from the price data of the actor's item, which is looked up through the
 * inventory keeper. The affordability machine caches its answer together with the keys of the
 * items that the prices use; count changes outside those keys and the item's own key are ignored.
 * Its transitions read only the cached flag, so each handler refreshes the flag before it
 * evaluates. The index machine keeps no such flag and looks the price data up on each check.
 */
namespace Norvane;

/// <summary>Runs a state depending on whether an inventory can pay for the item.</summary>
[Toolkit]
public class ItemDisplayAffordableSM : ItemConditionMachine
{
    [Authored] StateField _affordableState = new();
    [Authored] StateField _notAffordableState = new();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _inventoryKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored, Resolved] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] DSGetter<BuyAbleItemDataset> _buyAbleItemData = new();
    [Authored] bool _considerAnyAlternatives = true;
    [Authored] int _consideredCostPackIndex;
    readonly HashSet<string> _requiredItemsHash = [];
    bool _isAffordable;

    protected override StateField InitialState => _isAffordable ? _affordableState : _notAffordableState;

    protected override void OnRequireAddTransitions() => AddBranches(IsAffordable, _affordableState, _notAffordableState);

    protected override void OnEnter()
    {
        // Comes before the base call, because InitialState reads the cached flag.
        ReadItem();
        // The item's own count matters too, because a price can increase with it.
        Watch(_inventory.Required, key => _requiredItemsHash.Contains(key) || HasItem && key == Item.Key, OnCountChanged);
        base.OnEnter();
    }

    protected override void OnItemChanged()
    {
        if (!HasItem) return;
        ReadItem();
        Evaluate();
    }

    public bool IsAffordable() => _isAffordable;

    public void UpdateIsAffordable() => _isAffordable = _considerAnyAlternatives
        ? _buyAbleItemData.Required.IsAffordAble(_inventory.Required, out _)
        : _buyAbleItemData.Required.IsAffordAble(_inventory.Required, _consideredCostPackIndex);

    public void UpdateHash()
    {
        var buyable = _buyAbleItemData.Required;
        var prices = _considerAnyAlternatives ? buyable.GetBuyCostPacks() : [buyable.GetBuyCostPack(_consideredCostPackIndex)];
        // The subscription's filter reads this set on each count change, so refilling it is enough
        // to follow a new item.
        _requiredItemsHash.Clear();
        // Keys shared by several prices are kept once: prices of {wood, gold} and {gold, gem} give
        // wood, gold and gem.
        _requiredItemsHash.UnionWith(prices.SelectMany(price => price).Select(pack => pack.ItemKey.Key));
    }

    void ReadItem()
    {
        // Goes first, since both updates below read the data set through Required.
        _buyAbleItemData.GetDataSet(_inventoryKeeper.Required[Item.Key]);
        UpdateHash();
        UpdateIsAffordable();
    }

    void OnCountChanged()
    {
        UpdateIsAffordable();
        Evaluate();
    }
}

/// <summary>Runs a state depending on whether the item has a price alternative with the given index.</summary>
[Toolkit]
public class SM_BuyableItemValidIndex : ItemConditionMachine
{
    [Authored] StateField _validIndexState = new();
    [Authored] StateField _inValidIndexState = new();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _inventoryKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] DSGetter<BuyAbleItemDataset> _buyAbleItemData = new();
    [Authored] int _consideredCostPackIndex;

    protected override StateField InitialState => IsValid() ? _validIndexState : _inValidIndexState;

    protected override void OnRequireAddTransitions() => AddBranches(IsValid, _validIndexState, _inValidIndexState);

    /// <summary>
    /// Without an item the key is not read, and the index counts as invalid.
    /// </summary>
    public bool IsValid() => HasItem
        && _buyAbleItemData.GetDataSet(_inventoryKeeper.Required[Item.Key])!.IsValidIndex(_consideredCostPackIndex);
}
