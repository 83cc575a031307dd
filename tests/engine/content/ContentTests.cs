/*
 * Tests how JSON and CSV files become assets, blueprints and scenes, and how mistakes in them are
 * reported. The nested types form a small set of assets, components and signals, and content finds
 * them by name in this assembly. Most tests pass texts through File and Load and then look at the
 * objects with Assets.Find. Broken texts must instead end in a BrokenContentException whose errors
 * name the file and line. The first test takes the steps of reading and building apart to see what
 * is built when.
 */
namespace Engine.Tests;

public class ContentTests : IDisposable
{
    readonly HeadlessHost game = new();
    public void Dispose() => game.Dispose();

    // A small framework that is similar to the real one.

    class SignalKey : DataAsset { [Authored] bool _mustBeGlobal; public bool MustBeGlobal => _mustBeGlobal; }
    class LoudKey : SignalKey;

    [Flags] enum Where { Nowhere = 0, Here = 1, Above = 2, Global = 16 }

    struct Signal<T> : ILoaded
    {
        [Authored("key")] public SignalKey? _eventKey;
        [Authored("address")] public Where _addressType;
        /// <summary>
        /// Runs after the fields are filled and overrides the authored address: a key that must be
        /// global turns "Here" into Global.
        /// </summary>
        public void WhenLoaded() { if (_eventKey is { MustBeGlobal: true }) _addressType = Where.Global; }
    }

    class Settings { public float Delay = 1.5f; public int Count = 3; public Signal<int> Done; }
    /// <summary>
    /// Inlined leaves Data out of the authored path: "Setup": { "Delay": 0.5 } and
    /// "Bomb.Setup.Count" both reach into Setup.Data.
    /// </summary>
    struct Installer<T> { public bool IsShared; [Inlined] public T Data; }

    interface IShape;
    class Ball : IShape { public float Radius = 1; }
    class Crate : IShape { public Vector2 Size; }

    class Table : DataAsset
    {
        public Dictionary<Where, string> Words = [];
        public List<IShape> Shapes = [];
        public Where Places;
        public AnimationCurve Rise = new();
        public Gradient Glow = new();
        public Color Tint;
        public SceneObject? Blueprint;
        /// <summary>
        /// Starts at 4 so that an authored null can be told from a field that was left out.
        /// </summary>
        public int? Limit = 4;
        public Type? Kind;
        /// <summary>
        /// Records the order of the two callbacks below. It is marked as run-time state, unlike the
        /// fields above, which content fills.
        /// </summary>
        [RunTime] public List<string> Life = [];
        protected internal override void WhenCreated() => Life.Add("created");
        protected internal override void WhenEnabled() => Life.Add("enabled");
    }

    class Bomb : Component, IConfigured
    {
        public Installer<Settings> Setup;
        [Authored] Signal<int> _explode;
        public Part? Look;
        public Part[] Parts = [];
        public SceneObject? Spawned;
        public Table? Table;
        [Authored] string _label = "";
        public Signal<int> Explode => _explode;
        public string Label => _label;
        /// <summary>
        /// Appends instead of assigning, so a second run, or a label copied from the blueprint it
        /// extends, would show as a doubled name such as "BombStickyBomb".
        /// </summary>
        public void WhenConfigured() => _label += GetComponentInParent<Bomb>()!.name;
    }

    class Part : Component
    {
        public string Picture = "none";
        public Part? Next;
        public Vector3 Offset;
        public void Paint(string picture) => Picture = picture;
    }

    static ContentFile File(string path, string text) => ContentFile.FromText(path, text);
    static void Load(params ContentFile[] files) => Content.Load(files, typeof(ContentTests).Assembly);

    /// <summary>
    /// Shows the short forms that content allows: a position of two numbers, a component given by
    /// its type name alone, and references by child path, where the type of the field picks the
    /// component. "Look" thus means the Part on that child, and "Arm" is looked up from Look
    /// itself.
    /// </summary>
    static readonly ContentFile bomb = File("bombs/Bomb.json", """
        { "blueprint": { // a comment
            "tag": "bomb",
            "components": [ { "type": "Bomb", "Look": "Look", "Parts": ["Look", "Look/Arm"], "Setup": { "Delay": 0.5 } } ],
            "children": [
              { "name": "Look", "position": [1, 2], "rotation": 90, "components": [{ "type": "Part", "Picture": "plain", "Next": "Arm" }],
                "children": [{ "name": "Arm", "components": ["Part"] }] } ] } }
        """);

    /// <summary>
    /// Reading the files creates unbuilt blueprints, and first use builds them. Hen and Egg refer
    /// to each other's Part, so building Hen must build Egg too and cope with the circle. Hen names
    /// Chick just as a scene object, which can be handed out unbuilt, so Chick stays pending.
    /// </summary>
    [Fact]
    public void Blueprints_are_built_on_first_use_or_in_advance()
    {
        ContentFile[] files = [
            bomb,
            File("Hen.json",
                """{ "blueprint": { "components": [{ "type": "Part", "Next": "Egg" }, { "type": "Bomb", "Spawned": "Chick" }] } }"""),
            File("Egg.json", """{ "blueprint": { "components": [{ "type": "Part", "Picture": "egg", "Next": "Hen" }] } }"""),
            File("Chick.json", """{ "blueprint": { "extends": "Bomb" } }"""),
            File("Yard.json", """{ "scene": [{ "blueprint": "Bomb" }] }"""),
            File("Broken.json", """{ "blueprint": { "components": ["Nonsense"] } }""")];
        Content.Read(files, typeof(ContentTests).Assembly);
        Content.Begin();
        Assert.Empty(Built());

        // In a window, the parsed files have been freed by now.
        foreach (var file in files) file.TakeNodes();
        GC.Collect();
        var hen = Assets.Find<SceneObject>("Hen")!.GetComponent<Part>()!;
        Assert.Equal("egg", hen.Next!.Picture);
        Assert.Same(hen, hen.Next.Next);
        Assert.Equal("Hen", hen.GetComponent<Bomb>()!.Label);
        Assert.Equal(["Egg", "Hen"], Built());

        // Building ahead finishes the expected scene and Chick, which Hen refers to. Bomb stays
        // pending although the scene places it, and so does Broken, although time is unlimited.
        Content.Expect(Assets.Find<SceneAsset>("Yard"));
        Content.BuildAhead(TimeSpan.MaxValue);
        Assert.Equal(["Chick", "Egg", "Hen"], Built());
        Assert.Null(Assets.Find<SceneAsset>("Yard")!.PendingBuild);
        // Reading the tag counts as first use and builds Bomb on the spot.
        Assert.Equal("bomb", Assets.Find<SceneObject>("Bomb")!.Tag);

        // The faulty blueprint is discovered when it is first cloned. The error is announced
        // rather than thrown, so the clone call returns.
        ExpectError("Broken.json(1): Unknown type \"Nonsense\"");
        Objects.Clone(Assets.Find<SceneObject>("Broken")!);

        // Reads PendingBuild and the name, which leave an unbuilt blueprint as it is; otherwise
        // the check would build what it counts.
        static IEnumerable<string> Built() =>
            Assets.FindAll<SceneObject>().Where(blueprint => blueprint.PendingBuild is null).Select(blueprint => blueprint.name);
    }

    /// <summary>
    /// StickyBomb changes inherited values with "set", puts a Part before the inherited Bomb, and
    /// adds a child. Its "Look" has the name of an inherited child, so the entry adds a second Part
    /// to that child instead of making another. The scene then places both blueprints with
    /// overrides of its own.
    /// </summary>
    [Fact]
    public void A_blueprint_extends_another_and_scenes_place_both()
    {
        Load(bomb, File("bombs/StickyBomb.json", """
            { "blueprint": {
                "extends": "Bomb",
                "set": { "Look/Part.Picture": "sticky", "Bomb.Setup.Count": 7, "Look/Arm.position": [0, 1] },
                "components": [{ "type": "Part", "before": "Bomb", "Next": "Tail" }],
                "children": [
                  { "name": "Tail", "components": ["Part"] },
                  { "name": "Look", "components": [{ "type": "Part", "Next": "Tail" }] } ] } }
            """),
            File("maps/Cave.json", """
            { "scene": [
                { "blueprint": "StickyBomb", "name": "First", "position": [0, -3], "set": { "Bomb.Spawned": "bombs/Bomb", "Look/Part.Next": "Second/Part" } },
                { "blueprint": "Bomb", "name": "Second", "active": false, "components": ["Part"] } ] }
            """));

        var plain = Assets.Find<SceneObject>("Bomb")!;
        var sticky = Assets.Find<SceneObject>("bombs/StickyBomb")!;
        // The base keeps its own picture, so the override must have gone to a copy.
        Assert.Equal(("plain", "sticky"),
            (plain.GetComponentInChildren<Part>()!.Picture, sticky.transform.Find("Look")!.GetComponent<Part>()!.Picture));
        Assert.True(sticky.IsBlueprint && sticky.Tag == "bomb");
        Assert.Equal([typeof(Transform), typeof(Part), typeof(Bomb)], sticky.Components.Select(component => component.GetType()));

        var own = sticky.GetComponent<Bomb>()!;
        // The delay of 0.5 is inherited, the count of 7 is set here, and the label holds the new
        // name once.
        Assert.Equal((0.5f, 7, "StickyBomb"), (own.Setup.Data.Delay, own.Setup.Data.Count, own.Label));
        // References inside the base must be redirected to the matching parts of the extending
        // blueprint, not keep pointing into Bomb.
        Assert.Same(sticky.transform.Find("Look")!.GetComponent<Part>(), own.Look);
        Assert.Same(sticky.transform.Find("Look/Arm")!.GetComponent<Part>(), own.Parts[1]);
        var look = sticky.transform.Find("Look")!.GetComponents<Part>();
        Assert.Same(sticky.transform.Find("Tail")!.GetComponent<Part>(), look[1].Next);
        Assert.Equal(new Vector3(0, 1, 0), sticky.transform.Find("Look/Arm")!.LocalPosition);

        Scenes.Load("Cave");
        game.Frames(2);
        var first = Objects.FindFirst<Bomb>()!;
        var second = Scenes.Active.Roots.Last();
        Assert.Equal(("First", -3, "First"), (first.name, first.transform.Position.Y, first.Label));
        // A reference to a blueprint gives the blueprint itself, not a copy of it.
        Assert.Same(plain, first.Spawned);
        // First refers to Second, which is listed after it, so references are resolved across the
        // whole scene and not just backwards.
        Assert.Same(second.GetComponent<Part>(), first.Look!.Next);
        Assert.False(second.ActiveSelf);
    }

    /// <summary>
    /// One table holds a field of each difficult kind. A list file names its default type once; an
    /// entry can be a bare name or an object with a type of its own, and is found as "Keys/Loud".
    /// </summary>
    [Fact]
    public void Assets_hold_values_of_every_kind()
    {
        Load(bomb,
            File("Keys.json",
                """{ "list": "SignalKey", "assets": ["Quiet", { "name": "Loud", "type": "LoudKey", "mustBeGlobal": true }] }"""),
            File("Numbers.json", """
            { "type": "Table",
              "Words": { "Above": "up", "Here": "here" },
              "Shapes": [{ "type": "Ball" }, { "type": "Crate", "Size": [2, 3] }],
              "Places": ["Here", "Global"],
              "Rise": [[0, 0], [1, 1]], "Glow": ["#ff0000", "#0000ff00"], "Tint": "#ff8000",
              "Blueprint": "Bomb", "Limit": null, "Kind": "Signal<int>" }
            """),
            File("words/Words.csv", "Keys,Values"));

        var table = Assets.Find<Table>("Numbers")!;
        // The pairs are expected in the order of the file, Above before Here, not in the order of
        // the enum values.
        Assert.Equal([(Where.Above, "up"), (Where.Here, "here")], table.Words.Select(pair => (pair.Key, pair.Value)));
        Assert.Equal((1, new Vector2(2, 3)), (((Ball)table.Shapes[0]).Radius, ((Crate)table.Shapes[1]).Size));
        // A list of names is combined into flags, here 1 | 16, and the authored null replaces the
        // default of 4.
        Assert.Equal((Where.Here | Where.Global, typeof(Signal<int>), null), (table.Places, table.Kind, table.Limit));
        Assert.Equal(0.25f, table.Rise.Evaluate(0.25f), 4);
        // Halfway between opaque red (1, 0, 0, 1) and transparent blue (0, 0, 1, 0), so alpha is
        // blended like the colours.
        Assert.Equal(new Color(0.5f, 0, 0.5f, 0.5f), table.Glow.Evaluate(0.5f));
        Assert.Equal(["created", "enabled"], table.Life);
        Assert.True(Assets.Find<SignalKey>("Keys/Loud")!.MustBeGlobal);
        Assert.Equal("Keys,Values", Assert.Single(Assets.FindAll<TextAsset>("words")).Text);
    }

    /// <summary>
    /// Signal files state who raises and who hears a key, and this becomes the default of the named
    /// fields. It must reach clones of a blueprint as well as components added in code. Two files
    /// may describe the same key: one has the raiser, the other the listener, and together they
    /// pass the check that a heard key is raised.
    /// </summary>
    [Fact]
    public void Signals_are_the_defaults_of_everything_new()
    {
        Load(bomb, File("signals/Bombs.json", """
            { "signals": [
                { "key": "ExplodeBomb", "argument": "int", "raised": { "Bomb.explode": ["Here", "Above"] } } ] }
            """),
            File("signals/Alarms.json",
                """{ "signals": [{ "key": "ExplodeBomb", "argument": "int", "heard": { "Settings.Done": "Here" } }] }"""),
            File("signals/Maps.json", """
            { "signals": [{ "key": "MapDone", "argument": "int", "mustBeGlobal": true, "neverRaised": true, "heard": { "Listener.Heard": "Here" } }] }
            """));

        var key = Assets.Find<SignalKey>("ExplodeBomb");
        foreach (var made in new[] { Objects.Clone(Assets.Find<SceneObject>("Bomb")!).GetComponent<Bomb>()!,
            new SceneObject("new").AddComponent<Bomb>() })
        {
            Assert.Equal((key, Where.Here | Where.Above), (made.Explode._eventKey, made.Explode._addressType));
            // The signal lies inside Settings, which Bomb doesn't create itself, so defaults must
            // also reach nested objects made for a new component.
            Assert.Equal((key, Where.Here), (made.Setup.Data.Done._eventKey, made.Setup.Data.Done._addressType));
        }
        // The file says "Here", but the key must be global, so WhenLoaded has changed the address.
        Assert.Equal(Where.Global, new SceneObject("listener").AddComponent<Listener>().Heard._addressType);
    }

    class Listener : Component { public Signal<int> Heard; }

    class TowerBell : Component, IConfigured, IChecked
    {
        public EngineEvent Rung = new();
        public int Rings;
        [Authored] float _reach;
        public float Reach => _reach;
        public void Ring(int times) => Rings += times;
        /// <summary>
        /// Needs the child, its scale and its collider in place, so configuring has to come after
        /// the whole blueprint is put together. The width is 1.5 * 2 = 3.
        /// </summary>
        void IConfigured.WhenConfigured() => _reach = GetComponentInChildren<Collider>()!.Bounds.Size.X;
        /// <summary>
        /// Faults found here are reported as content errors, with the file and the component put in
        /// front.
        /// </summary>
        IEnumerable<string> IChecked.Faults() => _reach > 5 ? ["It can be heard too far away."] : [];
    }

    /// <summary>
    /// The target "." is the object itself, and other targets are paths to a child or to a
    /// component on it. The argument is given under "number", "flag" or "text" to suit the method.
    /// Tests replace parts of this text to break it, so "1.5" and "Paint" must stay unique in it.
    /// </summary>
    const string bell = """
        { "blueprint": { "components": [{ "type": "TowerBell", "Rung": [
              { "target": ".", "call": "Ring", "number": 2 }, { "target": "Lamp", "call": "SetActive", "flag": false }, { "target": "Lamp/Part", "call": "Paint", "text": "dark" }] }],
            "children": [{ "name": "Lamp", "scale": [2, 2], "components": ["Part", { "type": "BoxCollider", "size": [1.5, 1] }] }] } }
        """;

    [Fact]
    public void Authored_calls_can_call_methods_and_set_properties()
    {
        Load(File("Bell.json", bell));
        var tower = Objects.Clone(Assets.Find<SceneObject>("Bell")!).GetComponent<TowerBell>()!;
        Assert.Equal(3, tower.Reach, 3);
        tower.Rung.Invoke();
        var lamp = tower.transform.Find("Lamp")!;
        Assert.Equal((2, false, "dark"), (tower.Rings, lamp.sceneObject.ActiveSelf, lamp.GetComponent<Part>()!.Picture));
    }

    [Fact]
    public void A_type_adds_its_own_rules_to_the_check()
    {
        // A collider 9 wide at scale 2 gives a reach of 18, above the limit of 5.
        var error = Assert.Throws<BrokenContentException>(() => Load(File("Bell.json", bell.Replace("1.5", "9"))));
        Assert.Equal("Bell.json(1): Bell/TowerBell: It can be heard too far away.", Assert.Single(error.Errors));
        // The method name is checked when the content is loaded, not when the bell is rung.
        error = Assert.Throws<BrokenContentException>(() => Load(File("Gong.json", bell.Replace("Paint", "Sing"))));
        Assert.Contains("no method or property Sing to call", Assert.Single(error.Errors));
    }

    class Motor : Component;
    [ListedAfter(typeof(Motor))] class Wheel : Component;
    [ListedBefore(typeof(Motor))] class Tank : Component;
    class SpareWheel : Wheel;

    /// <summary>
    /// A rule counts only if both components are present, so a Wheel without a Motor is fine.
    /// SpareWheel has no attribute of its own and is held to the one it inherits from Wheel.
    /// </summary>
    [Theory]
    [InlineData("\"Tank\", \"Motor\", \"Wheel\"", null)]
    [InlineData("\"Wheel\", \"Tank\"", null)]
    [InlineData("\"SpareWheel\", \"Motor\"", "SpareWheel: Must be listed after Motor.")]
    [InlineData("\"Motor\", \"Tank\"", "Tank: Must be listed before Motor.")]
    public void The_check_reports_components_in_a_wrong_order(string components, string? fault)
    {
        var error = Record.Exception(() => Load(File("Car.json", $$"""{ "blueprint": { "components": [{{components}}] } }""")));
        Assert.Equal(fault is null ? null : $"Car.json(1): Car/{fault}", (error as BrokenContentException)?.Errors.Single());
    }

    /// <summary>
    /// The number is the line expected in the message. In the "Wrods" case two line breaks come
    /// before the name, so it is 3; a duplicate is reported where the second one stands. Bomb is
    /// loaded as well, so that some texts can extend it or be told its name as a suggestion.
    /// </summary>
    [Theory]
    [InlineData("""{ "type": "Tabel" }""", 1, "Unknown type \"Tabel\". Did you mean \"Table\"?")]
    [InlineData("""{ "type": "Part" }""", 1, "Part is not a DataAsset")]
    [InlineData("{ \"type\": \"Table\",\n\n \"Wrods\": {} }", 3, "no field \"Wrods\". Did you mean \"Words\"?")]
    [InlineData("{ \"type\": \"Table\",\n \"Places\": \"Hier\" }", 2,
        "Unknown Where \"Hier\". Expected one of: Nowhere, Here, Above, Global")]
    [InlineData("""{ "type": "Table", "Places": 1 }""", 1, "Expected a text, found 1")]
    [InlineData("""{ "type": "Table", "Shapes": [{ "Radius": 1 }] }""", 1, "IShape is abstract")]
    [InlineData("""{ "type": "Table", "Shapes": [{ "type": "FileInfo" }] }""", 1, "Unknown type \"FileInfo\"")]
    [InlineData("""{ "type": "Table", "Shapes": [{ "type": "Settings" }] }""", 1, "Settings is not a IShape")]
    [InlineData("""{ "type": "Table", "Blueprint": "Bmob" }""", 1, "Unknown object or blueprint \"Bmob\". Did you mean \"Bomb\"?")]
    [InlineData("""{ "type": "Table", "Limit": 1.5 }""", 1, "Int32")]
    [InlineData("{ \"type\": \"Table\",\n \"Limit\": 1,\n \"Limit\": 2 }", 3, "Duplicate field \"Limit\"")]
    [InlineData("{ \"type\": \"Table\"\n \"Limit\": 1 }", 2, "is invalid")]
    [InlineData("""{ "type": "Table", "name": { "value": "Oak" } }""", 1, "The asset is named after its file")]
    [InlineData("""{ "list": "SignalKey", "assets": ["A", "A"] }""", 1, "Duplicate SignalKey \"A\", also defined in a/Wrong.json(1)")]
    [InlineData("""{ "blueprint": { "extends": "Wrong" } }""", 1, "would contain itself")]
    [InlineData("""{ "blueprint": { "extends": "Bomb", "set": { "Lok/Part.Picture": "x" } } }""", 1, "no child or component \"Lok\"")]
    [InlineData("""{ "blueprint": { "components": [{ "type": "Part", "Next": "Arm" }] } }""", 1, "Unknown Part \"Arm\"")]
    [InlineData("""{ "blueprint": { "colour": "red" } }""", 1, "has no field \"colour\"")]
    [InlineData("""{ "scene": [{ "position": [0, 0] }] }""", 1, "needs a \"name\" or a \"blueprint\"")]
    [InlineData("""{ "signals": [{ "key": "K", "argument": "int", "heard": { "Listener.Heard": "Here" } }] }""", 1,
        "heard but never raised")]
    [InlineData("""{ "signals": [{ "key": "K", "argument": "int", "neverRaised": true, "raised": { "Listener.Heard": "Here" } }] }""", 1,
        "has a raiser")]
    [InlineData("""{ "signals": [{ "key": "K", "raised": { "Listener.Heard": "Here" } }] }""", 1, "the channel carries nothing")]
    [InlineData("""{ "defaults": { "Part.Pciture": "x" } }""", 1, "Part has no field \"Pciture\"")]
    [InlineData("""{ "thing": 1 }""", 1, "Unknown kind of file")]
    public void A_broken_file_is_named_with_the_place(string text, int line, string message)
    {
        var error = Assert.Throws<BrokenContentException>(() => Load(bomb, File("a/Wrong.json", text)));
        // Exactly one error is expected, so a mistake must not cause further errors that hide the
        // real one.
        Assert.Contains(message, Assert.Single(error.Errors));
        Assert.StartsWith($"a/Wrong.json({line}): ", error.Errors[0]);
    }

    /// <summary>
    /// A.json has four mistakes: the colour, the flag, the radius and the number among the shapes.
    /// Reading must go on after each of them and after the whole file, so that C.json adds a fifth.
    /// The first letters are sorted because the order of the errors isn't part of the test.
    /// </summary>
    [Fact]
    public void All_errors_are_reported_together()
    {
        var error = Assert.Throws<BrokenContentException>(() => Load(
            File("A.json", """{ "type": "Table", "Tint": "red", "Places": "Hier", "Shapes": [{ "type": "Ball", "Radius": "x" }, 4] }"""),
            File("C.json", """{ "type": "Nothing" }""")));
        Assert.Equal(["A", "A", "A", "A", "C"], error.Errors.Select(line => line[..1]).Order());
    }
}
