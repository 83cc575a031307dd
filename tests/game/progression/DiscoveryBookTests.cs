using Engine;
using Norvane;

namespace Blastrix.Tests;

public class DiscoveryBookTests : GameStart
{
    static DS_DiscoveryEventGlobal Ores => DataSetRegistry<DS_DiscoveryEventGlobal>.GetGlobalData("Ores");
    static int Coins => DefaultPlayerInventory.GetItemCount(DS_BlastrixCurrencyProvider.CoinKey);

    /// <summary>Collected rewards are saved by position. New items come after these.</summary>
    [Theory]
    [InlineData("Ores", "Copper Silver Gold Ruby Quartz Sapphire Platinum Amethyst FireOpal FrostOpal Pearl Amber Jade Emerald BlackPearl Moonstone Iridium Diamond")]
    [InlineData("Artifacts", "MinersLamp SunMask TombChalice HuntersHorn ClockworkHeart FrostCrown CaptainsCompass StarTablet")]
    [InlineData("Fossils", "GreatAmmonite KingTrilobite MammothSkull DrakeSkull SharkTooth VisitorSkull")]
    public void Items_of_a_released_book_keep_their_positions(string chapter, string released)
    {
        Start();
        Until("ApplicationPrepared");
        var items = DataSetRegistry<DS_DiscoveryEventGlobal>.GetGlobalData(chapter).IncludedItems.KeyDictionary.Values;
        Assert.StartsWith(released, string.Join(' ', items.Select(item => item.name)));
    }

    [Fact]
    public void Reward_points_are_spread_evenly_and_the_last_needs_every_item()
    {
        Start();
        var chapter = new DS_DiscoveryEventGlobal
        {
            IncludedItems = new() { Pairs = [.. new ItemKPToDSContextPair[18]] }, RewardPoints = [[], [], [], [], [], []]
        };
        Assert.Equal([-1, -1, 0, 0, 1, 4, 5], new[] { 0, 2, 3, 5, 6, 17, 18 }.Select(chapter.GetRewardPointIndex));
        Assert.Equal(-1, new DS_DiscoveryEventGlobal { IncludedItems = new(), RewardPoints = [[]] }.ReachedPointIndex);
    }

    [Fact]
    public void A_card_clicked_during_collect_all_pays_once_also_after_a_restart()
    {
        Start();
        Until("ApplicationPrepared");
        Play("state Release\nlevel 2\nnolevels\ndiscover Ores 6\npush GoHome\ntimeout 60\nautoplay 0 Book\nwait 1\npush Book\nuntil DiamondCard\nown Coin 0");

        Play("push GoldCard/Take\nwait 3");
        Assert.Equal(Ores.GetSingularRewardCount(2), Coins);

        Play("click CollectAll\nwait 2 frames\nclick CopperCard/Take\npush OpenBox\npush Collect\nuntil gone CollectAll\nuntil gone OresTab/Badge");
        var points = Ores.RewardPoints.Take(Ores.ReachedPointIndex + 1).SelectMany(rewards => rewards)
            .Where(reward => reward.ItemKey == DS_BlastrixCurrencyProvider.CoinKey);
        var earned = Enumerable.Range(0, 6).Sum(Ores.GetSingularRewardCount) + points.Sum(reward => reward.Count);
        Assert.Equal(earned, Coins);
        Kill();

        // Discoveries that were not saved are restored from their collected rewards.
        Start();
        Play("push Book\nuntil DiamondCard\nuntil CopperCard/Collected");
        Assert.Equal(6, Ores.DiscoveredCount);
        Assert.False(Ores.HasCollectableRewards);
        Assert.Equal(earned, Coins);
    }
}
