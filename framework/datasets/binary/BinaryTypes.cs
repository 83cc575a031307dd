/*
 * Turns stored type names back into types, even if a type has since been renamed or moved.
 * WriteTypeName stores two strings, and ReadTypeName hands them to FindType, which asks the cache,
 * then the assemblies of SaveTypes, then the former names, and last looks for the bare class name.
 * The caches are static, filled on demand and kept until ClearTypeCache. GetGenericArguments
 * stands apart from this and tells which element types a collection class has.
 */
using System.Runtime.Serialization;

namespace Norvane;

/// <summary>Converts types to names and back, and selects the fields that are stored.</summary>
public static partial class BinarySerializer
{
    static Dictionary<string, Type>? _resolvedTypeCache;
    static Dictionary<string, Type>? _movedFromCache;
    /// <summary>
    /// Tells a cache that has been filled from one that EnsureCachesExist has only created empty.
    /// </summary>
    static bool _movedFromCacheBuilt;

    /// <summary>Clears the cache of types.</summary>
    public static void ClearTypeCache()
    {
        _resolvedTypeCache = null;
        _movedFromCache = null;
        _movedFromCacheBuilt = false;
    }

    static void WriteTypeName(BinaryWriter writer, Type type)
    {
        var fullName = type.FullName ?? type.Name;
        writer.Write(fullName);
        writer.Write(type.AssemblyQualifiedName ?? fullName);
    }

    /// <summary>
    /// Arguments are evaluated from left to right, so the full name is read first, as WriteTypeName
    /// wrote it. Both strings are consumed before FindType can throw.
    /// </summary>
    static Type ReadTypeName(BinaryReader reader) => FindType(reader.ReadString(), reader.ReadString());

    /// <summary>Finds a type by its current name, by a former one, or by its short name alone.</summary>
    internal static Type FindType(string fullName, string qualifiedName)
    {
        EnsureCachesExist();
        if (_resolvedTypeCache!.TryGetValue(fullName, out var known)) return known;

        // The names of generic arguments are resolved separately in the same way.
        var type = fullName.Contains('[') ? null : FindPresent(fullName) ?? FindMoved(fullName);
        // Splits a generic name into its definition and arguments and resolves each with
        // FindNamed. The assemblies named in the text are disregarded, so an argument is found
        // even if it now lives in another one. A plain name gets here only after both searches
        // above have failed, and the class name match is then its last chance.
        type ??= Type.GetType(fullName, _ => typeof(object).Assembly, (_, name, _) => FindNamed(name), throwOnError: false);
        if (type is not null) return _resolvedTypeCache[fullName] = type;

        Log.Error($"[BinarySerializer] Could not find type '{fullName}'");
        Log.Error($"[BinarySerializer] Original assembly qualified name: {qualifiedName}");
        throw new SerializationException($"Could not find type: {fullName} (was: {qualifiedName})");
    }

    static Type? FindNamed(string fullName) => FindPresent(fullName) ?? FindMoved(fullName) ?? FindByClassName(fullName);

    static Type? FindPresent(string fullName)
    {
        foreach (var assembly in SaveTypes.Assemblies)
            if (assembly.GetType(fullName) is { } own) return own;
        return Type.GetType(fullName) ?? typeof(SortedSet<>).Assembly.GetType(fullName);
    }

    static Type? FindMoved(string fullName)
    {
        BuildMovedFromCacheIfNeeded();
        if (!_movedFromCache!.TryGetValue(fullName, out var type)) return null;
        Log.Info($"[BinarySerializer] Type '{fullName}' was moved to '{type.FullName}' (via MovedFrom attribute)");
        return type;
    }

    static Type? FindByClassName(string fullName)
    {
        // "Old.Items.Sword" gives "Sword". Without a dot, LastIndexOf returns -1, so the whole
        // name is used.
        var className = fullName[(fullName.LastIndexOf('.') + 1)..];
        foreach (var assembly in SaveTypes.Assemblies)
            foreach (var type in SaveTypes.TypesOf(assembly))
                if (type.Name == className && (type.IsEnum || SaveTypes.IsDeclared(type)))
                {
                    Log.Warning($"[BinarySerializer] Type '{fullName}' not found, using '{type.FullName}' instead (class name match)");
                    return type;
                }
        return null;
    }

    static void EnsureCachesExist()
    {
        _resolvedTypeCache ??= [];
        _movedFromCache ??= [];
    }

    static void BuildMovedFromCacheIfNeeded()
    {
        if (_movedFromCacheBuilt) return;
        _movedFromCache = [];
        _movedFromCacheBuilt = true;
        // If two types claim the same former name, the later one wins.
        foreach (var assembly in SaveTypes.Assemblies)
            foreach (var type in SaveTypes.TypesOf(assembly))
                foreach (BinarySerializerMovedFromAttribute moved in type.GetCustomAttributes(typeof(BinarySerializerMovedFromAttribute),
                    false))
                    if (!string.IsNullOrEmpty(moved.PreviousFullName)) _movedFromCache[moved.PreviousFullName] = type;
    }

    static IReadOnlyList<AuthoredField> GetSerializableFields(Type type) => SaveFields.Of(type);

    /// <summary>Returns the generic arguments with which a type is, implements or derives from the definition.</summary>
    internal static Type[] GetGenericArguments(Type type, Type genericDefinition)
    {
        // A class derived from List<int> gives [int] for List<>, found through its base types. If
        // nothing matches, the type's own arguments are returned, which may be none.
        if (Closes(type)) return type.GetGenericArguments();
        if (Array.Find(type.GetInterfaces(), Closes) is { } contract) return contract.GetGenericArguments();
        for (var at = type.BaseType; at is not null; at = at.BaseType)
            if (Closes(at)) return at.GetGenericArguments();
        return type.GetGenericArguments();

        bool Closes(Type candidate) => candidate.IsConstructedGenericType && candidate.GetGenericTypeDefinition() == genericDefinition;
    }
}
