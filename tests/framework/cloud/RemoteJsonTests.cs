/*
 * Checks how JSON from a remote source becomes field values, curves, lists and objects, and how
 * such values are written as JSON again. Most tests call a converter or ReadJson directly with a
 * short text; one loads a blueprint and follows a component from its registration to the arrival
 * of its values. Where input does not fit, the value already held usually stays and an error is
 * logged, which a test announces with ExpectError before the call that causes it. The small nested
 * classes are the targets that are read and written.
 */
using System.Text.Json.Nodes;

namespace Norvane.Tests;

/// <summary>Remote values as JSON, which are read into fields and written back.</summary>
public sealed class RemoteJsonTests : GameTest
{
    /// <summary>
    /// Four decimals at most are written, and the rest is cut off. 12345678 fits a float exactly,
    /// but its text has seven significant digits, hence the 80 at the end.
    /// </summary>
    [Theory]
    [InlineData(1.5f, "1.5")]
    [InlineData(-2.5f, "-2.5")]
    [InlineData(10, "10")]
    [InlineData(0.33333f, "0.3333")]
    [InlineData(1.23456f, "1.2345")]        // truncated, not rounded
    [InlineData(0.00001234567f, "0.0000")]  // no exponent, or it would be read as 1.2345
    [InlineData(12345678, "12345680")]
    public void Numbers_are_written_plainly(float value, string text) => Assert.Equal(text, RemoteConfigUtility.ConvertFloat(value));

    /// <summary>
    /// Each row holds the current value, the JSON and the expected result, where null means that
    /// the JSON does not fit and the current value stays. A whole-number field cuts 12.7 to 12 but
    /// refuses the text "12", while a vector accepts "2" as a component. Components that are
    /// missing come out as 0 here.
    /// </summary>
    public static TheoryData<object, string, object?> Fields => new()
    {
        { 5, "12.7", 12 },
        { 5, "\"12\"", null },
        { 5f, "1.5", 1.5f },
        { "old", "\"new\"", "new" },
        { false, "true", true },
        { default(Vector2), "[3]", new Vector2(3, 0) },
        { default(Vector2), """{ "y": "2" }""", new Vector2(0, 2) },
        { default(Vector2Int), "[1, 2.9]", new Vector2Int(1, 2) },
        { default(JSONReadyVector2), """{ "x": 1, "y": 30 }""", new JSONReadyVector2(1, 30) },
        { default(JSONReadyVector2Int), "[1, 3]", new JSONReadyVector2Int(1, 3) },
        { default(JSONReadyVector2Int), "[20000001, 3]", new JSONReadyVector2Int(20000001, 3) }, // a float would round it
        { default(Vector3), "[1, 2, 3]", new Vector3(1, 2, 3) },
        { default(Vector4), "[1, 2, 3, 4]", new Vector4(1, 2, 3, 4) },
        { default(Color), """{ "r": 1, "g": 0, "b": 0 }""", new Color(1, 0, 0) },
        { default(Vector2), "7", null },
        { DateTime.MinValue, "7", null },
    };

    [Theory]
    [MemberData(nameof(Fields))]
    public void A_remote_value_must_match_the_type_of_its_field(object current, string json, object? expected)
    {
        if (expected is null) ExpectError("Type not supported: " + current.GetType().FullName);
        var document = JsonNode.Parse($$"""{ "Group": { "Value": {{json}} } }""")!;
        var value = new SimpleRemoteConfigFetchOperator("Group").FetchFieldData(current.GetType(), "Value", current, document);
        // For a row that expects null, the value passed in must come back unchanged.
        Assert.Equal(expected ?? current, value);
        // Not at the root.
        Assert.Equal(current, new SimpleRemoteConfigFetchOperator().FetchFieldData(current.GetType(), "Value", current, document));
    }

    [Fact]
    public void A_curve_survives_the_way_there_and_back()
    {
        var curve = new AnimationCurve(new Keyframe(0, 1, 0, 2), new Keyframe(1.5f, 3, -1, 0)
        {
            Weighted = WeightedSides.In, InWeight = 0.5f
        })
        { After = WrapMode.Loop };
        // Goes through text, so the reader gets parsed nodes instead of those the writer made.
        var read = RemoteConfigUtility.ConvertFromJSONNode(JsonNode.Parse(RemoteConfigUtility.ConvertToJSONNode(curve).ToJsonString()));
        Assert.Equal((WrapMode.Clamp, WrapMode.Loop), (read.Before, read.After));
        Assert.Equal(curve.Keys.Select(key => (key.Time, key.Value, key.InTangent, key.OutTangent, key.Weighted)),
            read.Keys.Select(key => (key.Time, key.Value, key.InTangent, key.OutTangent, key.Weighted)));
        Assert.Equal(0.5f, read[1].InWeight);
        Assert.Equal(2, RemoteConfigUtility.ConvertFromJSONNode(RemoteConfigUtility.ConvertToJSONNodeMinimized(curve)).Length);
        // Keys that are not an array give an empty curve and no exception.
        Assert.Equal(0, RemoteConfigUtility.ConvertFromJSONNode(JsonNode.Parse("""{ "keys": 5 }""")).Length);
    }

    class RemoteSign : MonoRemoteDataTarget
    {
        [RunTime] public string? Text;
        public override void NotifyRemoteFetchCompleted(JsonNode remoteData) => Text = (string?)remoteData["Text"];
    }

    /// <summary>
    /// Awake registers while the clone is made, Start with the next frame, and Manual waits for a
    /// call to Register.
    /// </summary>
    [Theory]
    [InlineData("Awake", true, true)]
    [InlineData("Start", false, true)]
    [InlineData("Manual", false, false)]
    public void A_component_gets_the_values_from_when_it_registers(string type, bool atOnce, bool later)
    {
        // The test's own assembly is passed along because RemoteSign is declared in it.
        Content.Load([ContentFile.FromText("Sign.json",
            $$"""{ "blueprint": { "components": [{ "type": "RemoteSign", "registerType": "{{type}}" }] } }""")],
            typeof(Actor).Assembly, typeof(RemoteJsonTests).Assembly);
        var targets = GlobalDataSets.GetOrAddDataset<ListDataSet<IRemoteConfigTarget>>();
        var sign = Objects.Clone(Assets.Find<SceneObject>("Sign")!).GetComponent<RemoteSign>()!;
        Assert.Equal(atOnce, targets.Contains(sign));
        game.Frames();
        Assert.Equal(later, targets.Contains(sign));
        // Called for all three types, so two of them register a second time. The count of 0 after
        // the sign is destroyed shows that this leaves no entry behind.
        sign.Register();
        foreach (var target in targets.List) target.NotifyRemoteFetchCompleted(JsonNode.Parse("""{ "Text": "Sale" }""")!);
        Assert.Equal("Sale", sign.Text);
        Objects.DestroyNow(sign);
        Assert.Equal(0, targets.Count);
    }

    /// <summary>
    /// Its JSON is a bare number. GetValue throws for a text, which another test uses to make
    /// reading fail.
    /// </summary>
    sealed class Part : IJSONNodeSerializable
    {
        public int Size;
        public JsonNode GetJson() => Size;
        public void ReadJson(JsonNode? jsonNode) => Size = jsonNode!.GetValue<int>();
    }

    /// <summary>
    /// The attribute decides both whether a field is written and under which name: _speed becomes
    /// Speed, and Own is left out. A field that cannot be written is logged and skipped, and the
    /// others still follow.
    /// </summary>
    sealed class Settings
    {
        [RemoteConfigVariable("Speed")] public float _speed = 1.5f;
        [RemoteConfigVariable("Name")] public string Name = "texts cannot be written";
        [RemoteConfigVariable("Parts")] public List<Part> Parts = [new() { Size = 2 }];
        public int Own = 3;
    }

    [Fact]
    public void Marked_fields_are_written_as_far_as_they_can_be()
    {
        ExpectError("Failed to convert field Name to JSONNode");
        Assert.Equal("""{"Speed":1.5,"Parts":[2]}""", RemoteConfigUtility.ConvertToJSONNode(new Settings()).ToJsonString());
    }

    sealed class Tuned : DS_RemoteConfigTargetBase
    {
        public int Count = 1;
        public JSONReadyVector2 Range = new(1, 2);
        public Part Part = new() { Size = 9 };
        public override string ConfigKey => "Tuned";

        /// <summary>
        /// Passes each current value as the fallback, so a missing or unreadable entry leaves its
        /// field as it was.
        /// </summary>
        public override void ReadJson(JsonNode? node)
        {
            Count = TryRead(node, "Count", Count);
            Range = TryRead(node, "Range", Range);
            Part = TryRead(node, "Part", Part);
        }
    }

    /// <summary>
    /// The empty text and the broken one each log an error and change nothing. In the third, Count
    /// takes the text "4" as 4, Range is missing and stays without an error, and Part fails by
    /// itself and keeps its 9.
    /// </summary>
    [Fact]
    public void A_text_that_cannot_be_read_leaves_the_defaults()
    {
        ExpectError("JSON string is null or empty.");
        ExpectError("Failed to parse JSON: ");
        ExpectError("Failed to parse Part: ");
        var tuned = new Tuned();
        tuned.ReadJson("");
        tuned.ReadJson("{");
        tuned.ReadJson("""{ "Count": "4", "Part": "large" }""");
        Assert.Equal((4, new(1, 2), 9), (tuned.Count, tuned.Range, tuned.Part.Size));
    }

    [Fact]
    public void Rewards_replace_the_old_ones_and_leave_out_unknown_items()
    {
        var coin = new ItemKeyProvider();
        // The keeper has to be registered before GlobalSingle is used to make Coin known.
        GlobalDataSets.SetDataSet(new InventoryRepresentationKeeper());
        InventoryRepresentationKeeper.GlobalSingle.KnownItemMinimizedKeys["Coin"] = coin;
        var rewards = new RemoteReadyItemCountList([new() { Count = 1 }]);
        // The entry from the constructor goes away, and the count "50" is read as a number. The
        // unknown item and the bare 7 are skipped without spoiling the rest.
        rewards.ReadJson(JsonNode.Parse("""[{ "Item": "Coin", "Count": "50" }, { "Item": "From a later version", "Count": 1 }, 7]"""));
        Assert.Equal([(coin, 50)], rewards.Select(reward => (reward.ItemKey!, reward.Count)));
        // JSON that is no array empties the list, so here the old rewards do not stay.
        rewards.ReadJson(JsonNode.Parse("{}"));
        Assert.Empty(rewards);
    }

    [Fact]
    public void Pairs_draw_and_blend_between_their_ends()
    {
        // Halves go to the even number: 2.5 becomes 2 and 3.5 becomes 4. Positions outside 0 to 1
        // are held at the ends, giving 0 and 7.
        Assert.Equal([2, 4, 0, 7], [new JSONReadyVector2Int(0, 5).Lerp(0.5f), new JSONReadyVector2Int(0, 7).Lerp(0.5f),
            new JSONReadyVector2Int(0, 7).Lerp(-1), new JSONReadyVector2Int(0, 7).Lerp(2)]);
        // Both ends can be drawn. A hundred draws make it all but certain that each of the three
        // numbers turns up.
        var drawn = Enumerable.Range(0, 100).Select(_ => new JSONReadyVector2Int(1, 3).GetRandomValue()).Distinct().Order();
        Assert.Equal([1, 2, 3], drawn);
        Assert.Equal(0, new JSONReadyVector2(0, 0).GetRandomValue());
    }

    sealed class PartConverter : RemoteReadyClassConverterBase<Part>
    {
        protected override Part CreateInstance() => new();
    }

    /// <summary>
    /// The full name is needed, with a plus sign before the nested class; the assembly after it may
    /// be left out.
    /// </summary>
    [Theory]
    [InlineData("Norvane.Tests.RemoteJsonTests+Part, Norvane.Tests", true)]
    [InlineData("Norvane.Tests.RemoteJsonTests+Part", true)]
    [InlineData("Part", false)]
    public void A_class_is_known_by_its_name(string name, bool isKnown)
    {
        Assert.Equal(isKnown, new PartConverter().CanConvert(name));
        // CreateInstance supplies an empty Part, which then takes its Size from the number.
        Assert.Equal(4, new PartConverter().Convert(4).Size);
    }
}
