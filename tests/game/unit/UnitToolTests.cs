using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>States and behaviours for new content, used by things on the unit in a real run.</summary>
public class UnitToolTests : GameStart
{
    static CoreActor Unit => (CoreActor)BRIXPlayerHelper_Blastrix.BlastrixActor!;

    /// <summary>Starts a run with a blueprint "Tool", whose user is the unit or another actor.</summary>
    CoreActor Hold(string states, string components = "", string children = "", Func<IActor>? user = null)
    {
        Start(null, ContentFile.FromText("test/Tool.json", $$"""
            { "blueprint": {
                "components": [{ "type": "CoreActor", "running": "Run" }, "CoreManifest", {{components}}],
                "children": [{ "name": "Run", "components": ["MultiStateComponent", "EmptyState", {{states}}] }, {{children}}] } }
            """));
        Play("state Release\nnofinds\nwait 0.5");
        var tool = Objects.Clone(Assets.Find<SceneObject>("Tool")!).GetComponent<CoreActor>()!;
        tool.transform.Position = new(3, 0, 0);
        tool.UserActor = user?.Invoke() ?? Unit;
        tool.InitializeIfNot();
        tool.BeginIfNot();
        return tool;
    }

    [Fact]
    public void States_can_select_a_bomb_unlock_an_item_and_spawn_a_rune()
    {
        var tool = Hold("""
            { "type": "State_ChangeSelectedBomb", "blastrixDataset": { "address": "ContextUser" }, "shotgunKP": "DynamiteLauncher" },
            { "type": "State_MoveCameraXPositionsToPlayer", "playerPhysics": { "address": "ContextUser" }, "cameraList": ["/View"] },
            { "type": "State_LockHealthBarTransform", "healthBar": "/Bar" },
            { "type": "State_UnlockItemOnEnter", "directReference": true, "unlockedItemDirect": "MagnetAbility" }
            """, """{ "type": "ACM_SpawnRuneAtStart", "runeToSpawn": "SparkRune" }""",
            """{ "name": "View", "components": ["RigCamera"] }, { "name": "Bar", "rect": [0, 0, 9, 2] }""");
        Assert.Equal("DynamiteLauncher", Unit.GetDataSet<DS_Blastrix>().SelectedBombKey!.name);
        Assert.Equal(PlayerStatus.Position.X, tool.transform.Find("View")!.Position.X, 0.1f);
        Assert.True(Item("MagnetAbility").GetDataSet<DS_LockedItem>().IsUnlocked);

        tool.transform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, 1);
        game.Frames(2);
        var bar = tool.transform.Find("Bar")!;
        Assert.Equal(Quaternion.Identity, bar.Rotation);
        Assert.Equal(0, Vector3.Distance(new(3, 1.2f, -0.15f), bar.Position), 0.001f);

        var radius = Unit.GetDataSet<IBlastrixAttributeProvider>().BombRadiusAttribute!;
        var withRune = radius.Current;
        tool.StopIfNot();
        Assert.True(radius.Current < withRune);
    }

    [Fact]
    public void A_tool_follows_upgrades_and_limits_the_unit()
    {
        var tool = Hold("""
            { "type": "State_SyncBlastrixSpeedAttribute", "movement": { "address": "ContextUser" }, "itemKeyData": { "address": "Global", "key": "SpeedItem" } },
            { "type": "State_ControlMaxRigidbodySpeed", "physicsDataset": { "address": "ContextUser" }, "movementDataset": { "address": "ContextUser" } },
            { "type": "State_ToggleAutoExplosionOnEnter", "boolDataset": { "address": "ContextUser", "key": "FireAllowed" }, "activate": false }
            """, """
            { "type": "BrixItemKeyManifest", "value": "C4Planter" }, "MNF_BlastrixUsableItemLauncher", "ACS_BombAttributesProvider"
            """);
        var shots = 0;
        Unit.GetDataSet<DS_Blastrix>().onBlastrixUsedUsableItem += _ => shots++;
        const string throwBomb = "press 1200 1200\nwait 2 frames\nmove 1200 700\nwait 0.2\nrelease\nwait 0.5";
        Play(throwBomb);
        Assert.Equal(0, shots);
        Unit.GetDataSet<IVar<bool>>("FireAllowed").Value = true;
        Play(throwBomb);
        Assert.Equal(1, shots);

        var movement = Unit.GetDataSet<IBlastrixMovementController>();
        var crawl = (DS_BlastrixMovementModule_Default)movement.ActiveModuleData!;
        movement.Rigidbody!.Velocity = new(30, 40);
        Assert.True(game.Until(() => movement.Rigidbody.Velocity.Length() <= movement.MaxRigidbodySpeed, 0.1f));

        var bomb = tool.GetService<IBombAttributesProvider>();
        var (steepest, radius) = (crawl.BaseMovementRayAngle, bomb.GetBombAttributes().Radius);
        crawl.BaseMovementRayAngle = 1;
        Item("C4PlanterLevel").AddToDefaultInventory(2);
        tool.StopIfNot();
        tool.BeginIfNot();
        Assert.Equal(steepest, crawl.BaseMovementRayAngle);
        Assert.True(bomb.GetBombAttributes().Radius > radius);
    }

    [Fact]
    public void A_tool_adds_to_the_ground_and_keeps_its_texture_loaded()
    {
        var tool = Hold(
            """{ "type": "State_DestructibleRegisterSelfToOccupiedWorldPositions", "destructible": { "address": "ContextUser" } }""", """
            { "type": "MNF_Bounds", "bounds": { "value": { "Center": [0, 90, 0], "Extents": [1, 1, 1] } } },
            { "type": "RequestLoadableTextureMono", "textureOwner": "EmberGround" }
            """, user: () => Objects.FindFirst<DestructibleManifest>()!.GetComponent<IActor>()!);
        var kinds = GlobalDataSets.GetDataSet<DictionaryDataSet<Vector2Int, ItemKeyProvider>>().Dictionary;
        var texture = Assets.Find<GroundKind>("EmberGround")!.StaticTexture.DataSet!;
        Assert.Equal((9, 1), (kinds.Keys.Count(point => point.Y > 50), texture.RequestCount));
        Objects.DestroyNow(tool.sceneObject);
        Assert.Equal((0, 0), (kinds.Keys.Count(point => point.Y > 50), texture.RequestCount));
    }

    [Fact]
    public void States_can_depend_on_the_terrain_section_and_show_the_icon_of_an_item()
    {
        var tool = Hold("""
            { "type": "SM_TerrainSectionTileActive", "terrainSection": { "address": "ContextUser" }, "terrainTileActive": "/Near/EmptyState", "terrainTileNotActive": "/Far/EmptyState" },
            { "type": "State_RequestFullScreenRenderingCameraLayer" }
            """, """
            { "type": "BrixItemKeyManifest", "value": "SparkRune" },
            """, """
            { "name": "Near", "components": ["EmptyState"] }, { "name": "Far", "components": ["EmptyState"] }, { "name": "Icon", "rect": [0, 0, 99, 99], "components": ["ACM_RuneIcon"] }
            """, () => GlobalDataSets.GetDataSet<DS_TerrainSectionsControl>().TerrainSections[0]);
        var covering = GlobalDataSets.GetDataSet<DS_BrixCamera>().FullScreenRenderingRequesting;
        var icon = tool.transform.Find("Icon")!;
        game.Frames(3);
        Assert.Equal((1, 1), (covering.Count, icon.ChildCount));
        Assert.Equal("Near", tool.GetComponentsInChildren<EmptyState>().Single(state => state.IsRunning && state.name != "Run").name);
        tool.StopIfNot();
        game.Frames();
        Assert.Equal((0, 0), (covering.Count, icon.ChildCount));
    }

    [Fact]
    public void States_can_follow_the_phases_of_the_level()
    {
        var tool = Hold("""
            { "type": "BRIXGameModeRunningBranch", "running": "/Going/EmptyState", "notRunning": "/Resting/EmptyState" },
            { "type": "BRIXGameModeStatusFSM", "prepared": "/Prepared/EmptyState", "greet": "/Greeted/EmptyState", "running": "/Started/EmptyState",
              "stopped": "/Stopped/EmptyState", "ended": "/Ended/EmptyState" },
            { "type": "State_SetPlayerBlastrixExplodeInputState", "playerBlastrix": { "address": "ContextUser" },
              "explodeInputState": "AutoExplodeWhileHasInput" },
            "State_MiniMapContentRequestFromItemKey"
            """, """{ "type": "BrixItemKeyManifest", "value": "WoodenChest" }""",
            string.Join(", ", new[] { "Going", "Resting", "Prepared", "Greeted", "Started", "Stopped", "Ended" }
                .Select(name => $$"""{ "name": "{{name}}", "components": ["EmptyState"] }""")));
        string Running() => string.Join(' ', tool.GetComponentsInChildren<EmptyState>()
            .Where(state => state.IsRunning && state.name != "Run").Select(state => state.name));
        Assert.Equal(PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput, Unit.GetDataSet<DS_PlayerBlastrix>().ExplodeInputState);
        game.Frames(3);
        Assert.Equal("Going Started", Running());
        GlobalDataSets.GetDataSet<GameModeDataSet>().GameModePauseRequesters.Add(tool);
        Assert.StartsWith("Resting", Running());
        GlobalDataSets.GetDataSet<GameModeDataSet>().GameModePauseRequesters.Remove(tool);
        Assert.StartsWith("Going", Running());

        Assert.Contains(tool, DS_MiniMapGlobal.GlobalSingle.MiniMapActorContent.Keys);
        tool.StopIfNot();
        Assert.DoesNotContain(tool, DS_MiniMapGlobal.GlobalSingle.MiniMapActorContent.Keys);
    }
}
