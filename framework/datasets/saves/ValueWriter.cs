using System.Collections.Concurrent;
using System.Globalization;
using System.Runtime.Serialization;
using System.Text.Json;

namespace Norvane;

using Body = Action<Utf8JsonWriter, object, int>;

/// <summary>
/// Writes the values of one type to the JSON of save files. An autosave looks at every value of the game within a frame, so everything that
/// depends only on the type is prepared once. The runtime's own caches of names don't suffice, because garbage collections clear them.
/// </summary>
sealed class ValueWriter
{
    static readonly ConcurrentDictionary<Type, ValueWriter> _all = new();

    readonly Type _type;
    readonly bool _isLeftOut;
    Body? _body;

    ValueWriter(Type type)
    {
        _type = type;
        _isLeftOut = typeof(EngineObject).IsAssignableFrom(type) || typeof(Delegate).IsAssignableFrom(type);
        TypeName = type.ToString();
    }

    /// <summary>The name under which saves store the type.</summary>
    public string TypeName { get; }

    public static ValueWriter Of(Type type) => _all.TryGetValue(type, out var known) ? known : _all.GetOrAdd(type, static type => new(type));

    /// <summary>Writes the value of a field or element that is declared with this type. A value of another type is written with its type's name.</summary>
    public void Write(Utf8JsonWriter json, object? value, int depth)
    {
        var actual = value is null || value.GetType() == _type ? this : Of(value.GetType());
        if (value is null || actual._isLeftOut)
        {
            json.WriteNullValue();
            return;
        }
        if (depth > SaveTypes.MaxDepth) throw new SerializationException($"A {value.GetType().Name} lies too deep to be saved; perhaps it refers back to what holds it.");

        if (actual == this)
        {
            WriteBody(json, value, depth);
            return;
        }
        json.WriteStartObject();
        json.WriteString(SaveJson.TypeName, actual.TypeName);
        json.WritePropertyName(SaveJson.TypedValue);
        actual.WriteBody(json, value, depth);
        json.WriteEndObject();
    }

    // Created on first use, because a type can contain itself, and a declared type need not have values of its own.
    void WriteBody(Utf8JsonWriter json, object value, int depth) => (_body ??= BodyOf(_type))(json, value, depth);

    static ValueWriter OfDeclared(Type type) => Of(Nullable.GetUnderlyingType(type) ?? type);

    static Body BodyOf(Type type)
    {
        if (SaveJson.ScalarWriter(type) is { } write) return (json, value, _) => write(json, value);
        if (type.IsEnum) return NamesOf();
        var shape = SaveShape.Of(type);
        return shape.Kind switch
        {
            SaveKind.Object => Fields(shape),
            SaveKind.Dictionary => Entries(type, shape),
            _ => Items(type, shape),
        };
    }

    static Body NamesOf()
    {
        var names = new ConcurrentDictionary<object, JsonEncodedText>();
        return (json, value, _) => json.WriteStringValue(names.GetOrAdd(value, static value => JsonEncodedText.Encode(value.ToString()!)));
    }

    static Body Fields(SaveShape shape)
    {
        var fields = Array.ConvertAll(shape.Fields, static field => (Field: field, Name: JsonEncodedText.Encode(field.Name), Writer: OfDeclared(field.Type)));
        return (json, value, depth) =>
        {
            json.WriteStartObject();
            foreach (var (field, name, writer) in fields)
            {
                var content = field.Get(value);
                if (content?.GetType() != writer._type && content is EngineObject) continue;
                json.WritePropertyName(name);
                writer.Write(json, content, depth + 1);
            }
            json.WriteEndObject();
        };
    }

    static Body Entries(Type type, SaveShape shape)
    {
        // Most of a player's statistics are these. Boxing each number would cause many garbage collections.
        if (typeof(Dictionary<string, int>).IsAssignableFrom(type)) return Named<int>(static (json, count) => json.WriteNumberValue(count));
        if (typeof(Dictionary<string, double>).IsAssignableFrom(type)) return Named<double>(SaveJson.WriteDouble);
        if (typeof(Dictionary<string, DateTime>).IsAssignableFrom(type)) return Named<DateTime>(SaveJson.WriteTime);

        var (key, element) = (OfDeclared(shape.Key!), OfDeclared(shape.Element!));
        return (json, value, depth) =>
        {
            json.WriteStartArray();
            foreach (DictionaryEntry entry in (IDictionary)value)
            {
                json.WriteStartArray();
                key.Write(json, entry.Key, depth + 1);
                element.Write(json, entry.Value, depth + 1);
                json.WriteEndArray();
            }
            json.WriteEndArray();
        };
    }

    static Body Named<T>(Action<Utf8JsonWriter, T> write) => (json, value, _) =>
    {
        json.WriteStartArray();
        foreach (var (name, entry) in (Dictionary<string, T>)value)
        {
            json.WriteStartArray();
            SaveJson.WriteText(json, name);
            write(json, entry);
            json.WriteEndArray();
        }
        json.WriteEndArray();
    };

    static Body Items(Type type, SaveShape shape)
    {
        // Large saves mainly consist of these.
        if (typeof(IReadOnlyList<float>).IsAssignableFrom(type)) return Listed<float>(SaveJson.WriteSingle);
        if (typeof(IReadOnlyList<Vector2>).IsAssignableFrom(type)) return Listed<Vector2>(WritePoint);

        var element = OfDeclared(shape.Element!);
        return (json, value, depth) =>
        {
            json.WriteStartArray();
            foreach (var item in (IEnumerable)value) element.Write(json, item, depth + 1);
            json.WriteEndArray();
        };
    }

    static Body Listed<T>(Action<Utf8JsonWriter, T> write) => (json, value, _) =>
    {
        json.WriteStartArray();
        var items = (IReadOnlyList<T>)value;
        for (var i = 0; i < items.Count; i++) write(json, items[i]);
        json.WriteEndArray();
    };

    static void WritePoint(Utf8JsonWriter json, Vector2 point)
    {
        json.WriteStartObject();
        json.WritePropertyName(nameof(point.X));
        SaveJson.WriteSingle(json, point.X);
        json.WritePropertyName(nameof(point.Y));
        SaveJson.WriteSingle(json, point.Y);
        json.WriteEndObject();
    }
}
