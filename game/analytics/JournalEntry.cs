using System.Text.Json;

namespace Blastrix;

/// <summary>A line of the journal, as people read it. What is not known is null.</summary>
/// <param name="Event">Without the number at its end, which is the value.</param>
public sealed record JournalEntry(DateTime Time, string Kind, string Event, string? Value, int? Level, long? Coins, double? Seconds)
{
    /// <summary>Returns null if the line is broken, for instance because the computer was switched off.</summary>
    public static JournalEntry? Parse(string line)
    {
        try
        {
            using var json = JsonDocument.Parse(line);
            var entry = json.RootElement;
            var name = entry.GetProperty("event").GetString()!;
            var end = name.LastIndexOf(':');
            var value = long.TryParse(name[(end + 1)..], out var number) ? number.ToString() : null;
            return new(entry.GetProperty("time").GetDateTime(), entry.GetProperty("kind").GetString()!,
                value is null || end < 0 ? name : name[..end], value ?? AmountIn(entry),
                Find(entry, "level")?.GetInt32(), Find(entry, "coins")?.GetInt64(), Find(entry, "seconds")?.GetDouble());
        }
        catch (Exception error) when (error is JsonException or KeyNotFoundException or InvalidOperationException or FormatException)
        {
            return null;
        }
    }

    /// <summary>The first number among the details, such as a price.</summary>
    static string? AmountIn(JsonElement entry) =>
        Find(entry, "details") is { } details
            && details.EnumerateObject()
            .FirstOrDefault(detail => detail.Value.ValueKind == JsonValueKind.Number) is { Value.ValueKind: JsonValueKind.Number } amount
            ? amount.Value.GetRawText() : null;

    static JsonElement? Find(JsonElement entry, string name) => entry.TryGetProperty(name, out var value) ? value : null;
}
