/*
 * Offers buttons that save sample values under fixed keys, load them again and log them, so that a
 * person can compare the two. Saving mostly goes through the Save overloads and loading through
 * TryLoad or Show, and the buttons share the file named by saveFileName. A load button finds only
 * what a save button has stored there before, so the keys in both must be equal. ProveRoundTrip
 * needs no person to judge it: it uses a file of its own and compares bytes. Say and Detail write
 * the log, also for the other test components.
 */
namespace Norvane;

/// <summary>
/// Saves values of all kinds with the binary serializer, and loads and logs them. Each operation is a button on the serializer page.
/// </summary>
public class BinarySerializerTestSaveAndLoadKey : Component
{
    internal const string Prefix = "[BinarySerializer Test] ";

    public string saveFileName = "BinarySerializerTest";
    /// <summary>
    /// The load buttons log what they have read and leave these objects as they are. The exception
    /// is _testedDataset, which LoadTestedDataset replaces.
    /// </summary>
    public SimpleClass simpleClassData = new();
    public ComplexClass complexClassData = new();
    public NestedClass nestedClassData = new();
    public SimpleStruct simpleStructData = new(10, 20, "Test");
    public ClassWithEnums enumClassData = new();
    public ClassWithArrays arrayClassData = new();
    /// <summary>
    /// May be null, so SetTestDatasetValues and SaveTestedDataset ask HasDataset first.
    /// </summary>
    [Authored] BinarySerializerTestedDataset? _testedDataset = new();

    /// <summary>The values that are saved with a fixed key and are not part of a class.</summary>
    static readonly (string Key, object Value)[]
        _primitives =
        [
            ("intValue", 42), ("floatValue", 3.14f), ("doubleValue", 2.718281828), ("stringValue", "Hello BinarySerializer!"),
            ("boolValue", true),
            ("longValue", 9876543210),
        ],
        _engineTypes =
        [
            ("vector2", new Vector2(1.5f, 2.5f)), ("vector3", new Vector3(1, 2, 3)), ("vector4", new Vector4(1, 2, 3, 4)),
            ("quaternion", Rotations.FromEuler(new(45, 90, 0))), ("color", new Color(0, 1, 1)), ("color32", new Color32(255, 128, 64)),
            ("bounds", new Bounds(Vector3.Zero, Vector3.One)), ("rect", new Rect(0, 0, 100, 50)), ("vector2Int", new Vector2Int(10, 20)),
            ("vector3Int", new Vector3Int(1, 2, 3)),
        ],
        _collections =
        [
            ("list_int", new List<int> { 1, 2, 3, 4, 5 }), ("list_string", new List<string> { "a", "b", "c" }),
            ("dict_string_int", new Dictionary<string, int> { ["one"] = 1, ["two"] = 2 }),
            ("dict_int_string", new Dictionary<int, string> { [1] = "one", [2] = "two" }), ("hashset_int", new HashSet<int> { 10, 20, 30 }),
        ];

    /// <summary>Saves everything to a file of its own, loads it, and checks that it is still the same.</summary>
    [DebugOperation, DebugGroup("Round trip")]
    public void ProveRoundTrip()
    {
        // A separate file can be deleted at the end without losing the keys that the buttons have
        // saved.
        const string file = "BinarySerializerRoundTrip";
        // Gives the data set fresh values, so that more than its defaults is tested. This also
        // replaces the values that SaveTestedDataset would store next.
        SetTestDatasetValues();
        (string Key, object Value)[] all =
        [
            .. _primitives, .. _engineTypes, .. _collections, ("simpleClass", simpleClassData), ("complexClass", complexClassData),
            ("nestedClass", nestedClassData),
            ("simpleStruct", simpleStructData), ("enumClass", enumClassData), ("arrayClass", arrayClassData),
            ("testedDataset", _testedDataset!),
        ];
        // ToList runs every check now. A lazy query would run them after DeleteFile and so create
        // the file again. The three lists have 6, 10 and 5 entries and 7 objects follow, so 28
        // values are checked.
        var failed = all.Where(entry => !IsSameAfterLoading(entry.Key, entry.Value)).Select(entry => entry.Key).ToList();
        BinarySerializer.DeleteFile(file);
        if (failed.Count == 0) Say($"All {all.Length} values have survived the round trip.");
        else Log.Warning($"{Prefix}{failed.Count} of {all.Length} values have changed: {string.Join(", ", failed)}");

        // The value is loaded as object, so its type has to come from the stored data, and GetType
        // confirms it. The contents are compared as bytes because the sample classes do not define
        // equality. A field that is not saved, such as _testPrivateField, does not show up in the
        // bytes and cannot make the check fail.
        static bool IsSameAfterLoading(string key, object value) =>
            BinarySerializer.Save(file, key, value) && BinarySerializer.TryLoad<object>(file, key, out var loaded)
            && value.GetType() == loaded.GetType()
            && BinarySerializer.SerializeToBytes(loaded).AsSpan().SequenceEqual(BinarySerializer.SerializeToBytes(value));
    }

    [DebugOperation, DebugGroup("Single values")]
    public void SavePrimitiveTypes() => Save(_primitives, "Primitive types saved successfully!");

    [DebugOperation]
    public void LoadPrimitiveTypes()
    {
        // Asking once gives a single warning for a missing file instead of a list of fallback
        // values.
        if (!HasFile()) return;
        Say("Loaded primitives:");
        // The fallback also sets the type to load, so it must have the type of the saved value: 0f
        // for a float, 0L for "longValue", whose 9876543210 is too large for an int.
        Show("intValue", 0);
        Show("floatValue", 0f);
        Show("doubleValue", 0d);
        Show("stringValue", "");
        Show("boolValue", false);
        Show("longValue", 0L);
    }

    [DebugOperation, DebugGroup("Classes")]
    public void SaveSimpleClass()
    {
        // The random value stays below 100 and so always differs from the initial 123.45. If
        // LoadSimpleClass shows 123.45, the field was not stored.
        simpleClassData.TestPrivateField = Chance.Cosmetic.NextSingle() * 100;
        simpleClassData.SerializedPrivateField = Chance.Cosmetic.Next(0, 1000);
        // The field has no initial value, so a date in the year 1 after loading means that the
        // time was lost.
        simpleClassData.dateTime = Clock.LocalTime;
        Say($"Saving - TestPrivateField (should NOT save): {simpleClassData.TestPrivateField}");
        Say($"Saving - SerializedPrivateField (should save): {simpleClassData.SerializedPrivateField}");
        Save("simpleClass", simpleClassData, "Simple class saved!");
    }

    [DebugOperation]
    public void LoadSimpleClass()
    {
        // TryLoad has already logged why it failed, so the load operations just return.
        if (!TryLoad<SimpleClass>("simpleClass", out var loaded)) return;
        Say("Loaded SimpleClass:");
        Detail($"name: {loaded.name}");
        Detail($"score: {loaded.score}");
        Detail($"health: {loaded.health}");
        Detail($"TestPrivateField (should be default 123.45): {loaded.TestPrivateField}");
        Detail($"SerializedPrivateField (should be saved value): {loaded.SerializedPrivateField}");
        Detail($"dateTime: {loaded.dateTime}");
    }

    [DebugOperation] public void SaveComplexClass() => Save("complexClass", complexClassData, "Complex class saved!");

    [DebugOperation]
    public void LoadComplexClass()
    {
        if (!TryLoad<ComplexClass>("complexClass", out var loaded)) return;
        Say("Loaded ComplexClass:");
        Detail($"PlayerName: {loaded.playerName}");
        Detail($"Position: {loaded.position}");
        Detail($"Rotation: {loaded.rotation}");
        Detail($"Color: {loaded.color}");
        // A stored null replaces the initial value of a field, whatever its declaration says, so
        // the members of loaded objects are read with null checks.
        Detail($"InventoryIds Count: {loaded.inventoryIds?.Count}");
        Detail($"Stats Count: {loaded.stats?.Count}");
        foreach (var (stat, value) in loaded.stats ?? []) Detail($"  {stat}: {value}");
    }

    [DebugOperation] public void SaveNestedClass() => Save("nestedClass", nestedClassData, "Nested class saved!");

    [DebugOperation]
    public void LoadNestedClass()
    {
        if (!TryLoad<NestedClass>("nestedClass", out var loaded)) return;
        Say("Loaded NestedClass:");
        Detail($"Id: {loaded.id}");
        Detail($"SimpleData.Name: {loaded.simpleData?.name}");
        Detail($"SimpleData.Score: {loaded.simpleData?.score}");
        Detail($"SimpleDataList Count: {loaded.simpleDataList?.Count}");
        // Index pairs each item with its position, starting at 0, so the lines also show whether
        // the order has survived.
        foreach (var (index, item) in (loaded.simpleDataList ?? []).Index()) Detail($"  [{index}] Name: {item.name}, Score: {item.score}");
    }

    [DebugOperation] public void SaveStruct() => Save("simpleStruct", simpleStructData, "Struct saved!");

    [DebugOperation]
    public void LoadStruct()
    {
        // The type of the out variable tells TryLoad what to load, so no type argument is needed.
        if (TryLoad("simpleStruct", out SimpleStruct loaded)) Say($"Loaded Struct: X={loaded.x}, Y={loaded.y}, Label={loaded.label}");
    }

    [DebugOperation] public void SaveEnumClass() => Save("enumClass", enumClassData, "Enum class saved!");

    [DebugOperation]
    public void LoadEnumClass()
    {
        if (!TryLoad<ClassWithEnums>("enumClass", out var loaded)) return;
        Say("Loaded EnumClass:");
        Detail($"CurrentState: {loaded.currentState}");
        Detail($"StateHistory Count: {loaded.stateHistory?.Count}");
        // Inside the pattern, history is not null. If the list was stored as null, only the empty
        // count above is logged.
        if (loaded.stateHistory is { } history) Detail($"StateHistory: {Joined(history)}");
    }

    [DebugOperation] public void SaveArrayClass() => Save("arrayClass", arrayClassData, "Array class saved!");

    [DebugOperation]
    public void LoadArrayClass()
    {
        if (!TryLoad<ClassWithArrays>("arrayClass", out var loaded)) return;
        Say("Loaded ArrayClass:");
        Detail($"Scores: {Joined(loaded.scores ?? [])}");
        Detail($"Names: {Joined(loaded.names ?? [])}");
        Detail($"Waypoints Count: {loaded.waypoints?.Length}");
    }

    /// <summary>
    /// The three keys hold objects of different classes in one file. Each load must ask for the
    /// class that was saved with its key.
    /// </summary>
    [DebugOperation, DebugGroup("Several keys")]
    public void SaveFirstClassWithKeyX() => Save("keyX", simpleClassData, "Saved simpleClassData with key 'keyX'");
    [DebugOperation] public void SaveSecondClassWithKeyY() => Save("keyY", complexClassData, "Saved complexClassData with key 'keyY'");
    [DebugOperation] public void SaveThirdClassWithKeyZ() => Save("keyZ", nestedClassData, "Saved nestedClassData with key 'keyZ'");

    [DebugOperation]
    public void LoadAllKeysFromMultiKeyFile()
    {
        if (!HasFile()) return;
        var keys = BinarySerializer.GetKeys(saveFileName);
        Say($"File contains {keys.Length} keys:");
        foreach (var key in keys) Detail($"Key: '{key}'");
        // Calls the serializer directly, because the TryLoad below would log a warning for each
        // missing key. This way, the operation also works if only some of the three have been
        // saved.
        if (BinarySerializer.TryLoad<SimpleClass>(saveFileName, "keyX", out var x)) Detail($"keyX -> SimpleClass: Name={x.name}");
        if (BinarySerializer.TryLoad<ComplexClass>(saveFileName, "keyY", out var y))
            Detail($"keyY -> ComplexClass: PlayerName={y.playerName}");
        if (BinarySerializer.TryLoad<NestedClass>(saveFileName, "keyZ", out var z)) Detail($"keyZ -> NestedClass: Id={z.id}");
    }

    [DebugOperation]
    public void SaveInitialOverwriteKey()
    {
        // A new object is used, so simpleClassData keeps its values for the other buttons.
        var first = new SimpleClass { name = "InitialName", score = 100 };
        Save("overwriteKey", first, $"Saved initial: Name={first.name}, Score={first.score}");
    }

    [DebugOperation]
    public void SaveOverwriteWithNewValue()
    {
        // Each value set here differs from the first save and from the initial values, so a
        // mixture of old and new would be noticed.
        var second = new SimpleClass { name = "OverwrittenName", score = 999, health = 50 };
        Save("overwriteKey", second, $"Overwrote with: Name={second.name}, Score={second.score}");
    }

    [DebugOperation]
    public void LoadOverwrittenKey()
    {
        if (!HasFile()) return;
        if (BinarySerializer.TryLoad<SimpleClass>(saveFileName, "overwriteKey", out var loaded))
            Say($"Loaded (should be overwritten): Name={loaded.name}, Score={loaded.score}");
        // The count shows whether the second save replaced the entry or added one: in a file with
        // no other keys, it should stay at 1.
        Say($"Total keys in file: {BinarySerializer.GetKeys(saveFileName).Length}");
    }

    [DebugOperation, DebugGroup("Engine types and collections")] public void SaveEngineTypes() => Save(_engineTypes, "Engine types saved!");

    [DebugOperation]
    public void LoadEngineTypes()
    {
        if (!HasFile()) return;
        Say("Loaded Engine types:");
        // The keys and types must match those in _engineTypes. Most fallbacks are zero, so they
        // are easy to tell from the saved values.
        Show("vector2", Vector2.Zero);
        Show("vector3", Vector3.Zero);
        Show("vector4", Vector4.Zero);
        Show("quaternion", default(Quaternion));
        Show("color", default(Color));
        Show("color32", default(Color32));
        Show("bounds", default(Bounds));
        Show("rect", default(Rect));
        Show("vector2Int", default(Vector2Int));
        Show("vector3Int", default(Vector3Int));
    }

    [DebugOperation] public void SaveCollections() => Save(_collections, "Collections saved!");

    [DebugOperation]
    public void LoadCollections()
    {
        if (!HasFile()) return;
        Say("Loaded Collections:");
        // A key that cannot be loaded is passed over without a message, so a missing line in the
        // log means that its collection was not loaded.
        if (BinarySerializer.TryLoad<List<int>>(saveFileName, "list_int", out var numbers)) Detail($"list_int: {Joined(numbers)}");
        if (BinarySerializer.TryLoad<List<string>>(saveFileName, "list_string", out var texts)) Detail($"list_string: {Joined(texts)}");
        if (BinarySerializer.TryLoad<Dictionary<string, int>>(saveFileName, "dict_string_int", out var byText))
            Detail($"dict_string_int: {Entries(byText)}");
        if (BinarySerializer.TryLoad<Dictionary<int, string>>(saveFileName, "dict_int_string", out var byNumber))
            Detail($"dict_int_string: {Entries(byNumber)}");
        if (BinarySerializer.TryLoad<HashSet<int>>(saveFileName, "hashset_int", out var set)) Detail($"hashset_int: {Joined(set)}");

        // Gives "{one=1, two=2}" for the sample with text keys, and "{}" for an empty dictionary.
        static string Entries<TKey, TValue>(Dictionary<TKey, TValue> map) where TKey : notnull =>
            "{" + string.Join(", ", map.Select(entry => $"{entry.Key}={entry.Value}")) + "}";
    }

    [DebugOperation, DebugGroup("Data set")]
    public void SetTestDatasetValues()
    {
        if (!HasDataset()) return;
        // The time is taken once, so the three dates below are exactly one day and thirty days
        // away from the same moment.
        var (random, now) = (Chance.Cosmetic, Clock.LocalTime);
        // The upper limit is exclusive, so this gives 1 to 999. A loaded 0 is therefore the
        // default of the field and not a saved value.
        _testedDataset.IntValue = random.Next(1, 1000);
        _testedDataset.FloatValue = random.NextSingle() * 100;
        _testedDataset.StringValue = $"TestString_{random.Next(1, 100)}";
        // Next gives 0 or 1 here, so both results are equally likely.
        _testedDataset.BoolValue = random.Next(0, 2) == 1;
        _testedDataset.StringDateTimeDict = new() { ["created"] = now, ["modified"] = now.AddDays(-1), ["expires"] = now.AddDays(30) };
        Say("Set values:");
        Describe(_testedDataset);
    }

    [DebugOperation]
    public void SaveTestedDataset()
    {
        if (!HasDataset()) return;
        if (BinarySerializer.Save(saveFileName, "testedDataset", _testedDataset)) Say("BinarySerializerTestedDataset saved!");
        else Log.Error(Prefix + "Failed to save BinarySerializerTestedDataset");
    }

    [DebugOperation]
    public void LoadTestedDataset()
    {
        if (!TryLoad<BinarySerializerTestedDataset>("testedDataset", out var loaded)) return;
        // Reached only after a successful load, so a failure keeps the current data set. From here
        // on, SaveTestedDataset stores the loaded one.
        _testedDataset = loaded;
        Say("Loaded BinarySerializerTestedDataset:");
        Describe(loaded);
        foreach (var (name, time) in loaded.StringDateTimeDict ?? []) Detail($"  {name}: {time}");
    }

    [DebugOperation, DebugGroup("File")]
    public void ShowAllSavedKeys()
    {
        if (!BinarySerializer.FileExists(saveFileName))
        {
            Log.Warning(Prefix + "File does not exist. Save something first!");
            return;
        }
        var keys = BinarySerializer.GetKeys(saveFileName);
        Say($"File '{saveFileName}' contains {keys.Length} keys:");
        foreach (var key in keys) Detail($"Key: '{key}'");
    }

    /// <summary>
    /// Typed in on the page before DeleteSpecificKey is pressed. It must be a key as
    /// ShowAllSavedKeys lists it, such as "keyX".
    /// </summary>
    [DebugOperation] public string KeyToDelete { get; set; } = "";

    [DebugOperation]
    public void DeleteSpecificKey()
    {
        // An empty text means that nothing has been entered yet, which gets a hint of its own
        // instead of "not found".
        if (KeyToDelete.Length == 0) Log.Warning(Prefix + "Enter a key name to delete");
        else if (BinarySerializer.DeleteKey(saveFileName, KeyToDelete)) Say("Deleted key: " + KeyToDelete);
        else Log.Warning($"{Prefix}Key '{KeyToDelete}' not found");
    }

    [DebugOperation]
    public void DeleteTestFile()
    {
        // Removes the entries of all buttons at once, so each load button needs its save button
        // again afterwards.
        if (BinarySerializer.DeleteFile(saveFileName)) Say("Deleted: " + saveFileName);
        else Log.Warning($"{Prefix}File '{saveFileName}' does not exist.");
    }

    [DebugOperation] public void CheckFileExists() => Say($"File '{saveFileName}' exists: {BinarySerializer.FileExists(saveFileName)}");

    /// <summary>
    /// Wraps the single value in a list of one, so that failures are handled in one place.
    /// </summary>
    void Save(string key, object value, string success) => Save([(key, value)], success);

    void Save(ReadOnlySpan<(string Key, object Value)> values, string success)
    {
        // Stops at the first failure. The values before it stay in the file, those after it are
        // not tried, and the success message is left out.
        foreach (var (key, value) in values)
            if (!BinarySerializer.Save(saveFileName, key, value))
            {
                Log.Warning($"{Prefix}Key '{key}' could not be saved");
                return;
            }
        Say(success);
    }

    bool TryLoad<T>(string key, [MaybeNullWhen(false)] out T value)
    {
        // An out parameter must be set before every return, including the one for a missing file.
        value = default;
        if (!HasFile()) return false;
        if (BinarySerializer.TryLoad(saveFileName, key, out value)) return true;
        Log.Warning($"{Prefix}Key '{key}' not found");
        return false;
    }

    bool HasFile()
    {
        if (BinarySerializer.FileExists(saveFileName)) return true;
        Log.Warning(Prefix + "File does not exist. Save first!");
        return false;
    }

    /// <summary>
    /// The attribute tells the compiler that _testedDataset is not null after a true result, so
    /// callers can use it without further checks.
    /// </summary>
    [MemberNotNullWhen(true, nameof(_testedDataset))]
    bool HasDataset()
    {
        if (_testedDataset is not null) return true;
        Log.Warning(Prefix + "Create BinarySerializerTestedDataset first!");
        return false;
    }

    /// <summary>
    /// T is inferred from the fallback, so callers choose the type to load by the value they pass.
    /// </summary>
    void Show<T>(string key, T fallback) => Detail($"{key}: {BinarySerializer.Load(saveFileName, key, fallback)}");

    /// <summary>
    /// Used after both setting and loading, so the two logs have the same lines in the same order
    /// and can be compared directly.
    /// </summary>
    static void Describe(BinarySerializerTestedDataset data)
    {
        Detail($"IntValue: {data.IntValue}");
        Detail($"FloatValue: {data.FloatValue}");
        Detail($"StringValue: {data.StringValue}");
        Detail($"BoolValue: {data.BoolValue}");
        Detail($"StringDateTimeDict Count: {data.StringDateTimeDict?.Count}");
    }

    /// <summary>
    /// Gives "[1, 2, 3, 4, 5]" for the sample list, and "[]" for an empty one.
    /// </summary>
    static string Joined<T>(IEnumerable<T> values) => $"[{string.Join(", ", values)}]";
    internal static void Say(string text) => Log.Info(Prefix + text);
    /// <summary>
    /// Indented and without the prefix, so that details stand out as belonging to the Say line
    /// before them.
    /// </summary>
    internal static void Detail(string text) => Log.Info("  " + text);
}
