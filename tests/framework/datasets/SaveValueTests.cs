/*
 * Sends sample objects through SaveJson and BinarySerializer and checks which values return, which
 * fall back to those of the constructor and which input is refused. Full builds a well-filled
 * Cargo, Formats holds a round trip for each of the two formats, and changes holds edits that
 * SaveImage must notice. Assets and delegates come back null, so SaveFields.Complete takes the
 * assets from an authored object afterwards. Other tests feed in hand-written JSON or bytes with
 * wrong kinds, nulls, damage or former type names. The tests build their own objects and need no
 * order among themselves.
 */
using System.Runtime.Serialization;
using System.Text;
using Engine;

namespace Norvane.Tests;

/// <summary>Saved values are loaded unchanged in both formats, and only those that the game marks for saving.</summary>
public class SaveValueTests
{
    public enum Rock { Soft = 1, Hard = 7 }

    public interface ITool;
    public class Drill : ITool { public int Wear; }
    public class Hammer : ITool { public float Weight; }
    public class Sack : List<string>;
    public class Icon : DataAsset;
    /// <summary>
    /// Neither this class nor Other, the one class here with a field of it, carries Serializable.
    /// Only_declared_types_are_made_from_a_file rests on that, since it expects a refusal.
    /// </summary>
    public class Undeclared { public int Harm; }
    public class Other { public Undeclared Value = new(); }

    /// <summary>
    /// Fields named like the parameters replace the properties that the record would generate, so
    /// Column and Row are plain public fields. Equality still compares both, which lets a loaded
    /// Cell match a saved one in an array or as a dictionary key.
    /// </summary>
    public record struct Cell(int Column, int Row) { public int Column = Column, Row = Row; }

    [Serializable]
    public class Cargo
    {
        /// <summary>
        /// Private, but marked Authored, and so expected back as saved; the unmarked secret below
        /// returns to 9 instead.
        /// </summary>
        [Authored] int _slots = 4;
        public int Slots { get => _slots; set => _slots = value; }
        int secret = 9;
        public int Secret { get => secret; set => secret = value; }
        [RunTime] public int Cached = 1;
        /// <summary>
        /// Comes back as 2 from both formats, whatever the saved object held. SaveFields.Complete
        /// then brings in the authored number.
        /// </summary>
        [BinarySerializerNonSerialized] public int Template = 2;

        public string? Name;
        public float Load = 1.5f;
        /// <summary>
        /// NaN differs from itself under == but not under Equals, which the tuple comparison in the
        /// round trip uses, so this default can be checked like the other values.
        /// </summary>
        public double Worth = double.NaN;
        public char Mark = 'ß';
        public decimal Price = 12.50m;
        public Rock? Rock;
        public DateTime Since;
        public Vector3 Place;
        public Color Paint = Color.White;
        public Bounds Room;
        public Cell[] Cells = [];
        public Vector2[] Corners = [];
        public List<float> Heights = [];
        public ITool? Tool;
        public List<ITool?> Tools = [];
        public Dictionary<Cell, string> Labels = [];
        public Dictionary<string, List<int>> Layers = [];
        public HashSet<long> Seen = [];
        public Sack Sack = [];
        public Icon? Icon;
        public Dictionary<string, Icon> Icons = [];
        public Cargo? Inner;
        public Action? Changed;
    }

    /// <summary>
    /// Builds a new graph on each call, so a test may change one without touching the next. Secret,
    /// Cached and Template differ from their defaults on purpose: only then does a return to 9, 1
    /// and 2 show that they were not saved. Worth, Price, Paint and Icons keep their defaults.
    /// </summary>
    static Cargo Full() => new()
    {
        Slots = 6, Secret = 1, Cached = 5, Template = 5, Name = "a \"b\"\n\u00e9", Load = -0.1f, Rock = Rock.Hard, Mark = 'x',
        Since = new(2031, 4, 5, 6, 7, 8, DateTimeKind.Utc), Place = new(1, 2.5f, -3), Room = new(new(1, 2, 3), new(4, 5, 6)),
        Cells = [new(1, 2), new(3, 4)], Corners = [new(0.1f, -2), new(float.NaN, 1e9f)], Heights = [1, float.PositiveInfinity],
        Tool = new Drill { Wear = 3 }, Tools = [new Hammer { Weight = 2 }, null, new Drill()],
        Labels = { [new(1, 1)] = "one", [new(2, 2)] = "two" }, Layers = { ["sand"] = [1, 2], ["rock"] = [] },
        Seen = [5, 1L << 40], Sack = ["ore"],
        Icon = DataAsset.Make<Icon>("Ore"), Inner = new() { Name = "inner" }, Changed = () => { },
    };

    /// <summary>
    /// The text reader is told to make a Cargo, while the binary reader is asked for object only
    /// and must take the type from the blob itself.
    /// </summary>
    public static readonly TheoryData<string, Func<Cargo, Cargo>> Formats = new()
    {
        { "text", cargo => (Cargo)SaveJson.Read(SaveJson.Write(cargo), typeof(Cargo))! },
        { "binary", cargo => (Cargo)BinarySerializer.DeserializeFromBytes<object>(BinarySerializer.SerializeToBytes(cargo)) },
    };

    [Theory, MemberData(nameof(Formats))]
    public void An_object_comes_back_as_it_was_without_assets_and_private_state(string format, Func<Cargo, Cargo> throughFile)
    {
        var saved = Full();
        var found = throughFile(saved);

        // Slots keeps its 6. The other three were 1, 5 and 5 in the saved object and show the
        // constructor's values again.
        Assert.Equal((6, 9, 1, 2), (found.Slots, found.Secret, found.Cached, found.Template));
        Assert.Equal((saved.Name, saved.Load, saved.Worth, saved.Mark, saved.Price),
            (found.Name, found.Load, found.Worth, found.Mark, found.Price));
        Assert.Equal((saved.Rock, saved.Since, saved.Place, saved.Paint, saved.Room),
            (found.Rock, found.Since, found.Place, found.Paint, found.Room));
        Assert.Equal(saved.Cells, found.Cells);
        Assert.Equal(saved.Corners, found.Corners);
        Assert.Equal(saved.Heights, found.Heights);
        // The field is declared as ITool, so the concrete class has to travel with the data. In
        // Tools the null must also keep its place between Hammer and Drill.
        Assert.Equal(3, Assert.IsType<Drill>(found.Tool).Wear);
        Assert.Collection(found.Tools, tool => Assert.Equal(2, Assert.IsType<Hammer>(tool).Weight), Assert.Null,
            tool => Assert.IsType<Drill>(tool));
        Assert.Equal(saved.Labels, found.Labels);
        Assert.Equal(saved.Layers, found.Layers);
        Assert.Equal(saved.Seen, found.Seen);
        Assert.Equal(["ore"], found.Sack);
        Assert.Equal("inner", found.Inner!.Name);
        Assert.True(found.Icon is null && found.Changed is null, format);
    }

    /// <summary>
    /// Each edit is applied to its own result of Full and relies on its contents, such as two Cells
    /// and a Drill as Tool. The change to DateTimeKind.Local is easy to miss: DateTime equality
    /// ignores the kind, so an image that compared dates that way would see no difference.
    /// </summary>
    static readonly Action<Cargo>[] changes =
    [
        cargo => cargo.Slots++, cargo => cargo.Name = null, cargo => cargo.Load = 0.1f, cargo => cargo.Worth = 0, cargo => cargo.Mark++,
        cargo => cargo.Price += 0.01m,
        cargo => cargo.Rock = null, cargo => cargo.Rock = Rock.Soft, cargo => cargo.Since = cargo.Since.AddTicks(1),
        cargo => cargo.Since = DateTime.SpecifyKind(cargo.Since, DateTimeKind.Local),
        cargo => cargo.Room.Center.Z++, cargo => cargo.Cells[1].Row = 5, cargo => cargo.Corners[0].Y = 2, cargo => cargo.Heights[0] = 2,
        cargo => cargo.Heights.Clear(),
        cargo => ((Drill)cargo.Tool!).Wear++, cargo => cargo.Tool = new Hammer(), cargo => cargo.Tools.Reverse(),
        cargo => cargo.Labels[new(1, 1)] = "two",
        cargo => cargo.Seen.Remove(5), cargo => cargo.Sack.Add(""), cargo => cargo.Inner!.Name += "s", cargo => cargo.Inner!.Inner = new(),
    ];

    [Fact]
    public void Every_change_of_a_value_is_seen_and_none_reaches_an_earlier_image()
    {
        foreach (var (number, change) in changes.Index())
        {
            var cargo = Full();
            var (image, text) = (SaveImage.Of(cargo).Copy(), SaveJson.Write(cargo));
            // A second graph with equal values must give an equal image. Without this check, a
            // comparison that found everything different would pass the test as well.
            Assert.True(SaveImage.Of(Full()).IsSameAs(image));

            change(cargo);
            Assert.False(SaveImage.Of(cargo).IsSameAs(image), $"Change {number}");
            // The image is written out after the edit and must still give the text from before it.
            // This would fail if the copy shared a list, array or inner object with cargo.
            Assert.Equal(text, SaveJson.Write(image));
        }
    }

    [Fact]
    public void A_loaded_object_gets_its_assets_from_the_authored_one()
    {
        Icon ore = DataAsset.Make<Icon>("Ore"), gold = DataAsset.Make<Icon>("Gold");
        var authored = new Cargo
        {
            Name = "authored",
            Icon = ore,
            Icons = { ["gold"] = gold },
            Template = 8,
            Inner = new() { Icon = gold, Name = "authored" }
        };
        var loaded = new Cargo { Name = "saved", Inner = new() { Name = "saved" } };

        // The first argument is filled in and the second is only the source. Icon, Icons and
        // Template are taken over, Name stays "saved", and the same happens one level down in
        // Inner.
        SaveFields.Complete(loaded, authored);

        Assert.Equal((ore, 8, "saved"), (loaded.Icon, loaded.Template, loaded.Name));
        Assert.Same(gold, loaded.Icons["gold"]);
        Assert.Equal((gold, "saved"), (loaded.Inner!.Icon, loaded.Inner.Name));
    }

    [Fact]
    public void A_field_that_no_longer_fits_keeps_the_value_of_the_constructor()
    {
        ExpectError("Nowhere.Spade");
        // One misfit per field: a word for a number, an unknown field, an unknown enum name and an
        // unknown type. Load fits and shows that reading goes on after a misfit. Replace puts in
        // the runtime name of the nested class, which joins it to SaveValueTests with a plus sign.
        var json = Encoding.UTF8.GetBytes("""
            {"slots":"many","Load":3,"Gone":[1],"Rock":"Granite","Tools":[{"$type":"Nowhere.Spade","$value":{}},null,{"$type":"DRILL"}],
             "Seen":[1,"x",2],"Layers":[["sand",[1,{"a":[2]},3]],["rock",{"b":[]}],["clay"],["peat",[4]]]}
            """.Replace("DRILL", typeof(Drill).ToString()));
        var found = (Cargo)SaveJson.Read(json, typeof(Cargo))!;
        Assert.Equal((4, 3f, null), (found.Slots, found.Load, found.Rock));
        Assert.Single(found.Tools);
        Assert.Equal([1, 2], found.Seen);
        // A misfit must be skipped whole: in "sand" the object {"a":[2]} vanishes without its 2
        // slipping into the list, which leaves [1, 3]. "rock" has an object for a list and "clay"
        // has no value, so both pairs are dropped, yet "peat" after them is still read.
        Assert.Equal(new() { ["sand"] = [1, 3], ["peat"] = [4] }, found.Layers);
    }

    /// <summary>
    /// Drill and Drill? are the same type at run time, so Drills and Slots can be told apart only
    /// by the nullable annotations. Name, Nickname and Depths start with values so that a kept
    /// default differs from a null.
    /// </summary>
    [Serializable]
    public class Nulls
    {
        public string Name = "Ada";
        public string? Nickname = "Drill";
        public int[] Depths = [1];
        public List<int> Counts = [];
        public List<Drill> Drills = [];
        public List<Drill?> Slots = [];
        public Dictionary<string, Drill> ByName = [];
        public StringListSyncVar Found = new();
    }

    [Fact]
    public void Null_counts_as_missing_unless_the_member_is_nullable()
    {
        var json = """
            {"Name":null,"Nickname":null,"Depths":null,"Counts":[1,null,2],"Drills":[null,{}],"Slots":[null,{}],
             "ByName":[["a",null],null,["b",{}]],"Found":{"value":null}}
            """u8.ToArray();
        var found = (Nulls)SaveJson.Read(json, typeof(Nulls))!;

        Assert.Equal("Ada", found.Name);
        Assert.Null(found.Nickname);
        Assert.Equal([1], found.Depths);
        Assert.Equal([1, 2], found.Counts);
        Assert.Single(found.Drills);
        Assert.Equal(2, found.Slots.Count);
        Assert.Equal(["b"], found.ByName.Keys);
        // Assert.Empty also fails on null, so a null for the inner value must leave a real, empty
        // list behind.
        Assert.Empty(found.Found.Value);
    }

    [Fact]
    public void Only_declared_types_are_made_from_a_file()
    {
        var blob = BinarySerializer.SerializeToBytes(new Undeclared { Harm = 1 });
        // The blob names its own type. That is not enough when the caller asks for object, but a
        // caller who asks for Undeclared itself gets it.
        Assert.Throws<SerializationException>(() => BinarySerializer.DeserializeFromBytes<object>(blob));
        Assert.Equal(1, BinarySerializer.DeserializeFromBytes<Undeclared>(blob).Harm);

        // The text format treats a foreign type more mildly: the list is still returned, only
        // without that element.
        var foreign = SaveJson.Write(new List<object> { new FileInfo("x") });
        Assert.Empty((List<object>)SaveJson.Read(foreign, typeof(List<object>))!);
    }

    [Fact]
    public void A_name_cut_within_an_emoji_costs_only_that_letter() =>
        Assert.Equal("Ada \ufffd", SaveJson.Read(SaveJson.Write("Ada \ud83d"), typeof(string)));

    /// <summary>
    /// Following Inner would never end here, and .NET cannot catch a stack overflow. Both writers
    /// must therefore notice the cycle and throw.
    /// </summary>
    [Fact]
    public void A_value_that_contains_itself_cannot_be_saved()
    {
        var cargo = new Cargo();
        cargo.Inner = cargo;
        Assert.Throws<SerializationException>(() => SaveJson.Write(cargo));
        Assert.Throws<SerializationException>(() => BinarySerializer.SerializeToBytes(cargo));
    }

    /// <summary>
    /// Writer and reader are each held against fixed bytes, because a round trip alone would not
    /// notice if both changed in the same way. The first five bytes are equal in all rows; the last
    /// check cuts them off and expects the rest to be readable alone.
    /// </summary>
    [Theory]
    [InlineData(null, "FF 02 00 00 00 00")]
    [InlineData(5, "FF 02 00 00 00 06 05 00 00 00")]
    [InlineData("abc", "FF 02 00 00 00 0D 03 61 62 63")]
    [InlineData(true, "FF 02 00 00 00 01 01")]
    public void Blobs_are_laid_out_as_agreed(object? value, string bytes)
    {
        var blob = Convert.FromHexString(bytes.Replace(" ", ""));
        Assert.Equal(blob, BinarySerializer.SerializeToBytes(value));
        Assert.Equal(value, BinarySerializer.DeserializeFromBytes<object?>(blob));
        if (value is not null) Assert.Equal(value, BinarySerializer.DeserializeFromBytes<object>(blob[5..])); // as written by older builds
    }

    [Fact]
    public void Damaged_blobs_end_in_an_error_and_never_in_a_crash()
    {
        ExpectError("[BinarySerializer]");
        // An int is not widened to long on reading; the requested type has to match the stored
        // one.
        Assert.Throws<InvalidCastException>(() => BinarySerializer.DeserializeFromBytes<long>(BinarySerializer.SerializeToBytes(5)));
        Assert.Contains("60", Assert.Throws<SerializationException>(() => BinarySerializer.DeserializeFromBytes<object>([60])).Message);

        var blob = BinarySerializer.SerializeToBytes(new object[] { new Drill(), new List<int> { 1, 2 },
            new Dictionary<string, long[]> { ["a"] = [1] } });
        // Starts behind the five leading bytes and damages one byte at a time, on a fresh clone,
        // so that errors do not add up.
        for (var at = 5; at < blob.Length; at++)
            foreach (var value in (byte[])[0, 127, 255])
            {
                var damaged = (byte[])blob.Clone();
                damaged[at] = value;
                // Reading may well succeed, for instance when only a stored number changed. An
                // exception is fine too, except for running out of memory, as could happen if a
                // damaged length were used for an allocation.
                try { BinarySerializer.DeserializeFromBytes<object>(damaged); }
                catch (Exception error) { Assert.IsNotType<OutOfMemoryException>(error); }
            }
    }

    [Serializable, BinarySerializerMovedFrom("Old.Cave.Lamp")]
    public class Torch { public int Oil; }

    /// <summary>
    /// Three ways to a type: by the attribute on Torch, by the last part of the name alone, and by
    /// a former name inside the argument of a generic type.
    /// </summary>
    [Theory]
    [InlineData("Old.Cave.Lamp", typeof(Torch))]
    [InlineData("Some.Past.Place.Lantern", typeof(Lantern))]
    [InlineData("System.Collections.Generic.List`1[[Old.Cave.Lamp, Old, Version=1.0.0.0]]", typeof(List<Torch>))]
    public void Former_names_of_types_still_lead_to_them(string former, Type type)
    {
        // Makes FindType search again instead of answering from what an earlier lookup left
        // behind.
        BinarySerializer.ClearTypeCache();
        Assert.Equal(type, BinarySerializer.FindType(former, former));
    }
}

/// <summary>
/// Has no BinarySerializerMovedFrom, so "Some.Past.Place.Lantern" shares only its last part with
/// this class. A second type called Lantern could make that lookup ambiguous.
/// </summary>
[Serializable]
public class Lantern { public int Oil; }
