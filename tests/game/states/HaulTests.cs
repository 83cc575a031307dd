/*
 * Brings a player home with a chosen haul and follows it through the panel until it has become
 * coins. Collect waits for a run, fixes prices and earning level and fills the haul; ComeHome then
 * also presses the button that ends the run. From there the tests press buttons themselves or
 * through the short scripts given to Play, and compare coins, haul and inventory. Several end the
 * game and start it again to see what was saved.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>Coming home with items to sell, in the real game.</summary>
public class HaulTests : GameStart
{
    static IInventory Haul => GlobalDataSets.GetDataSet<IInventory>("CollectedItems");
    static int Coins => DS_BlastrixCurrencyProvider.CoinKey.GetCountInDefaultInventory();
    /// <summary>
    /// Searched anew at each use, so it becomes null as soon as the panel is gone. The callers that
    /// use Panel! need it to exist.
    /// </summary>
    static Transform? Panel => Objects.FindAll<ToggleableActor>().Find(panel => panel.name == "HaulPanel")?.transform.Find("Look");
    static string Text(string path) => Panel!.Find(path)!.GetComponent<Label>()!.Text;
    /// <summary>
    /// Single throws if no button or more than one has the name, so a click cannot land on the
    /// wrong one unnoticed.
    /// </summary>
    static void Click(string name) => Objects.FindAll<Button>().Single(button => button.name == name).Click();

    void ComeHome(int earningLevel, params (string Ore, int Pieces)[] haul)
    {
        Collect(earningLevel, haul);
        Click("GoHome");
    }

    /// <summary>
    /// The order matters: the data sets are there once the game mode has started, and the haul is
    /// filled during the run, before anyone goes home.
    /// </summary>
    void Collect(int earningLevel, params (string Ore, int Pieces)[] haul)
    {
        Until("GameModeStarted");
        Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased, 5));
        game.Seconds(0.5f);
        SetPrices();
        BRIXPlayerHelper_Upgrade.EarningKey.SetToDefaultInventory(earningLevel);
        foreach (var (ore, pieces) in haul) Haul.SetItemCount("ItemType=Ore,ItemTypeCount=" + ore, pieces, true);
    }

    /// <summary>Sets fixed prices, so that the results don't depend on the game's balance.</summary>
    static void SetPrices()
    {
        foreach (var (ore, coins) in new[] { ("Copper", 4), ("Gold", 24), ("Ruby", 60) })
            Item(ore).GetDataSet<SellAbleItemDataset>().GivenItems = [new(Item("Coin"), coins)];
    }

    /// <summary>
    /// The errors logged so far become the message, since they may tell why the panel did not open.
    /// </summary>
    void Open() => Assert.True(game.Until(() => Panel is { sceneObject.IsActive: true }, 10), string.Join('\n', errors));

    [Fact]
    public void The_haul_is_shown_and_sold_on_the_way_home()
    {
        Start();
        // With 50 % more than the normal price.
        ComeHome(10, ("Copper", 12), ("Gold", 3), ("Ruby", 1));
        Open();
        game.Frames(5);
        var cards = Objects.FindAll<CoreActor>().Where(card => card.transform.Parent?.name == "Content")
            .OrderBy(card => card.transform.SiblingIndex).ToArray();
        // The cards are sorted by what each ore earns altogether, not by price per piece, which
        // would put the ruby first.
        Assert.Equal(["Gold x3 108", "Ruby x1 90", "Copper x12 72"],
            cards.Select(card => string.Join(' ',
                new[] { "Name", "Count", "Price/Count" }.Select(label => card.transform.Find(label)!.GetComponent<Label>()!.Text))));

        game.Seconds(4);
        // The total has been counted up, but the purse is still at 0 and the state stays PreBase:
        // without a press, nothing is sold and the player does not arrive.
        Assert.Equal(("270", "0", BlastrixGameState.PreBase),
            (Text("Frame/Total/Price/Count"), Text("Purse/Coins/Count"), BrixGameStateProvider.GameState));
        Assert.DoesNotContain(Objects.FindAll<Button>(), button => button.name == "Dig");
        for (var i = 1; i < cards.Length; i++)
            Assert.True(cards[i - 1].transform.LocalPosition.Y - cards[i].transform.LocalPosition.Y > 200, "The cards cover each other.");

        // Only once, however often the button is pressed.
        var sold = new List<string>();
        EventRegistry<ItemSoldArgs>.Register("ItemSold",
            (_, sale) => sold.Add($"{sale.SoldItemCount} {sale.ItemKeyProvider.name} for {sale.GivenItems![0].Count}"));
        var sell = Objects.FindAll<Button>().Single(button => button.name == "Sell");
        sell.Click();
        sell.Click();
        // The card keeps its count although the haul is already empty, so the panel must not read
        // the haul again after the sale.
        Assert.Equal("x3", cards[0].transform.Find("Count")!.GetComponent<Label>()!.Text);
        // A second sale would show here as more than 270 coins.
        Assert.Equal((270, 0), (Coins, Haul.TotalItemCount));
        Assert.Equal(["12 Copper for 72", "3 Gold for 108", "1 Ruby for 90"], sold);
        // The wait ends with either outcome, and the next line tells them apart: the counter has
        // to reach 270 while the panel is still there.
        Assert.True(game.Until(() => Panel is null || Text("Purse/Coins/Count") == "270", 5));
        Assert.True(Panel is not null, "The panel closes before its counter has reached the sale.");
        Assert.True(game.Until(() => BrixGameStateProvider.GameState == BlastrixGameState.Base, 5));
        game.Seconds(1);
        Assert.Null(Panel);

        // The next run has no haul, so no panel is shown.
        Click("Dig");
        ComeHomeAgain();
        Assert.Empty(errors);
    }

    void ComeHomeAgain()
    {
        Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased, 5));
        game.Seconds(0.5f);
        Click("GoHome");
        Assert.True(game.Until(() => BrixGameStateProvider.GameState == BlastrixGameState.Base, 5));
        Assert.Null(Panel);
    }

    /// <summary>
    /// Unsold, the 40 copper come back after the restart. Sold, they are 40 × 4 = 160 coins. Having
    /// both or neither would mean a duplicated or lost haul.
    /// </summary>
    [Theory]
    [InlineData(false, 40, 0)] // the haul is kept until the next time
    [InlineData(true, 0, 160)]
    public void Quitting_on_the_way_home_keeps_either_the_haul_or_its_coins(bool hasSold, int pieces, int coins)
    {
        Start();
        ComeHome(0, ("Copper", 40));
        Open();
        game.Frames(5);
        if (hasSold) Click("Sell");
        Quit();

        Start();
        Until("ApplicationPrepared");
        Assert.Equal((pieces, coins), (Haul.TotalItemCount, Coins));
        Assert.Empty(errors);
    }

    /// <summary>
    /// Leaves out inactive buttons, so the result is what the player could press now.
    /// </summary>
    static string[] Buttons =>
        [.. Panel!.GetComponentsInChildren<Button>().Where(button => button.sceneObject.IsActive).Select(button => button.name)];

    // 20 copper are worth 80 coins, a low value that a ticket triples.
    [Theory]
    [InlineData("RewardedVideoTicket", AdFault.None, "push Multiply\npush Next", 240)]
    [InlineData("FreeMultiplierBoost", AdFault.None, "push MultiplyFree\npush Next", 240)]
    [InlineData("", AdFault.None, "push Multiply\npush Next", 240)]
    [InlineData("", AdFault.DeliverTwice, "push Multiply\npush Next", 240)]
    [InlineData("", AdFault.None, "push Multiply\npush Clip/Close\npush Sell", 80)]
    [InlineData("", AdFault.FailToShow, "push Multiply\nwait 1\npush Sell", 80)]
    public void Every_way_through_the_panel_ends_at_the_base_with_the_right_coins(string owned, AdFault fault, string presses, int coins)
    {
        Start();
        ComeHome(0, ("Copper", 20));
        Play("haul UpgradeGear 2" + (owned == "" ? "" : "\ngive " + owned));
        ((HouseAdNetwork)AdNetwork.Current).Fault = fault;
        Play(presses + "\nstate Base");

        // The gear is not sold: both pieces move from the haul to the inventory.
        Assert.Equal((coins, 2, 0), (Coins, Count("UpgradeGear"), Haul.TotalItemCount));
        // A ticket is used up by the sale, while the free boost checked below is still owned
        // afterwards.
        Assert.Equal(0, Count("RewardedVideoTicket"));
        Assert.Equal(owned == "FreeMultiplierBoost" ? 1 : 0, Count("FreeMultiplierBoost"));
    }

    /// <summary>
    /// The multiplier falls as the haul gets more valuable: 75 copper are worth 300 and get x3, 125
    /// are worth 500 and get x2, 1250 are worth 5000 and get x1.5. In the last row, 70000 × 4 × 1.2
    /// = 336000, and half as much again is 504000.
    /// </summary>
    [Theory]
    [InlineData(75, 0, "x3", 900)]
    [InlineData(125, 0, "x2", 1000)]
    [InlineData(1250, 0, "x1.5", 7500)]
    [InlineData(70000, 4, "x1.5", 504000)] // with 20 % more than the normal price, to the coin
    public void A_multiplied_sale_during_the_count_shows_its_total_and_survives_a_kill(
        int copper, int earningLevel, string multiplier, int coins)
    {
        Start();
        ComeHome(earningLevel, ("Copper", copper));
        // The gear has to be in the haul before the panel opens.
        Play("give FreeMultiplierBoost\nhaul UpgradeGear");
        Open();
        Play("until MultiplyFree");
        // While the total is still being counted, the multiplier is the one button offered.
        Assert.Equal(["MultiplyFree"], Buttons);
        Click("MultiplyFree");
        game.Seconds(3);
        Assert.Equal((multiplier, coins.FormatNumber(isShort: false, 0)),
            (Text("Frame/Total/Head/Stamp"), Text("Frame/Total/Price/Count")));
        // The kill comes without waiting for the base, so the multiplied coins and the gear must
        // already be saved by then.
        Kill();

        Start();
        Until("ApplicationPrepared");
        Assert.Equal((coins, 1, 0), (Coins, Count("UpgradeGear"), Haul.TotalItemCount));
    }

    [Fact]
    public void A_failing_listener_of_the_sale_costs_no_coins_and_keeps_nobody_from_coming_home()
    {
        Start();
        ExpectError("broken listener");
        ComeHome(0, ("Copper", 20), ("Ruby", 1));
        // The listener throws in the middle of the sale. The 20 × 4 + 60 = 140 coins and the way
        // to the base must not depend on it.
        EventRegistry<ItemSoldArgs>.Register("ItemSold", (_, _) => throw new InvalidOperationException("broken listener"));
        Play("push Sell\nstate Base");
        Assert.Equal((140, 0), (Coins, Haul.TotalItemCount));
    }

    [Fact]
    public void Finds_without_ore_are_kept_with_the_next_button()
    {
        Start();
        ComeHome(0);
        Play("haul UpgradeGear 3\nuntil Next");
        // With nothing to sell there is no Sell button, and Next alone moves the finds to the
        // inventory.
        Assert.Equal(["Next"], Buttons);
        Assert.Equal(6, Panel!.Find("Frame/Finds/View/Content")!.ChildCount);
        Play("push Next\nstate Base");
        Assert.Equal((3, 0), (Count("UpgradeGear"), Haul.TotalItemCount));
    }

    [Fact]
    public void The_multiplier_marker_pays_most_in_the_middle_and_stays_where_it_is_stopped()
    {
        // Builds a selector with a straight path from 0 to 10 and a marker that follows it, so the
        // test needs no panel.
        Start(null, ContentFile.FromText("Selector.json", """
            { "blueprint": {
                "components": [{ "type": "Spline", "points": ["From", "To"] }, { "type": "UICoinMultiplier", "multiplierSelector": "Marker" }],
                "children": [{ "name": "From" }, { "name": "To", "position": [10, 0] }, { "name": "Marker", "components": [{ "type": "PathFollower", "path": "/" }] }] } }
            """));
        Until("GameModeStarted");
        var selector = Objects.Clone(Assets.Find<SceneObject>("Selector")!).GetComponent<UICoinMultiplier>()!;
        var marker = selector.GetComponentInChildren<PathFollower>()!;
        // The shares 0.36 and 0.64 lie equally far from the middle but pay 3 and 2, so the zone
        // for 3 includes the first and ends before the second.
        foreach (var (place, multiplier) in new (float, float)[] { (0, 1.5f), (0.15f, 2), (0.36f, 3), (0.64f, 2), (1, 1.5f) })
        {
            marker.Share = place;
            Assert.Equal(multiplier, selector.MultiplierValue);
        }

        selector.StartMultiplier();
        // One way takes a second, so after 1.5 seconds the marker is on its way back at about 0.5.
        game.Seconds(1.5f); // to the end and halfway back
        selector.StopMultiplier();
        // A marker that had not stopped would have moved on towards the start by now and left the
        // middle.
        game.Seconds(0.4f);
        Assert.Equal(3, selector.MultiplierValue);
    }

    [Fact]
    public void A_display_of_bomb_charges_shows_the_default_bomb_and_follows_the_count()
    {
        Start(null, ContentFile.FromText("Charges.json", """
            { "blueprint": { "rect": [0, 0, 9, 9],
                "components": [
                  { "type": "CoreActor", "beginOnEnabled": true, "running": "Working", "stopOnFinish": false },
                  { "type": "BrixItemKeyManifest", "value": "DefaultBombCharge" }, "Image",
                  { "type": "MNF_ImageArray", "Images": ["."] }, { "type": "ItemDisplayBaseElementsManifest", "CountText": "Count" } ],
                "children": [
                  { "name": "Count", "rect": [0, 0, 9, 9], "components": ["Label"] },
                  { "name": "Working", "components": ["MultiStateComponent", "State_SetDefaultBombCurrencyCountText", "State_SetDefaultBombCurrencyIcon"] } ] } }
            """));
        Play("state Release");
        var display = Objects.Clone(Assets.Find<SceneObject>("Charges")!);
        // The count changes after the display has been shown, so a number read just once at the
        // beginning would fail.
        Play("wait 0.2\nown DefaultBombCharge 200");
        Assert.Equal("DefaultBomb", display.GetComponent<Image>()!.Sprite!.name);
        // The label adds what the 200 charges convert to, so the expected number is calculated
        // with the game's own conversion.
        Assert.Equal($"{200 + PlayerBombBlastrixUtility.ConvertDefaultBombCurrency(200)}", display.GetComponentInChildren<Label>()!.Text);
    }
}
