using System.Reflection;
using Engine;

namespace Blastrix.Tests;

/// <summary>Loads the game's content, for tests that don't need a full start of the game.</summary>
static class GameContent
{
    static readonly Assembly[] assemblies = [typeof(Actor).Assembly, typeof(DS_MapLoad).Assembly, typeof(GameContent).Assembly];

    // Forced garbage collections would take half the time of a start.
    static GameContent() => Loop.CollectsGarbage = Content.BuildsAhead = false;

    /// <summary>Shared by all tests, so that each file is only read and parsed once.</summary>
    public static IReadOnlyList<ContentFile> Files { get; } = ContentFile.AllIn(Folders.Content);

    /// <summary>Loads the game's files and the given ones, which replace files with the same path.</summary>
    public static void Load(params ContentFile[] more)
    {
        Content.Read(more.UnionBy(Files, file => file.Path), assemblies);
        Content.Begin();
    }

    /// <summary>Like <see cref="Load"/>, but builds all blueprints and scenes immediately and runs the complete content check.</summary>
    public static void Check(params ContentFile[] more)
    {
        Content.Load(more.UnionBy(Files, file => file.Path), assemblies);
        Content.CheckOmissions();
    }

    /// <summary>Returns a list of places, and a file that adds it to the map.</summary>
    public static ContentFile[] PlacesOn(string map, string name, string list) =>
    [
        ContentFile.FromText($"test/{name}.json", list),
        ContentFile.FromText($"test/{name}Joins.json", $$"""{ "joins": { "{{map}}Places": { "0": "{{name}}" } } }"""),
    ];

    /// <summary>Installs an item registry, with the player data that the items' locks and prices need.</summary>
    public static void InstallItemRegistry()
    {
        GlobalDataSets.SetDataSet(new InventoryData());
        GlobalDataSets.SetDataSet(new DS_UnlockedEquipments());
        GlobalDataSets.SetDataSet(new DS_PlayerExpGlobal());
        GlobalDataSets.SetDataSet(new DS_PlayerExpGlobalPersistent());
        GlobalDataSets.SetDataSet(new InventoryRepresentationKeeper());
    }

    /// <summary>The number of default bombs in a run without upgrades. They are also worth 100 of their currency.</summary>
    public static int DefaultBombsPerRun => Item("DefaultSupply").GetDataSet<DS_DefaultBombProvider>().DefaultBombCount;
}
