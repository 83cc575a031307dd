using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Norvane;

/// <summary>A value that can be written as JSON and read from it.</summary>
public interface IJSONNodeSerializable
{
    JsonNode GetJson();
    void ReadJson(JsonNode? jsonNode);
}

/// <summary>Reads JSON tolerantly: numbers may be strings, and missing or invalid values are zero.</summary>
static class LenientJson
{
    public static double AsDouble(this JsonNode? node) =>
        node is JsonValue && double.TryParse(node.ToString(), NumberStyles.Float, CultureInfo.InvariantCulture, out var number)
            ? number : 0;

    public static float AsFloat(this JsonNode? node) => (float)node.AsDouble();
    /// <summary>Truncates the fraction.</summary>
    public static int AsInt(this JsonNode? node) => (int)node.AsDouble();
    public static bool AsBool(this JsonNode? node) => node is JsonValue && bool.TryParse(node.ToString(), out var flag) && flag;
    public static bool Is(this JsonNode? node, JsonValueKind kind) => node is not null && node.GetValueKind() == kind;

    /// <summary>Returns a member of an object; null if it is missing or the node is not an object.</summary>
    public static JsonNode? Member(this JsonNode? node, string name) => (node as JsonObject)?[name];

    /// <summary>Returns the numbers of an object or a list, such as {"x": 1, "y": 2} or [1, 2].</summary>
    public static double[] Numbers(this JsonNode? node, params ReadOnlySpan<string> names)
    {
        var numbers = new double[names.Length];
        for (var i = 0; i < names.Length; i++)
            numbers[i] = (node is JsonArray list ? i < list.Count ? list[i] : null : node.Member(names[i])).AsDouble();
        return numbers;
    }
}
