namespace Norvane;

/// <summary>
/// One saved value as it stands in its file. It stays undecoded until it is asked for, so values of types that this
/// build does not know pass through untouched.
/// </summary>
public sealed class SavedEntry
{
    readonly Lazy<SavedEntry>? _deferred;
    readonly ReadOnlyMemory<byte> _json, _line;

    internal SavedEntry(string key, string type, ReadOnlyMemory<byte> json, ReadOnlyMemory<byte> line) =>
        (Key, Type, _json, _line) = (key, type, json, line);

    /// <summary>An entry whose text is made when it is first needed, usually by the thread that writes the file.</summary>
    internal SavedEntry(string key, string type, object snapshot) =>
        (Key, Type, _deferred) = (key, type, new(() => SaveFormat.EntryOf(key, type, snapshot)));

    public string Key { get; }
    public string Type { get; }
    public ReadOnlyMemory<byte> Json => _deferred?.Value._json ?? _json;
    /// <summary>The whole line of the file, checksum included.</summary>
    internal ReadOnlyMemory<byte> Line => _deferred?.Value._line ?? _line;

    /// <summary>Deferred entries are never the same: comparing them would cost what deferring saves.</summary>
    internal bool IsSameAs(SavedEntry other) => _deferred is null && other._deferred is null && _line.Span.SequenceEqual(other._line.Span);
}

/// <summary>Saved data that is too large to be turned into text within a frame.</summary>
public interface ISaveSnapshot
{
    /// <summary>Returns a copy of the same type whose saved fields never change again. It is serialized on another thread.</summary>
    object TakeSnapshot();
}
