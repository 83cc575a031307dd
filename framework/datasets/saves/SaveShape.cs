using System.Collections.Concurrent;
using System.Reflection;
using System.Text;
using System.Text.Json;

namespace Norvane;

enum SaveKind { Array, List, Dictionary, HashSet, Object }

/// <summary>Describes how values of a type are serialized. Created once for each type.</summary>
sealed class SaveShape
{
    static readonly ConcurrentDictionary<Type, SaveShape> _shapes = new();

    readonly Type _type;
    readonly Action<object, object?>? _add;
    readonly SavedField[] _inOrder = [];

    SaveShape(Type type)
    {
        _type = type;
        if (type.IsArray) (Kind, Element) = (SaveKind.Array, type.GetElementType());
        else if (Derives(typeof(List<>)))
        {
            (Kind, Element) = (SaveKind.List, BinarySerializer.GetGenericArguments(type, typeof(IList<>))[0]);
            _add = (list, value) => ((IList)list).Add(value);
        }
        else if (Derives(typeof(Dictionary<,>)))
        {
            Kind = SaveKind.Dictionary;
            (Key, Element) = BinarySerializer.GetGenericArguments(type, typeof(IDictionary<,>)) is [var key, var value]
                ? (key, value) : default;
        }
        else if (Derives(typeof(HashSet<>)))
        {
            (Kind, Element) = (SaveKind.HashSet, BinarySerializer.GetGenericArguments(type, typeof(IEnumerable<>))[0]);
            _add = typeof(SaveShape).GetMethod(nameof(AddTo), BindingFlags.Static | BindingFlags.NonPublic)!
                .MakeGenericMethod(Element).CreateDelegate<Action<object, object?>>();
        }
        else
        {
            Kind = SaveKind.Object;
            Fields = [.. SaveFields.Of(type)];
            var nullability = new NullabilityInfoContext();
            _inOrder = Array.ConvertAll(Fields, field => SavedField.Of(field, nullability));
            if (Fields.Length == 0 && !SaveTypes.IsOwn(type.Assembly))
                Log.Warning($"A {type.Name} has no fields that can be saved, so it will be empty when it is loaded.");
        }
    }

    public SaveKind Kind { get; }
    /// <summary>The element type of an array, list or set, or the value type of a dictionary.</summary>
    public Type? Element { get; }
    public Type? Key { get; }
    public AuthoredField[] Fields { get; } = [];

    public static SaveShape Of(Type type) =>
        _shapes.TryGetValue(type, out var known) ? known : _shapes.GetOrAdd(type, static type => new SaveShape(type));

    /// <summary>Returns the field that the reader's current name belongs to, or null if the type no longer has it.</summary>
    /// <param name="next">The field to try first, because a save usually has them in this order.</param>
    public SavedField? FieldOf(in Utf8JsonReader name, ref int next)
    {
        for (var i = 0; i < _inOrder.Length; i++)
        {
            var field = _inOrder[(next + i) % _inOrder.Length];
            if (!name.ValueTextEquals(field.Utf8Name)) continue;
            next += i + 1;
            return field;
        }
        return null;
    }

    public object Make() => SaveTypes.Make(_type);

    public void Add(object collection, object? value) => _add!(collection, value);

    static void AddTo<T>(object set, object? value) => ((ICollection<T>)set).Add((T)value!);

    bool Derives(Type definition)
    {
        for (var at = _type; at is not null; at = at.BaseType)
            if (at.IsConstructedGenericType && at.GetGenericTypeDefinition() == definition) return true;
        return false;
    }
}

/// <summary>A saved field, and whether it may be null.</summary>
sealed record SavedField(AuthoredField Field, NullabilityInfo Nullability, bool IsNullable)
{
    public byte[] Utf8Name { get; } = Encoding.UTF8.GetBytes(Field.Name);

    public static SavedField Of(AuthoredField field, NullabilityInfoContext context)
    {
        var nullability = context.Create(field.Info);
        // Reflection reports every field of an unconstrained type parameter as nullable, whatever the argument is.
        var isTypeParameter = field.Info.Module.ResolveField(field.Info.MetadataToken)!.FieldType.IsGenericParameter;
        var isNullable = Nullable.GetUnderlyingType(field.Type) is not null
            || !isTypeParameter && nullability.ReadState == NullabilityState.Nullable;
        return new(field, nullability, isNullable);
    }
}
