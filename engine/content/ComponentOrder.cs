using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>
/// The component must be listed after those of these types on the same object. States on one object are entered in that order. The content
/// check reports a wrong order.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ListedAfterAttribute(params Type[] types) : Attribute
{
    public Type[] Types { get; } = types;
}

/// <summary>Like <see cref="ListedAfterAttribute"/>, for components that must follow this one, but do not know it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ListedBeforeAttribute(params Type[] types) : Attribute
{
    public Type[] Types { get; } = types;
}

/// <summary>Finds components that stand in a wrong order.</summary>
static class ComponentOrder
{
    static readonly ConcurrentDictionary<Type, (Type[] Earlier, Type[] Later)> _rules = new();

    public static IEnumerable<string> FaultsOf(Component component)
    {
        var (earlier, later) = _rules.GetOrAdd(component.GetType(), static type =>
            (type.GetCustomAttribute<ListedAfterAttribute>()?.Types ?? [], type.GetCustomAttribute<ListedBeforeAttribute>()?.Types ?? []));
        if (earlier.Length == 0 && later.Length == 0) yield break;
        var listed = component.sceneObject.ComponentList;
        var place = listed.IndexOf(component);
        for (var i = 0; i < listed.Count; i++)
            if (i != place && Array.Exists(i < place ? later : earlier, type => type.IsInstanceOfType(listed[i])))
                yield return $"Must be listed {(i < place ? "before" : "after")} {TypeNames.SimpleName(listed[i].GetType())}.";
    }
}
