/*
 * Checks an upgrade that raises several attributes in a planned order, where the inventory holds
 * one count for the overall level and one for each attribute. The first tests work on a
 * DS_CombinedUpgradeItem directly, set up by the constructor, and read or write all four counts at
 * once through Levels. The middle ones call LoadShip, which describes such a plan in content, and
 * then let start-up components or a card work with it. The last test converts a level to an
 * attribute's value and does not use the plan.
 */
namespace Norvane.Tests;

/// <summary>A unit's upgrade in a fixed order: radius and speed twice, then cargo, then radius again.</summary>
public sealed class CombinedUpgradeTests : GameTest
{
    readonly InventoryData owned = new();
    readonly DS_CombinedUpgradeItem upgrade = new();

    class Unit : SODataSetContext
    {
        protected override IEnumerable<IDataSetInstaller> GetInstallers() => [];
    }

    readonly IDataSetContext unit = new Unit();

    public CombinedUpgradeTests()
    {
        Content.Load([ContentFile.FromText("words.json", """{ "list": "GenericKey", "assets": ["Radius", "Speed", "Cargo", "Reach"] }"""),
            .. Items()], typeof(Actor).Assembly);
        // The variable's key is the name that Getter looks for, so the plan reaches each item
        // through the unit and not directly.
        foreach (var name in (string[])["Radius", "Speed", "Cargo"])
            unit.SetDataSet<IVar<ItemKeyProvider>>(new RefVar<ItemKeyProvider> { Value = Assets.Find<ItemKeyProvider>(name)! }, name);
        // Written out, the steps are radius and speed, radius and speed, cargo, radius. A pack
        // without a count stands for one step. Counted from 0 the last step is 3, which is also
        // the highest level the tests reach.
        upgrade.UpgradePacks =
        [
            new() { UpgradedFields = [Getter("Radius"), Getter("Speed")], UpgurededLevelCount = 2 },
            new() { UpgradedFields = [Getter("Cargo")] },
            new() { UpgradedFields = [Getter("Radius")] },
        ];
        // The name becomes the key of the overall level in the inventory; Levels writes to the
        // same key.
        upgrade.Initialize("Unit");

        static IEnumerable<ContentFile> Items() => ((string[])["Radius", "Speed", "Cargo"]).Select(name =>
            ContentFile.FromText($"items/{name}.json", $$"""{ "type": "ItemKeyProvider", "keywords": [{ "Key": "{{name}}" }] }"""));
    }

    static UpgradeKeyGetter_RefVar Getter(string variable)
    {
        var getter = new UpgradeKeyGetter_RefVar();
        getter.TryConvertToTypeCode(variable);
        return getter;
    }

    (int, int, int, int) Levels
    {
        // The items have a keyword without a value, so their keys end in an equals sign.
        get => (owned.GetItemCount("Radius="), owned.GetItemCount("Speed="), owned.GetItemCount("Cargo="), upgrade.GetUpgradeLevel(owned));
        set => owned.Initialize(new Dictionary<string, int>
        {
            ["Radius="] = value.Item1,
            ["Speed="] = value.Item2,
            ["Cargo="] = value.Item3,
            ["Unit"] = value.Item4
        });
    }

    /// <summary>
    /// The level is the highest whose attributes are all reached, and what goes beyond it is cut
    /// back. With radius 2 and speed 1, level 2 fails for want of speed, so level 1 remains and the
    /// radius drops to 1. The stored level has no say: 3 without any attributes becomes 0.
    /// </summary>
    [Theory]
    [InlineData(2, 1, 0, 0, 1, 1, 0, 1)]  // the speed only matches the first level
    [InlineData(5, 5, 5, 0, 2, 2, 1, 3)]
    [InlineData(0, 0, 0, 3, 0, 0, 0, 0)]
    [InlineData(2, 2, 0, 2, 2, 2, 0, 2)]
    public void The_attributes_decide_how_far_the_upgrade_has_come(int radius, int speed, int cargo, int level, int newRadius, int newSpeed,
        int newCargo, int newLevel)
    {
        Levels = (radius, speed, cargo, level);
        upgrade.AdjustLevelConsideringCurrentUpdates(unit, owned);
        Assert.Equal((newRadius, newSpeed, newCargo, newLevel), Levels);
    }

    [Fact]
    public void A_level_raises_what_the_plan_names()
    {
        upgrade.SetLevel(unit, owned, 1);
        Assert.Equal((1, 1, 0, 1), Levels);
        // The number is the step to carry out, counted from 0. Step 1 raises radius and speed to
        // 2, step 2 raises cargo to 1. The overall level is not touched and stays 1, unlike with
        // SetLevel.
        upgrade.Upgrade(unit, 1, owned);
        upgrade.Upgrade(unit, 2, owned);
        Assert.Equal((2, 2, 1, 1), Levels);
        upgrade.SetLevel(unit, owned, 99);
        Assert.Equal((2, 2, 1, 3), Levels);
        // Radius stands in two packs but is listed once.
        Assert.Equal(3, upgrade.AllIncludedUpgradeKeys.Count);
    }

    /// <summary>
    /// Offers two items under different keys. In the content Whole leads to Plan and Part to Tempo,
    /// so the plan's getter for Part finds the attribute through the owner, and the plan need not
    /// name Tempo.
    /// </summary>
    class Owner : ItemKeyProviderDataSetContext
    {
        [Authored] DSInstaller<RefVar<ItemKeyProvider>> _upgrade = new(), _speed = new();
        public override IDataSetInstaller[] GetInstallers() => [_upgrade, _speed];
    }

    class Held : TemplateSingleDataManifest<RefVar<ItemKeyProvider>>;

    /// <summary>
    /// Stops its own actor while that is still beginning, which is the moment that the test of the
    /// closing card is about.
    /// </summary>
    class CloseCard : MonoStateComponent
    {
        protected override void OnEnter() => Actor.StopIfNot();
    }

    /// <summary>
    /// The inventory registered here is the instance that the tests change. Plan has one pack of
    /// three steps, so its highest level is 2. BriefCard is Card with one change: below the highest
    /// level it goes to Close instead of More.
    /// </summary>
    void LoadShip()
    {
        GlobalDataSets.SetDataSet(new InventoryRepresentationKeeper());
        GlobalDataSets.SetDataSet(owned);
        Content.Load([ContentFile.FromText("keys.json", """{ "list": "DataSetKey", "assets": ["Whole", "Part"] }"""),
            ContentFile.FromText("words.json", """{ "list": "GenericKey", "assets": ["Name"] }"""),
            ContentFile.FromText("Tempo.json",
                """{ "type": "ItemKeyProvider", "keywords": [{ "Key": "Name", "StringValue": "Tempo" }] }"""),
            ContentFile.FromText("Plan.json", """
                { "type": "SOContext_CombinedUpgrade", "keywords": [{ "Key": "Name", "StringValue": "Plan" }], "CombinedUpgrade": { "UpgradePacks": [
                    { "UpgradedFields": [{ "type": "UpgradeKeyGetter_RefVar", "key": "Part" }], "UpgurededLevelCount": 3 }] } }
                """),
            ContentFile.FromText("Ship.json", """
                { "type": "Owner", "keywords": [{ "Key": "Name", "StringValue": "Ship" }],
                  "upgrade": { "key": "Whole", "value": "Plan" }, "speed": { "key": "Part", "value": "Tempo" } }
                """),
            ContentFile.FromText("Ships.json", """{ "type": "ItemRepresentationList", "pairs": ["Ship"] }"""),
            ContentFile.FromText("Start.json", """
                { "blueprint": { "components": [
                    { "type": "SAB_AdjustCombinedUpgradeLevelConsideringCurrentUpdates",
                      "combinedUpgradeableGetters": ["Whole"], "representationList": "Ships" },
                    { "type": "SAB_SetInitialAttributeLevelsUsingCombinedUpgrade",
                      "combinedUpgradeableGetters": ["Whole"], "representationList": "Ships" }] } }
                """),
            ContentFile.FromText("BriefCard.json", """
                { "blueprint": { "extends": "Card", "set": { "Run/SM_CombinedUpgradableItemMaxLevel.notMaxLevel": "Close" },
                    "children": [{ "name": "Close", "components": ["CloseCard"] }] } }
                """),
            ContentFile.FromText("Card.json", """
                { "blueprint": { "components": [{ "type": "CoreActor", "running": "Run" }, { "type": "Held", "value": "Plan" }], "children": [
                    { "name": "Run", "components": [{ "type": "SM_CombinedUpgradableItemMaxLevel", "notMaxLevel": "More", "maxLevelState": "Top" }] },
                    { "name": "More", "components": ["EmptyState"] }, { "name": "Top", "components": ["EmptyState"] }] } }
                """)], typeof(Actor).Assembly, GetType().Assembly);
    }

    /// <summary>
    /// The two components work in opposite directions. The first derives the level from the
    /// attributes: Tempo 1 gives Plan 1. The second derives the attributes from the level: Plan 2
    /// raises Tempo to 2.
    /// </summary>
    [Fact]
    public void At_the_start_the_levels_of_all_owners_are_put_in_order()
    {
        LoadShip();
        var start = Objects.Clone(Assets.Find<SceneObject>("Start")!);
        owned.Initialize(new Dictionary<string, int> { ["Name=Tempo"] = 1 });
        start.GetComponent<SAB_AdjustCombinedUpgradeLevelConsideringCurrentUpdates>()!.OnApplicationInjected(true);
        Assert.Equal(1, owned.GetItemCount("Name=Plan"));
        owned.SetItemCount("Name=Plan", 2, false);
        start.GetComponent<SAB_SetInitialAttributeLevelsUsingCombinedUpgrade>()!.OnApplicationInjected(true);
        Assert.Equal(2, owned.GetItemCount("Name=Tempo"));
    }

    static CoreActor Begin(string card)
    {
        var actor = Objects.Clone(Assets.Find<SceneObject>(card)!).GetComponent<CoreActor>()!;
        actor.InitializeIfNot();
        actor.BeginIfNot();
        return actor;
    }

    static string Shown(CoreActor card) =>
        string.Join(' ', card.GetComponentsInChildren<EmptyState>().Where(state => state.IsRunning).Select(state => state.name));

    [Fact]
    public void A_card_that_closes_as_it_opens_no_longer_follows_its_upgrade()
    {
        LoadShip();
        var card = Begin("BriefCard");
        // Level 2 is the highest and would bring up Top if the card still listened to the
        // inventory.
        owned.SetItemCount("Name=Plan", 2, false);
        Assert.Equal("", Shown(card));
    }

    [Fact]
    public void A_card_shows_when_its_upgrade_is_complete()
    {
        LoadShip();
        var card = Begin("Card");
        Assert.Equal("More", Shown(card));
        // The card changes its state within this call, with no frame in between. After the stop
        // below, a change of the count must no longer bring up a state.
        owned.SetItemCount("Name=Plan", 2, false);
        Assert.Equal("Top", Shown(card));
        card.StopIfNot();
        owned.SetItemCount("Name=Plan", 0, false);
        Assert.Equal("", Shown(card));
    }

    /// <summary>
    /// The list is indexed by level, and beyond its end the last value holds, so level 50 gives 2.
    /// With neither list, curve nor handler the value is 0. The curve's 12.4 is unchanged when a
    /// cost handler is present, but becomes 10 with a RoundTo of 5. The handler without a curve
    /// works the value out itself, 9 for level 3.
    /// </summary>
    [Theory]
    [InlineData(""" "upgradeLevelAttributeValue": [1, 1.5, 2] """, 1, 1.5f)]
    [InlineData(""" "upgradeLevelAttributeValue": [1, 1.5, 2] """, 50, 2)]
    [InlineData("", 3, 0)]
    [InlineData(
        """ "upgradeLevelAttributeCurve": [[0, 12.4], [9, 12.4]], "attributeValueHandler": { "type": "ExponentialUpgradeCostHandler" } """,
        2, 12.4f)]
    [InlineData(""" "upgradeLevelAttributeCurve": [[0, 12.4], [9, 12.4]], "valueRounder": { "RoundTo": 5 } """, 2, 10)]
    [InlineData(""" "attributeValueHandler": { "type": "ExponentialUpgradeCostHandler" } """, 3, 9)]
    public void An_upgrade_level_is_converted_to_the_value_of_its_attribute(string values, int level, float expected)
    {
        GlobalDataSets.SetDataSet<InventoryRepresentationKeeper>(new());
        // Each row's text is put into the data set as it stands. The empty one leaves a comma
        // before the closing brace, which the loader has to accept.
        Content.Load([ContentFile.FromText("Reach.json", $$"""
            { "type": "SOContext_NumericAttributeItem", "keywords": [{ "Key": "Reach" }], "numericAttributeItems": [{ "DataSet": { "displayedValueMultiplier": 100, {{values}} } }] }
            """)], typeof(Actor).Assembly);
        IDataSetContext reach = Assets.Find<SOContext_NumericAttributeItem>("Reach")!;
        var value = reach.GetDataSet<DS_NumericAttributeItem>();
        Assert.Equal((expected, expected * 100), (value.GetAttributeValue(level), value.GetDisplayValue(level)));
    }
}
