using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Marks a private field that content files fill, optionally under another name.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class AuthoredAttribute(string? name = null) : Attribute
{
    public string? Name { get; } = name;
}

/// <summary>
/// Marks an authored field whose own fields are written as if they were its owner's. It is never null: the value is created
/// with the owner.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class InlinedAttribute : Attribute;

/// <summary>
/// Marks the field that a bare value means where a record is expected: the state of a state reference, the key of an event field.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class BriefAttribute : Attribute;

/// <summary>Marks a public field that holds run-time state: neither authored, nor copied, nor saved.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class RunTimeAttribute : Attribute;

/// <summary>Marks a non-nullable authored field that content may leave out, because code sets it before it is used.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class MayBeOmittedAttribute : Attribute;

/// <summary>One authored field: its name as content files write it, and quick access to its value.</summary>
public sealed class AuthoredField
{
    internal AuthoredField(FieldInfo info)
    {
        Info = info;
        Name = info.GetCustomAttribute<AuthoredAttribute>()?.Name ?? info.Name.TrimStart('_');
        IsInlined = info.IsDefined(typeof(InlinedAttribute));
        IsBrief = info.IsDefined(typeof(BriefAttribute));
        IsDrawOrder = info.IsDefined(typeof(DrawOrderAttribute));
        IsPreset = typeof(IPreset).IsAssignableFrom(info.FieldType);
        IsReplacedWhole = Type.IsPrimitive || Type.IsEnum || Type == typeof(string) || Type == typeof(Vector2) || Type == typeof(Vector3);
    }

    public FieldInfo Info { get; }
    public string Name { get; }
    public Type Type => Info.FieldType;
    internal bool IsInlined { get; }
    internal bool IsBrief { get; }
    internal bool IsDrawOrder { get; }
    internal bool IsPreset { get; }
    /// <summary>True for the common types that are never merged with the current value, so the loader need not box that.</summary>
    internal bool IsReplacedWhole { get; }

    public object? Get(object owner) => Info.GetValue(owner);
    /// <summary>Sets the value. If the owner is a struct, pass it boxed and keep the box.</summary>
    public void Set(object owner, object? value) => Info.SetValue(owner, value);
}

/// <summary>
/// The authored fields of a type: the public instance fields unless marked as run-time, and the private ones marked as
/// authored. The most derived class comes first, and its fields hide base fields of the same name. The loader, the cloner, saves
/// and the debug page all use this table.
/// </summary>
public static class FieldTable
{
    static readonly ConcurrentDictionary<Type, AuthoredField[]> _tables = new();
    /// <summary>The fields that a class declares itself, which all its subclasses share.</summary>
    static readonly ConcurrentDictionary<Type, AuthoredField[]> _declared = new();

    public static IReadOnlyList<AuthoredField> Of(Type type) => ArrayOf(type);

    /// <summary>Returns the field with that authored name, or that name in code; null if there is none.</summary>
    public static AuthoredField? Find(Type type, string name)
    {
        var isInCode = name.StartsWith('_');
        foreach (var field in ArrayOf(type))
            if (field.Name == name || isInCode && field.Info.Name == name) return field;
        return null;
    }

    /// <summary>Like <see cref="Find"/>, for names that people write: falls back to a field that differs only in letter case.</summary>
    internal static AuthoredField? FindIgnoringCase(Type type, string name)
    {
        if (Find(type, name) is { } exact) return exact;
        foreach (var field in ArrayOf(type))
            if (name.AsSpan().TrimStart('_').Equals(field.Name, StringComparison.OrdinalIgnoreCase)) return field;
        return null;
    }

    internal static AuthoredField[] ArrayOf(Type type) => _tables.TryGetValue(type, out var known) ? known : _tables.GetOrAdd(type, Read);

    static AuthoredField[] Read(Type type)
    {
        var fields = new List<AuthoredField>();
        for (var at = type; at is not null && at != typeof(object) && at != typeof(ValueType); at = at.BaseType)
            foreach (var field in _declared.GetOrAdd(at, DeclaredBy))
                if (!fields.Exists(taken => taken.Name == field.Name)) fields.Add(field);
        return [.. fields];
    }

    static AuthoredField[] DeclaredBy(Type type)
    {
        const BindingFlags own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        return [.. type.GetFields(own).Where(IsAuthored).OrderBy(field => field.MetadataToken).Select(field => new AuthoredField(field))];
    }

    static bool IsAuthored(FieldInfo field)
    {
        if (field.IsInitOnly || typeof(Delegate).IsAssignableFrom(field.FieldType)) return false;
        return field.IsPublic ? !field.IsDefined(typeof(RunTimeAttribute)) : field.IsDefined(typeof(AuthoredAttribute));
    }
}

/// <summary>Creates instances, also of types whose constructor is private or takes arguments.</summary>
static class Factory
{
    static readonly ConcurrentDictionary<Type, bool> _constructible = new();

    public static Component Create(Type type) => (Component)New(type);

    public static object New(Type type) => _constructible.GetOrAdd(type, static type =>
            type.IsValueType || type.GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, []) is not null)
        ? Activator.CreateInstance(type, nonPublic: true)!
        : RuntimeHelpers.GetUninitializedObject(type);
}
