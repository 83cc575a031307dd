/*
 * Stores an object graph as JSON and rebuilds it with its shared references, cycles and
 * subclasses. GraphSerialize runs a GraphWriter, which walks the graph depth-first and marks nodes
 * with the $ keys of GraphForm; GraphDeserialize parses the text and lets a GraphReader retrace
 * the walk. Both sides ask GraphForm which types are plain, nameable or collections, so changing
 * those rules also changes which stored data can be read. The JSON holds just the indexes of
 * engine objects, so it has to stay together with the list, in the same order.
 */
using System.Collections;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Norvane;

/// <summary>
/// Serializes the authored fields of a graph of plain objects to JSON, with referenced engine objects in a separate list. Shared
/// objects are stored once, so cycles are supported.
/// </summary>
public static class HSerialization
{
    public static void GraphSerialize(object? value, out List<EngineObject> serializationObjects, out string serializationJson)
    {
        serializationObjects = [];
        serializationJson = new GraphWriter(serializationObjects).Write(value, null)?.ToJsonString() ?? "null";
    }

    /// <summary>
    /// A root list or array is stored without its type name, so T has to be the type that was
    /// written.
    /// </summary>
    public static void GraphDeserialize<T>(out T? value, List<EngineObject> serializationObjects, string serializationJson)
    {
        // The parser's default limit is 64 levels, which a chain of linked objects can exceed
        // because each link nests deeper.
        var root = JsonNode.Parse(serializationJson, documentOptions: new() { MaxDepth = 1000 });
        value = (T?)new GraphReader(serializationObjects).Read(root, typeof(T));
    }
}

/// <summary>The format rules shared by the reader and the writer.</summary>
static class GraphForm
{
    public const string Id = "$id", Same = "$same", Object = "$object", Type = "$type", Value = "$value", Items = "$items";

    /// <summary>
    /// System.Text.Json leaves out public fields by default, so a plain struct that keeps its state
    /// in them would lose it.
    /// </summary>
    public static readonly JsonSerializerOptions PlainValues = new() { IncludeFields = true };

    /// <summary>
    /// Lets a loosely typed field hold these: an int 5 in an object field becomes
    /// {"$type":"System.Int32","$value":5}.
    /// </summary>
    static readonly Type[] _nameablePlainTypes =
        [typeof(bool), typeof(int), typeof(long), typeof(float), typeof(double), typeof(string), typeof(Vector2), typeof(Vector3),
            typeof(Quaternion)];

    /// <summary>Returns the type's serialized name, or null if the type can only come from a field's declaration.</summary>
    public static string? NameOf(Type type) =>
        !type.IsGenericType && !type.IsArray && IsOwn(type) || _nameablePlainTypes.Contains(type) ? type.FullName : null;

    /// <summary>Only resolves the game's own types, and only if they are assignable to the field.</summary>
    public static Type Resolve(string name, Type declared)
    {
        var type = Array.Find(_nameablePlainTypes, plain => plain.FullName == name)
            ?? AppDomain.CurrentDomain.GetAssemblies().Where(IsOwn).Select(assembly => assembly.GetType(name))
                .FirstOrDefault(found => found is not null);
        // Comparing NameOf with the name again rejects names that the writer would not produce,
        // such as those of generic types.
        return type is not null && NameOf(type) == name && type.IsAssignableTo(declared)
            ? type
            : throw new JsonException($"{name} cannot be used as a {declared.Name}.");
    }

    /// <summary>Returns a collection's element type, or null if the type is not a collection.</summary>
    public static Type? ItemType(Type type) => type.IsArray ? type.GetElementType() : type.GetInterfaces()
        .FirstOrDefault(face => face.IsGenericType && face.GetGenericTypeDefinition() == typeof(ICollection<>))?.GenericTypeArguments[0];

    public static bool IsEntry(Type type) => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(KeyValuePair<,>);

    /// <summary>
    /// Plain values are left to System.Text.Json. Lists and dictionaries are not plain, although
    /// they come from outside, because their items may need ids or type names.
    /// </summary>
    public static bool IsPlain(Type type) => type.IsPrimitive || type.IsEnum || !IsOwn(type) && !IsEntry(type) && ItemType(type) is null;

    static bool IsOwn(Type type) => IsOwn(type.Assembly);

    static bool IsOwn(System.Reflection.Assembly assembly)
    {
        var engine = typeof(EngineObject).Assembly;
        return assembly == engine || assembly.GetReferencedAssemblies().Any(reference => reference.Name == engine.GetName().Name);
    }
}

sealed class GraphWriter(List<EngineObject> objects)
{
    readonly Dictionary<object, int> _ids = new(ReferenceEqualityComparer.Instance);

    public JsonNode? Write(object? value, Type? declared)
    {
        if (value is null) return null;
        if (value is EngineObject engineObject) return new JsonObject { [GraphForm.Object] = IndexOf(engineObject) };
        if (_ids.TryGetValue(value, out var id)) return new JsonObject { [GraphForm.Same] = id };

        var type = value.GetType();
        var isPlain = GraphForm.IsPlain(type);
        // With the exact declared type, the bare value is enough for the reader, so no wrapper is
        // written.
        if (isPlain && type == declared) return JsonSerializer.SerializeToNode(value, type, GraphForm.PlainValues);

        var node = new JsonObject();
        if (type != declared && GraphForm.NameOf(type) is { } name) node[GraphForm.Type] = name;
        else if (type != declared && declared is not null)
            throw new NotSupportedException($"{type} cannot be stored where {declared} is declared.");

        if (isPlain)
        {
            node[GraphForm.Value] = JsonSerializer.SerializeToNode(value, type, GraphForm.PlainValues);
            return node;
        }
        // The id is recorded before the children are written, so a cycle back to this object ends
        // in a $same node. Ids count up from 0. Value types get none, since each boxing makes a
        // new reference.
        if (!type.IsValueType) node[GraphForm.Id] = _ids[value] = _ids.Count;

        if (GraphForm.IsEntry(type))
            node[GraphForm.Items] = new JsonArray(
                Write(type.GetProperty("Key")!.GetValue(value), type.GenericTypeArguments[0]),
                Write(type.GetProperty("Value")!.GetValue(value), type.GenericTypeArguments[1]));
        else if (GraphForm.ItemType(type) is { } itemType)
            node[GraphForm.Items] = new JsonArray([.. ((IEnumerable)value).Cast<object?>().Select(item => Write(item, itemType))]);
        else
            foreach (var field in FieldTable.Of(type)) node[field.Name] = Write(field.Get(value), field.Type);
        return node;
    }

    /// <summary>
    /// Gives an object that occurs repeatedly one index; the first one gets 0.
    /// </summary>
    int IndexOf(EngineObject engineObject)
    {
        var index = objects.IndexOf(engineObject);
        if (index >= 0) return index;
        objects.Add(engineObject);
        return objects.Count - 1;
    }
}

sealed class GraphReader(List<EngineObject> objects)
{
    readonly Dictionary<int, object> _read = [];

    public object? Read(JsonNode? node, Type declared)
    {
        if (node is null) return null;
        if (node is not JsonObject parts) return node.Deserialize(declared, GraphForm.PlainValues);
        if (parts[GraphForm.Object] is { } index) return objects[(int)index];
        // Works because the full object precedes its references in the walk. Fields therefore have
        // to be visited in the order in which they were written.
        if (parts[GraphForm.Same] is { } id) return _read[(int)id];

        var type = parts[GraphForm.Type] is { } name ? GraphForm.Resolve((string)name!, declared) : declared;
        // A plain struct of the declared type is itself a JSON object without $value, so the node
        // as a whole is read then.
        if (GraphForm.IsPlain(type)) return (parts[GraphForm.Value] ?? parts).Deserialize(type, GraphForm.PlainValues);

        var items = parts[GraphForm.Items] as JsonArray;
        if (GraphForm.IsEntry(type))
            return Activator.CreateInstance(type, Read(items![0], type.GenericTypeArguments[0]),
                Read(items[1], type.GenericTypeArguments[1]));

        var value = type.IsArray ? Array.CreateInstance(type.GetElementType()!, items!.Count)
            : Activator.CreateInstance(type, nonPublic: true)!;
        // Registered while still empty, so that children can refer back to it.
        if (parts[GraphForm.Id] is { } ownId) _read[(int)ownId] = value;

        if (GraphForm.ItemType(type) is { } itemType) Fill(value, items!, itemType);
        else
            foreach (var field in FieldTable.Of(type))
                if (parts.TryGetPropertyValue(field.Name, out var part)) field.Set(value, Read(part, field.Type));
        return value;
    }

    void Fill(object collection, JsonArray items, Type itemType)
    {
        // Add is taken from the interface because Dictionary implements its Add for key-value
        // pairs explicitly, out of reach of a lookup on the class.
        var add = typeof(ICollection<>).MakeGenericType(itemType).GetMethod("Add")!;
        for (var i = 0; i < items.Count; i++)
        {
            var item = Read(items[i], itemType);
            if (collection is Array array) array.SetValue(item, i);
            else add.Invoke(collection, [item]);
        }
    }
}
