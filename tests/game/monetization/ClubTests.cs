using Engine;

namespace Blastrix.Tests;

public class ClubTests : GameStart
{
    static readonly DateTime start = new(2030, 5, 1, 12, 0, 0);

    static InitProc_IAP Service => Assets.Find<InitProc_IAP>("Purchases")!;

    void GoToBase(DateTime now, string then = "")
    {
        Start(now);
        Until("ApplicationPrepared");
        GlobalDataSets.GetDataSet<DS_TutorialPersistent>().IsLeaderboardOpenedShown.Value = true;
        Play("state Release\nlevel 3\nnolevels\npush GoHome\nuntil Collect\n" + then);
    }

    void GoToStore()
    {
        GoToBase(start, "push LevelUpPanel/Collect\npush Great\nstate Base\nuntil gone LevelUpPanel/Dialog\nown PocketMoney 2000");
        Play("push StoreTab\npush StorePanel/More\nwait 0.5");
    }

    void Join(string entry)
    {
        Play($"push {entry}\nuntil \"40 bombs\"\npush Join\npush Confirm\nuntil \"ELITE BONUS\"\nuntil \"+40\"");
        Play("push Collect\nuntil gone \"ELITE BONUS\"\npush OpenBox\npush Collect");
    }

    [Fact]
    public void A_member_gets_a_bonus_each_day_before_anything_else_at_the_base_and_returns_what_was_lent()
    {
        GoToStore();
        var tickets = Count("RewardedVideoTicket");
        Join("Offers/Elite");
        Kill();

        Start(start.AddHours(11)); // the same day
        Play("state Base\nwait 2");
        Assert.Equal((tickets + 3, 1), (Count("RewardedVideoTicket"), Count("RemoveAds")));
        Assert.False(Service.CanCollectSubscriptionReward(Item("EliteClub").Key));
        Quit();

        Start(start.AddDays(1));
        Play("until \"ELITE BONUS\"");
        Kill(); // before it was collected

        Start(start.AddDays(1));
        Play("until \"ELITE BONUS\"\npush Collect\nwait 0.2");
        Kill(); // while the icons fly
        Start(start.AddDays(1));
        Play("state Base\nwait 2");
        Assert.Equal(tickets + 6, Count("RewardedVideoTicket"));

        Play("push Allow\npush StoreTab\npush StorePanel/More\nwait 0.5\npush Leave\nuntil \"Stay\"");
        Quit();
        Start(start.AddDays(31));
        Play("state Base\nwait 2");
        Assert.Equal((0, 1501), (Count("RemoveAds"), Count("PocketMoney")));
    }

    /// <summary>Older versions only stored the order on this computer, where another save may have paid for it.</summary>
    [Theory]
    [InlineData(true, 1002)]
    [InlineData(false, 1501)]
    public void A_club_from_an_older_version_renews_in_the_save_that_has_paid_for_it(bool hasPaid, int moneyLeft)
    {
        GoToStore();
        Join("Offers/Elite");
        var saved = GlobalDataSets.GetDataSet<DS_IAPPersistent>();
        saved.Subscriptions = [];
        if (!hasPaid) saved.ProcessedTransactionIds.Clear();
        saved.SaveData(null);
        Quit();

        Start(start.AddDays(31));
        Play("state Base\nwait 2");
        Assert.Equal(moneyLeft, Count("PocketMoney"));
    }

    [Fact]
    public void A_clock_that_is_moved_to_and_fro_pays_no_bonus_twice()
    {
        GoToStore();
        var tickets = Count("RewardedVideoTicket");
        Join("Offers/Elite");
        foreach (var (days, bonuses) in new[] { (0, 1), (5, 2), (0, 2), (3, 2), (5, 2), (6, 3) })
        {
            Clock.WallClock = () => new(start.AddDays(days));
            Service.CollectSubscriptionReward(Item("EliteClub").Key);
            Assert.Equal(tickets + 3 * bonuses, Count("RewardedVideoTicket"));
        }
    }

    [Fact]
    public void The_last_chosen_tab_stays_however_quickly_the_player_switches()
    {
        GoToStore();
        Play("push Offers/VIP\nwait 0.5");
        var panel = Objects.FindAll<Panel_Subscriptions>()[0].Panel;
        Assert.Equal((-750, 0), (BadgeOf(panel.EliteSubscriptionTabActor), BadgeOf(panel.VIPSubscriptionTabActor)));

        // To the left and to the right, first by less than a swipe and then by enough.
        foreach (var way in new[] { 49, 60 }) Play($"press 1600 1344\nmove {1600 + way} 1344 0.1\nrelease\nwait 0.1");
        Play("tap V\nwait 0.4\ntap E\nwait 1.3\ntap V\nwait 0.1\ntap E\nwait 4");
        Assert.Equal((0, 750), (BadgeOf(panel.EliteSubscriptionTabActor), BadgeOf(panel.VIPSubscriptionTabActor)));
        Assert.Equal(Item("EliteClub"), panel.ActiveTabKey);

        static int BadgeOf(Actor tab) => (int)MathF.Round(((RectTransform)tab.transform.Find("Flag/Pennant")!).AnchoredPosition.X);
    }
}
