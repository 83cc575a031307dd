/*
 * Writes single values, curves, lists and whole configuration objects as JSON, and reads curves,
 * lists and serializable objects back. For an object, the marked fields come from
 * RemoteConfigFields, and TryConvertToJSONNode picks the conversion by the type of each value.
 * Vectors, colours and curve keys go through ObjectOf and ConvertFloat, which produce the strings.
 * Reading relies on LenientJson, which accepts numbers as strings, so both forms can be read back.
 */
using System.Globalization;
using System.Text.Json.Nodes;

namespace Norvane;

/// <summary>
/// Converts values to the format of remote values. Numbers inside vectors, colours and curves are strings with at most four decimals, so
/// that they are easy to edit.
/// </summary>
public static class RemoteConfigUtility
{
    const int MaxDecimals = 4;

    /// <summary>
    /// Throws if the text is not valid JSON, and returns null for the text "null".
    /// </summary>
    public static JsonNode? ConvertToJSONNode(string json) => JsonNode.Parse(json);
    /// <summary>
    /// A single float stays a JSON number with all its decimals; only ConvertFloat shortens.
    /// </summary>
    public static JsonNode ConvertToJSONNode(float value) => JsonValue.Create(value);
    public static JsonNode ConvertToJSONNode(int value) => JsonValue.Create(value);
    public static JsonNode ConvertToJSONNode(bool value) => JsonValue.Create(value);
    public static JsonNode ConvertToJSONNode(IJSONNodeSerializable value) => value.GetJson();
    public static JsonNode ConvertToJSONNode(Vector2 value) => ObjectOf(("x", value.X), ("y", value.Y));
    /// <summary>
    /// The whole numbers pass through float and ConvertFloat, which keeps seven significant digits.
    /// </summary>
    public static JsonNode ConvertToJSONNode(Vector2Int value) => ObjectOf(("x", value.X), ("y", value.Y));
    public static JsonNode ConvertToJSONNode(Vector3 value) => ObjectOf(("x", value.X), ("y", value.Y), ("z", value.Z));
    public static JsonNode ConvertToJSONNode(Color value) => ObjectOf(("r", value.R), ("g", value.G), ("b", value.B), ("a", value.A));

    /// <summary>
    /// ConvertFromJSONNode reads the same member names, so a name must be changed in both. The
    /// enums are written as their numbers, so renumbering their members would change the meaning of
    /// stored curves.
    /// </summary>
    public static JsonNode ConvertToJSONNode(AnimationCurve value)
    {
        var keys =
            value.Keys.Select(JsonNode? (key) => ObjectOf(("t", key.Time), ("v", key.Value), ("iT", key.InTangent), ("oT", key.OutTangent),
                ("wM", (int)key.Weighted), ("iW", key.InWeight), ("oW", key.OutWeight)));
        return new JsonObject { ["keys"] = new JsonArray([.. keys]), ["preW"] = $"{(int)value.Before}", ["postW"] = $"{(int)value.After}" };
    }

    /// <summary>Only writes the points. The curve is read back without tangents.</summary>
    public static JsonNode ConvertToJSONNodeMinimized(AnimationCurve value) =>
        new JsonObject { ["keys"] = new JsonArray([.. value.Keys.Select(JsonNode? (key) => ObjectOf(("t", key.Time), ("v", key.Value)))]) };

    /// <summary>Writes the fields that remote values can set, and skips those of other types.</summary>
    public static JsonObject ConvertToJSONNode<T>(T configData) where T : notnull
    {
        var members = new JsonObject();
        // Looks at T, not at the class of the object: if a derived object is passed as its base
        // type, fields declared in the derived class are not written.
        foreach (var (field, name) in RemoteConfigFields.Of(typeof(T)))
            if (TryConvertToJSONNode(field.GetValue(configData), out var node))
            {
                // If two fields have the same remote name, the later one replaces the earlier.
                members[name] = node;
                Log.Info($"Converted field {field.Name} to JSONNode");
            }
            else Log.Error($"Failed to convert field {field.Name} to JSONNode");
        return members;
    }

    public static bool TryConvertToJSONNode<T>(T value, [NotNullWhen(true)] out JsonNode? node)
    {
        // The pairs need their own cases because they do not implement IJSONNodeSerializable. An
        // object that does implement it is written by its own GetJson, even if it is also a list.
        // Null and other types, such as a string or a list of int, give null and so the result
        // false.
        node = value switch
        {
            float number => ConvertToJSONNode(number),
            int number => ConvertToJSONNode(number),
            bool flag => ConvertToJSONNode(flag),
            Vector2 vector => ConvertToJSONNode(vector),
            JSONReadyVector2 pair => ConvertToJSONNode(pair.ToVector2()),
            Vector2Int vector => ConvertToJSONNode(vector),
            JSONReadyVector2Int pair => ConvertToJSONNode(pair.ToVector2Int()),
            Vector3 vector => ConvertToJSONNode(vector),
            Color color => ConvertToJSONNode(color),
            AnimationCurve curve => ConvertToJSONNode(curve),
            IJSONNodeSerializable own => own.GetJson(),
            IEnumerable<IJSONNodeSerializable> list => RemoteConfigListUtility.ConvertToJSONNode(list),
            _ => null,
        };
        return node is not null;
    }

    /// <summary>Reads a value from its node.</summary>
    public static T ConvertToJSONNode<T>(JsonNode? node) where T : IJSONNodeSerializable, new()
    {
        var value = new T();
        value.ReadJson(node);
        return value;
    }

    /// <summary>Reads a curve. Missing numbers are zero.</summary>
    public static AnimationCurve ConvertFromJSONNode(JsonNode? node)
    {
        // Accepts the wrap modes as strings or numbers; a missing one becomes the mode with the
        // number 0.
        var curve = new AnimationCurve { Before = (WrapMode)node.Member("preW").AsInt(), After = (WrapMode)node.Member("postW").AsInt() };
        // Without a list of keys, the curve stays empty. Keys from the minimized form have only t
        // and v, so their tangents and weights become 0.
        foreach (var key in node.Member("keys") as JsonArray ?? [])
            curve.AddKey(
                new Keyframe(key.Member("t").AsFloat(), key.Member("v").AsFloat(), key.Member("iT").AsFloat(), key.Member("oT").AsFloat())
                {
                    Weighted = (WeightedSides)key.Member("wM").AsInt(), InWeight = key.Member("iW").AsFloat(),
                    OutWeight = key.Member("oW").AsFloat(),
                });
        return curve;
    }

    /// <summary>Formats a number without an exponent. Truncates after four decimals.</summary>
    public static string ConvertFloat(float value)
    {
        var text = value.ToString("G7", CultureInfo.InvariantCulture);
        // Very small and very large numbers get an exponent from G7, which the truncation below
        // would cut wrongly. 0.00001 is first "1E-05", then "0.00001", and ends as "0.0000".
        if (text.Contains('E'))
            text = double.Parse(text, CultureInfo.InvariantCulture).ToString("0.##############", CultureInfo.InvariantCulture);
        // The length to keep: for "1.23456" the point is at 1, so end is 6 and the result
        // "1.2345", cut and not rounded. Without a point, IndexOf gives -1 and end equals
        // MaxDecimals, which marks a whole number that must not be cut.
        var end = text.IndexOf('.') + 1 + MaxDecimals;
        if (end == MaxDecimals || text.Length <= end) return text;
        Log.Warning(string.Create(CultureInfo.InvariantCulture, $"Float value {value} has more than 4 decimal places. Truncating."));
        return text[..end];
    }

    static JsonObject ObjectOf(params ReadOnlySpan<(string Name, float Value)> members)
    {
        var node = new JsonObject();
        foreach (var (name, value) in members) node[name] = ConvertFloat(value);
        return node;
    }
}

/// <summary>
/// Converts lists element by element. An unreadable element does not shorten the list: it becomes
/// 0, false or an empty string, so positions are kept.
/// </summary>
public static class RemoteConfigListUtility
{
    public static JsonArray ConvertToJSONNode(IEnumerable<IJSONNodeSerializable> values) => [.. values.Select(value => value.GetJson())];
    public static JsonArray ConvertToJSONNode(IEnumerable<int> values) => [.. values.Select(value => JsonValue.Create(value))];
    /// <summary>
    /// Writes strings, like the numbers in vectors, while the int overload writes JSON numbers.
    /// </summary>
    public static JsonArray ConvertToJSONNode(IEnumerable<float> values) =>
        [.. values.Select(value => JsonValue.Create(RemoteConfigUtility.ConvertFloat(value)))];

    public static List<T> ConvertFromJSONNodeEnumerable<T>(JsonNode? node) where T : IJSONNodeSerializable, new() =>
        Read(node, RemoteConfigUtility.ConvertToJSONNode<T>);
    public static List<float> ConvertFromJSONNodeEnumerableFloat(JsonNode? node) => Read(node, LenientJson.AsFloat);
    public static List<int> ConvertFromJSONNodeEnumerableInt(JsonNode? node) => Read(node, LenientJson.AsInt);
    public static List<string> ConvertFromJSONNodeEnumerableString(JsonNode? node) => Read(node, element => element?.ToString() ?? "");
    public static List<bool> ConvertFromJSONNodeEnumerableBool(JsonNode? node) => Read(node, LenientJson.AsBool);

    // Anything that is not a list is read as an empty one.
    static List<T> Read<T>(JsonNode? node, Func<JsonNode?, T> read) => [.. (node as JsonArray ?? []).Select(read)];
}
