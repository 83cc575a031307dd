using Engine;

namespace Blastrix.Tests;

public class InterstitialTests : AdsGame
{
    static IBaseInterstitialConfigData Config => GlobalDataSets.GetDataSet<IBaseInterstitialConfigData>();
    static int Shown => GlobalDataSets.GetDataSet<ISessionAdData>().InterstitialCountInSession;

    /// <summary>Runs the check at the end of a level like another feature, and returns whether an ad was shown.</summary>
    bool Request()
    {
        game.Frames(7);
        var (before, isOver) = (Shown, false);
        var request = (AsyncEventField)FieldTable.Find(typeof(SAB_BlastrixInterstitialControl), "brixInterRequestEvent")!
            .Get(Objects.FindFirst<SAB_BlastrixInterstitialControl>()!)!;
        request.TryStartSequencedEvent(null, _ => isOver = true);
        Assert.True(game.Until(() => isOver, 4));
        Assert.False(IsClipPlaying);
        return Shown > before;
    }

    [Fact]
    public void The_way_home_waits_for_an_interstitial_and_the_next_is_twenty_minutes_away()
    {
        StartRun();
        Play("interstitial-due\npush GoHome\npush NoThanks\nuntil Clip\nwait 2.5");
        Assert.True(AdStatusProvider.IsInterstitialPlaying);
        Play("state Base");
        Assert.False(IsClipPlaying);
        Assert.InRange(Config.MinInterstitialInterval - Config.NoInterElapsed, 1190, 1200);
        Assert.False(Request());

        Kill();
        Start();
        Until("ApplicationPrepared");
        Assert.Equal(1, GlobalDataSets.GetDataSet<IPersistentAdDataSet>().InterstitialAdDisplayCount);
    }

    [Fact]
    public void Each_rule_prevents_the_interstitial_by_itself()
    {
        StartRun();
        (string Rule, Action Apply)[] rules =
        [
            ("an early level", () => Config.InterstitialBeginLevel = 3),
            ("too little play", () => BrixStaticContent.ForcedInterstitialPlayTime = 600),
            ("just launched", () => Config.FirstLaunchNoInterElapsed = Config.FirstLaunchNoInterDuration - 0.2f),
            ("a rewarded clip", () => Play("clip Other\nwait 5.2")),
            ("a network failure", () => Network.Fault = AdFault.FailToShow),
            ("the one-time block", () => DS_BlastrixAds.GlobalSingle.IsOneTimeInterstitialBlocked = true),
            ("ads removed", () => Format("InterstitialAd").IsUserBlockedDisplay = true),
        ];
        foreach (var (rule, apply) in rules)
        {
            Network.Fault = AdFault.None;
            Play("wait 0.3\ninterstitial-due");
            Assert.True(Request(), "Before " + rule);
            Play("interstitial-due");
            apply();
            Assert.False(Request(), rule);
        }
        Play("clip Other");
        Assert.True(IsClipPlaying); // rewarded ads stay available when ads are removed
    }
}

public class BannerTests : AdsGame
{
    static bool IsShown => Objects.FindAll<Image>()
        .Exists(image => image is { name: "Banner", IsActiveAndEnabled: true } && image.transform.Parent!.name == "Screen");

    [Fact]
    public void The_banner_needs_a_remote_value_and_goes_when_ads_are_removed()
    {
        StartRun();
        Assert.False(IsShown);
        Assert.True(Network.HasUserConsent);
        Quit();

        Start(more: ContentFile.FromText("startup/RemoteValues.json",
            """{ "type": "RemoteValues", "values": { "BannerEnabled": "true" } }"""));
        Until("ApplicationPrepared");
        Assert.True(IsShown);
        Assert.True(Network.HasUserConsent); // the stored answer

        var banner = Format("BannerAd");
        game.Seconds(10.5f);
        Assert.True(banner.IsApplicationBlockedDisplay); // set by the high frame rate
        banner.IsApplicationBlockedDisplay = false;
        Assert.False(IsShown);
        banner.IsApplicationBlockedDisplay = true;
        Assert.True(IsShown);

        banner.IsUserBlockedDisplay = true;
        Assert.False(IsShown);
        banner.IsApplicationBlockedDisplay = false;
        banner.IsApplicationBlockedDisplay = true;
        AdRequestProvider.TryShowBanner(new());
        Assert.False(IsShown);
    }
}
