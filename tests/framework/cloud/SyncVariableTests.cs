/*
 * Tests how a synced table turns its variables into named values and back. Progress is the table;
 * Install makes it the global data set and runs two frames before handing it over. From there the
 * tests push downloads in through OnVariablesFetched, take pending changes out through
 * GetPushedData, and confirm them with OnVariablesUploaded. Show and ShowAll give the state as
 * JSON, so that whole tables can be compared as text. The dates of both sides and the pending
 * changes together decide which side counts as newer.
 */
using Backend;

namespace Norvane.Tests;

/// <summary>Values that are synced to the cloud and back.</summary>
public class SyncVariableTests : GameTest
{
    public enum Stage { First, Second, Third }

    /// <summary>
    /// Holds eleven variables, and two tests count them, so a new field here changes the expected
    /// 11 in both.
    /// </summary>
    sealed class Progress : DS_CloudDatabaseSynced<Progress>
    {
        /// <summary>
        /// In the pairs for the cloud this variable is called "Flag", without the underscore, while
        /// AddSyncVarFields lists it as "_flag".
        /// </summary>
        [Authored, CloudSyncedVariable] BoolSyncVar _flag = new();
        [Authored, CloudSyncedVariable] public LongSyncVar Big = new();
        [Authored, CloudSyncedVariable] public FloatSyncVar Part = new();
        [Authored, CloudSyncedVariable] public DoubleSyncVar Exact = new();
        [Authored, CloudSyncedVariable] public StringSyncVar Name = new();
        [Authored, CloudSyncedVariable] public EnumSyncVar<Stage> Stage = new();
        [Authored, CloudSyncedVariable] public DateTimeSyncVar Date = new();
        [Authored, CloudSyncedVariable] public IntListSyncVar Counts = new();
        [Authored, CloudSyncedVariable] public StringListSyncVar Keys = new();
        [Authored, CloudSyncedVariable] public SyncedDictionaryVar<string, double> Times = new();
        [Authored, CloudSyncedVariable] public IntSyncVar Level = new();

        public override string TableName => "Common";

        /// <summary>
        /// Changes each variable, so that all of them are pending. The values are hard to carry:
        /// long.MaxValue would lose digits as a double, the name has quotes and a letter outside
        /// ASCII, and one list item is an empty string.
        /// </summary>
        public void Fill()
        {
            _flag.Value = true;
            Big.Value = long.MaxValue;
            Part.Value = 0.1f;
            Exact.Value = 1;
            Name.Value = "Ünit \"7\"";
            // The enum needs its outer class in front, because the plain name means the field
            // here.
            Stage.Value = SyncVariableTests.Stage.Second;
            Date.Value = new(2026, 3, 11, 12, 0, 0);
            Counts.Value = [3, 1];
            Keys.Value = ["Drill", ""];
            Times["Moon"] = 2.5;
            Level.Value = -4;
        }

        /// <summary>
        /// Gives an object with one entry, such as {"Level":7}, or an empty one if no variable has
        /// that name, so a misspelt name fails the comparison.
        /// </summary>
        public string Show(string name) => DocumentJson.Write(GetAllDataForInitialPush().Where(pair => pair.Name == name)
            .ToDictionary(pair => pair.Name, pair => pair.Value));
        public string ShowAll() => DocumentJson.Write(GetAllDataForInitialPush().ToDictionary(pair => pair.Name, pair => pair.Value));
    }

    Progress Install(Progress progress)
    {
        GlobalDataSets.SetDataSet(progress);
        game.Frames(2);
        return progress;
    }

    /// <summary>
    /// Each row has a variable, a received value, the JSON expected afterwards and a part of the
    /// logged error, or null if none is due. A refused value leaves the initial one, so "4x" gives
    /// 0. Whole numbers keep their low bits: (1L &lt;&lt; 32) + 5 becomes 5, and 1L &lt;&lt; 31
    /// becomes -2147483648. Fractions are cut towards zero, -3.99 to -3. In lists only the unusable
    /// items are left out: 1, "x", 3 becomes [1,3] with an error, while a null item goes silently.
    /// </summary>
    public static TheoryData<string, object?, string, string?> Received => new()
    {
        { "Flag", " TRUE ", "true", null }, { "Flag", 1L, "false", "Invalid type for BoolSyncVar: Int64" },
        { "Level", 7L, "7", null }, { "Level", (1L << 32) + 5, "5", null }, { "Level", 1L << 31, "-2147483648", null },
        { "Level", -3.99, "-3", null },
        { "Level", " 42 ", "42", null }, { "Level", "4x", "0", "Invalid type for IntSyncVar: String" },
        { "Level", true, "0", "Invalid type for IntSyncVar: Boolean" },
        { "Level", null, "0", "Invalid type for IntSyncVar: " },
        { "Big", ulong.MaxValue, "-1", null }, { "Part", 0.5, "0.5", null }, { "Exact", 3L, "3.0", null },
        { "Exact", "1e3", "1000.0", null },
        { "Name", null, "null", null }, { "Name", 3L, "null", "AttributeName: Name, NewValue: 3, ValueType: String" },
        { "Stage", 2L, "\"Third\"", null }, { "Stage", "Second", "\"Second\"", null },
        { "Stage", "second", "\"First\"", "Invalid type for EnumSyncVar: String" },
        { "Date", 5, "5", null },
        { "Counts", new List<object?> { 1L, null, "2" }, "[1,2]", null },
        { "Counts", new List<object?> { 1L, "x", 3L }, "[1,3]", "Invalid item type: String" },
        { "Counts", "[4,5]", "[4,5]", null }, { "Counts", "[4,", "[]", "AttributeName: Counts, NewValue: [4," },
        { "Counts", null, "[]", "AttributeName: Counts, NewValue: null" },
        { "Keys", new List<object?> { "a", 3L }, "[\"a\",\"3\"]", null }, { "Keys", 12L, "[]", "AttributeName: Keys, NewValue: 12" },
    };

    [Theory, MemberData(nameof(Received), DisableDiscoveryEnumeration = true)]
    public void A_value_is_converted_or_refused_and_the_others_of_its_table_arrive_all_the_same(string name, object? value, string expected,
        string? error)
    {
        if (error is not null) ExpectError(error);
        var progress = Install(new());
        // Times travels in the same download as the tested value. Its arrival shows that a refused
        // value does not stop the rest, and its long 1 has to become a double.
        progress.OnVariablesFetched(
            new() { ["UpdateTime"] = 1L, [name] = value, ["Times"] = new Dictionary<string, object?> { ["Moon"] = 1L } });
        // With two dollar signs a hole takes two braces, so the last of the three closing ones is
        // text: Level and 7 give {"Level":7}.
        Assert.Equal($$"""{"{{name}}":{{expected}}}""", progress.Show(name));
        Assert.Equal(1, progress.Times["Moon"]);
        // A download must not mark anything as pending, or it would be sent straight back.
        Assert.Empty(progress.GetPushedData());
    }

    sealed class Rooms : RefListSyncVar<StringSyncVar>
    {
        protected override StringSyncVar CreateInstance() => new();
    }

    [Fact]
    public void A_list_of_variables_takes_over_what_fits_them()
    {
        ExpectError("Invalid item type: Int64");
        // Here the number 3 is refused with an error, although a StringListSyncVar turns it into
        // "3". The null is dropped without one, so two of the four items remain.
        var rooms = new Rooms { BoxedValue = new List<object?> { "Maze", 3L, null, "Cave" } };
        Assert.Equal(["Maze", "Cave"], rooms.Select(room => room.Value));
    }

    [Fact]
    public void Synced_variables_can_also_be_listed_by_the_names_of_their_fields()
    {
        // The entry for Big is there beforehand with another type. It has to stay an IntSyncVar
        // and be counted once, which makes 11 entries and not 12.
        var listed = new Dictionary<string, ISyncVar> { ["Big"] = new IntSyncVar() };
        CloudSyncExtension.AddSyncVarFields(new Progress(), listed);
        Assert.Equal((11, true, true), (listed.Count, listed.ContainsKey("_flag"), listed["Big"] is IntSyncVar));
    }

    [Fact]
    public void Another_computer_and_the_save_get_exactly_what_was_sent()
    {
        var progress = Install(new());
        progress.Fill();
        Assert.Equal(11, progress.GetPushedData().Count());
        var sent = progress.ShowAll();

        var store = new SaveStore(Folders.Persistent);
        store.Save("Progress", "Test.save", progress);
        Assert.Equal(sent, store.Load("Progress", "Test.save", new Progress()).ShowAll());

        var other = Install(new());
        other.OnVariablesFetched(DocumentJson.Read(sent));
        Assert.Equal(sent, other.ShowAll());
        Assert.Empty(other.GetPushedData());
    }

    [Fact]
    public void Changes_during_an_upload_are_included_in_the_next_one()
    {
        var progress = Install(new());
        // A table that was neither fetched nor uploaded counts as newer here even before its first
        // change.
        Assert.True(progress.IsNewerHere());
        progress.Fill();
        var sent = progress.GetPushedData().ToDictionary(pair => pair.Name, pair => pair.Value);
        // These changes come after the values were collected and before the upload is confirmed.
        // Level, for instance, was sent as -4 and is now -3, so the confirmation must leave it
        // pending.
        progress.Keys.Add("Saw");
        progress.Times["Moon"] = 3;
        progress.Level.Value++;
        progress.OnVariablesUploaded(sent);
        Assert.Equal(["Keys", "Times", "Level"], progress.GetPushedData().Select(pair => pair.Name));
        Assert.True(progress.IsNewerHere());
        // The collected list has to be a copy. If it were the live one, "Saw" would appear in it
        // and the variable would look as if it had been sent.
        Assert.DoesNotContain("Saw", (List<object?>)sent["Keys"]!);

        progress.OnVariablesUploaded(progress.GetPushedData().ToDictionary(pair => pair.Name, pair => pair.Value));
        Assert.False(progress.IsNewerHere());
        // Five seconds lie within the margin of ten, so it takes the pending change itself to make
        // this side newer.
        game.Seconds(5);
        progress.Level.Value++;
        Assert.True(progress.IsNewerHere());
    }

    /// <summary>
    /// The margin belongs to neither side: at exactly ten seconds both count as equally new, and
    /// from eleven on the later one wins.
    /// </summary>
    [Theory]
    [InlineData(-11, false, true)]
    [InlineData(-10, false, false)]
    [InlineData(10, false, false)]
    [InlineData(11, true, false)]
    public void A_side_is_newer_if_it_is_more_than_ten_seconds_later(int secondsInCloud, bool isNewerInCloud, bool isNewerHere)
    {
        var progress = Install(new());
        (progress.LocalUpdatedDate, progress.CloudUpdatedDate) = (Clock.UtcTime, Clock.UtcTime.AddSeconds(secondsInCloud));
        Assert.Equal((isNewerInCloud, isNewerHere), (progress.IsNewerInCloud(), progress.IsNewerHere()));
    }

    [Fact]
    public void A_computer_whose_clock_is_behind_neither_fetches_the_same_again_nor_loses_what_it_changes()
    {
        var progress = Install(new());
        progress.CloudUpdatedDate = Clock.UtcTime.AddHours(1);
        Assert.True(progress.IsNewerInCloud());
        // The fetch has to bring the two dates together although the clock here is an hour behind,
        // or the same data would be fetched again. The change after it must then count in spite of
        // that clock.
        progress.OnVariablesFetched(new() { ["Level"] = 3L });
        Assert.False(progress.IsNewerInCloud() || progress.IsNewerHere());
        progress.Level.Value++;
        Assert.Equal((false, true), (progress.IsNewerInCloud(), progress.IsNewerHere()));
    }

    /// <summary>
    /// The tolerance of floats grows with the value: 0.0005 is no change at 1000, but 0.0001 is one
    /// at 0. Doubles are compared exactly. For dates, in ticks of 100 nanoseconds, 30 ms later is
    /// no change and 60 ms later is one, while a step back of 0.8 seconds is none.
    /// </summary>
    public static TheoryData<ISyncVar, object, object, bool> Changes => new()
    {
        { new FloatSyncVar(), 1000f, 1000.0005f, false }, { new FloatSyncVar(), 0f, 0.0001f, true },
        { new DoubleSyncVar(), 0.1, Math.BitIncrement(0.1), true },
        { new StringSyncVar(), "", "a", true }, { new LongSyncVar(), 1L, 1L, false },
        { new DateTimeSyncVar(), new DateTime(1_000_000), new DateTime(1_300_000), false },
        { new DateTimeSyncVar(), new DateTime(1_000_000), new DateTime(1_600_000), true },
        { new DateTimeSyncVar(), new DateTime(9_000_000), new DateTime(1_000_000), false },
    };

    [Theory, MemberData(nameof(Changes), DisableDiscoveryEnumeration = true)]
    public void A_value_is_always_stored_but_only_a_real_change_is_uploaded(ISyncVar variable, object old, object value, bool isChange)
    {
        // The type of Value differs from one variable to the next, so it is reached by reflection.
        var property = variable.GetType().GetProperty("Value")!;
        property.SetValue(variable, old);
        // Storing the old value may have marked the variable already, so the mark is taken off to
        // see the effect of the second value alone.
        variable.IsDirty = false;
        property.SetValue(variable, value);
        Assert.Equal((value, isChange), (property.GetValue(variable), variable.IsDirty));
    }
}
