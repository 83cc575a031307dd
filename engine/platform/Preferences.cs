using System.Text.Json;

namespace Engine;

/// <summary>
/// Integers and strings by name that belong to this computer instead of a saved game. Each change is written to the file before the call
/// returns.
/// </summary>
public static class Preferences
{
    static readonly Dictionary<string, object> _values = [];
    static string? _readFrom;

    static Preferences() => Statics.OnReset(() =>
    {
        _values.Clear();
        _readFrom = null;
    });

    static string FilePath => Path.Combine(Folders.Persistent, "preferences.json");

    public static bool Has(string name) => Values.ContainsKey(name);
    public static int GetNumber(string name, int otherwise = 0) =>
        Values.TryGetValue(name, out var value) && value is int number ? number : otherwise;
    public static string GetText(string name, string otherwise = "") =>
        Values.TryGetValue(name, out var value) && value is string text ? text : otherwise;
    public static void Set(string name, int value) => Put(name, value);
    public static void Set(string name, string value) => Put(name, value);

    public static void Remove(string name)
    {
        if (Values.Remove(name)) Write();
    }

    static void Put(string name, object value)
    {
        if (Values.TryGetValue(name, out var old) && old.Equals(value)) return;
        _values[name] = value;
        Write();
    }

    static Dictionary<string, object> Values
    {
        get
        {
            if (_readFrom == FilePath) return _values;
            _readFrom = FilePath;
            _values.Clear();
            if (File.Exists(FilePath)) Read();
            return _values;
        }
    }

    static void Read()
    {
        try
        {
            using var file = JsonDocument.Parse(File.ReadAllBytes(FilePath));
            foreach (var entry in file.RootElement.EnumerateObject())
                if (entry.Value.ValueKind == JsonValueKind.String) _values[entry.Name] = entry.Value.GetString()!;
                else if (entry.Value.TryGetInt32(out var number)) _values[entry.Name] = number;
        }
        catch (Exception error) when (error is JsonException or IOException or UnauthorizedAccessException or InvalidOperationException)
        {
            Log.Warning($"The preferences cannot be read and are reset: {error.Message}");
            try { File.Copy(FilePath, FilePath + ".broken", overwrite: true); }
            catch (IOException) { }
        }
    }

    // Write a new file and then replace the old one, so that a crash cannot leave an incomplete file.
    static void Write()
    {
        try
        {
            Directory.CreateDirectory(Folders.Persistent);
            using (var file = File.Create(FilePath + ".tmp"))
            {
                using (var writer = new Utf8JsonWriter(file, new() { Indented = true }))
                {
                    writer.WriteStartObject();
                    foreach (var (name, value) in _values)
                        if (value is int number) writer.WriteNumber(name, number);
                        else writer.WriteString(name, (string)value);
                    writer.WriteEndObject();
                }
                file.Flush(flushToDisk: true);
            }
            File.Move(FilePath + ".tmp", FilePath, overwrite: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The preferences cannot be written: {error.Message}");
        }
    }
}
