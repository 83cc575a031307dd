namespace Blastrix.Tests;

/// <summary>What prizes are worth, in ordinary hauls at the player's level.</summary>
static class Worth
{
    /// <summary>What the store asks for these items, or an estimate. Cards are not sold, and only help a player who digs.</summary>
    static readonly Dictionary<string, float> values = new()
    {
        ["JokerFuelCell"] = 0.08f, ["RewardedVideoTicket"] = 0.15f, ["GoldenKey"] = 0.25f, ["DefaultBombCharge"] = 0.001f,
        ["UpgradeGear"] = 0.2f,
        ["BombToken"] = 0.25f, ["CargoToken"] = 0.25f, ["ChallengeTicket"] = 0, ["PocketMoney"] = 0,
    };

    static float Haul => DS_PlayerExpGlobal.GlobalSingle.PlayerLevelBaseCurrencyCurve.Evaluate(PlayerStatus.Level);

    public static float InHauls(ItemKeyProviderCountPack prize)
    {
        var item = prize.ItemKey;
        if (item.TryGetDataSet<DS_ItemBox>(out var box))
            return prize.Count
                * (Average(() => box.GetGivenItemPack().Sum(InHauls)) - (box.RequiredKey is { } key ? InHauls(new(key, 1)) : 0));
        if (item == DS_BlastrixCurrencyProvider.CoinKey) return prize.Count / Haul;
        if (item.name.EndsWith("Card", StringComparison.Ordinal)) return 0;
        return prize.Count * (values.TryGetValue(item.name, out var value) ? value : PriceOf(item) / Haul);
    }

    public static float Average(Func<float> draw, int draws = 500) => Enumerable.Range(0, draws).Average(_ => draw());

    static float PriceOf(ItemKeyProvider item) =>
        item.TryGetDataSet<DS_ItemValue>(out var price) && price.SecondaryValue > 0 ? price.SecondaryValue
            : item.GetDataSet<BuyAbleItemDataset>().GetBuyCostPack(0)[0].Count;
}
