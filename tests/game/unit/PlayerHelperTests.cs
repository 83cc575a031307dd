/*
 * Checks two static helpers that gather the player's state: one sums up upgrade levels and costs,
 * the other finds the player's unit. The first test puts known levels into the inventory,
 * publishes the attributes globally and only then calls Begin, so the expected numbers can be
 * worked out by hand. The second destroys the unit and begins again, to see that the helpers
 * forget it and find the new data.
 */
using Engine;

namespace Blastrix.Tests;

public class PlayerHelperTests : UnitYard
{
    /// <summary>
    /// Builds one entry of the ware list. It ends with a comma so that calls can be joined, and the
    /// text in more needs its own trailing comma because "upgrades" follows it.
    /// </summary>
    static string Upgrade(string name, string more = "") => $$"""
        { "name": "{{name}}", "keywords": [{ "Key": "Kind", "StringValue": "{{name}}" }], "isUsable": false, {{more}}
          "upgrades": { "upgradeCosts": [{ "requiredItemKey": "Currency", "costArray": [10, 20, 40, 80, 160, 320] }, { "requiredItemKey": "Chain", "costArray": [1] }] } },
        """;

    [Fact]
    public void The_players_progress_is_read_in_one_place()
    {
        Load(ware: Upgrade("PowerLevel") + Upgrade("CountLevel") + Upgrade("CargoLevel")
            + Upgrade("Nuke", """ "locked": { "Lock": { "type": "ShutLock" } }, """),
            components: """{ "type": "BRIXPlayerHelper_Upgrade", "initializeASAP": true, "bombList": "Bombs" },""");
        var attributes = new DS_BlastrixAttributes();
        GlobalDataSets.SetDataSet(attributes);
        attributes.SetAttributeKey(BlastrixAttributeType.Power, Item("PowerLevel"));
        attributes.SetAttributeKey(BlastrixAttributeType.CountMultiplier, Item("CountLevel"));
        attributes.SetAttributeKey(BlastrixAttributeType.Cargo, Item("CargoLevel"));
        // The count of an item serves as its level. CountLevel is left out on purpose, which gives
        // the attributes a minimum of 0.
        foreach (var (item, level) in (ReadOnlySpan<(string, int)>)[("PowerLevel", 3), ("CargoLevel", 5), ("Sticky", 2), ("Blast", 3),
            ("Nuke", 9)]) inventory.SetItemCount(Item(item), level, false);
        Assets.Find<ItemRepresentationList>("Bombs")!.Pairs.Add(new((ItemKeyProviderDataSetContext)Item("Nuke")));
        Assets.Find<ItemRepresentationList>("Bombs")!.InitializeDictionaries();
        Begin();

        // The levels are 3, 0 and 5. The costs below follow from them: costArray[5] is 320 and
        // costArray[0] is 10.
        Assert.Equal((5, 0),
            (BRIXPlayerHelper_Upgrade.MaxLevelOfAllAttributeUpgrades, BRIXPlayerHelper_Upgrade.MinLevelOfAllAttributeUpgrades));
        Assert.Equal((320, 10),
            (BRIXPlayerHelper_Upgrade.MaxCoinCostOfAllAttributeUpgrades, BRIXPlayerHelper_Upgrade.MinCoinCostOfAllAttributeUpgrades));
        // The locked Nuke counts for the maximum and for the total, 2 + 3 + 9 = 14, while the
        // average is meant for unlocked bombs.
        Assert.Equal((9, 0, 14, 2), (BRIXPlayerHelper_Upgrade.MaxLevelOfBombUpgrades, BRIXPlayerHelper_Upgrade.MinLevelOfBombUpgrades,
            BRIXPlayerHelper_Upgrade.TotalLevelOfBombUpgrades, BRIXPlayerHelper_Upgrade.AverageLevelOfUnlockedBombUpgrades));
        // At level 3 the currency costs costArray[3] = 80. The chain has a single cost, which
        // still applies at that level.
        Assert.Equal(new Dictionary<ItemKeyProvider, int> { [Item("Currency")] = 80, [Item("Chain")] = 1 },
            BRIXPlayerHelper_Upgrade.GetUpgradeCost(BlastrixAttributeType.Power));
        // No item is set for Fuel, so it reports level 0 and a null cost instead of failing.
        Assert.Equal((3, 0, null), (BRIXPlayerHelper_Upgrade.GetUpgradeLevel(BlastrixAttributeType.Power),
            BRIXPlayerHelper_Upgrade.GetUpgradeLevel(BlastrixAttributeType.Fuel),
            BRIXPlayerHelper_Upgrade.GetUpgradeCost(BlastrixAttributeType.Fuel)));
    }

    [Fact]
    public void The_players_unit_is_known_as_long_as_it_is_there()
    {
        Start();
        unit.transform.Position = new(3, -12.5f, 0);
        // Depth is the negated height, so -12.5 becomes 12.5, and the multiplied depth is 20 times
        // that.
        Assert.Equal((unit, 12.5f, 250f),
            (BRIXPlayerHelper_Blastrix.BlastrixActor, BRIXPlayerHelper_Blastrix.Depth, BRIXPlayerHelper_Blastrix.DepthMultiplied));
        Assert.Same(Data, GlobalDataSets.GetDataSet<DS_Blastrix>());
        Assert.Same(Item("Blast"), BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb);
        Objects.DestroyNow(unit.sceneObject);
        Assert.Null(BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset);
        Assert.Null(GlobalDataSets.TryGetDataSet<DS_Blastrix>());
        Begin();
        Assert.Same(Data, BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset);
        Assert.Empty(errors);
    }
}
