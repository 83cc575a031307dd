/*
 * Checks a registry that loads an asset on request, shares it among those who asked, and unloads
 * it when they let go. Request and Release pass the same callback to the registry, and what the
 * callbacks report is gathered in heard, which Heard returns and empties. The constructor adds a
 * fresh Film, the asset that all tests but the last one load. The last turns to lists of items,
 * which are loaded by an actor and then found by the short form of their keys.
 */
namespace Norvane.Tests;

public sealed class LoadableTests : GameTest
{
    const string Key = "Film";

    readonly List<string> heard = [];
    readonly object anna = new(), ben = new();

    class Film : DataAsset, IBulkyAsset
    {
        [RunTime] public bool IsBroken;
        public void BringBulk() { if (IsBroken) throw new InvalidDataException(); }
        public void DropBulk() { }
    }

    public LoadableTests()
    {
        Assets.Add(DataAsset.Make<Film>(Key));
        LoadableRegistry<Film>.RegisterToRelease(Key, () => heard.Add("released"));
    }

    static Film? Loaded => LoadableRegistry<Film>.GetAsset(Key);
    /// <summary>
    /// A failed load reaches the listener as null.
    /// </summary>
    void Came(Film? film) => heard.Add(film is null ? "nothing" : "came");
    /// <summary>
    /// Came becomes a delegate anew at each call, but delegates with the same target and method are
    /// equal, so Release can name the callback that Request handed over.
    /// </summary>
    Task<Film?> Request(object who) => LoadableRegistry<Film>.RequestAsset(who, Key, Came);
    void Release(object who, float delay = 0) => LoadableRegistry<Film>.ReleaseAsset(who, Key, Came, delay, () => heard.Add("unloaded"));

    string Heard()
    {
        var text = string.Join(' ', heard);
        heard.Clear();
        return text;
    }

    [Fact]
    public void All_requests_for_an_asset_share_one_load()
    {
        var first = Request(anna);
        Request(anna);
        Request(ben);
        Assert.Equal((1, ""), (LoadableRegistryCommon.LoadingCount, Heard()));
        game.Frames(2);
        Assert.Equal((0, "came came came"), (LoadableRegistryCommon.LoadingCount, Heard()));
        Assert.True(first.IsCompletedSuccessfully && Loaded is not null);

        // The film is already loaded, so the task is complete at once and the callback runs
        // without a frame in between.
        Assert.True(Request(ben).IsCompletedSuccessfully);
        Release(anna);
        Release(anna);
        Assert.Equal("came", Heard());
        // Holders count once each, however often they asked: ben requested twice, and this one
        // release is enough. The unloading is heard a single time, though anna's releases passed a
        // callback for it too.
        Release(ben);
        Assert.Equal((null, "released unloaded"), (Loaded, Heard()));
        Assert.Equal(0, Assets.HoldersOf(Assets.Find<Film>(Key)!));
    }

    /// <summary>
    /// The delay is 5. After 2 seconds the film is still there, and the new request must cancel the
    /// countdown, which the 10 further seconds would otherwise complete. After 6 it is gone. With a
    /// time scale of 0, even 20 seconds do not use up the delay.
    /// </summary>
    [Theory]
    [InlineData(2, 1, "came", true)]        // requested again in time
    [InlineData(6, 1, "released unloaded", false)]
    [InlineData(20, 0, "came", true)]       // no countdown while the game is paused
    public void An_asset_waits_a_while_before_it_goes(float seconds, float timeScale, string told, bool isStillThere)
    {
        Request(anna);
        game.Frames(2);
        Heard();
        Release(anna, delay: 5);
        Clock.Scale = timeScale;
        game.Seconds(seconds);
        Assert.Equal(isStillThere, Loaded is not null);
        if (isStillThere) Request(ben);
        Clock.Scale = 1;
        game.Seconds(10);
        Assert.Equal((told, isStillThere), (Heard(), Loaded is not null));
    }

    [Fact]
    public void An_asset_that_nobody_awaits_any_more_goes_in_silence()
    {
        Request(anna);
        // Released before the load is done, so neither the arrival nor the unloading is reported.
        Release(anna);
        game.Frames(2);
        Assert.Equal((0, "", null), (LoadableRegistryCommon.LoadingCount, Heard(), Loaded));

        // If it is requested again during the countdown, it must stay loaded.
        Request(anna);
        game.Frames(2);
        Release(anna, delay: 1);
        // Does not wait for the delay. The countdown of 1 second that was under way must not hit
        // the load requested next, hence the 3 seconds before the last check.
        LoadableRegistry<Film>.ForceRelease(Key);
        Assert.Null(Loaded);
        Request(ben);
        game.Seconds(3);
        Assert.NotNull(Loaded);
    }

    [Fact]
    public void Neither_a_failed_load_nor_a_failing_listener_blocks_an_asset()
    {
        ExpectError("InvalidDataException");
        ExpectError("InvalidOperationException");
        Assets.Find<Film>(Key)!.IsBroken = true;
        // The task carries the error inside an AggregateException, and the count of loads returns
        // to 0, so that the same key can be loaded again below.
        var failed = Request(anna);
        game.Frames(2);
        Assert.IsType<InvalidDataException>(failed.Exception!.InnerException);
        Assert.Equal((0, "nothing"), (LoadableRegistryCommon.LoadingCount, Heard()));

        Assets.Find<Film>(Key)!.IsBroken = false;
        // The callback of anna throws, and ben must still get the film from the same load.
        LoadableRegistry<Film>.RequestAsset(anna, Key, _ => throw new InvalidOperationException());
        Request(ben);
        game.Frames(2);
        Assert.Equal((0, "came"), (LoadableRegistryCommon.LoadingCount, Heard()));
    }

    class Gem : ItemKeyProviderDataSetContext
    {
        public override IDataSetInstaller[] GetInstallers() => [];
    }

    [Fact]
    public void Items_can_come_as_a_loaded_list_and_be_found_by_short_name()
    {
        // Coal is named in Choice but exists nowhere as an item. It is reported and left out of
        // the pairs, while the others keep their order.
        ExpectError("not found for key: Coal");
        static ContentFile Item(string name) =>
            ContentFile.FromText(name + ".json",
                $$"""{ "type": "Gem", "autoInstallToSystem": false, "keywords": [{ "Key": "Gem", "StringValue": "{{name}}" }] }""");
        static ContentFile List(string name, string rest) =>
            ContentFile.FromText(name + ".json", $$"""{ "type": "ItemRepresentationList", "autoInstallToSystem": false, {{rest}} }""");

        // All names one item itself and two through its sublists. Its own pairs come first, then
        // the sublists in turn, hence Opal, Ruby, Jade.
        Content.Load([
            ContentFile.FromText("words.json", """{ "list": "GenericKey", "assets": ["Gem"] }"""),
            Item("Ruby"), Item("Opal"), Item("Jade"),
            List("All", """ "pairs": ["Opal"], "subLists": ["Red", "Green"] """), List("Red", """ "pairs": ["Ruby"] """),
            List("Green", """ "pairs": ["Jade"] """),
            ContentFile.FromText("Choice.json",
                """{ "type": "ItemRepresentationListForLoadableReference", "AllItemMinimizedKeys": ["Jade", "Coal", "Opal"] }"""),
            ContentFile.FromText("Loader.json", """
                { "blueprint": { "components": [ { "type": "Actor_LoadLoadableItemKeyProviders", "loadableItemKeys": "All" } ] } }
                """)], typeof(Actor).Assembly, typeof(LoadableTests).Assembly);
        var keeper = new InventoryRepresentationKeeper();
        GlobalDataSets.SetDataSet(keeper);

        var loader = Objects.Clone(Assets.Find<SceneObject>("Loader")!).GetComponent<Actor>()!;
        Assert.True(game.Until(() => loader.IsFinishedOrCancelled));
        Assert.Equal(["Opal", "Ruby", "Jade"], keeper.KnownItemKeys.Values.Select(item => item.name));

        var choice = Assets.Find<ItemRepresentationListForLoadableReference>("Choice")!;
        Assert.Equal(["Jade", "Opal"], choice.Pairs.Select(pair => pair.KeyProvider!.name));
        Assert.Same(choice.KeyDictionary, choice.KeyDictionary);

        var picker = new LoadableSafeItemKeyPicker { ItemKeyProvider = Assets.Find<Gem>("Ruby") };
        // The full key joins the keyword and its value with an equals sign; the short form used in
        // Choice and Ring is the value alone.
        Assert.Equal("Gem=Ruby", picker.Key);
        picker.ItemKeyProvider = null;
        Assert.Null((ItemKeyProvider?)picker);

        Content.Load([ContentFile.FromText("Ring.json", """
            { "blueprint": { "components": ["CoreActor", { "type": "MNF_ItemKeyProviderVarLoadableSafe", "ReferencedItemKeyProviderMinimizedKey": "Ruby" }] } }
            """)], typeof(Actor).Assembly);
        var ring = Objects.Clone(Assets.Find<SceneObject>("Ring")!).GetComponent<CoreActor>()!;
        ring.InitializeIfNot();
        Assert.Same(Assets.Find<Gem>("Ruby"), ring.GetVariable<ItemKeyProvider>().Value);
    }
}
