/*
 * Turns a JSON text into a node, which the derived class reads member by member with the TryRead
 * methods. These share one Read, which logs a problem and returns the caller's default value, so
 * one bad member does not stop the others.
 */
using System.Text.Json.Nodes;

namespace Norvane;

/// <summary>Base class for data sets that parse their own JSON.</summary>
public abstract class DS_RemoteConfigTargetBase : DataSet
{
    public abstract string ConfigKey { get; }

    public void ReadJson(string? json)
    {
        if (string.IsNullOrEmpty(json))
        {
            Log.Error("JSON string is null or empty.");
            return;
        }
        // The override runs inside the try as well: if it throws, the error is logged here and the
        // values it has already set remain. The text "null" parses to a null node, so overrides
        // must accept null.
        try { ReadJson(JsonNode.Parse(json)); }
        catch (Exception error) { Log.Error("Failed to parse JSON: " + error.Message); }
    }

    public abstract void ReadJson(JsonNode? node);

    /// <summary>
    /// The default value is for a missing member. One that is present but not a number, such as
    /// "abc", gives 0.
    /// </summary>
    protected static float TryRead(JsonNode? node, string key, float defaultValue) => Read(node, key, defaultValue, LenientJson.AsFloat);
    protected static int TryRead(JsonNode? node, string key, int defaultValue) => Read(node, key, defaultValue, LenientJson.AsInt);

    protected static JSONReadyVector2 TryRead(JsonNode? node, string key, JSONReadyVector2 defaultValue) =>
        Read(node, key, defaultValue, found => found.Numbers("x", "y") is var pair ? new((float)pair[0], (float)pair[1]) : default);

    /// <summary>
    /// Accepts an object or a list and cuts off fractions: [1, 2.9] gives 1 and 2, and [4] gives 4
    /// and 0.
    /// </summary>
    protected static JSONReadyVector2Int TryRead(JsonNode? node, string key, JSONReadyVector2Int defaultValue) =>
        Read(node, key, defaultValue, found => found.Numbers("x", "y") is var pair ? new((int)pair[0], (int)pair[1]) : default);

    protected static T TryRead<T>(JsonNode? node, string key, T defaultValue) where T : IJSONNodeSerializable, new() =>
        Read(node, key, defaultValue, RemoteConfigUtility.ConvertToJSONNode<T>);

    static T Read<T>(JsonNode? node, string key, T defaultValue, Func<JsonNode?, T> read)
    {
        if (node.Member(key) is not { } found)
        {
            Log.Warning($"Key {key} not found in JSON. Using default value.");
            return defaultValue;
        }
        try { return read(found); }
        catch (Exception error)
        {
            Log.Error($"Failed to parse {key}: {error.Message}");
            return defaultValue;
        }
    }
}
