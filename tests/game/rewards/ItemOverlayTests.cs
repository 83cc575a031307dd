using Engine;

namespace Blastrix.Tests;

/// <summary>The item overlays and the sliding counter of the real level.</summary>
public class ItemOverlayTests : GameStart
{
    readonly List<string> ended = [];

    public ItemOverlayTests()
    {
        Start();
        Play("state Release\nwait 1");
    }

    static IBlastrixOverlayUIItemAnimation Overlays => GlobalServices.GetService<IBlastrixOverlayUIItemAnimation>();
    static CurrencyDisplayRequestHandler Counter =>
        Objects.FindAll<CurrencyDisplayRequestHandler>().Single(counter => counter.name == "GearDisplay");
    static bool IsActive(string name) => OnScreen.Find(name).Any();
    static bool IsIconFlying => Objects.FindAll<Image>().Any(icon => icon.name.StartsWith("GainedItemIcon") && icon.sceneObject.IsActive);

    void Show(string overlay, Action? then = null)
    {
        var onEnded = (() => ended.Add(overlay)) + then;
        if (overlay == "Spent") Overlays.PlayItemConsumeAnimation(Item("Coin"), onEnded);
        else if (overlay == "Needed") Overlays.PlayItemRequiredAnimation(Item("Coin"), onEnded);
        else Overlays.PlayItemGainedAnimation(Item("Coin"), 5, onEnded);
    }

    [Theory]
    [InlineData("Spent", 2)]
    [InlineData("Needed", 1)]
    [InlineData("Gained", 2.23f)]
    public void An_overlay_reports_its_end_on_time_and_leaves_nothing_behind(string overlay, float seconds)
    {
        Show(overlay);
        game.Seconds(seconds - 0.05f);
        Assert.True(IsActive(overlay));
        Assert.True(Overlays.IsPlayingAnimation);
        game.Seconds(0.15f);
        Assert.Equal([overlay], ended);
        Assert.False(Overlays.IsPlayingAnimation);
        Assert.Equal(overlay == "Gained", IsIconFlying);
        game.Seconds(3);
        Assert.False(IsActive(overlay) || IsIconFlying);
    }

    [Fact]
    public void A_gained_item_gives_way_to_a_panel()
    {
        Show("Gained");
        Play("wait 0.5\nshow SkinUnlockedPanel\nuntil \"NEW SHELL!\"\nwait 0.5");
        Assert.Equal(["Gained"], ended);
        Assert.False(IsActive("Gained") || IsIconFlying);
    }

    [Fact]
    public void A_new_request_ends_the_running_one_and_a_callback_may_start_the_next()
    {
        Show("Gained");
        game.Seconds(1);
        Show("Needed", then: () => Show("Spent"));
        Assert.Equal(["Gained"], ended);
        game.Seconds(2.5f);
        Assert.True(Overlays.IsPlayingAnimation && IsActive("Spent"));
        Assert.False(IsIconFlying);
        game.Seconds(1);
        Assert.Equal(["Gained", "Needed", "Spent"], ended);
    }

    [Fact]
    public void The_counter_stays_five_seconds_after_the_last_request_or_until_its_own_currency_is_hidden()
    {
        Play("show-counter Gold");
        Assert.Null(Counter.ShowingItemKey);
        Play("own UpgradeGear 7\nshow-counter Coin\nwait 3\nshow-counter UpgradeGear\nwait 4.5");
        Assert.Equal("7", Counter.GetComponentInChildren<Label>()!.Text);
        game.Seconds(1);
        Assert.Null(Counter.ShowingItemKey);

        Play("show-counter UpgradeGear");
        foreach (var hidden in new[] { "Coin", "UpgradeGear" })
        {
            EventRegistry<ItemKeyProvider>.Raise("HideCurrency", Item(hidden));
            game.Seconds(0.5f);
            Assert.Equal(hidden == "UpgradeGear", Counter.ShowingItemKey is null);
        }
    }

    [Fact]
    public void A_currency_that_is_counted_nowhere_flies_to_a_counter_that_slides_in_for_it()
    {
        Play("give UpgradeGear 2\nshow-gained UpgradeGear 2\nwait 2");
        Assert.Null(Counter.ShowingItemKey);
        game.Seconds(1);
        Assert.Equal(Item("UpgradeGear"), Counter.ShowingItemKey);
        game.Seconds(3);
        Play("reward UpgradeGear:1\npush Great\nwait 4"); // keeps it there
        Assert.Equal(Item("UpgradeGear"), Counter.ShowingItemKey);
        game.Seconds(2);
        Play("reward Coin:50\npush Great\nwait 0.3"); // has its own counter
        Assert.Null(Counter.ShowingItemKey);
    }
}
