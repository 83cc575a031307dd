using System.Text.Json;
using System.Text.Json.Nodes;

namespace Norvane;

/// <summary>Finds a field's value by its remote name, in the document or in the object at the nested keys.</summary>
public class SimpleRemoteConfigFetchOperator : IRemoteDataFetchOperator
{
    public SimpleRemoteConfigFetchOperator() { }
    public SimpleRemoteConfigFetchOperator(IEnumerable<string> nestedKey) => NestedKey = nestedKey;
    public SimpleRemoteConfigFetchOperator(string nestedKey) => NestedKey = [nestedKey];

    public IEnumerable<string>? NestedKey { get; set; }

    public object? FetchFieldData(Type type, string attributeName, object? defaultValue, JsonNode remoteData)
    {
        // Missing values are normal, because operators only set those that should be different.
        var node = remoteData;
        foreach (var key in NestedKey ?? [])
        {
            if (node.Member(key) is { } child) node = child;
            else return Keep("Remote data does not contain nested key " + key);
        }
        if (node.Member(attributeName) is not { } found)
            return Keep($"Remote data does not contain {(NestedKey is null ? "key" : "attribute name")} {attributeName}");
        if (TryConvert(type, found, defaultValue, out var value)) return value;
        Log.Error("Type not supported: " + type.FullName);
        return defaultValue;

        object? Keep(string reason)
        {
            Log.Info(reason);
            return defaultValue;
        }
    }

    internal static bool TryConvert(Type type, JsonNode node, object? current, out object? value)
    {
        if (current is IJSONNodeSerializable own)
        {
            own.ReadJson(node);
            value = own;
            return true;
        }
        value = node.GetValueKind() switch
        {
            JsonValueKind.Number => type == typeof(int) ? node.AsInt() : type == typeof(float) ? node.AsFloat() : null,
            JsonValueKind.String => type == typeof(string) ? node.ToString() : null,
            JsonValueKind.True or JsonValueKind.False => type == typeof(bool) ? node.AsBool() : null,
            _ => ConvertGroup(type, node),
        };
        return value is not null;
    }

    static object? ConvertGroup(Type type, JsonNode node)
    {
        if (type == typeof(AnimationCurve)) return node is JsonObject ? RemoteConfigUtility.ConvertFromJSONNode(node) : null;
        if (type == typeof(Color))
        {
            var color = node.Numbers("r", "g", "b", "a");
            return new Color((float)color[0], (float)color[1], (float)color[2],
                node is JsonObject && node.Member("a") is null ? 1 : (float)color[3]);
        }
        var numbers = node.Numbers("x", "y", "z", "w");
        var (x, y, z, w) = ((float)numbers[0], (float)numbers[1], (float)numbers[2], (float)numbers[3]);
        return type == typeof(Vector2) ? new Vector2(x, y)
            : type == typeof(Vector2Int) ? new Vector2Int((int)numbers[0], (int)numbers[1])
            : type == typeof(JSONReadyVector2) ? new JSONReadyVector2(x, y)
            : type == typeof(JSONReadyVector2Int) ? new JSONReadyVector2Int((int)numbers[0], (int)numbers[1])
            : type == typeof(Vector3) ? new Vector3(x, y, z)
            : type == typeof(Vector4) ? new Vector4(x, y, z, w)
            : null;
    }
}
