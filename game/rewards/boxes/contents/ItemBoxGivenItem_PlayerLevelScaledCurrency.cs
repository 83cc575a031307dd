namespace Blastrix;

/// <summary>Gives as many of an item as about one haul at the player's level could buy, times the value of the box.</summary>
public class ItemBoxGivenItem_PlayerLevelScaledCurrency : ItemBoxGivenItem_LockedItemGiver
{
    /// <summary>The weights of the smallest and the largest amount.</summary>
    public Vector2 FrequencyRange = new(7, 13);
    /// <summary>A factor for the item's price: with 4, a quarter as many are given.</summary>
    public float ItemValueMultiplier = 1;
    public bool DiscardIfGivenIsOutOfCountWindow;
    public Vector2Int DiscardCountWindow;
    /// <summary>Despite its name, reduces the weight of counts inside <see cref="FrequencyDropCountWindow"/>.</summary>
    public bool FrequencyDropIfGivenIsOutOfCountWindow;
    public Vector2Int FrequencyDropCountWindow;
    public float FrequencyDropAmountIfOutOfCountWindow = 0.5f;
    public bool IsGivenCountLimitedToWindow;
    public Vector2Int GivenCountWindow;
    public bool IsGivenCountRounded;
    public int GivenCountRoundValue;

    bool _isCostDecided;
    int _cost;
    InventoryIncrementalCountProvider? _incrementalCostProvider;

    public override void Initialize() => _isCostDecided = false;

    public override bool CanGive(float chestValueMultiplier)
    {
        if (!base.CanGive(chestValueMultiplier) || FrequencyRange.X <= 0 || FrequencyRange.Y <= 0) return false;
        DecideCost();
        var budget = BudgetWindow(chestValueMultiplier);
        if (_cost <= 0 || budget.Y < _cost) return false;

        var (least, most) = (CountFor(budget.X), CountFor(budget.Y));
        if (least <= 0 && most < 1) return false;
        return !DiscardIfGivenIsOutOfCountWindow || DiscardCountWindow.X <= least && most <= DiscardCountWindow.Y;
    }

    public override GivenItemInfo GetGivenItem(float chestValueMultiplier)
    {
        DecideCost();
        var budget = BudgetWindow(chestValueMultiplier);
        var (least, most) = (Math.Max(CountFor(budget.X), 1), CountFor(budget.Y));

        // Both use the same random number, so that larger amounts have larger weights.
        var roll = Chance.Value;
        var count = (least + (most - least) * roll).RoundToInt();
        var frequency = (FrequencyRange.X + roll * (FrequencyRange.Y - FrequencyRange.X)).RoundToInt();

        if (FrequencyDropIfGivenIsOutOfCountWindow && FrequencyDropCountWindow.X <= count && count <= FrequencyDropCountWindow.Y)
            frequency = (FrequencyDropAmountIfOutOfCountWindow * frequency).RoundToInt();
        if (IsGivenCountLimitedToWindow) count = count < GivenCountWindow.X ? GivenCountWindow.X : Math.Min(count, GivenCountWindow.Y);
        if (IsGivenCountRounded) count = ((float)count).RoundToInt(GivenCountRoundValue);
        return new(_givenItem, count, frequency);
    }

    public override int GetBaseFrequency(float chestValueMultiplier) => ((FrequencyRange.X + FrequencyRange.Y) * 0.5f).RoundToInt();

    void DecideCost()
    {
        if (_isCostDecided) return;
        (_isCostDecided, _incrementalCostProvider) = (true, null);
        _cost = (ItemValueMultiplier * ReadPrice()).RoundToInt();
    }

    int ReadPrice()
    {
        if (_givenItem.TryGetDataSet<DS_ItemValue>(out var value)) return value.SecondaryValue;
        if (_givenItem.TryGetDataSet<BuyAbleItemDataset>(out var goods) && goods.GetBuyCostPack(0).FirstOrDefault() is { } price)
        {
            _incrementalCostProvider = price.UseCountProvider ? price.ItemCountProvider as InventoryIncrementalCountProvider : null;
            return _incrementalCostProvider?.BaseCount ?? price.Count;
        }
        Log.Error("Item " + _givenItem + " does not have a cost");
        return 0;
    }

    static Vector2 BudgetWindow(float multiplier)
    {
        var boxes = DS_ItemBoxGlobal.GlobalSingle;
        boxes.UpdateCurrencyCountWindow(DS_PlayerExpGlobal.GlobalSingle.PlayerLevelBaseCurrencyCurve, PlayerLevel);
        return new Vector2(boxes.CurrencyCountWindow.X, boxes.CurrencyCountWindow.Y) * multiplier;
    }

    /// <summary>If the price rises, the count is limited to one above the window, which means that it is too high.</summary>
    int CountFor(float budget)
    {
        if (_cost <= 0) return 0;
        if (_incrementalCostProvider is null) return (budget / _cost).RoundToInt();

        var cap = DiscardIfGivenIsOutOfCountWindow ? DiscardCountWindow.Y : IsGivenCountLimitedToWindow ? GivenCountWindow.Y : int.MaxValue;
        var count = 0;
        for (; budget > 0 && count <= cap; count++)
        {
            var price = ItemValueMultiplier * _incrementalCostProvider.GetCount(count);
            if (price <= 0 && cap == int.MaxValue) break; // the budget would never be used up
            budget -= price;
        }
        return count;
    }
}
