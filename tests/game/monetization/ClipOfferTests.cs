using Engine;

namespace Blastrix.Tests;

/// <summary>Tests the offers to remove the interstitials, and the announcement of the next world.</summary>
public class ClipOfferTests : GameStart
{
    const string FirstClipIsDue = "state Release\nlevel 3\nnolevels\nplayed 700\ninterstitial-due\npush GoHome\n";

    /// <summary>Marks the features that would interrupt at the base as announced.</summary>
    void StartWithoutNews(DateTime? now = null)
    {
        Start(now);
        Until("ApplicationPrepared");
        var tutorials = GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
        tutorials.IsForestDLCMapOpenedShown.Value = tutorials.IsLeaderboardOpenedShown.Value = true;
        // The fair and the challenge would take the places of offers.
        GlobalDataSets.GetDataSet<IVar<bool>>("SpinEnabled").Value = false;
        DS_CollectChallengeGlobal.GlobalSingle.ChallengeAvailable = false;
    }

    [Fact]
    public void The_first_clip_introduces_itself_once_and_stays_away_if_it_is_bought_off()
    {
        StartWithoutNews();
        Play(FirstClipIsDue + "push FirstClipPanel/NoThanks\nuntil \"MINER'S TIP\"\nuntil gone \"MINER'S TIP\"\nstate Base\npush LevelUpPanel/Collect\npush Great\nuntil gone LevelUpPanel/Dialog");
        Play("push Dig\nstate Release\nplayed 700\ninterstitial-due\npush GoHome\nuntil \"MINER'S TIP\"");
        Assert.Empty(OnScreen.FindShowing("FirstClipPanel"));
        Quit();
    }

    [Fact]
    public void No_clip_is_announced_before_the_third_run()
    {
        StartWithoutNews();
        Play(FirstClipIsDue.Replace("push GoHome\n", ""));
        GlobalDataSets.GetDataSet<IBaseInterstitialConfigData>().InterstitialBeginLevel = 3;
        Play("wait 1 frames\npush GoHome\nstate Base"); // an offer would hold up the way home
    }

    [Fact]
    public void A_player_who_removes_ads_at_the_first_clip_does_not_see_it()
    {
        StartWithoutNews();
        Play(FirstClipIsDue
            + "push FirstClipPanel/Buy\npush Cancel\npush FirstClipPanel/Buy\npush Confirm\npush OpenBox\npush Collect\nstate Base");
        Assert.False(GlobalDataSets.GetDataSet<IPersistentAdDataSet>().HasSeenInterstitialAdEver);
        Assert.Equal((1, 1101 - 399), (Count("RemoveAdsLevel4"), Count("PocketMoney") + 1));
    }

    [Theory]
    [InlineData(0, "RemoveAdsDefault")]
    [InlineData(3, "RemoveAdsLevel4")] // the displayed level is one higher
    [InlineData(6, "RemoveAdsProduct")]
    [InlineData(16, "RemoveAdsLevel13")]
    [InlineData(30, "RemoveAdsLevel18")]
    public void The_price_falls_with_the_level(int level, string expected)
    {
        Start();
        Until("ApplicationPrepared");
        GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel = level;
        Assert.Equal(Item(expected), Assets.Find<RemoveAdsProducts>("RemoveAdsProducts")!.Current);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Every_offer_can_be_bought(bool byKeys)
    {
        StartWithoutNews(new(2030, 5, 1, 12, 0, 0));
        Play("state Release\nlevel 5\nnolevels\ninterstitial-seen\npush GoHome\npush LevelUpPanel/Collect\npush Great\nstate Base\nuntil gone LevelUpPanel/Dialog\nown PocketMoney 9000\nwait 1");
        Play("show RemoveAdsPanel"); // its button at the base only shows if there is a place for it
        Buy("RemoveAdsLevel4", "", "", "Level4/Buy", "push OpenBox\npush Collect");
        Buy("TraderChest", "Right/TraderButton", "Z", "TraderPanel/Buy", "push OpenBox\npush Collect\npush TraderPanel/Close");
        Play("push StoreTab\npush StorePanel/More\nwait 1");
        Buy("GiftTrailProduct", "Offers/GiftTrail", "N", "GiftTrailPanel/Buy", "push GiftTrailPanel/Close");
        Buy("EliteClub", "Offers/Elite", "F", "Join", "push EliteBonusPanel/Collect\npush OpenBox\npush Collect");
        Buy("VIPClub", "Offers/VIP", "H", "Join", "push VIPBonusPanel/Collect\npush OpenBox\npush Collect");

        void Buy(string product, string entry, string key, string button, string then)
        {
            if (entry.Length > 0) Play(byKeys ? $"tap {key}" : $"push {entry}");
            Play(byKeys ? $"until {button}\nwait 0.7\ntap Enter\nuntil Confirm\nwait 0.5\ntap Y" : $"push {button}\npush Confirm");
            Assert.True(game.Until(() => Count(product) > 0, 3), $"{product} was not bought.");
            Play(then + "\nwait 1");
        }
    }

    [Theory]
    [InlineData("2026-04-07T19:55:00", "2d 4h 5m")]
    [InlineData("2030-05-01T00:00:01", "3d 23h 59m")] // a Wednesday
    [InlineData("2030-05-05T09:00:00", "0d 0h 0m")]   // a Sunday
    public void The_next_world_always_opens_on_the_next_Sunday(string now, string expected)
    {
        Start(DateTime.Parse(now));
        Until("ApplicationPrepared");
        Assert.Equal(expected, UpComingMarsRemainingTimeText.FormatRemainingTime(DS_UpComingMarsGlobal.RemainingTime));
    }

    [Fact]
    public void The_next_world_is_announced_once_from_its_level_on()
    {
        StartWithoutNews();
        Play("state Release\nlevel 8\nnolevels\npush GoHome\npush LevelUpPanel/Collect\npush Great\nstate Base\nuntil gone LevelUpPanel/Dialog\nwait 2");
        Assert.Empty(OnScreen.FindShowing("ComingWorldPanel"));
        GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel = 9;
        Quit();
        Start();
        Play("push LevelUpPanel/Collect\npush ComingWorldPanel/Continue\nuntil \"DIG\"\nwait 1");
        Kill();
        Start();
        Play("until \"DIG\"\nwait 1\ntap T\npush StorePanel/More\npush Offers/ComingWorld/World\npush ComingWorldPopup/Close");
    }
}
