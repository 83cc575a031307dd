using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Engine;

public enum NodeKind { Null, Bool, Number, Text, List, Record }

/// <summary>A JSON value of a content file, with its position for error messages. Immutable.</summary>
public sealed class ContentNode
{
    readonly ContentFile _file;
    readonly int _offset;
    readonly string _text = "";
    readonly ContentNode[] _items = [];
    readonly KeyValuePair<string, ContentNode>[] _members = [];

    ContentNode(ContentFile file, ref Utf8JsonReader reader)
    {
        _file = file;
        _offset = (int)reader.TokenStartIndex;
        switch (reader.TokenType)
        {
            case JsonTokenType.Null: Kind = NodeKind.Null; break;
            case JsonTokenType.True: Kind = NodeKind.Bool; _text = "true"; break;
            case JsonTokenType.False: Kind = NodeKind.Bool; _text = "false"; break;
            case JsonTokenType.Number: Kind = NodeKind.Number; _text = Encoding.UTF8.GetString(reader.ValueSpan); break;
            case JsonTokenType.String: Kind = NodeKind.Text; _text = reader.GetString()!; break;
            case JsonTokenType.StartArray:
                Kind = NodeKind.List;
                var list = new List<ContentNode>();
                while (reader.Read() && reader.TokenType != JsonTokenType.EndArray) list.Add(new ContentNode(file, ref reader));
                _items = [.. list];
                HasSlots = list.Exists(static item => item.SlotName is not null);
                break;
            case JsonTokenType.StartObject:
                Kind = NodeKind.Record;
                var record = new List<KeyValuePair<string, ContentNode>>();
                while (reader.Read() && reader.TokenType != JsonTokenType.EndObject)
                {
                    var (name, place) = (reader.GetString()!, (int)reader.TokenStartIndex);
                    foreach (var other in record)
                        if (other.Key == name)
                            throw new ContentException(file, file.LineAt(place), $"Duplicate field \"{name}\". Remove one of them.");
                    reader.Read();
                    record.Add(new(name, new ContentNode(file, ref reader)));
                }
                _members = [.. record];
                break;
        }
    }

    ContentNode(ContentNode place, KeyValuePair<string, ContentNode>[] members)
    {
        (_file, _offset, Kind) = (place._file, place._offset, NodeKind.Record);
        _members = members;
    }

    ContentNode(ContentNode place, string text) => (_file, _offset, Kind, _text) = (place._file, place._offset, NodeKind.Text, text);

    ContentNode(ContentFile file) => _file = file;

    /// <summary>A node that only marks the first line, for files that are not JSON.</summary>
    internal static ContentNode StartOf(ContentFile file) => new(file);

    /// <summary>Parses a file as JSON with comments. The file keeps the result, so loading it again is cheap.</summary>
    public static ContentNode Parse(ContentFile file) => file.ParseOnce(Read);

    internal static ContentNode Read(ContentFile file)
    {
        var options = new JsonReaderOptions { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };
        var bytes = file.Bytes.AsSpan();
        if (bytes.StartsWith(Encoding.UTF8.Preamble)) bytes = bytes[3..];
        var reader = new Utf8JsonReader(bytes, options);
        try
        {
            reader.Read();
            var node = new ContentNode(file, ref reader);
            reader.Read();
            return node;
        }
        catch (JsonException error)
        {
            var message = error.Message;
            var end = message.IndexOf(" LineNumber:", StringComparison.Ordinal);
            if (end >= 0) message = message[..end];
            throw file.Wrong($"Invalid JSON: {message} Check the commas and brackets up to here.", (int)(error.LineNumber ?? 0) + 1);
        }
    }

    public NodeKind Kind { get; }
    public ContentFile File => _file;
    public int Line => _file.LineAt(_offset);
    public ContentPlace Place => new(_file, _offset);
    public IReadOnlyList<KeyValuePair<string, ContentNode>> Members => _members;
    /// <summary>The same as <see cref="Members"/>, for loops that must not allocate an enumerator.</summary>
    internal ReadOnlySpan<KeyValuePair<string, ContentNode>> MemberSpan => _members;

    /// <summary>Whether the list contains a slot, which is replaced by the items that other files add to it.</summary>
    internal bool HasSlots { get; }
    /// <summary>The name of the slot, if this list item is one.</summary>
    internal string? SlotName => _members is [{ Key: "slot", Value: { Kind: NodeKind.Text, _text: var name } }] ? name : null;

    public ContentNode? Member(string name)
    {
        foreach (var member in _members)
            if (member.Key == name) return member.Value;
        return null;
    }

    public ContentNode Required(string name) => Member(name) ?? throw Wrong($"Missing \"{name}\".");

    /// <summary>Returns a record with the given members and this node's position.</summary>
    internal ContentNode AsRecord(params ReadOnlySpan<(string Name, ContentNode Value)> members)
    {
        var pairs = new KeyValuePair<string, ContentNode>[members.Length];
        for (var i = 0; i < pairs.Length; i++) pairs[i] = new(members[i].Name, members[i].Value);
        return new(this, pairs);
    }

    /// <summary>Returns a text with this node's position.</summary>
    internal ContentNode WithText(string text) => new(this, text);
    internal ContentNode With(string name, ContentNode value) => new(this, [KeyValuePair.Create(name, value), .. _members]);
    internal ContentNode Without(string[] names) => new(this, [.. _members.Where(member => !names.Contains(member.Key))]);

    /// <summary>Returns an error at this node's position, for the caller to throw.</summary>
    public ContentException Wrong(string message) => new(_file, Line, message);

    public string AsText() => Kind == NodeKind.Text ? _text : throw Wrong($"Expected a text, found {this}.");
    public bool AsBool() => Kind == NodeKind.Bool ? _text == "true" : throw Wrong($"Expected true or false, found {this}.");
    public float AsFloat() => (float)AsDouble();

    public double AsDouble() => Kind switch
    {
        NodeKind.Number => double.Parse(_text, CultureInfo.InvariantCulture),
        NodeKind.Text when _text == "Infinity" => double.PositiveInfinity,
        NodeKind.Text when _text == "-Infinity" => double.NegativeInfinity,
        _ => throw Wrong($"Expected a number, found {this}."),
    };

    public T AsNumber<T>() where T : struct, INumberBase<T> =>
        Kind == NodeKind.Number && T.TryParse(_text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number
            : throw Wrong($"Expected a number that fits {typeof(T).Name}, found {this}.");

    public IReadOnlyList<ContentNode> AsList() => Kind == NodeKind.List ? _items : throw Wrong($"Expected a list, found {this}.");

    /// <summary>The same as <see cref="AsList"/>, for loops that must not allocate an enumerator.</summary>
    internal ReadOnlySpan<ContentNode> AsSpan() => Kind == NodeKind.List ? _items : throw Wrong($"Expected a list, found {this}.");

    public float[] AsNumbers(int atLeast, int atMost)
    {
        var list = AsList();
        if (list.Count < atLeast || list.Count > atMost)
            throw Wrong($"Expected {(atLeast == atMost ? atLeast : $"{atLeast} to {atMost}")} numbers, found {list.Count}.");
        return Array.ConvertAll(_items, static item => item.AsFloat());
    }

    public Color AsColor() => Palette.Read(this);
    public T AsEnum<T>() where T : struct, Enum => (T)AsEnum(typeof(T));

    /// <summary>Reads an enum value by name, or flags as a list of names.</summary>
    public object AsEnum(Type type)
    {
        if (Kind == NodeKind.List && type.IsDefined(typeof(FlagsAttribute), false))
        {
            var bits = 0L;
            foreach (var item in _items) bits |= Convert.ToInt64(item.AsEnum(type));
            return Enum.ToObject(type, bits);
        }
        var name = AsText();
        if (Enum.IsDefined(type, name)) return Enum.Parse(type, name);
        throw Wrong($"Unknown {type.Name} \"{name}\". Expected one of: {string.Join(", ", Enum.GetNames(type))}.");
    }

    public override string ToString() => Kind switch
    {
        NodeKind.Text => $"\"{_text}\"",
        NodeKind.List => "a list",
        NodeKind.Record => "a record",
        NodeKind.Null => "null",
        _ => _text,
    };
}

/// <summary>Where something is written. Its text is the file and the line, as errors show them.</summary>
public readonly record struct ContentPlace(ContentFile File, int Offset)
{
    public override string ToString() => $"{File.Path}({File.LineAt(Offset)})";
}

/// <summary>A type with its own notation in content files, such as a curve written as its points.</summary>
public interface IContentValue<TSelf> where TSelf : IContentValue<TSelf>
{
    static abstract TSelf Read(ContentNode node);
}
