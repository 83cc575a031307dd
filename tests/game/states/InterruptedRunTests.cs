/*
 * Kills the game at awkward moments and compares the next start with what was there before. Each
 * test notes holes, ore, haul, coins or bombs, calls Kill, starts again on the same save folder
 * and expects the same numbers. One test needs no kill: it reads the save file directly to see
 * when a change at the base arrives there.
 */
namespace Blastrix.Tests;

/// <summary>The game is killed before the haul is sold.</summary>
public class InterruptedRunTests : SavedDig
{
    [Theory]
    [InlineData(false)] // during the run, 20 seconds after its start
    [InlineData(true)]  // while the haul panel is open
    public void A_kill_keeps_holes_ore_and_haul_and_the_haul_sells_at_the_next_start(bool goesHome)
    {
        StartAndLoadMap();
        var began = Engine.Clock.RealNow;
        DigForOre();
        var (holes, taken, haul) = (Holes, OreTaken, Haul.TotalItemCount);
        if (goesHome)
        {
            Press("GoHome");
            Assert.True(game.Until(() => Shown("Sell") is not null));
        }
        else game.Until(() => Engine.Clock.RealNow - began >= 20, 20);
        Kill();

        StartAndLoadMap();
        Assert.Equal(holes, Holes);
        Assert.Equal(taken, OreTaken);
        Assert.Equal(haul, Haul.TotalItemCount);

        // The haul is offered for sale right after the restart, even if the kill came during the
        // run and nobody had gone home.
        Press("Sell");
        Assert.Equal(0, Haul.TotalItemCount);
        Assert.True(Coins > 0);
        game.Seconds(4);
        Assert.Null(Shown("Sell"));
        Press("Dig");
        Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased));
    }

    [Fact]
    public void A_kill_as_soon_as_the_base_opens_keeps_the_sale()
    {
        StartAndLoadMap();
        DigForOre();
        Press("GoHome");
        Assert.True(game.Until(() => Shown("Sell") is not null));
        Press("Sell");
        Assert.True(game.Until(() => BrixGameStateProvider.GameState == BlastrixGameState.Base));
        // Comparing with the exact number finds a sale that was lost as well as one that was paid
        // again after the restart.
        var coins = Coins;
        Assert.True(coins > 0);
        Kill();

        StartAndLoadMap();
        Assert.Equal((coins, 0), (Coins, Haul.TotalItemCount));
    }

    [Fact]
    public void What_changes_at_the_base_is_saved_within_20_seconds()
    {
        StartAndLoadMap();
        Press("GoHome");
        Assert.True(game.Until(() => BrixGameStateProvider.GameState == BlastrixGameState.Base));
        // Lets the changes from coming home reach the disk first. Otherwise a late write of theirs
        // could pass for the change made below.
        game.Seconds(5);
        SaveStore.Local.Flush();
        var before = Stored();
        // Nothing asks for this change to be saved, so it depends on the game's regular saving.
        GlobalDataSets.GetDataSet<DS_PlayerDBPersistent>().SelectedTitleIndex.Value = 3;
        game.Seconds(20);
        Assert.True(SpinWait.SpinUntil(() => !Stored().SequenceEqual(before), TimeSpan.FromSeconds(10))); // the writer takes real time

        // Returns the stored bytes of one entry, so changes elsewhere in the file do not count.
        byte[] Stored()
        {
            var entries = new OrderedDictionary<string, SavedEntry>();
            SaveFormat.Read(File.ReadAllBytes(Path.Combine(saves, "Default.save")), entries);
            return entries["Global-DS_PlayerDBPersistent"].Json.ToArray();
        }
    }

    /// <summary>The gear is added to the player's inventory, which is saved immediately, and the ore to the haul.</summary>
    [Fact]
    public void A_kill_right_after_a_gear_was_found_loses_no_ore_and_returns_no_bomb()
    {
        StartAndLoadMap();
        // The full number of bombs is noted before digging, so that the range check below can
        // prove that bombs were used. Without that, bombs returned by the kill would go unnoticed.
        var (bomb, full) = (PlayerStatus.Unit.DefaultBomb!.Key, PlayerStatus.DefaultBombsLeft);
        DigForOre();
        // This saves the inventory at once, and with it the used bombs. Holes and ore have to be
        // saved to match, or the restart would show bombs spent on nothing.
        DefaultPlayerInventory.AddItem(DS_BlastrixCurrencyProvider.UpgradeGearKey, 1, saveImmediately: true);
        var (holes, taken, haul, experience, bombs) =
            (Holes, OreTaken, Haul.TotalItemCount, PlayerStatus.Experience.TotalExpCount, PlayerStatus.DefaultBombsLeft);
        Assert.InRange(bombs, 0, full - 1);
        Kill();

        // Looks at the file before the next start has a chance to change it.
        Assert.Equal(bombs, new SaveStore(saves).Load<InventoryData?>("Global-InventoryData", "Default.save", null)!.GetItemCount(bomb));
        StartAndLoadMap();
        Assert.Equal(holes, Holes);
        Assert.Equal((taken, haul, experience), (OreTaken, Haul.TotalItemCount, PlayerStatus.Experience.TotalExpCount));
    }
}
