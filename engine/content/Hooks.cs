using System.Collections;
using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// Components, assets and records that settle their fields once these are loaded and linked. Also called before a record
/// is stored, so it must stand being called again. On a value record it changes the stored one.
/// </summary>
public interface ILoaded
{
    void WhenLoaded();
}

/// <summary>
/// Components and assets that fill fields of their own from what stands around them. Called once for each blueprint and each
/// object placed in a scene, not for clones; the objects above are there, and bounds are right.
/// </summary>
public interface IConfigured
{
    void WhenConfigured();
}

/// <summary>
/// Adds rules to the content check: what is wrong with a component, an asset or a record in one, beyond its file being
/// readable.
/// </summary>
public interface IChecked
{
    /// <summary>One sentence for each fault.</summary>
    IEnumerable<string> Faults();
}

/// <summary>A rule about all content together. The content check finds every class that implements this and makes one.</summary>
public interface IContentRule : IChecked;

/// <summary>
/// An asset that sets several fields of the component that names it, such as a text style. It is applied before the fields
/// written beside it, so those override it.
/// </summary>
public interface IPreset
{
    void ApplyTo(object owner);
}

/// <summary>Runs the hooks of things and of all records inside them.</summary>
public static class Hooks
{
    static readonly ConcurrentDictionary<Type, AuthoredField[]> plans = new();

    /// <summary>Runs the after-load hooks in a value; a value record comes back changed.</summary>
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

    /// <summary>The thing itself, if it is of the wanted type, and all such records inside it, each with its place.</summary>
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

    static bool MayHold(Type type)
    {
        if (type.IsPrimitive || type.IsEnum || type == typeof(string) || typeof(Delegate).IsAssignableFrom(type)) return false;
        if (type.IsArray) return MayHold(type.GetElementType()!);
        if (type.Namespace?.StartsWith("System", StringComparison.Ordinal) == true)
            return type == typeof(object) || type.IsGenericType && type.GetGenericArguments().Any(MayHold);
        return !type.IsValueType || !Cloner.IsPlain(type) || typeof(ILoaded).IsAssignableFrom(type);
    }
}
