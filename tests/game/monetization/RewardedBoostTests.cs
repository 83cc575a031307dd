using Engine;
using static Blastrix.RewardedPlacementType;

namespace Blastrix.Tests;

public class RewardedBoostTests : AdsGame
{
    readonly List<string> answers = [];

    static IInventory Inventory => GlobalDataSets.GetDataSet<IInventory>();
    static int Tickets => Inventory.GetItemCount(DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey);

    void Use(RewardedPlacementType placement) => Ads.TryUseRewardedBoost(placement,
        (success, isTicketUsed) => answers.Add($"{placement} {(!success ? "refused" : isTicketUsed ? "by ticket" : "by clip")}"));

    void AssertAnswers(params string[] expected)
    {
        Assert.Equal(expected, answers);
        answers.Clear();
    }

    [Fact]
    public void Every_request_is_answered_once_whatever_the_network_does()
    {
        StartRun();
        Use(Purchase);
        Use(Upgrade); // one at a time, and the first one keeps its callback
        Play("wait 2\npush Clip/Close\nwait 4");
        AssertAnswers("Upgrade refused", "Purchase refused");
        Assert.True(Ads.IsRewardedBoostAllowed(Purchase));

        Network.Fault = AdFault.FailToShow;
        Use(Purchase);
        AssertAnswers("Purchase refused");

        Network.Fault = AdFault.Wait;
        Use(Purchase);
        game.Seconds(1);
        Use(Upgrade);
        Network.Fault = AdFault.DeliverTwice;
        game.Seconds(5.2f);
        AssertAnswers("Upgrade refused", "Purchase by clip");
        Assert.False(Ads.IsRewardedBoostAllowed(Purchase));

        Use(Other);
        Network.Fault = AdFault.FailToLoad;
        game.Seconds(5.2f);
        Use(Other);
        AssertAnswers("Other by clip", "Other refused");
        Assert.False(Ads.IsRewardedAvailable);

        Network.Fault = AdFault.None;
        game.Seconds(4);
        Assert.False(Ads.IsRewardedAvailable); // the retry waits for its timer
        game.Seconds(1.2f);
        Assert.True(Ads.IsRewardedAvailable);
    }

    [Fact]
    public void A_clip_stops_the_game_and_takes_all_input()
    {
        StartRun();
        Use(Other);
        game.Frames();
        var (time, owned) = (Clock.Now, Inventory.TotalItemCount);
        Play("tap Space\ntap H\nclick 2150 1344\nwait 3");
        Assert.Equal(time, Clock.Now);

        Play("tap Escape\nwait 2");
        AssertAnswers("Other refused");
        Assert.True(Clock.Now > time);
        Assert.Equal(owned, Inventory.TotalItemCount);
        Assert.True(DS_BlastrixGameState.GlobalSingle.PlayerReleased);

        Use(Other);
        Quit();
        AssertAnswers("Other refused");
    }

    [Fact]
    public void Tickets_replace_clips_and_cooldowns_outlast_a_restart()
    {
        StartRun();
        Assert.All(Enum.GetValues<RewardedPlacementType>(), placement => Assert.True(Ads.IsRewardedBoostAllowed(placement)));
        Play("own RewardedVideoTicket 3");
        Use(Upgrade);
        Use(LevelEnd);
        Use(Upgrade);
        game.Seconds(4);
        Assert.Equal(["LevelEnd by ticket", "Upgrade by ticket", "Upgrade refused"], answers.Order());
        Assert.Equal(1, Tickets);
        Assert.False(IsClipPlaying);
        Assert.False(Ads.IsRewardedBoostAllowed(LevelEnd));

        Quit();
        Start();
        Until("ApplicationPrepared");
        Assert.Equal(1, Tickets);
        Assert.False(Ads.IsRewardedBoostAllowed(Upgrade));
        Play("later 24 hours\nwait 1.1");
        Assert.True(Ads.IsRewardedBoostAllowed(Upgrade));
    }

    [Fact]
    public void A_ticket_is_kept_if_the_game_is_killed_before_its_reward()
    {
        StartRun();
        Play("own RewardedVideoTicket 1");
        DefaultPlayerInventory.SaveData();
        Use(Purchase);
        game.Seconds(0.5f);
        AssertAnswers();

        Kill();
        Start();
        Until("ApplicationPrepared");
        Assert.Equal(1, Tickets);
    }

    [Fact]
    public void A_daily_boost_counts_each_day_from_zero_and_returns_at_midnight()
    {
        StartRun();
        Play("own RewardedVideoTicket 9");
        Assert.True(Ads.TryConsumeRemoveAdsTicket(IAPPanel));
        Play("later 24 hours");
        Assert.Equal([true, true, false], Enumerable.Range(0, 3).Select(_ => Ads.TryConsumeRemoveAdsTicket(IAPPanel)).ToList());
        var untilMidnight = Clock.LocalTime.Date.AddDays(1) - Clock.LocalTime;
        Assert.Equal(untilMidnight.TotalSeconds, Ads.GetRemainingRewardedBoostCooldown(IAPPanel), 1.0);
        Play("later 24 hours\nwait 1.1");
        Assert.True(Ads.IsRewardedBoostAllowed(IAPPanel));

        // Paying with tickets counts as a use, whichever button was pressed.
        Ads.GetRewardedBoostData(Purchase)!.MaxCountInDay = 1;
        var ticket = DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey;
        EventRegistry<ItemPurchaseArgs>.Raise("ItemPurchased", new("Shop", ticket, null, 1, false, [new(ticket, 1)], null));
        Assert.False(Ads.IsRewardedBoostAllowed(Purchase));

        // If the service has taken the ticket itself, the purchase that follows is the same use.
        Play("later 24 hours\nwait 1.1");
        Ads.GetRewardedBoostData(Purchase)!.MaxCountInDay = 2;
        Assert.True(Ads.TryConsumeRemoveAdsTicket(Purchase));
        EventRegistry<ItemPurchaseArgs>.Raise("ItemPurchased", new("Shop", ticket, null, 1, false, [new(ticket, 1)], null));
        Assert.True(Ads.IsRewardedBoostAllowed(Purchase));
    }

    [Fact]
    public void Boosts_wait_for_the_end_of_the_tutorial_and_then_begin_on_cooldown()
    {
        StartRun();
        var (service, tutorial) = (Objects.FindFirst<APS_BlastrixAds>()!, GlobalDataSets.GetDataSet<DS_TutorialPersistent>());
        service.RemoveService();
        tutorial.InitialStage = InitialTutorialStage.Release;
        service.RegisterService();
        Use(Other);
        AssertAnswers("Other refused");

        tutorial.InitialStage = InitialTutorialStage.Completed;
        Assert.True(Ads.IsRewardedBoostAllowed(Other));
        Assert.False(Ads.IsRewardedBoostAllowed(LevelEnd));
        Assert.True(Ads.IsRewardedBoostAllowed(ExtraCoins)); // or the first day would have none
    }

    [Fact]
    public void A_display_follows_the_boost_and_offers_it_only_for_a_price_in_tickets()
    {
        static string Display(string name, string type, string placement) => $$"""
            { "name": "{{name}}", "components": [
                { "type": "CoreActor", "beginOnEnabled": true, "running": "{{type}}" },
                { "type": "BrixItemKeyManifest", "value": "TripleExplosion" },
                { "type": "{{type}}", "rewardedPlacementType": "{{placement}}",
                  "ticketAvailable": "Ticket/EmptyState", "rvAvailable": "Video/EmptyState", "unavailable": "Off/EmptyState" }],
              "children": [
                { "name": "Ticket", "components": ["EmptyState"] }, { "name": "Video", "components": ["EmptyState"] },
                { "name": "Off", "components": ["EmptyState"] }] }
            """;
        StartRun(ContentFile.FromText("BoostDisplays.json", $$"""
            { "blueprint": { "children": [{{Display("Plain", "SM_RewardedBoostAvailable", "ExtraBombAndCargo")}},
                {{Display("Buy", "SM_PurchaseWithRewardedAvailable", "Purchase")}}, {{Display("Upgrade", "SM_UpgradeWithRewardedAvailable", "Upgrade")}}] } }
            """));
        var (bomb, ticket) = (Item("TripleExplosion"), DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey);
        var displays = Objects.Clone(Assets.Find<SceneObject>("BoostDisplays")!);
        string[] Running() =>
            [.. displays.GetComponentsInChildren<EmptyState>().Where(state => state.IsRunning).Select(state => state.name)];
        game.Frames(2);
        Assert.Equal(["Video", "Off"], [Running()[0], Running()[2]]);

        Use(ExtraBombAndCargo);
        game.Seconds(5.2f);
        Assert.Equal("Off", Running()[0]);
        Play("own RewardedVideoTicket 1\nlater 24 hours\nwait 1.1");
        Assert.Equal("Ticket", Running()[0]);

        var price = bomb.GetDataSet<BuyAbleItemDataset>();
        price.RequiredItems = [.. price.RequiredItems, new(ticket, 1)];
        foreach (var (multiplier, expected) in new[] { (3, "Ticket"), (0, "Off") })
        {
            price.SpecialBuyCountMultiplier = multiplier;
            displays = Objects.Clone(Assets.Find<SceneObject>("BoostDisplays")!);
            game.Frames(2);
            Assert.Equal(expected, Running()[1]);
        }
    }
}
