using System.Reflection;

namespace Norvane;

/// <summary>Marks a type that once had another name, so that what was saved under that name still loads.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Enum, AllowMultiple = true, Inherited = false)]
public sealed class BinarySerializerMovedFromAttribute(string? previousFullName, string? previousAssembly = null) : Attribute
{
    public string? PreviousFullName => previousFullName;
    public string? PreviousAssembly => previousAssembly;
}

/// <summary>
/// Which types may be made from a file. A file can name any type, so only those are constructed that the game declares for
/// saving: persistent data, types marked serializable, and whatever the fields of these can hold.
/// </summary>
static class SaveTypes
{
    /// <summary>How deep values may lie within each other; far more than any save needs, far less than a stack holds.</summary>
    public const int MaxDepth = 100;

    static readonly HashSet<Type> _declared = [];
    static readonly HashSet<Type> _explored = [];
    static readonly Dictionary<Assembly, bool> _own = [];

    /// <summary>The game's own assemblies, in the order in which they were loaded.</summary>
    public static IEnumerable<Assembly> Assemblies
    {
        get
        {
            foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies())
                if (!assembly.IsDynamic && IsOwn(assembly)) yield return assembly;
        }
    }

    public static IEnumerable<Type> TypesOf(Assembly assembly)
    {
        try { return assembly.GetTypes(); }
        catch (ReflectionTypeLoadException partly) { return partly.Types.OfType<Type>(); }
    }

    /// <summary>Code asks for, or a saved field holds, values of this type.</summary>
    public static void Declare(Type type)
    {
        if (type.HasElementType) Declare(type.GetElementType()!);
        if (type.IsPrimitive || type == typeof(object) || type == typeof(string) || !_declared.Add(type)) return;
        foreach (var argument in type.GetGenericArguments()) Declare(argument);
    }

    public static bool IsDeclared(Type type)
    {
        if (type.IsAbstract || type.ContainsGenericParameters || typeof(EngineObject).IsAssignableFrom(type) || typeof(Delegate).IsAssignableFrom(type)) return false;
        if (_declared.Contains(type) || IsPlainCollection(type)) return true;
        if (!IsOwn(type.Assembly)) return false;
        if (!typeof(IPersistentData).IsAssignableFrom(type) && !IsMarked(type) &&
            !_declared.Any(wider => wider.IsAssignableFrom(type))) return false;
        _declared.Add(type);
        return true;
    }

    /// <summary>An object of a declared type, made by its constructor where it has one without parameters.</summary>
    public static object Make(Type type)
    {
        if (!IsDeclared(type)) throw new InvalidDataException($"{type.FullName} is not a type that saves hold.");
        if (_explored.Add(type))
            foreach (var field in SaveFields.Of(type)) Declare(field.Type);
        try
        {
            return Activator.CreateInstance(type, nonPublic: true)!;
        }
        catch (Exception)
        {
            return System.Runtime.CompilerServices.RuntimeHelpers.GetUninitializedObject(type);
        }
    }

    static bool IsPlainCollection(Type type) => type.IsConstructedGenericType && type.GetGenericTypeDefinition() is var definition &&
        (definition == typeof(List<>) || definition == typeof(Dictionary<,>) || definition == typeof(HashSet<>));

    static bool IsMarked(Type type) =>
        type.IsDefined(typeof(SerializableAttribute), false) || type.IsDefined(typeof(BinarySerializerMovedFromAttribute), false);

    public static bool IsOwn(Assembly assembly)
    {
        if (_own.TryGetValue(assembly, out var known)) return known;
        var engine = typeof(EngineObject).Assembly;
        return _own[assembly] = assembly == engine || Array.Exists(assembly.GetReferencedAssemblies(), other => other.Name == engine.GetName().Name);
    }
}
