namespace Norvane;

/// <summary>The price of an item, with one or more alternatives, and how many pieces each alternative gives.</summary>
public class BuyAbleItemDataset : DataSet, IInitializedNorvaneObject<string>, ILoaded
{
    [Authored] bool _hasMultipleAlternativesToBuy;
    /// <summary>The price if there is only one alternative.</summary>
    public ItemKeyProviderCountPack[] RequiredItems = [];
    [Authored] ItemKeyProviderCountPackArray[] _requiredItemPacks = [];
    /// <summary>The amount given for watching a video is a multiple of this.</summary>
    public int AdditionCountOnBuy = 1;
    public int SpecialBuyCountMultiplier = 3;
    /// <summary>The amount that one purchase gives, for each alternative.</summary>
    public int[] AdditionCountsOnBuy = [1];
    ItemKeyProviderCountPackArray? _singleRequiredItemArray;

    public bool IsInitialized { get; set; }

    public ItemKeyProviderCountPackArray SingleRequiredItemArray =>
        _singleRequiredItemArray is { } known && known.Count == RequiredItems.Length ? known
            : _singleRequiredItemArray = new(RequiredItems);

    protected override void OnInitializeData(IDataSetContext? context)
    {
        _singleRequiredItemArray = null;
        base.OnInitializeData(context);
    }

    /// <summary>Passes the item's key to counts that depend on how many the player has.</summary>
    public void Initialize(string initializeParameter)
    {
        IsInitialized = true;
        foreach (var price in GetBuyCostPacks())
            foreach (var pack in price)
                if (pack.UseCountProvider) (pack.ItemCountProvider as IInitializedNorvaneObject<string>)?.Initialize(initializeParameter);
    }

    public bool IsValidIndex(int index) => index < (_hasMultipleAlternativesToBuy ? _requiredItemPacks.Length : 1);

    public ItemKeyProviderCountPackArray GetBuyCostPack(int index) =>
        _hasMultipleAlternativesToBuy ? _requiredItemPacks[index] : SingleRequiredItemArray;

    public IEnumerable<ItemKeyProviderCountPackArray> GetBuyCostPacks()
    {
        for (var i = 0; IsValidIndex(i); i++) yield return GetBuyCostPack(i);
    }

    /// <summary>Returns the amount that one purchase gives. The last entry is also used for higher indexes.</summary>
    public int GivenCountOf(int alternativeIndex) => AdditionCountsOnBuy[Math.Min(alternativeIndex, AdditionCountsOnBuy.Length - 1)];

    public bool IsAffordAble(IInventory inventory, int alternativeIndex) => PriceOf(alternativeIndex).IsCoveredBy(inventory);

    /// <summary>Finds the first alternative that the inventory can afford; -1 if there is none.</summary>
    public bool IsAffordAble(IInventory inventory, out int affordableIndex) => FindAffordable(inventory, out affordableIndex, out _);

    public bool TryBuy(IInventory itemAddedInventory, IInventory itemsRemovedInventory, ItemKeyProvider selfKey, int alternativeIndex,
        bool saveInventory)
    {
        var price = PriceOf(alternativeIndex);
        if (!price.IsCoveredBy(itemsRemovedInventory)) return false;
        Buy(price, itemAddedInventory, itemsRemovedInventory, selfKey, alternativeIndex, saveInventory);
        return true;
    }

    public bool TryBuy(IInventory itemAddedInventory, IInventory itemsRemovedInventory, ItemKeyProvider selfKey, out int affordableIndex,
        bool saveInventory)
    {
        if (!FindAffordable(itemsRemovedInventory, out affordableIndex, out var price)) return false;
        Buy(price, itemAddedInventory, itemsRemovedInventory, selfKey, affordableIndex, saveInventory);
        return true;
    }

    /// <summary>Gives several of the item for free.</summary>
    public void SpecialBuy(IInventory inventory, ItemKeyProvider selfKey) =>
        inventory.AddItem(selfKey.Key, ((long)AdditionCountOnBuy * SpecialBuyCountMultiplier).ToInt(), false);

    public BuyAbleItemDataset DeepClone() => new()
    {
        _hasMultipleAlternativesToBuy = _hasMultipleAlternativesToBuy,
        RequiredItems = [.. RequiredItems.Select(pack => pack.DeepClone())],
        _requiredItemPacks = [
            .. _requiredItemPacks.Select(price => new ItemKeyProviderCountPackArray(price.Select(pack => pack.DeepClone())))],
        AdditionCountOnBuy = AdditionCountOnBuy,
        SpecialBuyCountMultiplier = SpecialBuyCountMultiplier,
    };

    public bool ValidateAdditionCountsOnBuy() => AdditionCountsOnBuy.Length > 0;

    public void FixAdditionCountsOnBuy()
    {
        if (!ValidateAdditionCountsOnBuy()) AdditionCountsOnBuy = [1];
    }

    void ILoaded.WhenLoaded()
    {
        _hasMultipleAlternativesToBuy |= _requiredItemPacks.Length > 0;
        FixAdditionCountsOnBuy();
    }

    // Read each count only once per trade, because it can be random or change.
    Bill PriceOf(int alternativeIndex)
    {
        var price = new Bill();
        foreach (var pack in GetBuyCostPack(alternativeIndex)) price.Add(pack.ItemKey, pack.Count);
        return price;
    }

    bool FindAffordable(IInventory inventory, out int index, out Bill price)
    {
        for (index = 0; IsValidIndex(index); index++)
            if ((price = PriceOf(index)).IsCoveredBy(inventory)) return true;
        (index, price) = (-1, default);
        return false;
    }

    void Buy(Bill price, IInventory receiver, IInventory payer, ItemKeyProvider selfKey, int alternativeIndex, bool saveInventory)
    {
        price.TakeFrom(payer);
        receiver.AddItem(selfKey.Key, GivenCountOf(alternativeIndex), false);
        if (!saveInventory) return;
        receiver.SaveData(null);
        if (!ReferenceEquals(receiver, payer)) payer.SaveData(null);
    }
}
