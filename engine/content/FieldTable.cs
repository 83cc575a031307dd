using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;

namespace Engine;

/// <summary>Marks a private field that content files fill.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class AuthoredAttribute : Attribute;

/// <summary>Marks a public field that holds run-time state: neither authored, nor copied, nor saved.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class RunTimeAttribute : Attribute;

/// <summary>One authored field: its name as content files write it, and quick access to its value.</summary>
public sealed class AuthoredField
{
    readonly Lazy<(Func<object, object?> Get, Action<object, object?> Set)> access;

    internal AuthoredField(FieldInfo info)
    {
        Info = info;
        Name = info.Name.TrimStart('_');
        access = new(() => (info.GetValue, info.SetValue));
    }

    public FieldInfo Info { get; }
    public string Name { get; }
    public Type Type => Info.FieldType;

    public object? Get(object owner) => access.Value.Get(owner);
    /// <summary>Sets the value; a value record must be passed boxed.</summary>
    public void Set(object owner, object? value) => access.Value.Set(owner, value);
}

/// <summary>
/// The authored fields of a type: the public instance fields unless marked as run-time, and the private ones marked as
/// authored. The most derived class comes first, and its field hides a namesake further up. Loader, cloner, saves and
/// debug page all go by this table.
/// </summary>
public static class FieldTable
{
    static readonly ConcurrentDictionary<Type, AuthoredField[]> tables = new();

    public static IReadOnlyList<AuthoredField> Of(Type type) => ArrayOf(type);

    /// <summary>The field of that authored name, with or without its leading underscore.</summary>
    public static AuthoredField? Find(Type type, string name)
    {
        var wanted = name.TrimStart('_');
        foreach (var field in ArrayOf(type))
            if (field.Name == wanted) return field;
        return null;
    }

    internal static AuthoredField[] ArrayOf(Type type) => tables.TryGetValue(type, out var known) ? known : tables.GetOrAdd(type, Read);

    static AuthoredField[] Read(Type type)
    {
        const BindingFlags own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var fields = new List<AuthoredField>();
        var taken = new HashSet<string>();
        for (var at = type; at is not null && at != typeof(object) && at != typeof(ValueType); at = at.BaseType)
            foreach (var field in at.GetFields(own).OrderBy(field => field.MetadataToken))
                if (IsAuthored(field) && taken.Add(field.Name.TrimStart('_')))
                    fields.Add(new AuthoredField(field));
        return [.. fields];
    }

    static bool IsAuthored(FieldInfo field)
    {
        if (field.IsInitOnly || typeof(Delegate).IsAssignableFrom(field.FieldType)) return false;
        return field.IsPublic ? !field.IsDefined(typeof(RunTimeAttribute)) : field.IsDefined(typeof(AuthoredAttribute));
    }
}

/// <summary>Makes instances by type, through constructors compiled once.</summary>
static class Factory
{
    static readonly ConcurrentDictionary<Type, Func<object>> makers = new();

    public static Component Create(Type type) => (Component)New(type);

    public static object New(Type type) => makers.GetOrAdd(type, Compile)();

    static Func<object> Compile(Type type)
    {
        if (type.IsValueType) return Expression.Lambda<Func<object>>(Expression.Convert(Expression.New(type), typeof(object))).Compile();
        var constructor = type.GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, []);
        return constructor is null
            ? () => System.Runtime.CompilerServices.RuntimeHelpers.GetUninitializedObject(type)
            : Expression.Lambda<Func<object>>(Expression.New(constructor)).Compile();
    }
}
