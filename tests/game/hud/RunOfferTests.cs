/*
 * Plays scripted runs of the game and checks the offers that refill bombs or enlarge the cargo in
 * exchange for a rewarded clip or a ticket. After StartRun a test keeps the starting values in
 * locals, hands Play scripts with one command per line, and compares the live readings with those
 * values. The bonus is checked as a difference from the start, and it has to be gone once the paid
 * run is over. The popup's placement is tested apart from this, as plain arithmetic without a
 * game.
 */
using Engine;

namespace Blastrix.Tests;

public class RunOfferTests : AdsGame
{
    /// <summary>
    /// Looked up anew on each call, so a starting value has to be kept in a local before the script
    /// changes it.
    /// </summary>
    static INumericAttribute Attribute(string key) => BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<INumericAttribute>(key);
    static int Bombs => BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb!.GetCountInDefaultInventory();
    static int Tickets => DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey.GetCountInDefaultInventory();
    static bool IsPaused => Clock.IsSuspended;
    /// <summary>
    /// Matches the Take button of BombOffer as well as that of CargoOffer, and only while it can be
    /// pressed.
    /// </summary>
    static bool IsOffered => Objects.FindAll<Button>().Exists(button => button.name == "Take" && button.CanInteract);

    [Fact]
    public void The_bomb_offer_waits_for_its_level_outlasts_a_closed_clip_and_pays_for_one_run()
    {
        StartRun();
        var (power, cargo) = (Attribute("Power").Current, Attribute("Cargo").CurrentMax);
        Play("own DefaultBomb 0\nwait 1");
        Assert.False(IsOffered);

        // The count goes to 1 and back to 0 so that the bombs run out once more, now at level 2.
        // Closing the clip early must leave them at 0.
        Play("level 2\nown RewardedVideoTicket 0\nown DefaultBomb 1\nown DefaultBomb 0\npush BombOffer/Take\npush Clip/Close\nwait 2");
        Assert.Equal(0, Bombs);
        Play("until BombOffer/Ready\npush BombOffer/Take\nuntil Clip\nuntil gone Clip\nuntil BombsRefilled/Look\nuntil gone BombsRefilled/Look");
        Assert.Equal(RunOfferState.RefillCount, Bombs);
        Assert.Equal(power + 30, Attribute("Power").Current);
        Assert.Equal(cargo + 50, Attribute("Cargo").CurrentMax);

        Play("haul Gold 500\nwait 1");
        Assert.False(IsOffered); // one offer per run
        Play("push GoHome\nwait 6");
        Play("tap Enter\nstate Base");
        // Both bonuses end with the run, so at the base the attributes are back at their starting
        // values.
        Assert.Equal(power, Attribute("Power").Current);
        Assert.Equal(cargo, Attribute("Cargo").CurrentMax);
    }

    [Fact]
    public void An_offer_returns_after_the_bag_times_out_and_pays_even_if_the_hud_has_closed()
    {
        StartRun();
        var (cargo, bombs) = (Attribute("Cargo").CurrentMax, Bombs);
        // Of these 20 seconds, 3 pass between the two taps of Tab. The offer is still up after
        // them and gone 2 seconds later.
        Play("level 2\nown RewardedVideoTicket 1\nown DefaultBomb 0\nwait 13\ntap Tab\nwait 3\ntap Tab\nwait 4");
        Assert.True(IsOffered);
        game.Seconds(2);
        Assert.False(IsOffered);

        // Tab follows Take at once, so the payment has to arrive although the HUD is closed.
        Play($"haul Gold {(int)cargo - 1}\npush CargoOffer/Take\ntap Tab\nwait 4\ntap Tab\nwait 4");
        Assert.False(IsOffered);
        Assert.Equal(0, Tickets);
        // The script set the bombs to 0, so this holds only if they have been refilled as well.
        Assert.Equal(bombs, Bombs);
        Assert.Equal(2 * cargo, Attribute("Cargo").CurrentMax);
        // Current is the free space: 2 * cargo less the cargo - 1 pieces hauled leaves cargo + 1.
        Assert.Equal(cargo + 1, Attribute("Cargo").Current);
    }

    [Fact]
    public void A_ticket_that_is_torn_on_the_way_home_pays_for_the_next_run()
    {
        StartRun();
        var (power, cargo) = (Attribute("Power").Current, Attribute("Cargo").CurrentMax);
        const string GoHome = "haul Gold 3\npush GoHome\npush Sell\nstate Base\nwait 1\n";
        // GoHome follows Take directly, so the ticket is spent while the run is ending. The bonus
        // must then show up in the run that the second part of the script starts.
        Play("level 2\nown RewardedVideoTicket 1\nown DefaultBomb 0\npush BombOffer/Take\n" + GoHome
            + "timeout 30\nautoplay 0 Dig\npush Dig\nstate Release\nwait 1");
        Assert.Equal((0, power + 30, cargo + 50), (Tickets, Attribute("Power").Current, Attribute("Cargo").CurrentMax));
        Play(GoHome);
        Assert.Equal((power, cargo), (Attribute("Power").Current, Attribute("Cargo").CurrentMax));
    }

    [Fact]
    public void An_offer_waits_while_the_hud_hides_it()
    {
        StartRun();
        var warnings = new List<string>();
        // Subscribed before the offer comes up, so that a warning from any later step fails the
        // last assertion.
        Log.Written += entry => { if (entry.Kind == LogKind.Warning) warnings.Add(entry.Message); };
        var hud = Objects.FindAll<ToggleableActor>().Single(panel => panel.name == "InGamePanel").GetDataSet<DS_InGamePanel>();
        var fight = new SceneObject("Fight").transform;
        Play("level 2\nown RewardedVideoTicket 0");
        // The HUD is minimized before the bombs run out. The offer therefore falls due while it
        // cannot be seen.
        hud.RegisterToMinimizeRequest(InGamePanelMinimizeRequestPreset.BossFight, fight);
        // These 43 seconds are longer than an offer stays up, so one whose time ran on while
        // hidden would be over before the HUD returns.
        Play("own DefaultBomb 0\nwait 20\ntap Tab\nwait 3\ntap Tab\nwait 20");
        Assert.False(IsOffered);
        hud.UnRegisterFromMinimizeRequest(InGamePanelMinimizeRequestPreset.BossFight, fight);
        Play("wait 2");
        Assert.True(IsOffered);
        Play("wait 15");
        Assert.False(IsOffered);
        Assert.Empty(warnings);
    }

    [Fact]
    public void The_popup_stays_until_a_choice_has_paid_or_it_is_closed()
    {
        StartRun();
        Play("rewarded-buttons VideoOrTicketPopup\nlevel 2\nown RewardedVideoTicket 0\nown DefaultBomb 0\npush BombOffer/Take");
        Assert.True(IsPaused);
        Play("push RewardedChoice/Close");
        Assert.False(IsPaused);

        // With no ticket UseTicket pays nothing, and neither does a closed clip, so the popup
        // stays and the game remains paused.
        Play("push BombOffer/Take\npush UseTicket\nwait 3\npush WatchClip\npush Clip/Close\nwait 1");
        Assert.True(IsPaused);
        Assert.Equal(0, Bombs);

        // The second click and Escape come while the first choice is being paid. Only one of the
        // two tickets may go.
        Play("own RewardedVideoTicket 2\npush UseTicket\nclick UseTicket\ntap Escape\nwait 3");
        Assert.False(IsPaused);
        Assert.Equal(1, Tickets);
        Assert.Equal(RunOfferState.RefillCount, Bombs);
    }
}

public class RewardedPopupPlacementTests
{
    /// <summary>
    /// The area is 200 high and the result is the card's centre. From -600 the area's top is -400,
    /// and -400 + 20 + 600 / 2 = -80. From 400 the card hangs below: 400 - 20 - 600 / 2 = 80.
    /// </summary>
    [Theory]
    [InlineData(-600, -80)] // above an area in the lower half
    [InlineData(400, 80)]    // below one in the upper half
    public void The_popup_opens_beside_its_area(float areaBottom, float cardY) => Assert.Equal(cardY,
        Actor_BlastrixRewardedTypeSelectionPopup.CardY(new(0, areaBottom, 500, 200), new(-2000, -1344, 4000, 2688),
            cardHeight: 600, gap: 20));
}
