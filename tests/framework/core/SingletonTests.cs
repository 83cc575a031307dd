/*
 * Tests when singletons and shared blueprint instances are created, replaced and destroyed. Radio
 * survives scene loads, Lamp belongs to its scene, and Shop initializes in two steps around the
 * arrival of the application data. All three write to a static trace, so the tests can check the
 * order of their callbacks. The last test covers the registries that keep one instance for each
 * blueprint.
 */
namespace Norvane.Tests;

public class SingletonTests : GameTest
{
    static readonly List<string> trace = [];

    public SingletonTests() => trace.Clear();

    class Radio : PersistentSingleton<Radio>
    {
        public int Station;
        protected override void OnInitialize() => trace.Add("on");
        protected override void OnInstanceDestroyed() => trace.Add("off");
    }

    class Lamp : NonPersistentSingleton<Lamp>
    {
        protected override void OnInitialize() => trace.Add("lit");
        protected override void OnValidDestroy() => trace.Add("out");
    }

    class Shop : InjectionPersistentSingleton<Shop>
    {
        /// <summary>
        /// Runs if the application data is not there yet. OnInitializeInjected follows once it is,
        /// or runs alone if it was there from the start.
        /// </summary>
        protected override void OnInitializeNonInjected() => trace.Add("waits");
        protected override void OnInitializeInjected() => trace.Add("opens");
    }

    /// <summary>
    /// Implements the interface with plain properties, so that the test decides when the data
    /// counts as injected.
    /// </summary>
    class Flow : DataSet, IApplicationFlowDataSet
    {
        public Action? OnApplicationInjected { get; set; }
        public bool IsApplicationInjected { get; set; }
        public Action? OnApplicationPrepared { get; set; }
        public bool IsApplicationPrepared { get; set; }
    }

    [Fact]
    public void A_persistent_singleton_is_created_on_demand_and_survives_scene_loads()
    {
        // No Radio exists yet, so reading the instance creates one on an object of its own.
        var radio = Radio.instance!;
        Assert.Equal(("[Radio]", true, radio), (radio.name, PersistentSingleton.CreatedByRequirement, SingletonUtility.Get<Radio>()));

        var second = new SceneObject("second");
        second.AddComponent<Radio>();
        // The whole object goes with a superfluous persistent singleton, while a superfluous Lamp
        // loses just its component.
        Assert.False(second.IsAlive());
        Assets.Add(new SceneAsset { name = "Next" });
        Scenes.Load("Next");
        game.Frames(2);
        Assert.Same(radio, Radio.instance);

        // On a child object, it is destroyed with the parent, and the next access creates another one.
        Objects.DestroyNow(radio.sceneObject);
        var home = new SceneObject("home");
        // As a child the Radio depends on its parent, which the scene load below destroys.
        var child = new SceneObject("child", home.transform).AddComponent<Radio>();
        Scenes.Load("Next");
        game.Frames(2);
        Assert.True(Radio.instance is { } third && third != child);
        // The pairs are the first Radio and the one on the child, and the last "on" is the third.
        // The superfluous one writes nothing.
        Assert.Equal(["on", "off", "on", "off", "on"], trace);

        game.Quit();
        // After quitting, reading the instance must not create another one.
        Assert.Null(Radio.instance);
    }

    [Fact]
    public void A_singleton_can_be_created_from_a_blueprint()
    {
        Content.Load([
            ContentFile.FromText("OldRadio.json", """{ "blueprint": { "components": [{ "type": "Radio", "Station": 7 }] } }"""),
            ContentFile.FromText("SingletonSetup/Setup.json",
                """{ "type": "SingletonSetup", "Infos": [{ "Type": "Radio", "InstanceType": "Blueprint", "Blueprint": "OldRadio" }] }""")],
            typeof(Actor).Assembly, typeof(SingletonTests).Assembly);
        // The 7 comes from the blueprint, so the setup has been used and not a bare component.
        Assert.Equal(7, Radio.instance!.Station);
    }

    [Fact]
    public void A_second_singleton_in_a_scene_is_removed_but_not_its_object()
    {
        var first = new SceneObject("first").AddComponent<Lamp>();
        var second = new SceneObject("second").AddComponent<Lamp>();
        // The order of these two calls decides which Lamp becomes the instance.
        first.Initialize();
        second.Initialize();
        game.Frames();
        Assert.Equal((first, false, true), (Lamp.Instance, second.IsAlive(), second.sceneObject.IsAlive()));
        Objects.DestroyNow(first);
        Assert.False(Lamp.IsInstanceReady);
        // There is one "out" because the callback belongs to the valid instance; the removal of
        // the second Lamp writes nothing.
        Assert.Equal(["lit", "out"], trace);
    }

    [Fact]
    public void An_injected_singleton_initializes_after_the_application_data_is_available()
    {
        Content.Load([ContentFile.FromText("signals.json", """
            { "signals": [{ "key": "Injected", "mustBeGlobal": true, "neverRaised": true, "heard": { "InjectionPersistentSingleton.applicationInjected": "Global" } }] }
            """)], typeof(Actor).Assembly);
        var flow = new Flow();
        // Has to be registered before the Shop exists, which looks there to see whether it must
        // wait.
        DataSetRegistry<IApplicationFlowDataSet>.SetData(flow);
        Shop.CreateIfNotExists();
        // The flag is set before the event, so that whoever reacts to the event finds it true.
        flow.IsApplicationInjected = true;
        EventRegistry.Raise("Injected");
        // The next access creates a new Shop after the injection. It opens at once, hence the
        // second "opens" without a "waits".
        Objects.DestroyNow(Shop.instance!.sceneObject);
        Assert.True(Shop.instance!.IsInjected);
        Assert.Equal(["waits", "opens", "opens"], trace);
    }

    /// <summary>
    /// An inactive blueprint has to work too, as being inactive is not the same as being destroyed.
    /// </summary>
    [Theory]
    [InlineData("""{ "blueprint": {} }""")]
    [InlineData("""{ "blueprint": { "active": false } }""")]
    public void A_blueprint_has_one_global_instance_as_long_as_that_lives(string written)
    {
        Content.Load([ContentFile.FromText("Clouds.json", written)]);
        var blueprint = Assets.Find<SceneObject>("Clouds")!;
        var clouds = GlobalBlueprints.GetOrAdd(blueprint);
        Assert.Same(clouds, GlobalBlueprints.GetOrAdd(blueprint));
        // An instance given in place of its blueprint is returned as it is and does not get a copy
        // of its own.
        Assert.Same(clouds, GlobalBlueprints.GetOrAdd(clouds));
        Objects.DestroyNow(clouds);
        Assert.False(GlobalBlueprints.Contains(blueprint));
        // The dead instance must not be handed out again, so a new one takes its place.
        Assert.True(GlobalBlueprints.GetOrAdd(blueprint) != clouds);

        var clone = InstanceBlueprintRegistry.GetOrAddIfNotExist(blueprint);
        Assert.Same(clone, InstanceBlueprintRegistry.GetOrAddIfNotExist(blueprint));
        Objects.DestroyNow(clone);
        Assert.True(InstanceBlueprintRegistry.GetOrAddIfNotExist(blueprint).IsAlive());
    }
}
