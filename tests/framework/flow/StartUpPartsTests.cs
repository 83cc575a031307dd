/*
 * Checks four parts separately: the spawner of global objects, the start-up with its list of
 * processes, the state that loads a level scene, and the count of a given item. The first three
 * describe their objects as JSON, hand it to Load, and advance the game until the part has done
 * its work. The last builds its data directly and needs no content.
 */
namespace Norvane.Tests;

/// <summary>The parts of the start and of loading levels.</summary>
public class StartUpPartsTests : GameTest
{
    static void Load(params ReadOnlySpan<(string Path, string Text)> files)
    {
        var all = new List<ContentFile>();
        foreach (var (path, text) in files) all.Add(ContentFile.FromText(path, text));
        // The assembly of the tests is included so that content can name types declared here, such
        // as Knock.
        Content.Load(all, typeof(Actor).Assembly, typeof(StartUpPartsTests).Assembly);
    }

    /// <summary>
    /// Slow has an actor that does not finish by itself, so the spawner has to wait there, and Main
    /// must not come before that actor is done.
    /// </summary>
    [Fact]
    public void Global_objects_come_one_after_another_when_their_actors_are_done()
    {
        const string slow = """{ "blueprint": { "components": [{ "type": "CoreActor", "running": "Work" }], "children": [{ "name": "Work", "components": ["EmptyState"] }] } }""";
        const string plain = """{ "blueprint": {} }""";
        Load(("First.json", plain), ("Early.json", plain), ("Slow.json", slow), ("Main.json", plain), ("Last.json", plain),
            ("Start.json", """
            { "scene": [{ "name": "Spawner", "components": [{ "type": "BlastrixOrderedGlobalBlueprintSpawner",
                "spawnBeforeInitializeProcess": ["First"], "spawnBeforePMain": ["Early", "Slow"], "spawnedPMain": "Main", "spawnAfterPMain": ["Last", "First"] }] }] }
            """));
        Scenes.Load("Start");
        game.Frames(6);
        var spawner = Objects.FindFirst<BlastrixOrderedGlobalBlueprintSpawner>()!;
        Assert.Equal("First Early Slow", There());
        // Slow has been created, but it does not count as the current one until its actor is done.
        Assert.Equal("Early", spawner.CurrentBlueprint!.name);

        // Slow holds the only CoreActor among these objects, so this finds the one that the
        // spawner waits for.
        Objects.FindFirst<CoreActor>()!.CheckoutFinished("");
        game.Frames(4);
        Assert.Equal("First Early Slow Main Last", There());
        // The lists have 1, 2, 1 and 2 entries, 6 together: First is named twice and counts both
        // times.
        Assert.Equal((6, true), (spawner.CurrentIndex, spawner.AllLoaded));

        // The names come in the order of this array, not of their creation, so the order of
        // spawning shows only in what is still missing at each look.
        static string There() => string.Join(' ',
            new[] { "First", "Early", "Slow", "Main", "Last" }.Where(name => GlobalBlueprints.Contains(Assets.Find<SceneObject>(name)!)));
    }

    class Knock : IIteratedProcess
    {
        public int Times;
        public void OnIteratedProcess() => EventRegistry<int>.Raise("Knocked", Times);
    }

    [Fact]
    public void The_start_up_creates_objects_raises_events_and_runs_lists_of_steps()
    {
        var (woken, knocks) = (0, new List<int>());
        EventRegistry<int>.Register("Knocked", (_, times) => knocks.Add(times));
        EventRegistry.Register("Woken", _ => woken++);
        Load(("InitializeReferences.json", """
            { "type": "NorvaneInitializeReferences", "SaveServiceReferences": [], "InitializeProcesses": ["Bells", "Loadables", "Call"] }
            """),
            ("Bells.json", """{ "type": "InitProc_InstantiateBlueprints", "blueprintsToInstantiate": ["Bell", "Bell"] }"""),
            ("Loadables.json", """{ "type": "InitProc_InitializeLoadables" }"""),
            ("Call.json", """{ "type": "RaiseEventProcess", "event": { "key": "Woken", "address": "Global" } }"""),
            ("Steps.json", """{ "type": "ProcessIterator", "iteratedProcesses": [{ "type": "Knock", "Times": 1 }, "More", { "type": "Knock", "Times": 3 }] }"""),
            ("More.json", """{ "type": "ProcessIterator", "iteratedProcesses": [{ "type": "Knock", "Times": 2 }] }"""),
            ("keys.json", """{ "list": "EventKey", "assets": ["Woken"] }"""), ("Bell.json", """{ "blueprint": { "components": ["TarvosText"] } }"""),
            ("Blueprint/Main/P_Main.json", """{ "blueprint": {} }"""),
            ("Start.json", """{ "scene": [{ "name": "Start", "components": ["PreloadSceneProcess"] }] }"""), ("Level.json", """{ "scene": [] }"""));
        Scenes.Load("Start");
        Assert.True(game.Until(() => RuntimeInitializer.IsFinished, 1));
        // Changing the scene after the start-up shows that the two objects made from Bell outlive
        // the scene in which they were created.
        Scenes.LoadNow("Level");
        Assert.Equal(("Level", 2, 1), (Scenes.Active.Name, Objects.FindAll<TarvosText>().Count(), woken));

        // A list may name another list. More runs in its place between the two knocks, which gives
        // 1, 2, 3.
        Assets.Find<ProcessIterator>("Steps")!.ProcessAll();
        Assert.Equal([1, 2, 3], knocks);
    }

    /// <summary>
    /// The three scenes have the indices 0 to 2, and a reached level outside them is held at the
    /// nearer end: -1 loads A and 7 loads C.
    /// </summary>
    [Theory]
    [InlineData(-1, "A")]
    [InlineData(1, "B")]
    [InlineData(7, "C")]    // after the last level, it stays the last one
    public void The_reached_level_is_loaded(int reached, string expected)
    {
        const string level = """{ "scene": [{ "name": "Ground" }] }""";
        Load(("A.json", level), ("B.json", level), ("C.json", level),
            ("Levels.json", """{ "type": "LevelListConfig", "levelScenes": ["A", "B", "C"] }"""), ("Loader.json", """
            { "blueprint": {
                "components": [
                  { "type": "CoreActor", "running": "Load" },
                  { "type": "ApplicationNonPersistentManifest", "loadData": { "installGlobal": true, "DataSet": { "levelListConfig": "Levels" } } },
                  { "type": "ApplicationPersistentManifest", "progressionData": { "installGlobal": true } } ],
                "children": [{ "name": "Load", "components": ["Main_LoadGameModeState"] }] } }
            """));
        var loader = Objects.Clone(Assets.Find<SceneObject>("Loader")!);
        // The loaded scene replaces the present one, and the loader has to outlive that to be
        // examined afterwards.
        Scenes.Keep(loader);
        var actor = loader.GetComponent<CoreActor>()!;
        actor.InitializeIfNot();
        // Must stand between the two calls around it: initializing registers the progression data,
        // and beginning starts the load that depends on the index.
        GlobalDataSets.GetDataSet<IProgressionDataSet>().LoadedLevelIndex = reached;
        actor.BeginIfNot();

        var load = GlobalDataSets.GetDataSet<MainLoadDataSet>();
        Assert.True(game.Until(() => load.IsSceneLoaded, 1));
        Assert.Equal((expected, expected, 1), (load.LoadedScene, Scenes.Active.Name, load.LoadProgress));
        var state = loader.GetComponentInChildren<Main_LoadGameModeState>()!;
        game.Frames();
        Assert.False(state.IsFinished);
        game.Frames();
        Assert.True(state.IsFinished);
    }

    [Fact]
    public void The_given_count_is_multiplied_and_rounded()
    {
        // 3 times 1.5 is 4.5 and gives 4; 3 times 1.7 is 5.1 and gives 5.
        var given = new DS_GivenItem { CountPack = new(DataAsset.Make<ItemKeyProvider>("Coin"), 3) };
        // Halves are rounded to the even number.
        Assert.Equal([4, 5], new[] { 1.5f, 1.7f }.Select(worth => given.GetGivenItem(worth).Count));
        given.CountPack = new() { UseCountProvider = true, ItemCountProvider = new RandomRangeCountProvider { Range = new(2, 4) } };
        // Both ends of the range can be drawn. With 200 draws it is practically certain that each
        // of the three counts turns up, and a worth of 1 leaves them unchanged.
        Assert.Equal([2, 3, 4], Enumerable.Range(0, 200).Select(_ => given.GetGivenItem(1).Count).Distinct().Order());
    }
}
