/*
 * Builds a small unit from inline JSON and checks how item levels, modifiers and radius factors
 * turn into its numbers. xUnit creates a new instance of the class for each test case, so the
 * constructor repeats the whole setup: load the content, clone the table that installs itself
 * globally, then clone and begin the unit. The fields keep the unit and the two data sets that the
 * tests use most. Three tests change an input and read the result back at once, without running a
 * frame; the other one only looks attributes up by their upgrade type.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>A unit whose health and speed depend on the levels of two items in its inventory.</summary>
public class UnitAttributeTests : GameTest
{
    readonly CoreActor unit;
    readonly IInventory inventory;
    readonly IBlastrixAttributeProvider provider;

    /// <summary>
    /// The order matters: content has to be loaded before Assets.Find can return the blueprints,
    /// and the global table has to exist before the unit, whose states look up their item keys at
    /// the address "Global".
    /// </summary>
    public UnitAttributeTests()
    {
        GlobalDataSets.SetDataSet(new InventoryRepresentationKeeper());
        // An item's level is the index into its value table, so HealthItem gives 10, 15 or 20 at
        // levels 0, 1 and 2. The ray angle table is deliberately one entry shorter than the speed
        // table, which lets a test reach its end earlier. Only Health, Speed and Bombs get an
        // attribute manifest on the unit; the provider's other slots point to "Kind", which has
        // none.
        Content.Load([
            ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Kind", "Health", "Speed", "Bombs"] }"""),
            ContentFile.FromText("HealthItem.json", """
                { "type": "SOContext_BlastrixAttribute", "keywords": [{ "Key": "Kind", "StringValue": "Health" }],
                  "numericAttributeItems": [{ "upgradeLevelAttributeValue": [10, 15, 20] }] }
                """),
            ContentFile.FromText("SpeedItem.json", """
                { "type": "SOContext_BlastrixMovementAttributeItem", "keywords": [{ "Key": "Kind", "StringValue": "Speed" }],
                  "numericAttributeItems": [{ "upgradeLevelAttributeValue": [3, 4, 5] }],
                  "blade": { "UpgradeLevelRayAngleValue": [20, 22], "UpgradeLevelVerticalMovementSpeedValue": [0.5, 0.6, 0.7] } }
                """),
            ContentFile.FromText("Table.json", """
                { "blueprint": { "components": [{ "type": "AwakeDataSetInstaller", "installGlobal": true },
                    { "type": "MNF_BlastrixAttributes", "attributes": {
                      "healthAttributeKey": { "Key": "Health", "value": "HealthItem" }, "speedAttributeKey": { "Key": "Speed", "value": "SpeedItem" },
                      "powerAttributeKey": { "Key": "Power" }, "radiusMultiplierAttributeKey": { "Key": "Radius" }, "countAttributeKey": { "Key": "Bombs" },
                      "cargoAttributeKey": { "Key": "Cargo" }, "earningAttributeKey": { "Key": "Earning" } } }] } }
                """),
            ContentFile.FromText("more.json", """{ "list": "GenericKey", "assets": ["Power", "Radius", "Cargo", "Earning"] }"""),
            ContentFile.FromText("Unit.json", """
                { "blueprint": {
                    "components": [
                      { "type": "CoreActor", "running": "Run" }, "CoreManifest", "BasePhysicsManifest", "EffectApplyAbleManifest",
                      { "type": "AttributeHandleManifest", "useSuperClass": true, "superClass": { "Key": "Health" } },
                      { "type": "AttributeHandleManifest", "useSuperClass": true, "superClass": { "Key": "Speed" } },
                      { "type": "AttributeHandleManifest", "useSuperClass": true, "superClass": { "Key": "Bombs" } },
                      "Pocket",
                      { "type": "ACS_BlastrixAttributeProvider",
                        "healthAttribute": "Health", "healthAttributeHandler": "Health", "moveSpeedAttribute": "Speed", "moveSpeedAttributeHandler": "Speed",
                        "fuelAttribute": "Kind", "fuelAttributeHandler": "Kind", "resourceCargoAttribute": "Kind", "resourceCargoAttributeHandler": "Kind",
                        "powerAttribute": "Kind", "powerAttributeHandler": "Kind", "defaultBombCountAttribute": "Bombs", "defaultBombCountAttributeHandler": "Bombs",
                        "bombRadiusAttribute": "Kind", "bombRadiusAttributeHandler": "Kind", "earningMultiplierAttribute": "Kind", "earningMultiplierAttributeHandler": "Kind" },
                      "ACS_BlastrixColliderRadius", "ACS_BlastrixUpgradeLevelSetter",
                      { "type": "ACS_BlastrixMovementController", "defaultMovementModule": "Crawl" },
                      "Body", { "type": "CircleCollider", "radius": 0.2 } ],
                    "children": [
                      { "name": "Crawl", "components": ["CoreActor", "CoreManifest", "MNF_BlastrixMovementModule_Default"] },
                      { "name": "Run", "components": ["MultiStateComponent",
                        { "type": "State_ResetAndSetNumericItemMaxValue", "attribute": "Health", "handle": "Health", "itemKeyData": { "address": "Global", "key": "Health" } },
                        { "type": "State_SetBlastrixSpeedAttribute", "attribute": "Speed", "handle": "Speed", "itemKeyData": { "address": "Global", "key": "Speed" } }] }] } }
                """)], typeof(Actor).Assembly, typeof(BasePhysicsDataSet).Assembly, GetType().Assembly);
        Objects.Clone(Assets.Find<SceneObject>("Table")!);
        unit = Objects.Clone(Assets.Find<SceneObject>("Unit")!).GetComponent<CoreActor>()!;
        // Beginning the unit also begins its "Run" child, whose two states fill health and speed
        // from the item tables. Without this step the tests would read attributes that nobody has
        // set.
        unit.InitializeIfNot();
        unit.BeginIfNot();
        // The inventory comes from the Pocket component listed in Unit.json.
        inventory = unit.GetDataSet<IInventory>();
        provider = unit.GetDataSet<IBlastrixAttributeProvider>();
    }

    /// <summary>
    /// Unit.json names this type as a component, which is why the constructor hands the test's own
    /// assembly to Content.Load along with the others.
    /// </summary>
    class Pocket : TemplateSingleDataManifest<InventoryData>;

    (float, float) Health => (provider.HealthAttribute!.Current, provider.HealthAttribute.CurrentMax);

    [Fact]
    public void Levels_runes_and_skins_make_the_value()
    {
        // The inventory starts without a HealthItem, which counts as level 0, so the first table
        // entry applies to both the current value and the maximum.
        Assert.Equal((10f, 10f), Health);
        var (rune, skin) = (Modifier(1.5f, 0), Modifier(1, 2));
        var told = 0;
        provider.OnModifierAdded += _ => told++;
        provider.AddPersistentModifier(rune);
        // Adding the same rune again changes nothing and raises no event: of the three calls only
        // two are told. The modifiers apply in the order they were added, so the value is 10 * 1.5
        // = 15, then 15 * 1 + 2 = 17.
        provider.AddPersistentModifier(rune);
        provider.AddPersistentModifier(skin);
        Assert.Equal((2, (17f, 17f)), (told, Health));
        // Removing and adding the rune moves it behind the skin, and the same two modifiers now
        // give (10 * 1 + 2) * 1.5 = 18. Code that sorts or regroups modifiers would change this
        // result.
        provider.RemovePersistentModifier(rune);
        provider.AddPersistentModifier(rune);
        Assert.Equal((18f, 18f), Health);

        // An upgrade has an immediate effect, even if the unit is damaged.
        provider.HealthAttribute!.Current = 4;
        // Level 2 has a base of 20, so the maximum becomes (20 + 2) * 1.5 = 33. The current value
        // jumps from 4 to the full 33 instead of growing by the difference.
        unit.GetDataSet<IBlastrixAttributeLevelSetter>().SetUpgradeLevelOfAttribute(BlastrixAttributeType.HealthPoint, 2);
        Assert.Equal((33f, 33f), Health);

        static AttributeModificationTarget Modifier(float times, float plus) => new() { Multiplication = times, Addition = plus };
    }

    [Theory]
    [InlineData(0, 3, 20, 0.5f)]
    [InlineData(1, 4, 22, 0.6f)]
    [InlineData(9, 5, 22, 0.7f)]   // beyond the tables, their last entries are used
    public void A_faster_unit_climbs_better(int level, float speed, float rayAngle, float vertical)
    {
        // The item count is the upgrade level. Setting it must reach both the speed attribute and
        // the blade values of the crawl module, with no further call in between.
        inventory.SetItemCount(Item("SpeedItem"), level, false);
        var crawl = unit.GetDataSet<IBlastrixMovementController>().DefaultModule.GetDataSet<DS_BlastrixMovementModule_Default>();
        Assert.Equal((speed, rayAngle, vertical),
            (provider.MoveSpeedAttribute!.Current, crawl.MovementRayAngle, crawl.VerticalMovementSpeedMultiplier));
    }

    [Fact]
    public void Attributes_are_found_by_their_upgrades()
    {
        // The table ties CountMultiplier to the key "Bombs", and the provider must return the very
        // object that the unit holds under that key, not an equal one.
        Assert.Same(unit.GetDataSet<INumericAttribute>("Bombs"),
            provider.GetNumericAttribute(new UpgradeKeyGetter_BlastrixAttribute(BlastrixAttributeType.CountMultiplier)));
        // The provider's fuel slot names "Kind", for which the unit has no attribute manifest, so
        // the answer is null rather than an exception.
        Assert.Null(provider.GetNumericAttribute(new UpgradeKeyGetter_BlastrixAttribute(BlastrixAttributeType.Fuel)));
        var speed = new UpgradeKeyGetter_BlastrixAttribute();
        // The text is matched against the keys of the global table: "Speed" belongs to
        // speedAttributeKey and therefore gives MoveSpeed, while "Luck" is in no entry and fails.
        Assert.True(speed.TryConvertToTypeCode("Speed"));
        Assert.Equal(BlastrixAttributeType.MoveSpeed, speed.AttributeType);
        Assert.Same(Assets.Find<ItemKeyProvider>("SpeedItem"), speed.GetDataSet(null));
        Assert.False(speed.TryConvertToTypeCode("Luck"));
    }

    [Fact]
    public void The_unit_grows_by_one_factor_for_each_who_asks()
    {
        var radius = unit.GetDataSet<IBlastrixColliderRadiusService>();
        var (rune, storm) = (new object(), new object());
        radius.AddRadiusMultiplication(rune, 2);
        // Each requester owns one factor, so the rune's 3 replaces its 2. With the storm's 0.5 the
        // radius is 0.2 * 3 * 0.5 = 0.3; stacked factors would give 0.6.
        radius.AddRadiusMultiplication(rune, 3);
        radius.AddRadiusMultiplication(storm, 0.5f);
        Assert.Equal(0.3f, radius.GetCurrentRadius(), 0.0001f);
        // The factors stay in force when the original radius changes: 1 * 3 * 0.5 = 1.5.
        radius.SetOriginalRadius(1);
        Assert.Equal(1.5f, radius.GetCurrentRadius(), 0.0001f);
        radius.RemoveRadiusMultiplication(rune);
        // A second removal by the same requester must do no harm. Once both factors are gone, the
        // collider itself is back at the original radius of 1.
        radius.RemoveRadiusMultiplication(rune);
        radius.RemoveRadiusMultiplication(storm);
        Assert.Equal(1, radius.GetCollider().Radius, 0.0001f);
    }
}
