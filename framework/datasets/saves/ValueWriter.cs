using System.Collections.Concurrent;
using System.Runtime.Serialization;
using System.Text.Json;

namespace Norvane;

using Body = Action<SaveImage, object, int>;
using Write = Action<Utf8JsonWriter, long>;

/// <summary>
/// Adds the values of one type to an image. An autosave looks at every value of the game within a frame, so everything that depends only on
/// the type is prepared once. The runtime's own caches of names don't suffice, because garbage collections clear them.
/// </summary>
sealed class ValueWriter
{
    static readonly ConcurrentDictionary<Type, ValueWriter> _all = new();
    static readonly Write _typedValue = NameOf(SaveJson.TypedValue), _x = NameOf(nameof(Vector2.X)), _y = NameOf(nameof(Vector2.Y));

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

    public static ValueWriter Of(Type type) =>
        _all.TryGetValue(type, out var known) ? known : _all.GetOrAdd(type, static type => new(type));

    public static void Add(SaveImage to, object? value) => Of(value?.GetType() ?? typeof(object)).Add(to, value, 0);

    /// <summary>
    /// Adds the value of a field or element that is declared with this type. The name of the actual type is included if it differs.
    /// </summary>
    void Add(SaveImage to, object? value, int depth)
    {
        var actual = value is null || value.GetType() == _type ? this : Of(value.GetType());
        if (value is null || actual._isLeftOut)
        {
            to.Add(SaveStep.Null);
            return;
        }
        if (depth > SaveTypes.MaxDepth)
            throw new SerializationException($"A {value.GetType().Name} is nested too deeply to be saved. It may contain itself.");

        if (actual == this)
        {
            AddBody(to, value, depth);
            return;
        }
        to.Add(SaveStep.StartObject);
        to.Add(actual.TypeStep);
        to.Add(_typedValue);
        actual.AddBody(to, value, depth);
        to.Add(SaveStep.EndObject);
    }

    Write TypeStep => field ??= (json, _) => json.WriteString(SaveJson.TypeName, TypeName);

    // Created on first use, because a type can contain itself, and a declared type need not have values of its own.
    void AddBody(SaveImage to, object value, int depth) => (_body ??= BodyOf(_type))(to, value, depth);

    static ValueWriter OfDeclared(Type type) => Of(Nullable.GetUnderlyingType(type) ?? type);

    static Write NameOf(string field)
    {
        var name = JsonEncodedText.Encode(field);
        return (json, _) => json.WritePropertyName(name);
    }

    static Body BodyOf(Type type)
    {
        if (SaveJson.StepOf(type) is { } step) return (to, value, _) => to.Add(step(value));
        if (type.IsEnum) return Names();
        var shape = SaveShape.Of(type);
        return shape.Kind switch
        {
            SaveKind.Object => Fields(shape),
            SaveKind.Dictionary => Entries(type, shape),
            _ => Items(type, shape),
        };
    }

    static Body Names()
    {
        var names = new ConcurrentDictionary<object, string>();
        return (to, value, _) => to.Add(SaveStep.Of(names.GetOrAdd(value, static value => value.ToString()!)));
    }

    static Body Fields(SaveShape shape)
    {
        var fields = Array.ConvertAll(shape.Fields,
            static field => (Field: field, Name: NameOf(field.Name), Writer: OfDeclared(field.Type)));
        return (to, value, depth) =>
        {
            to.Add(SaveStep.StartObject);
            foreach (var (field, name, writer) in fields)
            {
                var content = field.Get(value);
                if (content?.GetType() != writer._type && content is EngineObject) continue;
                to.Add(name);
                writer.Add(to, content, depth + 1);
            }
            to.Add(SaveStep.EndObject);
        };
    }

    static Body Entries(Type type, SaveShape shape)
    {
        // Most of a player's statistics are these. Boxing each number would cause many garbage collections.
        if (typeof(Dictionary<string, int>).IsAssignableFrom(type)) return Named<int>(SaveStep.Of);
        if (typeof(Dictionary<string, double>).IsAssignableFrom(type)) return Named<double>(SaveStep.Of);
        if (typeof(Dictionary<string, DateTime>).IsAssignableFrom(type)) return Named<DateTime>(SaveStep.Of);

        var (key, element) = (OfDeclared(shape.Key!), OfDeclared(shape.Element!));
        return (to, value, depth) =>
        {
            to.Add(SaveStep.StartArray);
            foreach (DictionaryEntry entry in (IDictionary)value)
            {
                to.Add(SaveStep.StartArray);
                key.Add(to, entry.Key, depth + 1);
                element.Add(to, entry.Value, depth + 1);
                to.Add(SaveStep.EndArray);
            }
            to.Add(SaveStep.EndArray);
        };
    }

    static Body Named<T>(Func<T, SaveStep> stepOf) => (to, value, _) =>
    {
        to.Add(SaveStep.StartArray);
        foreach (var (name, entry) in (Dictionary<string, T>)value)
        {
            to.Add(SaveStep.StartArray);
            to.Add(SaveStep.Of(name));
            to.Add(stepOf(entry));
            to.Add(SaveStep.EndArray);
        }
        to.Add(SaveStep.EndArray);
    };

    static Body Items(Type type, SaveShape shape)
    {
        // Large saves mainly consist of these.
        if (typeof(IReadOnlyList<float>).IsAssignableFrom(type)) return Listed<float>(static (to, number) => to.Add(SaveStep.Of(number)));
        if (typeof(IReadOnlyList<Vector2>).IsAssignableFrom(type)) return Listed<Vector2>(AddPoint);

        var element = OfDeclared(shape.Element!);
        return (to, value, depth) =>
        {
            to.Add(SaveStep.StartArray);
            foreach (var item in (IEnumerable)value) element.Add(to, item, depth + 1);
            to.Add(SaveStep.EndArray);
        };
    }

    static Body Listed<T>(Action<SaveImage, T> add) => (to, value, _) =>
    {
        to.Add(SaveStep.StartArray);
        var items = (IReadOnlyList<T>)value;
        for (var i = 0; i < items.Count; i++) add(to, items[i]);
        to.Add(SaveStep.EndArray);
    };

    static void AddPoint(SaveImage to, Vector2 point)
    {
        to.Add(SaveStep.StartObject);
        to.Add(_x);
        to.Add(SaveStep.Of(point.X));
        to.Add(_y);
        to.Add(SaveStep.Of(point.Y));
        to.Add(SaveStep.EndObject);
    }
}
