using System.Text.Json;

namespace Backend;

/// <summary>
/// Players can only mark letters as read. Only one session can do so, because the game then grants the letter's rewards. The same session
/// can repeat the call, in case the first response was lost.
/// </summary>
internal static class MailRule
{
    private const string _isRead = "IsRead", _readBy = "ReadBy";

    public static string MarkRead(string stored, string json, string reader)
    {
        using var letters = DocumentJson.Parse(stored);
        using var changes = DocumentJson.Parse(json);
        return DocumentJson.Merge(stored, Marks(letters.RootElement, changes.RootElement, reader), deep: true);
    }

    private static JsonElement Marks(JsonElement letters, JsonElement changes, string reader)
    {
        var marks = new Dictionary<string, object?>();
        foreach (var change in changes.EnumerateObject())
        {
            if (!Is(change.Value, _isRead, true)) throw new BackendException(Refusal.Malformed, "A letter can only be marked as read.");
            if (!letters.TryGetProperty(change.Name, out var letter) || letter.ValueKind != JsonValueKind.Object)
                throw new BackendException(Refusal.Missing, "There is no such letter.");
            if (Is(letter, _isRead, true) && !(letter.TryGetProperty(_readBy, out var readBy) && readBy.ValueEquals(reader)))
                throw new BackendException(Refusal.Conflict, "This letter was read on another computer.");
            marks[change.Name] = new Dictionary<string, object?> { [_isRead] = true, [_readBy] = reader };
        }
        using var document = DocumentJson.Parse(DocumentJson.Write(marks));
        return document.RootElement.Clone();
    }

    private static bool Is(JsonElement map, string name, bool value) =>
        map.ValueKind == JsonValueKind.Object && map.TryGetProperty(name, out var field)
            && field.ValueKind == (value ? JsonValueKind.True : JsonValueKind.False);
}
