using System.Collections;
using System.Collections.Concurrent;
using System.Runtime.InteropServices;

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

    /// <summary>
    /// Like <see cref="Faults"/>, for what only a complete game must have. Asked by <see cref="Content.CheckOmissions"/>.
    /// </summary>
    IEnumerable<string> Omissions() => [];
}

/// <summary>
/// A rule about all content together. The check creates one of every such class; start messages with <see cref="Content.PlaceOf"/>.
/// </summary>
public interface IContentRule : IChecked;

/// <summary>
/// Finds what a blueprint or scene object lacks, for <see cref="Content.CheckOmissions"/>, which creates one of every such class.
/// </summary>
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
    static readonly ConcurrentDictionary<Type, AuthoredField[]> _recordFields = new();
    static readonly ConcurrentDictionary<Type, bool> _holders = new();

    /// <summary>Runs the after-load hooks in a value. Returns the value, which is a changed copy for a struct.</summary>
    public static object? RunLoaded(object? value)
    {
        if (value is null || Search<ILoaded>.PlanOf(value.GetType()) is not { } plan) return value;
        foreach (var field in plan)
        {
            var inner = field.Get(value);
            if (inner is null or EngineObject) continue;
            inner = RunLoaded(inner);
            if (field.Type.IsValueType) field.Set(value, inner);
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

    /// <summary>
    /// Collects the object and the records inside it that are of the wanted type, each with its field path after <paramref name="place"/>.
    /// </summary>
    public static void FindAll<T>(object thing, string place, List<(string Place, T Found)> found)
    {
        var path = Scratch<string>.Rent();
        path.Add(place);
        Collect(thing, path, found);
        Scratch<string>.Return(path);
    }

    static void Collect<T>(object thing, List<string> path, List<(string Place, T Found)> found)
    {
        if (thing is T match) found.Add((string.Join('.', CollectionsMarshal.AsSpan(path)), match));
        if (Search<T>.PlanOf(thing.GetType()) is not { } plan) return;
        foreach (var field in plan)
        {
            if (field.Get(thing) is not { } inner || inner is EngineObject) continue;
            path.Add(field.Name);
            Collect(inner, path, found);
            path.RemoveAt(path.Count - 1);
        }
        if (thing is not (IList or IDictionary) || thing is ICollection { Count: 0 }) return;
        foreach (var item in thing is IDictionary dictionary ? dictionary.Values : (IEnumerable)thing)
            if (item is not (null or EngineObject) && MayHold(item.GetType())) Collect(item, path, found);
    }

    /// <summary>Knows for each type the fields in which a <typeparamref name="T"/> can be found.</summary>
    static class Search<T>
    {
        static readonly ConcurrentDictionary<Type, AuthoredField[]?> _plans = new();

        /// <summary>Returns null for a type that holds no records at all.</summary>
        public static AuthoredField[]? PlanOf(Type type) => _plans.TryGetValue(type, out var known) ? known : _plans[type] = Plan(type);

        static AuthoredField[]? Plan(Type type) =>
            MayHold(type) ? Array.FindAll(RecordFieldsOf(type), field => MayLeadTo(typeof(T), field.Type, [])) : null;
    }

    /// <summary>Whether a value of the declared type can be or contain the wanted one. True if a subclass could.</summary>
    static bool MayLeadTo(Type wanted, Type type, HashSet<Type> seen)
    {
        if (!MayHold(type) || typeof(EngineObject).IsAssignableFrom(type) || !seen.Add(type)) return false;
        if (wanted.IsAssignableFrom(type)) return true;
        if (type.IsArray) return MayLeadTo(wanted, type.GetElementType()!, seen);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            return MayLeadTo(wanted, type.GetGenericArguments()[0], seen);
        if (!type.IsSealed || typeof(IEnumerable).IsAssignableFrom(type) || Nullable.GetUnderlyingType(type) is not null) return true;
        return Array.Exists(RecordFieldsOf(type), field => MayLeadTo(wanted, field.Type, seen));
    }

    static AuthoredField[] RecordFieldsOf(Type type) => _recordFields.GetOrAdd(type, static type =>
        [.. FieldTable.ArrayOf(type).Where(field => MayHold(field.Type) && !typeof(EngineObject).IsAssignableFrom(field.Type))]);

    /// <summary>Whether a value of the type can be or contain a record.</summary>
    static bool MayHold(Type type) => _holders.GetOrAdd(type, FindMayHold);

    static bool FindMayHold(Type type)
    {
        if (type.IsPrimitive || type.IsEnum || type == typeof(string) || typeof(Delegate).IsAssignableFrom(type)) return false;
        if (type.IsArray) return MayHold(type.GetElementType()!);
        if (type.Namespace?.StartsWith("System", StringComparison.Ordinal) == true)
            return type == typeof(object) || type.IsGenericType && type.GetGenericArguments().Any(MayHold);
        return !type.IsValueType || !Cloner.IsPlain(type) || typeof(ILoaded).IsAssignableFrom(type);
    }
}
