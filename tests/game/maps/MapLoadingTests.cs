using Engine;

namespace Blastrix.Tests;

/// <summary>The real game with a second map and an additional event.</summary>
public class MapLoadingTests : GameStart
{
    static readonly ContentFile[] otherMaps =
    [
        Map("Cave", "RegularMap", """{ "type": "ItemLock_InventoryContains" }"""),
        Map("Race", "EventMap", "null"),
        ContentFile.FromText("maps/MapLists.json", """
            { "list": "ItemRepresentationList", "assets": [{ "name": "RegularMaps", "pairs": ["FirstMap", "Cave"] }, "DLCMaps", { "name": "EventMaps", "pairs": ["Race"] }] }
            """),
        ContentFile.FromText("test/Places.json", """{ "scene": [{ "name": "Level", "components": [{ "type": "AmbrelGameModeBehaviourController", "initializeASAP": true }] }, { "name": "Place", "components": ["AwakeActiveMapCategorySetter", "StatelessActor"] }] }"""),
    ];

    static ContentFile Map(string name, string type, string itemLock) => ContentFile.FromText($"maps/items/{name}.json", $$"""
        { "type": "SOContext_Map", "keywords": [{ "Key": "ItemType", "StringValue": "Map" }, { "Key": "ItemTypeCount", "StringValue": "{{name}}" }],
          "locked": { "Lock": {{itemLock}} },
          "mapItem": { "DataSet": { "SceneAssetName": "Places", "ActorsCategoryID": "{{name}}Save", "MapType": "{{type}}", "PressureCurve": [[0, 0]] } } }
        """);

    static DS_MapLoad Maps => DS_MapLoad.GlobalSingle;
    static string LastMap => GlobalDataSets.GetDataSet<DS_MapLoadPersistent>().LastMapKey.Value!;

    /// <summary>Requests a map like its card. The new level waits behind the loading screen.</summary>
    void GoTo(string map)
    {
        AsyncEventOperationRegistry<MapRequestArgs>.TryStartSequenced("ChangeMap", (_, _) => trace.Add("Requested"),
            new(Assets.Find<SOContext_Map>(map)!));
        Assert.Equal("GameModeExitedRunning GameModeStopped GameModeEnding GameModeEnded Requested", Until("Requested"));
        Assert.StartsWith(map == "Race" ? "EventTravelScreen" : "TravelScreen", Objects.FindAll<LoadingScreen_Map>().Single().name);

        Assert.Equal("GameModeFinalized BeforeLoadScene WhileLoadingScene GameModeInjected GameModePrepared GameModeGreet",
            Until("GameModeGreet"));
        game.Seconds(0.5f);
        Assert.Empty(trace);
        Assert.Equal("GameModeEnteredRunning GameModeStarted", Until("GameModeStarted"));
        Assert.True(game.Until(() => Objects.FindAll<LoadingScreen_Map>().Count == 0, 1), "The loading screen stays.");
    }

    [Fact]
    public void Another_map_takes_the_place_of_the_present_one()
    {
        Start(more: otherMaps);
        Until("GameModeStarted");
        Assert.Equal(("FirstMap", "FirstMap"), (Maps.ActiveMap!.name, Scenes.Active.Name));
        var changes = new List<string>();
        Maps.onActiveMapChanged += (old, now) => changes.Add($"{old!.name} {now!.name}");

        GoTo("Cave");
        // Objects on a map are saved with that map from the start.
        Assert.Equal("CaveSave", Scenes.Active.Roots.Single(root => root.name == "Place").GetComponent<Actor>()!.CategoryID);
        Assert.Equal(("Cave", "Places"), (Maps.ActiveMap!.name, GlobalDataSets.GetDataSet<MainLoadDataSet>().LoadedScene));
        Assert.Equal("ItemType=Map,ItemTypeCount=Cave", LastMap);
        GoTo("Race");
        Assert.Equal("ItemType=Map,ItemTypeCount=Cave", LastMap);
        Assert.Equal(["FirstMap Cave", "Cave Race"], changes);
        Assert.Equal(["Map_OldQuarry", "Map_Cave", "Map_Race"], GlobalDataSets.GetDataSet<DS_MapLoadPersistent>().EverVisitedMaps.Value);
        Quit();

        Start(more: otherMaps);
        var cave = Assets.Find<SOContext_Map>("Cave")!;
        Until("GameModeStarted");
        // A map that has been visited does not need a key again.
        Assert.Equal((cave, true, 1), (Maps.ActiveMap, cave.GetDataSet<DS_LockedItem>().IsUnlocked, cave.GetCountInDefaultInventory()));
        Quit();

        // The map has been removed from the game in the meantime.
        Start();
        Until("GameModeStarted");
        Assert.Equal(("FirstMap", "ItemType=Map,ItemTypeCount=OldQuarry"), (Maps.ActiveMap!.name, LastMap));
        Assert.Empty(errors);
    }
}
