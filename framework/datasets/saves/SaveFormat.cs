using System.Buffers.Text;
using System.Text;
using System.Text.Json;

namespace Norvane;

/// <summary>The first line of a save file.</summary>
/// <param name="Version">Determines which migrations the file still needs; see <see cref="SaveMigrations"/>.</param>
/// <param name="Files">Only in the main file: the checksums of the other files of the save. See <see cref="SaveRoster"/>.</param>
/// <param name="After">Only in the main file: the checksum of the previous main file.</param>
sealed record SaveHead(int Version, IReadOnlyDictionary<string, string>? Files = null, string? After = null);

/// <summary>
/// The format of a save file: one JSON object with one entry per line. The first line contains the header. Every entry and the whole file
/// end with a checksum, so undamaged entries of a damaged file can still be read.
/// </summary>
public static class SaveFormat
{
    const int SealLength = 20; // , "sum": "5f2c01ab"}
    /// <summary>The length of the file's checksum, plus anything that other tools may have added after it.</summary>
    internal const int LongestEnd = 64;

    static readonly byte[] _entriesHead = [.. "\"entries\": {\n"u8], _comma = [.. ",\n"u8], _foot = [.. "\n}"u8];

    static ReadOnlySpan<byte> VersionHead => "{\"version\": "u8;
    static ReadOnlySpan<byte> SealHead => ", \"sum\": \""u8;
    static ReadOnlySpan<byte> SealFoot => "\"}"u8;

    public static SavedEntry EntryOf(string key, string type, object? value) => SaveJson.Write(value, json => Entry(key, type, json));

    public static SavedEntry Entry(string key, string type, ReadOnlySpan<byte> json)
    {
        var start =
            Encoding.UTF8.GetBytes($"\"{JsonEncodedText.Encode(key)}\": {{\"type\": \"{JsonEncodedText.Encode(type)}\", \"value\": ");
        var line = new byte[start.Length + json.Length + SealLength];
        start.CopyTo(line, 0);
        json.CopyTo(line.AsSpan(start.Length));
        Seal(line);
        return new(key, type, line.AsMemory(start.Length, json.Length), line);
    }

    /// <summary>
    /// Returns the file in parts. The lines are already in memory, and joining them would create megabytes of garbage every few seconds.
    /// </summary>
    internal static List<ReadOnlyMemory<byte>> Compose(SaveHead head, IEnumerable<SavedEntry> entries)
    {
        List<ReadOnlyMemory<byte>> parts = [TextOf(head), _entriesHead];
        foreach (var entry in entries)
        {
            if (parts.Count > 2) parts.Add(_comma);
            parts.Add(entry.Line);
        }
        parts.Add(_foot);

        var sum = new Checksum();
        foreach (var part in parts) sum.Add(part.Span);
        var seal = new byte[SealLength];
        WriteSeal(seal, sum.Value);
        parts.Add(seal);
        return parts;
    }

    static byte[] TextOf(SaveHead head)
    {
        var text = new StringBuilder($"{{\"version\": {head.Version}, ");
        if (head.After is not null) text.Append($"\"after\": \"{head.After}\", ");
        if (head.Files is { } files)
            text.Append("\"files\": {").AppendJoin(", ", files.Select(file => $"\"{JsonEncodedText.Encode(file.Key)}\": \"{file.Value}\""))
                .Append("}, ");
        return Encoding.UTF8.GetBytes(text.ToString());
    }

    /// <summary>Returns null if the text does not start like a save file.</summary>
    internal static SaveHead? ReadHead(ReadOnlySpan<byte> file)
    {
        if (file.StartsWith(Encoding.UTF8.Preamble)) file = file[Encoding.UTF8.Preamble.Length..];
        var line = file[..Math.Max(0, file.IndexOf((byte)'\n'))];
        try
        {
            using var head = JsonDocument.Parse((byte[])[.. line, .. "}}"u8]);
            var version = head.RootElement.GetProperty("version").GetInt32();
            var after = head.RootElement.TryGetProperty("after", out var sum) ? sum.GetString() : null;
            var files = head.RootElement.TryGetProperty("files", out var sums)
                // A save can come from an untrusted source, so refuse names that lead out of the folder.
                ? sums.EnumerateObject().Where(file => file.Name == Path.GetFileName(file.Name)).ToDictionary(file => file.Name,
                file => file.Value.GetString() ?? "")
                : null;
            return new(version, files, after);
        }
        catch (Exception error)
            when (error is JsonException or InvalidOperationException or KeyNotFoundException or FormatException or ArgumentException)
        {
            return null;
        }
    }

    /// <summary>Only needs the beginning of a file. Returns null if it does not start like a save file.</summary>
    internal static int? VersionIn(ReadOnlySpan<byte> start)
    {
        var at = start.IndexOf(VersionHead);
        return at >= 0 && Utf8Parser.TryParse(start[(at + VersionHead.Length)..], out int version, out _) ? version : null;
    }

    /// <summary>Returns the checksum at the end of the file, without verifying it. Returns null if there is none.</summary>
    internal static string? SumIn(ReadOnlySpan<byte> file)
    {
        var end = file[Math.Max(0, file.Length - LongestEnd)..].TrimEnd("\r\n"u8);
        if (end.Length < SealLength) return null;
        var seal = end[^SealLength..];
        return seal.StartsWith(SealHead) && seal.EndsWith(SealFoot) ? Encoding.ASCII.GetString(seal.Slice(SealHead.Length, 8)) : null;
    }

    /// <summary>Adds every valid entry whose key is not in the dictionary yet. Returns true if the whole file is valid.</summary>
    public static bool Read(ReadOnlyMemory<byte> file, OrderedDictionary<string, SavedEntry> entries)
    {
        file = AsWritten(file);
        for (var rest = file; !rest.IsEmpty;)
        {
            var end = rest.Span.IndexOf((byte)'\n');
            var line = end < 0 ? rest : rest[..end];
            rest = end < 0 ? default : rest[(end + 1)..];
            if (line.Span.EndsWith(","u8)) line = line[..^1];
            if (IsSealed(line.Span) && Parse(line) is { } entry) entries.TryAdd(entry.Key, entry);
        }
        return IsSealed(file.Span);
    }

    /// <summary>Returns whether the file is as it was written.</summary>
    internal static bool IsWhole(ReadOnlyMemory<byte> file) => IsSealed(AsWritten(file).Span);

    /// <summary>Reverts common changes by editors and sync tools: a byte order mark, CRLF line ends, a line break at the end.</summary>
    static ReadOnlyMemory<byte> AsWritten(ReadOnlyMemory<byte> file)
    {
        if (file.Span.StartsWith(Encoding.UTF8.Preamble)) file = file[Encoding.UTF8.Preamble.Length..];
        // JSON escapes a carriage return inside a value, so a bare one is never data.
        if (file.Span.Contains((byte)'\r')) file = Array.FindAll(file.ToArray(), letter => letter != '\r');
        return file.TrimEnd((byte)'\n');
    }

    static SavedEntry? Parse(ReadOnlyMemory<byte> text)
    {
        // Copy the line: a reference to the file's text would keep the whole text in memory.
        ReadOnlyMemory<byte> line = text.ToArray();
        try
        {
            var key = new Utf8JsonReader(line.Span);
            if (!key.Read() || key.TokenType != JsonTokenType.String) return null;
            var start = (int)key.BytesConsumed + 2;

            var body = new Utf8JsonReader(line.Span[start..]);
            if (!body.Read() || !body.Read() || !body.ValueTextEquals("type"u8) || !body.Read()) return null;
            var type = body.GetString()!;
            if (!body.Read() || !body.ValueTextEquals("value"u8)) return null;
            start += (int)body.BytesConsumed + 1;
            return new(key.GetString()!, type, line[start..^SealLength], line);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    static void Seal(Span<byte> text) => WriteSeal(text[^SealLength..], Checksum.Of(text[..^SealLength]));

    static void WriteSeal(Span<byte> seal, uint sum)
    {
        SealHead.CopyTo(seal);
        Encoding.ASCII.GetBytes(sum.ToString("x8"), seal[SealHead.Length..]);
        SealFoot.CopyTo(seal[^SealFoot.Length..]);
    }

    static bool IsSealed(ReadOnlySpan<byte> text)
    {
        if (text.Length <= SealLength) return false;
        var seal = text[^SealLength..];
        Span<byte> sum = stackalloc byte[8];
        Encoding.ASCII.GetBytes(Checksum.Of(text[..^SealLength]).ToString("x8"), sum);
        return seal.StartsWith(SealHead) && seal.EndsWith(SealFoot) && seal.Slice(SealHead.Length, 8).SequenceEqual(sum);
    }
}
