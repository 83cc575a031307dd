using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>Radar, sonar and ore on the minimap, in the first map with five test packs.</summary>
public class SonarTests : GameStart
{
    const int Vein = 1, Buried = 2, Important = 3, VIP = 4, Scattered = 5;

    static Actor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    static IAbilityUserService User => Unit.GetDataSet<IAbilityUserService>();
    static ItemKeyProvider Sonar => Item("SonarAbility");
    static DS_MiniMapGlobal Map => DS_MiniMapGlobal.GlobalSingle;
    static EnCameraDataset Cameras => GlobalDataSets.GetDataSet<EnCameraDataset>();
    static DS_Radar Radar => Unit.GetDataSet<DS_Radar>();

    static DS_TerrainSpawnedItemPack Pack(int id) => Objects.FindAll<CoreActor>()
        .Select(actor => actor.TryGetDataSet<DS_TerrainSpawnedItemPack>()).First(pack => pack?.TerrainSpawnedItemPlacement.ID == id)!;

    static MiniMapContent[] ContentsOf(int pack) => [.. Pack(pack).MiniMapRegisterIDs.Values.Select(id => Map.MiniMapIDContent[id])];
    static void AssertIconsAreAtOre(int pack) => Assert.All(Pack(pack).MiniMapRegisterIDs,
        icon => Assert.Equal(Pack(pack).SpawnedItemsSave.Positions[icon.Key], Map.MiniMapIDContent[icon.Value].WorldPosition,
            (a, b) => Vector2.Distance(a, b) < 0.01f));

    static int BuriedIn(int pack) => Pack(pack).SpawnedItemsSave.BuriedIndexes.Count;

    /// <summary>All packs are within 1 unit of the centre, in the 4 units below the depth.</summary>
    void StartWithOreAt(int depth, string state = "Release", params ContentFile[] more)
    {
        string Placement(int id, string flags) => $$"""
            { "id": {{id}}, "ItemKeyProvider": "Gold", "startDepth": {{depth}}, "range": 4, "Density": 0.3, "AnimationCurve": "Flat1" {{flags}} }
            """;
        const string manifest = "MNF_TerrainSpawnedResourcePlacementMinesCombined";
        Start(null, [.. more, Replacing("FirstMapOre", $$"""
            { "blueprint": { "extends": "MapOre", "set": { "GOIDDefiner.id": "Ore",
                "MNF_Bounds.bounds.value": { "Center": [0, -100, 0], "Extents": [24, 100, 1] }, "{{manifest}}.horizontalBoundWidth": 1,
                "{{manifest}}.ResourcePlacementDataset": { "UseLinePlacement": true,
                  "LineResourcePlacements": [{ "id": {{Vein}}, "ItemKeyProvider": "Gold", "startDepth": {{depth}}, "range": 4, "packCount": 1,
                    "packMineCountRange": [3, 3] }],
                  "ResourcePlacements": [{{Placement(Scattered, "")}},
                  {{Placement(Buried, """, "IsBuried": true""")}}, {{Placement(Important, """, "IsBuried": true, "IsImportantBury": true""")}},
                  {{Placement(VIP, """, "IsBuried": true, "IsVIPBury": true""")}}] } } } }
            """)]);
        Play($"state {state}\nnolevels");
    }

    static ContentFile Replacing(string name, string text) =>
        ContentFile.FromText(GameContent.Files.Single(file => file.Name == name && file.Path.EndsWith(".json")).Path, text);

    void Hover(float x, float y, float seconds = 3)
    {
        Unit.GetDataSet<BasePhysicsDataSet>().IsStatic = true;
        Unit.transform.Position = new(x, y, 0);
        game.Seconds(seconds);
    }

    void UnlockSonar() => Play("unlock SonarAbility\npush AbilityUnlockedPanel/Great\nuntil gone AbilityUnlockedPanel/Great");

    [Fact]
    public void The_minimap_calls_whoever_digs_past_the_sonar()
    {
        Start();
        Play("state Release\nnolevels\nnofinds\nwait 1");
        Play("put 0 -47\nwait 0.5");
        Assert.Contains(MinimapNotificationType.Important, Map.MinimapNotificationRequesters.Values);
    }

    [Fact]
    public void Ore_is_on_the_minimap_until_it_is_taken_and_its_icon_moves_with_it()
    {
        StartWithOreAt(30);
        Assert.Equal(Pack(Vein).SpawnedActors.Length, ContentsOf(Vein).Length);
        Assert.Empty(ContentsOf(Buried));
        Assert.Equal(Pack(Scattered).SpawnedItemsSave.Positions.Length, ContentsOf(Scattered).Length);
        Assert.All(ContentsOf(Important), content => Assert.Equal(MiniMapContentTag.SonarDetectable, content.Tag));
        Assert.All(ContentsOf(Vein), content => Assert.Equal("GlintMapIcon", content.MiniMapPanelBlueprint!.name));

        Hover(2, -32, 4);
        Assert.All(ContentsOf(Vein), content => Assert.Equal("ItemMapIcon", content.MiniMapPanelBlueprint!.name));
        Hover(2, -26.9f); // a search finds at most ten pieces, buried or not
        Assert.Contains(Map.MiniMapIDContent.Values, content => content.MiniMapPanelBlueprint?.name == "NearbyOreMapIcon");
        var (id, saved) = (Pack(Vein).MiniMapRegisterIDs[0], DS_MiniMapGlobalPersistent.GlobalSingle);
        saved.AddSelectedNavigationContent(id);
        Pack(Vein).SpawnedItemsSave.SetHealthAtIndex(0, 0);
        Assert.False(Map.MiniMapIDContent.ContainsKey(id));
        Assert.Empty(saved.GetSelectedNavigationContentsForActiveMap()!);

        Hover(3, -5);
        Assert.DoesNotContain(Map.MiniMapIDContent.Values, content => content.MiniMapPanelBlueprint?.name == "NearbyOreMapIcon");
        saved.AddSelectedNavigationContent(Pack(Vein).MiniMapRegisterIDs[1]);
        Pack(Vein).GenerateSaveData();
        AssertIconsAreAtOre(Vein);
        Assert.False(saved.IsItemDiscovered(id, false));
        Assert.Empty(saved.GetSelectedNavigationContentsForActiveMap()!);

        // Ore in a hole of the first lessons moves into the rock when the player comes.
        var cave = new Vector2(0, -32);
        DS_MapHollows.GlobalSingle.AddEarlyHole(cave, 6);
        Hover(2, -32);
        Assert.All(Pack(Vein).SpawnedItemsSave.Positions.Concat(Pack(Important).SpawnedItemsSave.Positions),
            position => Assert.True(Vector2.Distance(position, cave) > 6, position.ToString()));
        AssertIconsAreAtOre(Vein);
        AssertIconsAreAtOre(Important);
    }

    [Fact]
    public void Discoveries_and_markers_survive_a_restart()
    {
        StartWithOreAt(30);
        var saved = DS_MiniMapGlobalPersistent.GlobalSingle;
        Assert.True(saved.AddSelectedNavigationContent("SonarUnlock"));
        Assert.False(saved.AddSelectedNavigationContent("SonarUnlock"));
        Assert.False(saved.AddSelectedNavigationContent(""));
        Hover(7, -54);
        Quit();

        StartWithOreAt(30, "Base");
        saved = DS_MiniMapGlobalPersistent.GlobalSingle;
        Assert.True(saved.IsItemDiscovered("SonarUnlock", false));
        Assert.Equal(["SonarUnlock"], saved.GetSelectedNavigationContentsForActiveMap()!);
    }

    [Fact]
    public void What_the_sonar_has_shown_in_a_cave_still_lies_there_after_a_restart()
    {
        var inCave = new Vector2(4, -15);
        StartWithOreAt(30);
        Pack(Important).SpawnedItemsSave.SetBuried(0, false);
        foreach (var pack in new[] { Important, Vein }) Pack(pack).SpawnedItemsSave.Move(0, inCave);
        Quit();

        StartWithOreAt(30, "Base");
        Assert.Equal(inCave, Pack(Important).SpawnedItemsSave.Positions[0]);
        Assert.NotEqual(inCave, Pack(Vein).SpawnedItemsSave.Positions[0]);
    }

    [Fact]
    public void The_sonar_is_found_at_its_marker_and_reveals_what_is_hidden_there()
    {
        StartWithOreAt(30);
        var place = Map.MiniMapActorContent.Values.Single(content => content.ContentID == "SonarUnlock").WorldPosition;
        Assert.Equal(new(10, -55), place);
        Hover(place.X, place.Y);
        Play("push AbilityUnlockedPanel/Great\nuntil gone AbilityUnlockedPanel/Great");
        Assert.DoesNotContain(Map.MiniMapActorContent.Values, content => content.ContentID == "SonarUnlock");

        var fish = Objects.FindAll<CoreActor>().Single(actor => actor.name == "Fish").GetDataSet<DS_RadarDetectable>();
        Assert.False(fish.Renderer!.enabled);
        Assert.True(User.TryUseAbility(Sonar, null));
        game.Seconds(3.5f);
        Assert.True(fish.Renderer.enabled);
        Assert.Same(fish.OriginalRendererMaterial, fish.Renderer.SharedMaterial);
    }

    [Fact]
    public void The_sonar_calls_for_attention_and_reveals_buried_ore_and_the_perk_adds_a_wave()
    {
        StartWithOreAt(30);
        UnlockSonar();
        var notifications = DS_PlayerAbilityLogic.GlobalSingle.AbilityNotifications;
        notifications.Clear();
        Hover(2, -32, 7);
        Assert.Contains(Sonar, notifications);
        Assert.NotEmpty(Objects.FindAll<ActivateIfVIPSonarEnabled>());
        Assert.False(Radar.IsRadarActive);

        Assert.True(User.TryUseAbility(Sonar, null));
        game.Seconds(1);
        Assert.True(Radar.IsRadarActive);
        game.Seconds(2);
        Assert.Equal(0, BuriedIn(Buried) + BuriedIn(Important));
        Assert.All(Pack(Buried).SpawnedActors, ore => Assert.False(ore!.GetDataSet<DS_TerrainSpawned>().IsBuried));
        Assert.All(ContentsOf(Important), content => Assert.Equal(MiniMapContentTag.None, content.Tag));
        Assert.Empty(Objects.FindAll<ActivateIfVIPSonarEnabled>());
        Assert.Empty(notifications);
        Assert.False(User.TryUseAbility(Sonar, null));

        DS_TerrainSpawnedResourcesGlobal.GlobalSingle.IsVIPBuryEnabled = true;
        game.Seconds(13);
        var vipCount = BuriedIn(VIP);
        Assert.NotEqual(0, vipCount);
        Assert.True(User.TryUseAbility(Sonar, null));
        game.Seconds(0.75f);
        Assert.Equal(vipCount, BuriedIn(VIP));
        game.Seconds(1.5f);
        Assert.Equal(0, BuriedIn(VIP));
    }

    [Fact]
    public void The_radar_reveals_only_important_ore_and_a_pulse_cut_short_gives_the_camera_back()
    {
        StartWithOreAt(70);
        var target = Pack(Important).SpawnedItemsSave.Positions[0];
        var buried = BuriedIn(Buried);
        Hover(target.X + 1.5f, target.Y, 7);
        Assert.False(Pack(Important).IsIDBuried(0));
        Assert.Equal(MiniMapContentTag.None, ContentsOf(Important)[0].Tag);
        Assert.Equal(buried, BuriedIn(Buried));

        UnlockSonar();
        Assert.True(User.TryUseAbility(Sonar, null));
        game.Seconds(0.5f);
        Assert.Equal("BombFarCamera", Cameras.ActiveCameraKey);
        User.DeactivateAllAbilities();
        Assert.NotEqual("BombFarCamera", Cameras.ActiveCameraKey);
        Assert.Same(Cameras.DefaultFollowedTransform, Cameras.ActiveCamera!.Follow);
        Play("push GoHome\nstate Base");
        Assert.False(Radar.IsRadarActive);
    }

    [Fact]
    public void A_buried_item_pops_up_when_detected_and_leaves_the_minimap_when_destroyed()
    {
        var gold = GameContent.Files.Single(file => file.Path.EndsWith("/Gold.json"));
        StartWithOreAt(30, "Release",
            ContentFile.FromText(gold.Path, gold.Text.TrimEnd()[..^1] + """, "TerrainSpawnedItem": { "SpawnedSceneObject": "FlaggedOre" } }"""),
            ContentFile.FromText("FlaggedOre.json", """
            { "blueprint": { "layer": "Resource",
                "components": [{ "type": "CoreActor", "running": "States", "stopOnFinish": false, "stopActions": "ReturnPool", "poolMember": "." },
                  "GOPoolMember", "GOIDDefiner", "CoreManifest", "MiniMapDiscoverableRendererContent",
                  { "type": "MNF_TerrainSpawned", "StableSceneObject": "Look" },
                  { "type": "MNF_RadarDetectable", "ScaleIn": true, "ScaleInTarget": "Flag" },
                  { "type": "AttributeHandleManifest", "useSuperClass": true, "superClass": { "current": 1, "max": 1 } }],
                "children": [{ "name": "Look" }, { "name": "Flag", "active": false, "scale": [0, 0, 0] },
                  { "name": "Found", "components": [{ "type": "State_MiniMapContentRequestFromTerrainSpawnedItem", "rendererContent": ".." }] },
                  { "name": "Hidden", "components": ["EmptyState"] },
                  { "name": "States", "components": ["MultiStateComponent", "State_TerrainSpawnedStable",
                      { "type": "State_TerrainSpawnedRadar", "doScaleAnimationOnDetected": true },
                      { "type": "State_RadarDetectableScaleIn", "scaleInDuration": 0.2 },
                      { "type": "SM_RadarDetected", "detected": "Found", "notDetected": "Hidden" }] }] } }
            """));
        Hover(2, -32);
        var item = Pack(Important).SpawnedActors[0]!;
        var id = Item("Gold").MinimizedKey + "_0";
        Assert.False(Map.MiniMapActorContent.ContainsKey(item));

        item.GetDataSet<DS_RadarDetectable>().IsDetected = true;
        game.Seconds(0.5f);
        Assert.False(Pack(Important).IsIDBuried(0));
        Assert.All(["Look", "Flag"], part => Assert.Equal(1, item.transform.Find(part)!.LocalScale.X));
        Assert.Equal("ItemMapIcon", Map.MiniMapActorContent[item].MiniMapPanelBlueprint!.name);

        item.GetDataSet<INumericAttribute>().Current = 0;
        Assert.False(Map.MiniMapActorContent.ContainsKey(item));
        Assert.False(DS_MiniMapGlobalPersistent.GlobalSingle.IsItemDiscovered(id, false));
    }
}
