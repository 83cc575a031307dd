using Engine;

namespace Blastrix.Tests;

/// <summary>Boxes at the base: on the shelf, while they are opened, and when they are discarded.</summary>
public class BoxShelfTests : SavedDig
{
    static DS_ItemBoxGlobalPersistent Saved => DS_ItemBoxGlobalPersistent.GlobalSingle;
    static bool IsShowingRewards => Objects.FindAll<State_BlastrixObtainedItemPanelTrigger>()[0].ShowEvent.IsOperating(null);
    static List<Actor_ItemBoxListDisplay_Base> Slots => Objects.FindAll<Actor_ItemBoxListDisplay_Base>();

    void ComeHomeWith(string script)
    {
        Start();
        Play($"state Release\nwait 1\n{script}\npush GoHome\nstate Base");
    }

    [Fact]
    public void A_double_click_opens_one_box_and_its_contents_survive_a_kill_before_they_are_seen()
    {
        ComeHomeWith("give SupplyBox 2");
        var openings = 0;
        ItemBoxOpenEvent.OnItemBoxOpened += _ => openings++;
        Play("push Boxes\nuntil Open");
        Slots[0].OnUnlockButtonClicked();
        Slots[0].OnUnlockButtonClicked();

        Play("push NextItem\nuntil \"Energy Cell\"\nwait 5\nuntil \"Energy Cell\"\ntap Enter\nuntil \"Golden Key\"");
        Play("empty-box\npush Collect\nwait 1");
        Assert.False(IsShowingRewards);
        Assert.Equal(1, openings);

        Play("push Open\npush NextItem\nwait 2 frames");
        Kill();
        Start();
        Until("ApplicationPrepared");
        Assert.Equal(0, Count("SupplyBox"));
        Assert.Equal(2, Count("GoldenKey"));
    }

    [Fact]
    public void Hurrying_a_timed_box_leaves_the_ready_one_ready_and_the_endless_shelf_lifts_the_limit()
    {
        ComeHomeWith("timed-box SilverCardBox 0\ntimed-box SilverCardBox 4.5\ngive RewardedVideoTicket");
        Play("push Boxes\nwait 0.15\ntap Digit9\nwait 3"); // too early to be meant for the ticket
        Assert.Equal(1, Count("RewardedVideoTicket"));
        Play("until \"SLOT 3\"\nuntil \"Max Slot : 3\"\npush Hurry\npush NextItem\nwait 0.1");
        Assert.Equal(1, Count("SilverCardBox"));
        Assert.True(Clock.LocalTime >= Assert.Single(Saved.TimedItemBoxOpenTimes[Item("SilverCardBox").MinimizedKey]));

        ToggleableRequestProvider.CloseToggleable("BoxOpeningPanel"); // in the middle of the reveal
        Play("until \"SLOT 2\"\npush Fold\nuntil gone Open\nuntil gone BoxShelfPanel/Empty\npush Fold\nuntil Open");
        Play("push EndlessShelfOffer/Buy\npush Confirm\nuntil gone EndlessShelfOffer");
        Assert.Single(Slots);
        Assert.Empty(errors);
    }

    [Theory]
    [InlineData("push BoxShelfPanel/Close\npush Dig\nstate Release\nwait 3")]
    [InlineData("until NextItem")]
    public void A_box_that_was_paid_for_stays_ready_if_a_run_or_the_end_of_the_game_keeps_it_closed(string interruption)
    {
        ComeHomeWith("timed-box SilverCardBox 3\ntimed-box SilverCardBox 4\ngive RewardedVideoTicket");
        Play("push Boxes\npush Hurry\n" + interruption);
        Kill();
        Start();
        Until("ApplicationPrepared");
        Assert.Equal((2, 0), (Count("SilverCardBox"), Count("RewardedVideoTicket")));
        Assert.Equal([true, false],
            Saved.TimedItemBoxOpenTimes[Item("SilverCardBox").MinimizedKey].Select(time => time <= Clock.LocalTime));
    }

    [Fact]
    public void Opening_another_box_while_the_ticket_for_one_is_torn_leaves_no_time_behind()
    {
        ComeHomeWith("timed-box SilverCardBox 0\ntimed-box SilverCardBox 4\ngive RewardedVideoTicket");
        Play("push Boxes\npush Hurry\npush Open\nempty-box\npush Collect\nempty-box\npush Collect\nwait 1");
        Assert.Equal(0, Count("SilverCardBox"));
        Assert.Empty(Saved.TimedItemBoxOpenTimes[Item("SilverCardBox").MinimizedKey]);
        Assert.Empty(errors);
    }

    [Fact]
    public void A_timed_box_that_was_found_while_the_clock_was_ahead_waits_no_longer_than_others()
    {
        ComeHomeWith("timed-box SilverCardBox 180");
        var box = Item("SilverCardBox");
        Assert.InRange((Saved.GetItemBoxOpenTime(box, 0) - Clock.LocalTime).TotalHours, 0,
            box.GetDataSet<DS_ItemBox>().TimedLockDurationInHours);
    }

    [Fact]
    public void The_button_stays_when_the_last_box_leaves_a_key()
    {
        ComeHomeWith("give SupplyBox");
        Play("push Boxes\npush Open\nempty-box\npush Collect\nuntil BoxShelfPanel/Empty\npush BoxShelfPanel/Close\nuntil Dig\nuntil Boxes");
    }

    [Theory]
    [InlineData("give GoldenKey", "0")]
    [InlineData("give GoldenCardBox 2", "2")]
    [InlineData("give GoldenCardBox 2\ngive GoldenKey", "ready")] // one can be opened
    public void The_button_counts_boxes_and_not_keys(string script, string mark)
    {
        ComeHomeWith(script);
        Play("until Boxes");
        Assert.Equal(mark, OnScreen.FindShowing("Boxes/Ready").Any() ? "ready"
            : string.Concat(OnScreen.FindShowing("Boxes/Time").Select(count => count.sceneObject.GetComponentInChildren<Label>()!.Text)));
    }

    [Fact]
    public void A_locked_box_takes_its_key_only_if_something_comes_out()
    {
        ComeHomeWith("give GoldenCardBox");
        Play("push Boxes\npush NoKey\nwait 3\ngive GoldenKey");
        var rows = DS_ItemBoxGlobal.GlobalSingle.rewardTypeCountProbabilities;
        DS_ItemBoxGlobal.GlobalSingle.rewardTypeCountProbabilities = [];
        Play("push Open\nempty-box\nwait 1");
        Assert.Equal(1, Count("GoldenCardBox"));
        Assert.Equal(1, Count("GoldenKey"));

        DS_ItemBoxGlobal.GlobalSingle.rewardTypeCountProbabilities = rows;
        Play("push Open\nempty-box\nwait 1");
        Assert.Equal(0, Count("GoldenCardBox"));
        Assert.Equal(0, Count("GoldenKey"));
        Assert.Empty(Objects.FindAll<Actor_ItemBoxListSection>());
        Assert.Empty(errors);
    }

    [Fact]
    public void Boxes_among_rewards_are_opened_first_unless_they_lack_a_key_or_a_run_begins()
    {
        ComeHomeWith("");
        Play("until Dig\nreward UpgradeGear:3,GoldenCardBox:1\npush OpenBox\npush Collect\npush Collect\nwait 1");
        Assert.Equal(1, Count("GoldenCardBox"));

        Play("reward UpgradeGear:3,SupplyBox:2\nempty-box\nuntil \"x6\"\npush Collect\npush OpenBox\nuntil \"x3\"\npush Collect\nwait 1");
        Assert.Equal(2, Count("GoldenKey"));

        Play("reward SupplyBox:1\nuntil NextItem\nraise PlayerReleased\nwait 1");
        Assert.Equal(1, Count("SupplyBox"));
        Assert.False(IsShowingRewards);
    }

    [Theory]
    [InlineData("give SilverCardBox 3", 3, true)]
    [InlineData("give SilverCardBox 2", 3, true)] // one was opened after they were received
    [InlineData("give SilverCardBox", 3, false)]
    [InlineData("give SilverCardBox 3\ngive UnlimitedBoxesProduct", 5, false)]
    public void Only_boxes_above_the_limit_are_discarded(string script, int left, bool asks)
    {
        ComeHomeWith($"{script}\nsurplus-box SilverCardBox 2");
        if (asks) Play("push Discard\ntap Enter");
        Play("until Dig");
        Assert.Equal(left, Count("SilverCardBox"));
        Assert.Empty(Saved.ItemBoxCountsToDiscard);
        Assert.Empty(errors);
    }

    [Theory]
    [InlineData(1, "until Dig")] // there is room again
    [InlineData(2, "push Discard\nuntil Dig")]
    public void A_box_can_be_opened_before_any_are_discarded(int surplus, string rest)
    {
        ComeHomeWith(
            $"timed-box SilverCardBox 0\ntimed-box SilverCardBox 4\ntimed-box SilverCardBox 5\nsurplus-box SilverCardBox {surplus}");
        Play($"push BoxDiscardPanel/Shelf\npush BoxShelfPanel/Open\nempty-box\npush Collect\npush BoxShelfPanel/Close\n{rest}");
        Assert.Equal(3, Count("SilverCardBox"));
        Assert.Empty(errors);
    }

    [Fact]
    public void A_rune_box_says_why_it_stays_closed_if_no_rune_is_left()
    {
        ComeHomeWith("give RuneBox");
        DS_RuneGlobal.GlobalSingle.RunePlacementDataList = [];
        Play("push Boxes\npush Open\nuntil \"You already have every rune\"");
        Assert.Equal(1, Count("RuneBox"));
    }

    [Fact]
    public void The_scripted_player_opens_what_is_ready_and_digs_on()
    {
        ComeHomeWith("give SupplyBox\ngive GoldenCardBox 2\ngive RuneBox\ntimed-box SilverCardBox 5");
        var player = new ScriptedPlayer();
        for (var frame = 0; frame < 6000 && !PlayerStatus.IsInRun; frame++)
        {
            player.Tick();
            game.Frames();
        }
        Assert.True(PlayerStatus.IsInRun);
        Assert.Equal(["SilverCardBox", "GoldenCardBox"], DefaultPlayerInventory.Data.GetOwnedItemBoxes().Select(box => box.name));
        Assert.Equal(1, Count("GoldenCardBox"));
    }
}
