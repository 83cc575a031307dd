/*
 * Tests what reward boxes give, both with the game's own content and with boxes and givers written
 * for a case. Giver, Priced and Standard build content files that must be passed to Start, and
 * Item then finds them by their name. As contents are drawn by chance, Openings draws a box 200
 * times and the assertions must hold for the whole sample. The remaining tests check single
 * givers, locks and the order of runes directly.
 */
using Engine;

namespace Blastrix.Tests;

public class BoxContentsTests : GameStart
{
    /// <summary>
    /// The name serves as file name and as ItemType keyword, which is how other files and Item
    /// refer to the giver. The rule is spliced in as bare JSON members.
    /// </summary>
    static ContentFile Giver(string name, string rule) => ContentFile.FromText($"{name}.json", $$"""
        { "type": "SOContext_ItemBoxGivenItem", "keywords": [{ "Key": "ItemType", "StringValue": "{{name}}" }],
          "ItemBoxGivenItem": { "itemBoxGivenItem": { {{rule}} } } }
        """);

    /// <summary>
    /// The settings follow the item directly, so they must begin with a comma if there are any.
    /// </summary>
    static ContentFile Priced(string name, string item, string settings = "") =>
        Giver(name, $""" "type": "ItemBoxGivenItem_PlayerLevelScaledCurrency", "givenItem": "{item}" {settings}""");

    static ContentFile Standard(string name, string settings) => ContentFile.FromText($"{name}.json", $$"""
        { "type": "SOContext_ItemBox_Standard", "keywords": [{ "Key": "ItemType", "StringValue": "{{name}}" }],
          "givenItems": { "coinGivenItem": "FiveCoins", {{settings}} } }
        """);

    static DS_ItemBox Box(string name) => Item(name).GetDataSet<DS_ItemBox>();
    /// <summary>
    /// Only the contents are drawn; nothing is added to the inventory, so all draws start from the
    /// same state.
    /// </summary>
    static List<List<ItemKeyProviderCountPack>> Openings(string box) =>
        [.. Enumerable.Range(0, 200).Select(_ => Box(box).GetGivenItemPack())];
    static bool IsCard(ItemKeyProviderCountPack pack) => pack.ItemKey is SOContext_BombUpgradeItem;

    [Fact]
    public void The_games_boxes_hold_only_what_the_player_can_use()
    {
        Start();
        Until("ApplicationPrepared");
        string[] boxes = ["WoodenBox", "SilverCardBox", "GoldenCardBox"];
        // The player has no upgradable bomb yet, so neither cards nor bombs may turn up in any
        // draw.
        Assert.DoesNotContain(boxes.SelectMany(Openings).SelectMany(opening => opening),
            pack => IsCard(pack) || pack.ItemKey is SOContext_BombItem);

        Play("state Release\nbomb C4Planter\nbomb Sawing 4");
        foreach (var opening in boxes.SelectMany(Openings))
        {
            Assert.NotEmpty(opening);
            Assert.All(opening, pack => Assert.True(pack.Count > 0));
            // The saw has reached its last level.
            Assert.All(opening.Where(IsCard), pack => Assert.Equal("C4PlanterCard", pack.ItemKey.name));
            Assert.True(opening.Count(IsCard) <= 1);
        }
        // The card is not quite certain, so up to 5 of the 200 openings may lack one.
        Assert.InRange(Openings("SilverCardBox").Count(opening => opening.Any(IsCard)), 195, 200);
        Assert.All(Openings("GoldenCardBox"), opening => Assert.InRange(opening[0].Count, 60, 100)); // 2.5 sixths of a haul of 190

        // Each card of the game must be available from some source.
        Assert.Equal(Assets.Find<ItemRepresentationList>("BombCards")!.KeyDictionary.Values.Select(card => card.name).Order(),
            Assets.Find<ItemRepresentationList>("CardGivers")!.KeyDictionary.Values
                .Select(giver => giver.GetDataSet<IGivenItem>().GetGivenItem(1).ItemKey.name).Order());
        Assert.Empty(errors);
    }

    [Fact]
    public void A_standard_box_fills_its_slots_by_its_rules()
    {
        // The expected contents are item names in the order of the slots. A giver with frequency
        // 0, such as Never, is drawn only when nothing else is left: with [1, 1] the gear comes
        // first and Spin second, while with [10, 0] the second slot stays empty. None gives a
        // count of 0, and without coins as a substitute the box is empty.
        const string Fixed = """ "type": "ItemBoxGivenItem_Static", "givenItem": """;
        (string Settings, string Contents)[] cases =
        [
            (""" "TypeCountMultiplier": 1 """, "Coin Coin Coin"), // nothing else is available: every slot contains coins
            (""" "TypeCountMultiplier": 0 """, ""),
            (""" "TypeCountMultiplier": 0.5 """, "Coin Coin"), // 1.5 is rounded to the even number
            (""" "coinProbability": 1, "other": { "FrequencyPerSelection": [1, 1], "Items": { "IncludedKeys": ["FiveCoins"] } } """,
                "Coin"),
            (""" "other": { "FrequencyPerSelection": [10, 0], "Items": { "IncludedKeys": ["Never", "Gears"] } } """, "UpgradeGear"),
            (""" "other": { "FrequencyPerSelection": [1, 1], "Items": { "IncludedKeys": ["Never", "Gears"] } } """, "UpgradeGear Spin"),
            (""" "giveCoinIfNoOtherItemGiven": false, "other": { "FrequencyPerSelection": [1], "Items": { "IncludedKeys": ["None"] } } """,
                ""),
        ];
        Start(null, [
            Giver("FiveCoins", Fixed + """ "Coin", "countRange": [5, 5] """), Giver("Gears", Fixed + """ "UpgradeGear" """),
            Giver("Never", Fixed + """ "Spin", "frequency": 0 """), Giver("None", Fixed + """ "Spin", "countRange": [0, 0] """),
            .. cases.Select((box, i) => Standard($"Box{i}", box.Settings))]);
        Until("ApplicationPrepared");
        // This is set after the start, when the global set exists. As the only entry it makes
        // three slots certain, which the multipliers in the cases then scale.
        DS_ItemBoxGlobal.GlobalSingle.rewardTypeCountProbabilities =
            [new() { RewardCount = 3, PlayerLevelProbabilityWeightCurve = AnimationCurve.Constant(0, 1, 1) }];

        foreach (var (i, box) in cases.Index())
            Assert.All(Openings($"Box{i}"),
                opening => Assert.Equal(box.Contents, string.Join(' ', opening.Select(pack => pack.ItemKey.name))));
    }

    [Fact]
    public void Priced_givers_keep_to_their_windows_and_locks()
    {
        // Rising costs 20 times a factor that grows by 1 with each piece, so the prices are 20,
        // 40, 60, 80 and 100. The lock is removed so that only price and windows decide.
        Start(null,
            ContentFile.FromText("Priced.json", """
                { "list": "SOContext_BombItem", "assets": [
                    { "name": "Rising", "extends": "C4Planter", "lists": ["AllItems"], "keywords": [{ "Key": "ItemType", "StringValue": "Rising" }],
                      "locked": { "Lock": null }, "BuyableItem": { "requiredItemPacks": [[{ "ItemKey": "Coin", "itemCountProvider": {
                        "type": "InventoryIncrementalCountProvider", "baseCount": 20, "incrementCurve": [[0, 1], [9, 10, "Linear"]] } }]] } } ] }
                """),
            Priced("Clamped", "Coin", """, "IsGivenCountLimitedToWindow": true, "GivenCountWindow": [2, 8], "IsGivenCountRounded": true, "GivenCountRoundValue": 5"""),
            Priced("Dropped", "Coin",
                """, "FrequencyRange": [10, 10], "FrequencyDropIfGivenIsOutOfCountWindow": true, "FrequencyDropCountWindow": [1, 999]"""),
            Priced("Unpriced", "Spin"), Priced("Growing", "Rising"),
            Priced("TooMany", "Rising", """, "DiscardIfGivenIsOutOfCountWindow": true, "DiscardCountWindow": [1, 3]"""));
        Until("ApplicationPrepared");
        static DS_ItemBoxGivenItem Rule(string name) => Item(name).GetDataSet<DS_ItemBoxGivenItem>();

        // Rounding comes after the limit, so the result may leave the window of 2 to 8.
        Assert.Equal(10, Rule("Clamped").GetGivenItemInfo(1).Count); // 8, rounded to a multiple of five
        Assert.Equal(5, Rule("Dropped").GetGivenItemInfo(1).Frequency);
        // Spin has no price from which a count could be worked out.
        Assert.False(Rule("Unpriced").CanGiveItem(1));
        // A budget of 142 pays for three (120) and begins a fourth; 238 pays for four (200) and
        // begins a fifth.
        Assert.InRange(Rule("Growing").GetGivenItemInfo(1).Count, 4, 5); // 20 + 40 + 60... out of 142 to 238
        // Four or five are more than the window's 3, so the giver drops out. With 0.4 of the
        // budget, about 57 to 95, it comes to two or three and may give again.
        Assert.False(Rule("TooMany").CanGiveItem(1));
        Assert.True(Rule("TooMany").CanGiveItem(0.4f));

        DS_ItemBoxGlobal.GlobalSingle.ItemLevelCardCountCurve = AnimationCurve.Constant(0, 1, 0);
        // A curve of 0 must be able to give no cards at all, and never a negative count.
        Assert.Equal(0, Enumerable.Range(0, 100).Min(_ => Rule("SawingCardGiver").GetGivenItemInfo(1).Count));

        // With DoNotGiveIfUnlocked the lock works the other way round: it is open until the player
        // has been deeper than 50 in that map, and closed at 51.
        var shallow = new ItemBoxContainedLock_MapDepth { UnlockedMap = Item("Beach"), UnlockStartDepth = 50, DoNotGiveIfUnlocked = true };
        shallow.Initialize(Item("ThunderRune").Key);
        Assert.True(shallow.IsUnlocked());
        GlobalDataSets.GetDataSet<DS_MapStatPersistent>().GetOrAddStat(Item("Beach")).MaxDepth = 51;
        Assert.False(shallow.IsUnlocked());
    }

    [Fact]
    public void A_rune_box_gives_the_awaited_rune_first_and_at_last_nothing()
    {
        Start();
        Until("ApplicationPrepared");
        // Only SatchelRune has a placement, while ThunderRune is merely awaited, and it still
        // comes first.
        DS_RuneGlobal.GlobalSingle.RunePlacementDataList = [new() { RuneKey = Item("SatchelRune") }];
        var awaited = GlobalDataSets.GetDataSet<DS_RuneGlobalPersistent>().AvaitingRuneUnlocks;
        // This key belongs to no rune the box gives, and it must neither block the box nor stay in
        // the list.
        awaited.Add("Rune_Forgotten");
        awaited.Add(Item("ThunderRune").MinimizedKey);

        foreach (var rune in new[] { "ThunderRune", "SatchelRune" })
        {
            Assert.Equal(rune, Assert.Single(Box("RuneBox").GetGivenItemPack()).ItemKey.name);
            // The box moves on to the next rune only once this one is owned, as opening it gives
            // nothing by itself.
            Play($"give {rune}");
        }
        Assert.False(Box("RuneBox").CanGiveAnyItem());
        Assert.Empty(awaited);
    }
}
