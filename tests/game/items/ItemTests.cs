/*
 * Starts the game with its own content and checks the whole item catalogue, then checks that
 * purchases and collected items outlast a restart. The first test walks through all known items
 * and asks each displayed one for a picture and, if it can be upgraded, for its price at every
 * level. The second one changes the player's data, quits, starts again and reads the data afresh.
 * Both wait for "ApplicationPrepared" before they touch any item.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>The items of the real game after the start.</summary>
public class ItemTests : GameStart
{
    [Fact]
    public void Every_item_can_be_found_shown_and_paid()
    {
        Start();
        Until("ApplicationPrepared");
        var items = InventoryRepresentationKeeper.GlobalSingle.KnownItemKeys.Values.ToArray();
        // The two counts agree only if no two items share a MinimizedKey.
        Assert.Equal(items.Length, items.Select(item => item.MinimizedKey).Distinct().Count());
        foreach (var item in items)
        {
            // These are not displayed as items.
            if (item is SOContext_TerrainCellItem or SOContext_TerrainSectionItem or SOContext_IAPItem or SOContext_ItemBoxGivenItem
                or SOContext_Mission or SOContext_MissionSection or SOContext_CountryItem or SOContext_SpinItem) continue;
            // Reset for each item, so that a request without an answer leaves null here and cannot
            // pass with the picture of the previous item.
            Sprite? picture = null;
            new IconRequester_Sprite("Default", 1, sprite => picture = sprite).Request(item);
            Assert.True(picture is not null, $"{item.name} has no picture.");
            // Items without upgrades or without a price list have nothing left to check.
            if (!item.TryGetDataSet<UpgradeAbleItemDataset>(out var upgrade) || upgrade.SingleUpgradeCostPackArray.Count == 0) continue;
            // Each level must cost more than the previous one. For consumable items, the level must be stored separately from the count.
            var costs = Enumerable.Range(0, upgrade.MaxUpgradeLevel)
                .Select(level => upgrade.SingleUpgradeCostPackArray[0].UpgradeCost(level, 1)).ToArray();
            // Removing duplicates and sorting must change nothing, which holds only for strictly
            // rising costs. For example, 5, 5, 8 would shrink to 5, 8, and 8, 5 would be
            // reordered.
            Assert.True(costs.Length > 0 && costs.Distinct().Order().SequenceEqual(costs), $"{item.name} costs {string.Join(' ', costs)}.");
            // NotEqual on two truth values means that exactly one holds. A bomb must keep its
            // level under another key than its count, and every other item checked here must use
            // its own key for both.
            Assert.NotEqual(item is SOContext_BombItem, upgrade.UpgradeKey == item.Key);
        }
        Assert.Empty(errors);
    }

    [Fact]
    public void What_the_player_owns_and_has_collected_is_there_at_the_next_start()
    {
        Start();
        Until("ApplicationPrepared");
        DefaultPlayerInventory.AddItem(DS_BlastrixCurrencyProvider.CoinKey, 1000, false);
        var attributes = GlobalDataSets.GetDataSet<DS_BlastrixAttributes>();
        var power = attributes.GetAttribute(BlastrixAttributeType.Power)!;
        Assert.True(power.GetDataSet<UpgradeAbleItemDataset>().TryUpgrade(DefaultPlayerInventory.Data, out var bill, 0, 1, false));
        // This is a separate inventory, so its 3 coins do not enter the purse total compared
        // below.
        GlobalDataSets.GetDataSet<IInventory>("CollectedItems").AddItem(DS_BlastrixCurrencyProvider.CoinKey, 3, false);
        Quit();

        Start();
        Until("ApplicationPrepared");
        // Fetched again because the earlier object belongs to the run that has ended.
        power = GlobalDataSets.GetDataSet<DS_BlastrixAttributes>().GetAttribute(BlastrixAttributeType.Power)!;
        // The level is stored as the item's count, so one upgrade makes it 1, and the purse is
        // short by exactly the first entry of the bill.
        Assert.Equal((1000 - bill[0].Count, 1),
            (DS_BlastrixCurrencyProvider.CoinKey.GetCountInDefaultInventory(), power.GetCountInDefaultInventory()));
        Assert.Equal(3, GlobalDataSets.GetDataSet<IInventory>("CollectedItems").GetItemCount(DS_BlastrixCurrencyProvider.CoinKey));
        Assert.Empty(errors);
    }
}
