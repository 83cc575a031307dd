/*
 * Checks the upgradable attributes with the real game's data: their values and costs per level,
 * the modifiers registered with the global service, and the text that a panel shows for them. The
 * constructor starts a run for each test, since the services and attribute items are looked up
 * globally. Expected values are mostly relations between levels, so new balancing numbers do not
 * break the tests as long as each step still gives more.
 */
using Engine;
using static Blastrix.BlastrixAttributeType;

namespace Blastrix.Tests;

/// <summary>The attributes of the real game, as shown in panels.</summary>
public class SoldAttributeTests : GameStart
{
    public SoldAttributeTests()
    {
        // Adds a minimal row with one label, so that the display can be tested without a whole
        // panel.
        Start(more: ContentFile.FromText("SoldTestRow.json", """
            { "blueprint": { "components": [{ "type": "AttributeModificationDisplay", "modifiedValueText": "Value", "valueTextPrefix": "+",
                  "addAttributeNameToValue": true }],
                "children": [{ "name": "Value", "rect": "Fill", "components": ["Label"] }] } }
            """));
        Play("state Release");
    }

    static IGlobalAttributeProvideService Service => GlobalServices.GetService<IGlobalAttributeProvideService>();
    static ItemKeyProvider ItemOf(BlastrixAttributeType type) => DS_BlastrixAttributes.GlobalSingle.GetAttribute(type)!;

    [Fact]
    public void Every_step_gives_more_and_every_fifth_Power_step_takes_a_gear()
    {
        foreach (var type in new[] { Power, CountMultiplier, Cargo })
        {
            var upgrades = ItemOf(type).GetDataSet<UpgradeAbleItemDataset>();
            var values = DS_BlastrixAttributes.GlobalSingle.GetNumericAttribute(type)!;
            // The order of the cost packs matters here: the first holds the coins, the second the
            // gears.
            var (coins, gears) = (upgrades.SingleUpgradeCostPackArray[0], upgrades.SingleUpgradeCostPackArray[1]);
            Assert.Equal(upgrades.MaxUpgradeLevel, coins.CostArray.Length);
            for (var level = 0; level < upgrades.MaxUpgradeLevel; level++)
            {
                Assert.True(values.GetAttributeValue(level + 1) > values.GetAttributeValue(level), $"{type} at level {level}");
                // The cost at a level is that of the step to the next one. Levels 4, 9 and 14
                // match, so the steps to 5, 10 and 15 take one gear, and the other two attributes
                // take none.
                Assert.Equal(type == Power && level % 5 == 4 ? 1 : 0, gears.UpgradeCost(level, 1));
            }
        }

        Play("own RadiusUpgrade 7\nown PowerUpgrade 4");
        // The radius follows the level of Power: the 7 owned radius upgrades are ignored and 4 is
        // reported.
        Assert.Equal(4, Service.GetAttributeStatus(RadiusMultiplier).UpgradeLevel);
        var top = ItemOf(Power).GetDataSet<UpgradeAbleItemDataset>().MaxUpgradeLevel;
        Assert.True(
            Service.GetAttributeStatus(RadiusMultiplier, top).BaseValue > Service.GetAttributeStatus(RadiusMultiplier, top - 1).BaseValue);
    }

    [Fact]
    public void Modifiers_apply_once_each_and_in_order_to_their_own_attribute()
    {
        AttributeModificationTarget plus = new() { TargetAttribute = new(HealthPoint), Addition = 10 };
        AttributeModificationTarget twice = new() { TargetAttribute = new(HealthPoint), Multiplication = 2 };
        AttributeModificationTarget fuel = new() { TargetAttribute = new(Fuel), Addition = 1 };
        // ToArray is needed because unregistering changes the collection that is being read.
        // Without this step the bonuses already present would show up in the exact list below.
        foreach (var skinBonus in Service.ModificationTargets.ToArray()) Service.UnRegisterModificationTarget(skinBonus);
        // One modifier is registered twice and another belongs to Fuel, so the list below shows
        // that repeats and foreign targets are left out.
        foreach (var target in new[] { plus, fuel, twice, plus }) Service.RegisterModificationTarget(target);

        var status = Service.GetAttributeStatus(HealthPoint);
        Assert.Equal([plus, twice], status.Modifiers);
        // Addition comes first because it was registered first. With a base of 100 this gives 220,
        // while the other order would give 210.
        Assert.Equal((status.BaseValue + 10) * 2, status.FinalValue);
        Assert.Empty(Service.GetAttributeStatus(Cargo).Modifiers);

        Service.UnRegisterModificationTarget(twice);
        var higher = Service.GetAttributeStatus(new UpgradeKeyGetter_BlastrixAttribute(HealthPoint), level: 3);
        Assert.True(higher.BaseValue > status.BaseValue);
        Assert.Equal(higher.BaseValue + 10, higher.FinalValue);
    }

    [Fact]
    public void A_display_rounds_large_values_and_counts_bombs()
    {
        var row = Objects.Clone(Assets.Find<SceneObject>("SoldTestRow")!);
        var bombs = GlobalServices.GetService<IPlayerDefaultBombService>().InitialDefaultBombCount;
        (BlastrixAttributeType, float, string)[] cases =
            [(MoveSpeed, 4.5f, "+4.5 Speed"), (Power, 150.4f, "+150 Power"), (CountMultiplier, 1.99f, $"+{2 * bombs - 1} Bombs")];
        foreach (var (type, value, text) in cases)
        {
            row.GetComponent<AttributeModificationDisplay>()!.SetDisplay(new UpgradeKeyGetter_BlastrixAttribute(type), value);
            Assert.Equal(text, row.GetComponentInChildren<Label>()!.Text);
        }
    }
}
