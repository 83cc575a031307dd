using System.Collections;
using System.Globalization;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Backend;

/// <summary>
/// Merges documents, which are stored and sent as JSON text, and converts them to dictionaries for the game. Integers become long, other
/// numbers double, arrays List and objects Dictionary.
/// </summary>
public static class DocumentJson
{
    public const string Empty = "{}";

    // With duplicate names, two readers could read different values.
    private static readonly JsonDocumentOptions _strict = new() { AllowDuplicateProperties = false };
    private static readonly JsonWriterOptions _compact = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    public static string Write(IEnumerable<KeyValuePair<string, object?>> fields) => Write(writer =>
    {
        writer.WriteStartObject();
        foreach (var (name, value) in fields)
        {
            writer.WritePropertyName(name);
            WriteValue(writer, value);
        }
        writer.WriteEndObject();
    });

    private static void WriteValue(Utf8JsonWriter writer, object? value)
    {
        switch (value)
        {
            case null: writer.WriteNullValue(); break;
            case bool flag: writer.WriteBooleanValue(flag); break;
            case string text: writer.WriteStringValue(text); break;
            case float number: WriteFraction(writer, number, number.ToString("R", CultureInfo.InvariantCulture)); break;
            case double number: WriteFraction(writer, number, number.ToString("R", CultureInfo.InvariantCulture)); break;
            case DateTime time: writer.WriteStringValue(time.ToString("O", CultureInfo.InvariantCulture)); break;
            case sbyte or byte or short or ushort or int or uint or long: writer.WriteNumberValue(Convert.ToInt64(value)); break;
            case IDictionary map:
                writer.WriteStartObject();
                foreach (DictionaryEntry entry in map)
                {
                    writer.WritePropertyName(Convert.ToString(entry.Key, CultureInfo.InvariantCulture)!);
                    WriteValue(writer, entry.Value);
                }
                writer.WriteEndObject();
                break;
            case IEnumerable list:
                writer.WriteStartArray();
                foreach (var item in list) WriteValue(writer, item);
                writer.WriteEndArray();
                break;
            default: throw new ArgumentException($"A document cannot hold a value of the type {value.GetType().Name}.");
        }
    }

    // Keep the decimal point in 1.0, or it would be read as an integer.
    private static void WriteFraction(Utf8JsonWriter writer, double number, string text)
    {
        if (!double.IsFinite(number)) writer.WriteStringValue(text);
        else writer.WriteRawValue(text.AsSpan().ContainsAny('.', 'E') ? text : text + ".0");
    }

    public static Dictionary<string, object?> Read(string json)
    {
        using var document = Parse(json);
        return Guard(() => ReadMap(document.RootElement));
    }

    private static Dictionary<string, object?> ReadMap(JsonElement map)
    {
        var fields = new Dictionary<string, object?>();
        foreach (var field in map.EnumerateObject()) fields[field.Name] = ReadValue(field.Value);
        return fields;
    }

    private static object? ReadValue(JsonElement value) => value.ValueKind switch
    {
        JsonValueKind.Object => ReadMap(value),
        JsonValueKind.Array => value.EnumerateArray().Select(ReadValue).ToList(),
        JsonValueKind.String => value.GetString(),
        JsonValueKind.Number when value.TryGetInt64(out var whole) => whole,
        JsonValueKind.Number => value.GetDouble(),
        JsonValueKind.True => true,
        JsonValueKind.False => false,
        _ => null,
    };

    /// <summary>Returns the stored document with the changed fields. With "deep", nested objects are merged too.</summary>
    internal static string Merge(string stored, JsonElement changes, bool deep)
    {
        using var document = Parse(stored);
        return Guard(() => Write(writer => WriteMerged(writer, document.RootElement, changes, deep)));
    }

    private static void WriteMerged(Utf8JsonWriter writer, JsonElement stored, JsonElement changes, bool deep)
    {
        var changed = changes.EnumerateObject().ToDictionary(field => field.Name, field => field.Value);
        writer.WriteStartObject();
        foreach (var field in stored.EnumerateObject())
        {
            writer.WritePropertyName(field.Name);
            if (!changed.Remove(field.Name, out var value)) field.Value.WriteTo(writer);
            else if (deep && value.ValueKind == JsonValueKind.Object && field.Value.ValueKind == JsonValueKind.Object)
                WriteMerged(writer, field.Value, value, deep);
            else value.WriteTo(writer);
        }
        foreach (var (name, value) in changed)
        {
            writer.WritePropertyName(name);
            value.WriteTo(writer);
        }
        writer.WriteEndObject();
    }

    internal static string Write(Action<Utf8JsonWriter> write)
    {
        using var stream = new MemoryStream();
        using (var writer = new Utf8JsonWriter(stream, _compact)) write(writer);
        return Encoding.UTF8.GetString(stream.GetBuffer(), 0, (int)stream.Length);
    }

    /// <summary>Parses an object. Refuses anything else as malformed.</summary>
    internal static JsonDocument Parse(string json)
    {
        try
        {
            var document = JsonDocument.Parse(json, _strict);
            if (document.RootElement.ValueKind == JsonValueKind.Object) return document;
            document.Dispose();
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException) // the latter for half a surrogate pair in a name
        {
        }
        throw Malformed();
    }

    // Half a surrogate pair is valid JSON but not a valid string.
    private static T Guard<T>(Func<T> work)
    {
        try
        {
            return work();
        }
        catch (InvalidOperationException)
        {
            throw Malformed();
        }
    }

    private static BackendException Malformed() => new(Refusal.Malformed, "This is not a JSON object.");
}
