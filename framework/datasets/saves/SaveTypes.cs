using System.Reflection;

namespace Norvane;

/// <summary>Marks a type that was renamed, so that data saved with the old name can still be loaded.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Enum, AllowMultiple = true, Inherited = false)]
public sealed class BinarySerializerMovedFromAttribute(string? previousFullName, string? previousAssembly = null) : Attribute
{
    public string? PreviousFullName => previousFullName;
    public string? PreviousAssembly => previousAssembly;
}

/// <summary>
/// The types that may be created from a file. A file can contain any type name, so only types that are declared for saving are allowed:
/// persistent data, types marked as serializable, and the types of their fields.
/// </summary>
static class SaveTypes
{
    /// <summary>The maximum nesting depth: far more than any save needs, and far less than would overflow the stack.</summary>
    public const int MaxDepth = 100;

    static readonly HashSet<Type> _declared = [];
    static readonly HashSet<Type> _explored = [];
    static readonly Dictionary<Assembly, bool> _own = [];

    /// <summary>The game's own assemblies, in load order.</summary>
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

    /// <summary>Call it for types that code loads, or that saved fields can contain.</summary>
    public static void Declare(Type type)
    {
        if (type.HasElementType) Declare(type.GetElementType()!);
        if (type.IsPrimitive || type == typeof(object) || type == typeof(string) || !_declared.Add(type)) return;
        foreach (var argument in type.GetGenericArguments()) Declare(argument);
    }

    public static bool IsDeclared(Type type)
    {
        if (type.IsAbstract || type.ContainsGenericParameters || typeof(EngineObject).IsAssignableFrom(type)
            || typeof(Delegate).IsAssignableFrom(type)) return false;
        if (_declared.Contains(type) || IsPlainCollection(type)) return true;
        if (!IsOwn(type.Assembly)) return false;
        if (!typeof(IPersistentData).IsAssignableFrom(type) && !IsMarked(type) &&
            !_declared.Any(wider => wider.IsAssignableFrom(type))) return false;
        _declared.Add(type);
        return true;
    }

    /// <summary>Creates an object of a declared type, with its parameterless constructor if there is one.</summary>
    public static object Make(Type type)
    {
        if (!_explored.Contains(type))
        {
            if (!IsDeclared(type)) throw new InvalidDataException($"{type.FullName} is not a type that saves hold.");
            foreach (var field in SaveFields.Of(type)) Declare(field.Type);
            _explored.Add(type);
        }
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
        return _own[assembly] = assembly == engine
            || Array.Exists(assembly.GetReferencedAssemblies(), other => other.Name == engine.GetName().Name);
    }
}
