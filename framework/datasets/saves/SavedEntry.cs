namespace Norvane;

/// <summary>
/// One value as stored in its file. It is only decoded on request, so values of unknown types are written back unchanged.
/// </summary>
public sealed class SavedEntry
{
    readonly Lazy<SavedEntry>? _deferred;
    readonly ReadOnlyMemory<byte> _json, _line;
    SaveImage? _image;

    internal SavedEntry(string key, string type, ReadOnlyMemory<byte> json, ReadOnlyMemory<byte> line) =>
        (Key, Type, _json, _line) = (key, type, json, line);

    /// <summary>Creates an entry that is serialized when it is first needed, usually by the writing thread.</summary>
    /// <param name="snapshot">An image or a copy of the value.</param>
    internal SavedEntry(string key, string type, object snapshot) =>
        (Key, Type, _image, _deferred) = (key, type, snapshot as SaveImage, new(() => SaveFormat.EntryOf(key, type, snapshot)));

    public string Key { get; }
    public string Type { get; }
    public ReadOnlyMemory<byte> Json => _deferred?.Value._json ?? _json;
    /// <summary>The complete line of the file, including its checksum.</summary>
    internal ReadOnlyMemory<byte> Line => _deferred?.Value._line ?? _line;

    /// <summary>Always false for deferred entries, because comparing them would require serializing them now.</summary>
    internal bool IsSameAs(SavedEntry other) =>
        _deferred is null && other._deferred is null && (other == this || _line.Span.SequenceEqual(other._line.Span));

    /// <summary>Returns whether the value still looks the same. Always false for copies of values, which have no image.</summary>
    internal bool Holds(string type, SaveImage image)
    {
        if (Type != type) return false;
        if (_image is not null) return _image.IsSameAs(image);
        if (_deferred is not null || !SaveJson.Write(image, json => json.SequenceEqual(_json.Span))) return false;
        // The entry was loaded from the file, so there was only its text to compare. Keep the image, which is faster.
        _image = image.Copy();
        return true;
    }
}

/// <summary>Implemented by saved data that is too large to be serialized within a frame.</summary>
public interface ISaveSnapshot
{
    /// <summary>Returns a copy of the same type whose saved fields never change. It is serialized on another thread.</summary>
    object TakeSnapshot();
}
