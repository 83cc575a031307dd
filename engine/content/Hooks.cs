using System.Collections;
using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// Called on components, assets and records after their fields are loaded and linked. Also called before a record is saved,
/// so it must be safe to call twice. On a struct, changes are written back to the field that holds it.
/// </summary>
public interface ILoaded
{
    void WhenLoaded();
}

/// <summary>
/// Lets components and assets compute derived fields. Called once for each blueprint and each object placed in a scene, not
/// for clones. Parents and bounds are valid by then.
/// </summary>
public interface IConfigured
{
    void WhenConfigured();
}

/// <summary>Lets a component, an asset or a record inside one validate itself when content is loaded.</summary>
public interface IChecked
{
    /// <summary>Returns a message for each fault. The check adds the file and the line.</summary>
    IEnumerable<string> Faults();

    /// <summary>Like <see cref="Faults"/>, for what only a complete game must have. Asked by <see cref="Content.CheckOmissions"/>.</summary>
    IEnumerable<string> Omissions() => [];
}

/// <summary>A rule about all content together. The check creates one of every such class; start messages with <see cref="Content.PlaceOf"/>.</summary>
public interface IContentRule : IChecked;

/// <summary>Finds what a blueprint or scene object lacks, for <see cref="Content.CheckOmissions"/>, which creates one of every such class.</summary>
public interface IOmissionRule
{
    IEnumerable<(Component Component, string Message)> Omissions(SceneObject root);
}

/// <summary>
/// An asset that sets several fields of the component that names it, such as a text style. It is applied before the fields
/// written beside it, so those override it.
/// </summary>
public interface IPreset
{
    void ApplyTo(object owner);
}

/// <summary>Walks an object and the records inside it, without following references to other engine objects.</summary>
public static class Hooks
{
    static readonly ConcurrentDictionary<Type, AuthoredField[]> plans = new();
    static readonly ConcurrentDictionary<Type, bool> holders = new();

    /// <summary>Runs the after-load hooks in a value. Returns the value, which is a changed copy for a struct.</summary>
    public static object? RunLoaded(object? value)
    {
        if (value is null || !MayHold(value.GetType())) return value;
        foreach (var field in PlanOf(value.GetType()))
        {
            var inner = field.Get(value);
            if (inner is null or EngineObject) continue;
            inner = RunLoaded(inner);
            if (field.Type.IsValueType || field.Type.IsInterface) field.Set(value, inner);
        }
        if (value is IDictionary dictionary)
        {
            foreach (var key in dictionary.Keys.Cast<object>().ToArray())
                if (dictionary[key] is { } item and not EngineObject && MayHold(item.GetType())) dictionary[key] = RunLoaded(item);
        }
        else if (value is IList list)
        {
            for (var i = 0; i < list.Count; i++)
                if (list[i] is { } item and not EngineObject && MayHold(item.GetType())) list[i] = RunLoaded(item);
        }
        if (value is ILoaded hook) hook.WhenLoaded();
        return value;
    }

    /// <summary>Collects the object and the records inside it that are of the wanted type, each with its field path after <paramref name="place"/>.</summary>
    public static void FindAll<T>(object thing, string place, List<(string Place, T Found)> found)
    {
        if (thing is T match) found.Add((place, match));
        if (!MayHold(thing.GetType())) return;
        foreach (var field in PlanOf(thing.GetType()))
            if (field.Get(thing) is { } inner and not EngineObject) FindAll(inner, $"{place}.{field.Name}", found);
        if (thing is not IEnumerable items || thing is not (IList or IDictionary)) return;
        foreach (var item in thing is IDictionary dictionary ? dictionary.Values : items)
            if (item is not (null or EngineObject) && MayHold(item.GetType())) FindAll(item, place, found);
    }

    static AuthoredField[] PlanOf(Type type) => plans.GetOrAdd(type, static type =>
        [.. FieldTable.ArrayOf(type).Where(field => MayHold(field.Type) && !typeof(EngineObject).IsAssignableFrom(field.Type))]);

    /// <summary>Whether a value of the type can be or contain a record.</summary>
    static bool MayHold(Type type) => holders.GetOrAdd(type, FindMayHold);

    static bool FindMayHold(Type type)
    {
        if (type.IsPrimitive || type.IsEnum || type == typeof(string) || typeof(Delegate).IsAssignableFrom(type)) return false;
        if (type.IsArray) return MayHold(type.GetElementType()!);
        if (type.Namespace?.StartsWith("System", StringComparison.Ordinal) == true)
            return type == typeof(object) || type.IsGenericType && type.GetGenericArguments().Any(MayHold);
        return !type.IsValueType || !Cloner.IsPlain(type) || typeof(ILoaded).IsAssignableFrom(type);
    }
}
