/*
 * Defines a pair of floats and a pair of whole numbers that convert implicitly to and from the
 * vector types, and can be read from JSON or content files. Both can pick a random value between
 * their ends or interpolate from x to y.
 */
using System.Text.Json.Nodes;

namespace Norvane;

/// <summary>Two numbers, usually the ends of a range. Content files write <c>[1, 3]</c>.</summary>
public record struct JSONReadyVector2(float x, float y) : IContentValue<JSONReadyVector2>
{
    /// <summary>
    /// Declared as fields, these take the place of the properties that a positional record would
    /// generate. They still take part in its equality.
    /// </summary>
    public float x = x, y = y;

    public JSONReadyVector2(Vector2 vector) : this(vector.X, vector.Y) { }
    /// <summary>
    /// Reads only an object; a missing or invalid member becomes 0.
    /// </summary>
    public JSONReadyVector2(JsonNode? node) : this(node.Member("x").AsFloat(), node.Member("y").AsFloat()) { }

    public readonly Vector2 ToVector2() => new(x, y);
    public readonly JsonObject GetJson() => new() { ["x"] = x, ["y"] = y };
    /// <summary>Returns a random number between the two, inclusive.</summary>
    public readonly float GetRandomValue() => x == 0 && y == 0 ? 0 : Chance.Range(x, y);
    public readonly float Lerp(float t) => x + Math.Clamp(t, 0, 1) * (y - x);

    public static implicit operator Vector2(JSONReadyVector2 pair) => pair.ToVector2();
    public static implicit operator JSONReadyVector2(Vector2 vector) => new(vector);

    static JSONReadyVector2 IContentValue<JSONReadyVector2>.Read(ContentNode node) =>
        node.AsNumbers(2, 2) is var numbers ? new(numbers[0], numbers[1]) : default;
}

/// <summary>For whole numbers.</summary>
public record struct JSONReadyVector2Int(int x, int y) : IContentValue<JSONReadyVector2Int>
{
    public int x = x, y = y;

    public JSONReadyVector2Int(Vector2Int vector) : this(vector.X, vector.Y) { }
    public JSONReadyVector2Int(JsonNode? node) : this(node.Member("x").AsInt(), node.Member("y").AsInt()) { }

    public readonly Vector2Int ToVector2Int() => new(x, y);
    public readonly JsonObject GetJson() => new() { ["x"] = x, ["y"] = y };
    /// <summary>
    /// The upper end is passed as y + 1: the pair 1 and 3 calls Range(1, 4). The pair 0 and 0
    /// returns 0 without drawing a number.
    /// </summary>
    public readonly int GetRandomValue() => x == 0 && y == 0 ? 0 : Chance.Range(x, y + 1);
    /// <summary>
    /// Rounds halves to the even number: halfway from 0 to 5 is 2.5 and gives 2, halfway from 1 to
    /// 6 is 3.5 and gives 4.
    /// </summary>
    public readonly int Lerp(float t) => (int)MathF.Round(x + Math.Clamp(t, 0, 1) * (y - x));

    public static implicit operator Vector2Int(JSONReadyVector2Int pair) => pair.ToVector2Int();
    public static implicit operator JSONReadyVector2Int(Vector2Int vector) => new(vector);

    static JSONReadyVector2Int IContentValue<JSONReadyVector2Int>.Read(ContentNode node) =>
        node.AsList() is [var x, var y] ? new(x.AsNumber<int>(), y.AsNumber<int>()) : throw node.Wrong("Expected 2 numbers.");
}

public static class JSONReadyExtension
{
    public static JSONReadyVector2 ToJSONReady(this Vector2 vector) => new(vector);
    public static JSONReadyVector2Int ToJSONReady(this Vector2Int vector) => new(vector);
}
