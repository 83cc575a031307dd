using Engine;

namespace Blastrix.Tests;

/// <summary>The gift trail and the travelling trader.</summary>
public class OfferTests : GameStart
{
    static readonly DateTime start = new(2030, 5, 1, 20, 0, 0);

    static IIAPProgressiveRewardGlobalService Gifts => GlobalServices.GetService<IIAPProgressiveRewardGlobalService>();
    static IAPProgressiveRewardData Trail => Gifts.IAPProgressiveRewards[0];
    static ITimedOfferGlobalService Trader => GlobalServices.GetService<ITimedOfferGlobalService>();
    static void SetLevel(int level) => GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel = level;
    static void GoTo(double days) => Clock.WallClock = () => new(start.AddDays(days));

    void StartGame(double days)
    {
        Start(start.AddDays(days));
        Until("ApplicationPrepared");
    }

    [Fact]
    public void The_gift_trail_is_on_offer_for_three_days_and_then_only_for_who_has_bought_it()
    {
        StartGame(0);
        SetLevel(1);
        Assert.False(Gifts.IsOfferAvailable());
        GoTo(10);
        SetLevel(2);
        Assert.True(Gifts.IsOfferAvailable());
        GoTo(12.9);
        Assert.True(Gifts.IsOfferAvailable());
        GoTo(13);
        Assert.False(Gifts.IsOfferAvailable());
        Item("GiftTrailProduct").AddToDefaultInventory(1);
        Assert.True(Gifts.IsOfferAvailable());
    }

    [Fact]
    public void Each_day_of_the_trail_pays_once_whatever_the_clock_does_and_whenever_the_game_is_killed()
    {
        StartGame(0);
        DefaultPlayerInventory.AddItem(Item("GiftTrailProduct"), 1, saveImmediately: true);
        Kill(); // before the trail has received the purchase

        // The third gift is available a day after the second one, whatever the clock shows in between.
        var taken = 0;
        foreach (var (day, isDue) in new[]
            { (0.1, true), (0.2, false), (1, false), (1.1, true), (900, true), (1.2, false), (2.1, false), (2.3, true), (3.3, true),
                (9, false) })
        {
            StartGame(day);
            Assert.Equal(isDue, Gifts.CollectProgressiveReward(Trail).Count > 0);
            if (isDue) taken++;
            Assert.Equal(taken, Gifts.GetProgressiveRewardCollectCount(Trail));
            Kill();
        }

        StartGame(10);
        Assert.False(Gifts.IsOfferAvailable());
        Assert.Equal((500, 6, 1), (Count("DefaultBombCharge") % 1000, Count("RewardedVideoTicket"), Count("GoldenCardBox")));
    }

    [Fact]
    public void The_traders_offers_take_turns_rest_and_never_come_back_once_bought()
    {
        StartGame(0);
        SetLevel(4);
        Assert.Null(Trader.GetCurrentAvailableOffer());
        SetLevel(5);
        foreach (var (days, expected) in new[]
        {
            (0, "TraderChest"), (0.9, "TraderChest"),
            (1, "TraderToolbox"), (1.9, "TraderToolbox"), // the chest is not available again yet
            (2.5, null),
            (3, "TraderChest"),
            (-200, "TraderChest"), // setting the clock back must not block an offer for years
            (-198.9, "TraderToolbox"),
        })
        {
            GoTo(days);
            var offer = Trader.GetCurrentAvailableOffer();
            Assert.Equal(expected, offer?.TimedOfferIAPKey.name.Replace("Key", ""));
            if (offer is not null) Trader.MarkOfferShown(offer);
        }
        Item("TraderToolbox").AddToDefaultInventory(1);
        Assert.Null(Trader.GetCurrentAvailableOffer());
    }

    [Fact]
    public void The_trader_sells_nothing_after_the_end_of_the_offer()
    {
        StartFromAct(3);
        Play("timeout 40\npush TraderButton\nuntil TraderPanel/Buy\nwait 1");
        var buy = OnScreen.FindShowing("TraderPanel/Buy").Single().GetComponent<Button>()!;
        Assert.True(buy.CanInteract);
        Play("later 25 hours\nwait 1");
        Assert.False(buy.CanInteract);
    }
}
