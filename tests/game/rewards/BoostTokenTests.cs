/*
 * Plays through boosts, which make bombs free or cargo endless for a time or for good, and checks
 * their clock display. Most steps are scripts for Play, with one command per line, and the
 * assertions read the state of Bombs and Cargo between them. Boosts come from tokens, rewarded
 * clips, tickets and purchases, and the tests follow them through panels, a kill and their end.
 */
using Engine;

namespace Blastrix.Tests;

public class BoostTokenTests : AdsGame
{
    /// <summary>
    /// Bombs and Cargo are picked by index, so they depend on the order of the global list.
    /// </summary>
    static BoostTypeData Bombs => DS_BlastrixBoostGlobal.GlobalSingle.Boosts[0];
    static BoostTypeData Cargo => DS_BlastrixBoostGlobal.GlobalSingle.Boosts[1];

    [Fact]
    public void Timed_tokens_become_seconds_that_survive_a_kill_and_run_out()
    {
        StartRun();
        // Two tokens add up to 960 seconds, the 16 minutes of the panel text below, less the
        // second that has passed.
        Play("give LongBombToken 2\nwait 1.1");
        Assert.Equal(0, Count("LongBombToken"));
        Assert.Equal(959, Bombs.LongestRemainingTime, 1f);
        // A bomb is laid while the boost runs, and all three must still be there.
        Play("own DefaultBombCharge 0\nown DefaultBomb 3\ndown S\ndown Space\nwait 3\nup Space\nup S");
        Assert.Equal(3, Count("DefaultBomb"));
        // The token is received while nothing converts tokens.
        DefaultPlayerInventory.Data.Dictionary[Item("CargoToken").Key] = 1;
        DefaultPlayerInventory.SaveData();
        Kill();

        Start();
        Until("ApplicationPrepared");
        Assert.Equal(959, Bombs.LongestRemainingTime, 20f); // it uses the wall clock, which also continues while a slow machine loads
        Assert.Contains("16 minutes", Bombs.ActiveBoosts[0].ObtainedPanelDescription);
        Assert.Equal(179, Cargo.LongestRemainingTime, 1f);
        Assert.Equal(0, Count("CargoToken"));

        // Shortening the time directly saves waiting for three minutes. The expired boost must
        // also vanish from the saved dictionary, where only the bombs remain.
        Cargo.ActiveBoosts[0].RemainingTime = 2;
        game.Seconds(2.2f); // at the base
        Assert.False(Cargo.IsActive);
        Assert.Equal(["FreeDefaultBomb"], DS_BlastrixBoostGlobalPersistent.GlobalSingle.ActiveBoostsTimeDictionary.Keys);
    }

    [Fact]
    public void Each_new_boost_gets_its_panel_and_owned_items_keep_theirs_active()
    {
        StartRun();
        Play("""
            reward BombToken:1,InfiniteCargoToken:1,BombFactory:1,UpgradeGear:1
            wait 1
            push Great
            wait 1
            push Great
            wait 1
            push Great
            push InGameObtainedPanel/Great
            until gone InGameObtainedPanel/Great
            reward InfiniteCargoToken:1
            wait 1
            """);
        // The second infinite token adds neither a panel nor another boost.
        Assert.Null(Objects.FindFirst<State_BoostObtainedPanel>());
        Assert.True(Bombs.HasInfiniteInstance);
        Assert.Single(Cargo.ActiveBoosts);

        // Boosts from owned items end with the item. For the bombs only the infinite part is
        // checked, as the timed token was given as well.
        Play("own InfiniteCargoToken 0\nown BombFactory 0");
        Assert.False(Cargo.IsActive);
        Assert.False(Bombs.HasInfiniteInstance);
        // Going home closes the panel, and the next reward is still shown.
        Play("reward BombToken:1\nuntil \"Your basic bombs are free for the next 6 minutes. The clock runs at home, too.\"\nraise RequestRebase\nstate Base\nreward Gold:1\npush OpenBox");
    }

    [Fact]
    public void A_card_pays_once_for_a_clip_or_a_ticket_and_sells_its_products()
    {
        StartRun();
        GlobalServices.GetService<IBlastrixAdsService>().RecordUse(RewardedPlacementType.Purchase); // as the end of the lessons does
        // Closing the clip early pays nothing, and the card can be used again afterwards.
        Play("own RewardedVideoTicket 0\nshow BoostPanel\npush Bombs/Watch\npush Clip/Close\nwait 3");
        Assert.False(Bombs.IsActive);
        Play("until Bombs/Video\npush Bombs/Watch\nuntil Clip\nuntil gone Clip\nuntil Bombs/Free/Active\nuntil Cargo/Waiting\nuntil \"Tomorrow\"");
        Assert.InRange(Bombs.LongestRemainingTime, 170, 180);

        // The card is pressed twice in quick succession, but only one of the two tickets may be
        // spent.
        Play("later 24 hours\nown RewardedVideoTicket 2\nuntil Cargo/AtOnce/Ticket\npush Cargo/Watch\nclick Cargo/Watch\ntap Escape\nwait 4");
        Assert.Equal(1, Count("RewardedVideoTicket"));
        Assert.InRange(Cargo.LongestRemainingTime, 170, 180);

        // Bought while the temporary boost is active.
        const string Thanks = "push Confirm\npush Great\nwait 1\nshow BoostPanel\n";
        Play($"own PocketMoney 10000\nshow BoostPanel\npush Cargo/Buy\n{Thanks}until Cargo/Paid/Active\nuntil Cargo/Infinite");
        Play($"push Factory/Buy\n{Thanks}until Factory/Owned\nuntil Bombs/Needless");
    }

    [Fact]
    public void A_full_cargo_is_not_called_full_while_ore_takes_no_room()
    {
        StartRun();
        Play("haul Copper 50\nuntil Cargo/Full\ngive CargoToken\nuntil Cargo/Endless\nuntil gone Cargo/Full");
        // Once the boost runs out, the unchanged haul of 50 counts as full again.
        Cargo.ActiveBoosts[0].RemainingTime = 1;
        Play("until Cargo/Full\nuntil gone Cargo/Endless");
    }
}

public class BoostClockTests
{
    /// <summary>
    /// Halves go to the even second: 59.5 becomes 60 and carries into the minutes, while 58.5
    /// becomes 58. Hours appear only from 3600 seconds on.
    /// </summary>
    [Theory]
    [InlineData(59.5f, "01:00")]
    [InlineData(58.5f, "00:58")]
    [InlineData(3599.4f, "59:59")]
    [InlineData(3725, "01:02:05")]
    public void The_clock_rounds_to_seconds(float seconds, string shown) =>
        Assert.Equal(shown, BoostPurchaseRemainingTimeDisplay.Format(seconds));
}
