/*
 * Checks the trades of a single item: buying, selling, upgrading and waiting for it. The
 * constructor puts an empty registry and a purse into the global data sets, then a test calls
 * Drill with a JSON fragment that sets up the trade and with the starting amounts. The trade runs
 * against the purse, and the tests compare the amounts left, the bill and the number of saves.
 * Failed trades must leave the amounts as they were.
 */
namespace Norvane.Tests;

/// <summary>A drill that can be bought, sold, upgraded and waited for, and a purse to pay with.</summary>
public sealed class TradeTests : GameTest
{
    /// <summary>
    /// Each JSON property, such as "buy" or "wait", fills the field of that name. A test gives just
    /// the one it needs, though all four installers are offered.
    /// </summary>
    class Tool : ItemKeyProviderDataSetContext
    {
        [Authored] DSInstaller<BuyAbleItemDataset> _buy = new();
        [Authored] DSInstaller<SellAbleItemDataset> _sell = new();
        [Authored] DSInstaller<UpgradeAbleItemDataset> _upgrade = new();
        [Authored] DSInstaller<TimeLockedItemDataset> _wait = new();
        public override IDataSetInstaller[] GetInstallers() => [_buy, _sell, _upgrade, _wait];
    }

    /// <summary>Counts the saves instead of writing them.</summary>
    class Purse : InventoryData
    {
        /// <summary>
        /// Lets the tests check that a successful trade saves once and a refused one not at all.
        /// </summary>
        public int Saves;
        public override void SaveData(string? category) => Saves++;
    }

    /// <summary>
    /// The trades use this one purse for both of their inventory arguments, so goods and payment
    /// end up in the same place. xUnit creates a new test object for each case, so amounts and
    /// saves start from zero.
    /// </summary>
    readonly Purse purse = new();

    public TradeTests()
    {
        GlobalDataSets.SetDataSet<InventoryRepresentationKeeper>(new());
        GlobalDataSets.SetDataSet<InventoryData>(purse);
    }

    /// <summary>
    /// The data text is pasted in as JSON properties without outer braces. Content is loaded before
    /// the purse is filled, and the false passed to AddItem keeps Saves at zero, so later counts
    /// show just the trade's own saves.
    /// </summary>
    Tool Drill(string data, params (string Item, int Count)[] owned)
    {
        Content.Load([
            ContentFile.FromText("words.json", """{ "list": "GenericKey", "assets": ["Name"] }"""),
            ContentFile.FromText("Money.json", """
                { "list": "ItemKeyProvider", "assets": [
                    { "name": "Coin", "keywords": [{ "Key": "Name", "StringValue": "Coin" }] },
                    { "name": "Gem", "keywords": [{ "Key": "Name", "StringValue": "Gem" }] } ] }
                """),
            ContentFile.FromText("Drill.json",
                $$"""{ "type": "Tool", "keywords": [{ "Key": "Name", "StringValue": "Drill" }], {{data}} }""")],
            typeof(Actor).Assembly, typeof(TradeTests).Assembly);
        foreach (var (item, count) in owned) purse.AddItem("Name=" + item, count, false);
        return Assets.Find<Tool>("Drill")!;
    }

    int Owned(string item) => purse.GetItemCount("Name=" + item);

    /// <summary>
    /// The same coin is asked for twice, which makes the real price 6 + 5 = 11.
    /// </summary>
    const string OnePrice = """ "buy": { "RequiredItems": [{ "ItemKey": "Coin", "count": 6 }, { "ItemKey": "Coin", "count": 5 }] } """;
    /// <summary>
    /// Two alternative prices: 5 coins bring one drill, 2 gems bring four.
    /// </summary>
    const string TwoPrices =
        """ "buy": { "requiredItemPacks": [[{ "ItemKey": "Coin", "count": 5 }], [{ "ItemKey": "Gem", "count": 2 }]], "AdditionCountsOnBuy": [1, 4] } """;
    // From 1 to 9 coins: the price that was checked must also be the one that is paid.
    const string RolledPrice =
        """ "buy": { "RequiredItems": [{ "ItemKey": "Coin", "itemCountProvider": { "type": "RandomRangeCountProvider", "range": [1, 9] } }] } """;
    /// <summary>
    /// The curve starts at 1, so the first drill costs 10 × 1 = 10 coins.
    /// </summary>
    const string GrowingPrice =
        """ "buy": { "RequiredItems": [{ "ItemKey": "Coin", "itemCountProvider": { "type": "InventoryIncrementalCountProvider", "baseCount": 10, "incrementCurve": [[0, 1], [10, 2]] } }] } """;

    [Fact]
    public void Packs_for_passing_lists_are_used_again()
    {
        Drill(OnePrice);
        ItemKeyProvider coin = Assets.Find<ItemKeyProvider>("Coin")!, gem = Assets.Find<ItemKeyProvider>("Gem")!;
        // The pack is given a provider that can yield nothing but 7 before it goes back. If the
        // pool kept that provider, the next user would read 7 instead of its own count.
        var pack = ItemKeyCountPackPool.Retreive(coin, 3);
        (pack.UseCountProvider, pack.ItemCountProvider) = (true, new RandomRangeCountProvider { Range = new(7, 7) });
        ItemKeyCountPackPool.ReturnToPool(pack);
        // Returning a pack twice must throw, because the pool could otherwise hand the same object
        // to two users.
        Assert.Throws<InvalidOperationException>(() => ItemKeyCountPackPool.ReturnToPool(pack));
        var next = ItemKeyCountPackPool.Retreive(gem, 4);
        Assert.Equal((pack, gem, 4), (next, next.ItemKey, next.Count));
        // The reused pack is still out, so the pool must supply a different object.
        Assert.NotSame(next, ItemKeyCountPackPool.Retreive(gem, 4));
    }

    /// <summary>
    /// With 4 coins and 2 gems the first price fails, so index 1 is taken: the coins stay at 4 and
    /// four drills arrive. With one gem neither price fits, the index is -1 and nothing is spent or
    /// saved.
    /// </summary>
    [Theory]
    [InlineData(OnePrice, 11, 0, 0, 0, 1)]
    [InlineData(OnePrice, 10, 0, -1, 10, 0)]  // each pack alone is affordable, but not both
    [InlineData(TwoPrices, 4, 2, 1, 4, 4)]
    [InlineData(TwoPrices, 4, 1, -1, 4, 0)]
    [InlineData(GrowingPrice, 10, 0, 0, 0, 1)]
    public void Buying_takes_the_first_price_that_can_be_paid(string price, int coins, int gems, int index, int coinsLeft, int drills)
    {
        var drill = Drill(price, ("Coin", coins), ("Gem", gems));
        Assert.Equal(index >= 0, drill.GetDataSet<BuyAbleItemDataset>().TryBuy(purse, purse, drill, out var affordable, true));
        Assert.Equal((index, coinsLeft, drills, index >= 0 ? 1 : 0), (affordable, Owned("Coin"), Owned("Drill"), purse.Saves));
    }

    [Fact]
    public void A_rolled_price_is_never_more_than_the_purse_holds()
    {
        var drill = Drill(RolledPrice, ("Coin", 5));
        for (var i = 0; i < 200; i++)
        {
            // Every round starts with 5 coins again, so a roll of 1 to 5 can be paid and one of 6
            // to 9 cannot.
            purse.SetItemCount("Name=Coin", 5, false);
            var isBought = drill.GetDataSet<BuyAbleItemDataset>().TryBuy(purse, purse, drill, 0, false);
            // The lowest price is 1, so a purchase must lower the coins and a refusal must leave
            // all 5. A second roll at payment could break this link.
            Assert.Equal(isBought, Owned("Coin") < 5);
        }
    }

    /// <summary>
    /// The normal sale gives 3 × 5 × 1.5 = 22.5. The special one matches three times that, 67.5,
    /// rounded to 68 at the end; tripling the rounded 22 would give 66. In the last row
    /// 6,000,000,000 does not fit an int and is held at its maximum.
    /// </summary>
    [Theory]
    [InlineData(3, 5, 1.5f, false, 22)]  // 22.5, rounded to the even number
    [InlineData(3, 5, 1.5f, true, 68)]
    [InlineData(4, 5, 1, false, 0)]      // there are only three
    [InlineData(3, 2_000_000_000, 1, false, int.MaxValue)]
    public void Selling_pays_for_every_piece(int count, int price, float multiplier, bool isSpecial, int coins)
    {
        var drill = Drill($$""" "sell": { "GivenItems": [{ "ItemKey": "Coin", "count": {{price}} }] } """, ("Drill", 3));
        var sale = drill.GetDataSet<SellAbleItemDataset>();
        var bill = new ItemKeyProviderCountPackArray();
        // Expected coins above zero also stand for expected success. In the refused case the three
        // drills stay and the bill remains empty.
        Assert.Equal(coins > 0, isSpecial ? sale.TrySpecialSell(purse, purse, drill, count, multiplier, bill)
            : sale.TrySell(purse, purse, drill, count, multiplier, bill, false));
        Assert.Equal((coins, coins > 0 ? 0 : 3, coins), (Owned("Coin"), Owned("Drill"), bill.Sum(pack => pack.Count)));
    }

    const string Table = """ { "requiredItemKey": "Coin", "costArray": [10, 20, 30] } """;
    /// <summary>
    /// Both curve points have the same value, so the level plays no part. The rounder turns 1234
    /// into 1250, the nearest multiple of 50.
    /// </summary>
    const string Curve =
        """ { "requiredItemKey": "Coin", "useCostCurve": true, "upgradeCostCurve": [[0, 1234], [9, 1234]], "valueRounder": { "RoundTo": 50 } } """;
    const string Power =
        """ { "requiredItemKey": "Coin", "useCostHandler": true, "costHandler": { "type": "ExponentialUpgradeCostHandler", "Expo": 1.5 } } """;

    /// <summary>
    /// Costs are looked up by current level and added for each step: from level 1, two steps cost
    /// 20 + 30 = 50. From level 2, three steps cost 30 each. The last row has two costs of 10 for
    /// one step, and both must be paid.
    /// </summary>
    [Theory]
    [InlineData(Table, 1, 2, 50)]
    [InlineData(Table, 2, 3, 90)]  // the last entry is used for all later ones
    [InlineData(Curve, 3, 1, 1250)]
    [InlineData(Power, 3, 1, 5)]   // 5.196
    [InlineData(Table + "," + Table, 0, 1, 20)]
    public void An_upgrade_costs_by_level(string costs, int level, int steps, int cost)
    {
        // The level is the number of drills owned. The purse starts one coin short, so the first
        // attempt must fail without changing level, coins or saves, and a single added coin must
        // be enough.
        var drill = Drill($$""" "upgrade": { "upgradeCosts": [{{costs}}] } """, ("Drill", level), ("Coin", cost - 1));
        var upgrade = drill.GetDataSet<UpgradeAbleItemDataset>();
        Assert.False(upgrade.TryUpgrade(purse, out _, 0, steps, true));
        Assert.Equal((level, cost - 1, 0), (upgrade.GetUpgradeLevel(purse), Owned("Coin"), purse.Saves));
        purse.AddItem("Name=Coin", 1, false);
        Assert.True(upgrade.TryUpgrade(purse, out var bill, 0, steps, true));
        Assert.Equal((level + steps, 0, 1, cost),
            (upgrade.GetUpgradeLevel(purse), Owned("Coin"), purse.Saves, bill.Sum(pack => pack.Count)));
    }

    [Fact]
    public void A_wait_goes_on_while_the_game_is_closed_and_can_be_bought_off()
    {
        var now = new DateTime(2030, 5, 1, 10, 0, 0);
        // The clock reads the local variable at each call, so assigning now later moves the time
        // for the lock as well.
        Clock.WallClock = () => new(now);
        var wait = Drill(""" "wait": { "itemUnlockHour": 2, "isPersistent": true } """).GetDataSet<TimeLockedItemDataset>();
        var changes = 0;
        wait.onDateTimeChanged += () => changes++;
        Assert.Equal((false, 120), (wait.IsUnlocked, wait.RemainingMinutes));
        // The wait would end at 12:00 and now ends at 11:00. One hour later the time is exactly
        // 11:00, which already counts as unlocked.
        wait.ShortenUnlockDate(1);
        now = now.AddHours(1);
        Assert.True(wait.IsUnlocked);
        // At 10:00 the shortened wait is not over, so the passing of time does not account for the
        // last result.
        now = now.AddHours(-1);
        wait.Unlock();
        // Shortening and unlocking each raise the event once; the clock's movement raises nothing.
        Assert.Equal((true, 2), (wait.IsUnlocked, changes));
    }
}
