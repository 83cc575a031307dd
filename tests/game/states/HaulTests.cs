using Engine;

namespace Blastrix.Tests;

/// <summary>The way home of a player who has something to sell, in the real game.</summary>
public class HaulTests : GameStart
{
    static IInventory Haul => GlobalDataSets.GetDataSet<IInventory>("CollectedItems");
    static int Coins => DS_BlastrixCurrencyProvider.CoinKey.GetCountInDefaultInventory();
    static Transform? Panel => Objects.FindAll<ToggleableActor>().Find(panel => panel.name == "HaulPanel")?.transform.Find("Look");
    static string Text(string path) => Panel!.Find(path)!.GetComponent<Label>()!.Text;
    static void Click(string name) => Objects.FindAll<Button>().Single(button => button.name == name).Click();

    void ComeHome(int earningLevel, params (string Ore, int Pieces)[] haul)
    {
        Until("GameModeStarted");
        Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased, 5));
        game.Seconds(0.5f);
        BRIXPlayerHelper_Upgrade.EarningKey.SetToDefaultInventory(earningLevel);
        foreach (var (ore, pieces) in haul) Haul.SetItemCount("ItemType=Ore,ItemTypeCount=" + ore, pieces, true);
        Click("GoHome");
    }

    void Open() => Assert.True(game.Until(() => Panel is { sceneObject.IsActive: true }, 10), string.Join('\n', errors));

    [Fact]
    public void The_haul_is_shown_and_sold_on_the_way_home()
    {
        Start();
        // With half as much again as the plain price.
        ComeHome(10, ("Copper", 12), ("Gold", 3), ("Ruby", 1));
        Open();
        game.Frames(5);
        var cards = Objects.FindAll<CoreActor>().Where(card => card.transform.Parent?.name == "Content").OrderBy(card => card.transform.SiblingIndex).ToArray();
        Assert.Equal(["Gold ×3 108", "Ruby ×1 90", "Copper ×12 72"],
            cards.Select(card => string.Join(' ', new[] { "Name", "Count", "Price/Count" }.Select(label => card.transform.Find(label)!.GetComponent<Label>()!.Text))));

        game.Seconds(4);
        Assert.Equal(("270", "0", BlastrixGameState.PreBase), (Text("Frame/Total/Price/Count"), Text("Coins/Count"), BrixGameStateProvider.GameState));
        Assert.DoesNotContain(Objects.FindAll<Button>(), button => button.name == "Dig");
        for (var i = 1; i < cards.Length; i++) Assert.True(cards[i - 1].transform.LocalPosition.Y - cards[i].transform.LocalPosition.Y > 200, "The cards cover each other.");

        // Once, however often it is pressed.
        var sold = new List<string>();
        EventRegistry<ItemSoldArgs>.Register("ItemSold", (_, sale) => sold.Add($"{sale.SoldItemCount} {sale.ItemKeyProvider.name} for {sale.GivenItems![0].Count}"));
        Click("Sell");
        Click("Sell");
        Assert.Equal((270, 0), (Coins, Haul.TotalItemCount));
        Assert.Equal(["12 Copper for 72", "3 Gold for 108", "1 Ruby for 90"], sold);
        Assert.True(game.Until(() => BrixGameStateProvider.GameState == BlastrixGameState.Base, 5));
        Assert.True(game.Until(() => Text("Coins/Count") == "270", 0.5f), "The counter stops short of the sale.");   // the last coins may still fly
        game.Seconds(1);
        Assert.Null(Panel);

        // The next run brings nothing, so nothing keeps the player.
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

    [Theory]
    [InlineData(false, 40, 0)] // the haul waits for the next way home
    [InlineData(true, 0, 160)]
    public void Whoever_leaves_the_game_on_the_way_home_has_the_haul_or_the_coins(bool hasSold, int pieces, int coins)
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
}
