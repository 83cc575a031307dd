using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class DepthDisplayTests : Yard
{
    /// <summary>Returns the unit's depth, times 20 for metres. From 1000 on, it is unknown.</summary>
    class Gauge(Func<Transform> unit) : IPlayerDepthProvider
    {
        public float GetPlayerRawDepth() => -unit().Position.Y;
        public float GetPlayerMultipliedDepth() => GetMultipliedDepth(GetPlayerRawDepth());
        public float GetMultipliedDepth(float depth) => depth * 20;
        public bool IsAfterRazivodFall(float depth) => depth >= 1000;
    }

    readonly DS_MiniMapGlobal map = new();
    readonly InventoryData bag = new();
    CoreActor unit = null!;

    void Start()
    {
        GlobalDataSets.SetDataSet(map);
        GlobalDataSets.SetDataSet(bag);
        GlobalDataSets.SetDataSet(new InventoryRepresentationKeeper());
        GlobalDataSets.SetDataSet<IGOPool>(new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>());
        GlobalServices.RegisterService<IPlayerDepthProvider>(new Gauge(() => unit.transform));
        // On the strip from (0, 200) at the top to (0, 0).
        unit = Unit("""
            { "type": "State_InGamePanelDepthDisplay", "container": "/Depth", "depthText": "/Depth/Text", "sticks": ["/Depth/Scale"],
              "minimapItemParent": "/Depth/Strip", "minimapItemFollowSpline": "/Depth/Strip", "defaultDepthMeterMinimapContentBlueprint": "Pin" }
            """, "", """
            { "name": "Depth", "rect": [0, 0, 0, 0], "children": [
                { "name": "Text", "rect": [0, 0, 9, 9], "components": ["Label"] }, { "name": "Scale", "rect": [0, 0, 9, 9], "components": ["Image", "InGameDepthSticks"] },
                { "name": "Strip", "rect": [0, 0, 0, 0], "components": [{ "type": "Spline", "points": ["Top", "Bottom"] }],
                  "children": [{ "name": "Top", "rect": [0, 200, 0, 0] }, { "name": "Bottom", "rect": [0, 0, 0, 0] }] }] }
            """, ContentFile.FromText("pins.json", """{ "blueprint": { "rect": [0, 0, 9, 9], "components": ["GOPoolMember", "Image", { "type": "DepthDisplayMiniMapContent", "normalIcon": "." }] } }"""),
            ContentFile.FromText("Pin.json", """{ "blueprint": { "extends": "pins" } }"""),
            ContentFile.FromText("Chest.json", """{ "blueprint": { "extends": "pins" } }"""),
            ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Kind"] }"""),
            ContentFile.FromText("abilities.json", """
                { "list": "Ability", "assets": [
                    { "name": "Map", "keywords": [{ "Key": "Kind", "StringValue": "Map" }], "locked": { "Lock": { "type": "ItemLock_InventoryContains" } } },
                    { "name": "Sonar", "keywords": [{ "Key": "Kind", "StringValue": "Sonar" }], "locked": { "Lock": { "type": "ItemLock_InventoryContains" } } } ] }
                """),
            ContentFile.FromText("list.json", """{ "type": "ItemRepresentationList", "pairs": ["Map", "Sonar"] }"""));
    }

    string Text => unit.transform.Find("Depth/Text")!.GetComponent<Label>()!.Text;

    [Theory]
    [InlineData(0.625f, "12 m")]   // halves are rounded to the even metre
    [InlineData(0.675f, "14 m")]
    [InlineData(-1, "0 m")]           // thrown into the air
    [InlineData(1000, "??? m")]
    public void The_depth_is_told_in_metres(float depth, string text)
    {
        Start();
        unit.GetComponent<Body>()!.Position = new(0, -depth);
        game.Frames();
        Assert.Equal((text, depth * 5), (Text, unit.transform.Find("Depth/Scale")!.GetComponent<InGameDepthSticks>()!.CurrentDepth));
    }

    /// <summary>The icons on the strip with their heights.</summary>
    string Strip => string.Join(' ',
        unit.transform.Find("Depth/Strip")!.Children.Where(part => part.name[0] is 'P' or 'C' && part.sceneObject.ActiveSelf)
            .Select(part => $"{part.name.Split(' ')[0]}:{part.Position.Y - unit.transform.Position.Y:0}").Order());

    MiniMapContent Add(string id, float y, int priority = 0, string? picture = null) => map.MiniMapIDContent[id] = new()
    {
        Positioning = new(new Vector2(0, y), 0), Tag = MiniMapContentTag.SonarDetectable, InGamePanelDisplayPriority = priority,
        CustomInGamePanelDisplay = picture is null ? null : Assets.Find<SceneObject>(picture),
    };

    [Fact]
    public void The_strip_shows_what_lies_around_this_depth()
    {
        Start();
        game.Seconds(1.1f);
        Assert.Equal("", Strip);
        var near = Add("near", -10);
        Add("same slot", -11);
        Add("far", -10.1f - 5);
        Add("hidden", 5).Tag = MiniMapContentTag.None;
        game.Seconds(1.1f);
        Assert.Equal("Pin:0", Strip); // at the very end

        Add("dearer", -9, priority: 1, "Chest");
        game.Seconds(1.1f);
        Assert.Equal("Chest:10", Strip);
        unit.GetComponent<Body>()!.Position = new(0, -9);
        game.Frames();
        Assert.Equal("Chest:100", Strip);
        game.Seconds(1.1f);
        Assert.Equal("Chest:100 Pin:39", Strip);

        map.MiniMapIDContent["dearer"].Tag = near.Tag = MiniMapContentTag.None;
        game.Frames();
        Assert.Equal("Pin:39", Strip);
        unit.StopIfNot();
        Assert.Equal("", Strip);
    }

    /// <summary>An ability that is available when the player owns it.</summary>
    class Ability : ItemKeyProviderDataSetContext
    {
        [Authored] DSInstaller<DS_LockedItem> _locked = new();
        public override IDataSetInstaller[] GetInstallers() => [_locked];
    }

    [Fact]
    public void Each_part_of_the_strip_appears_with_its_ability()
    {
        Start();
        unit.StopIfNot();
        (map.MiniMapAbilityKey, map.SonarAbilityKey) = (Assets.Find<ItemKeyProvider>("Map"), Assets.Find<ItemKeyProvider>("Sonar"));
        Add("near", 0);
        unit.BeginIfNot();
        game.Seconds(1.1f);
        Assert.Equal((false, ""), Seen);
        bag.SetItemCount("Kind=Map", 1, false);
        game.Seconds(1.1f);
        Assert.Equal((true, ""), Seen);
        bag.SetItemCount("Kind=Sonar", 1, false);
        game.Seconds(1.1f);
        Assert.Equal((true, "Pin:100"), Seen);
    }

    (bool, string) Seen => (unit.transform.Find("Depth")!.sceneObject.ActiveSelf, Strip);
}
