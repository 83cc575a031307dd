namespace Norvane;

/// <summary>
/// Extension methods for lists, sets and arrays. Loops that remove elements read the count again in each step, so the following and new
/// elements are included.
/// </summary>
public static partial class KListExtension
{
    /// <summary>Adds the item unless the list contains it. Returns whether it was added.</summary>
    public static bool AddIfNotExists<T>(this List<T> list, T item)
    {
        if (list.Contains(item)) return false;
        list.Add(item);
        return true;
    }

    /// <summary>Inserts the item after all items with the same or a higher priority.</summary>
    public static void AddToOrderedList<T>(this List<T> list, T item, Func<T, int> priorityOf)
    {
        var priority = priorityOf(item);
        var place = list.FindIndex(other => priorityOf(other) < priority);
        list.Insert(place < 0 ? list.Count : place, item);
    }

    public static List<T> ChainableAdd<T>(this List<T> list, T item)
    {
        list.Add(item);
        return list;
    }

    /// <summary>Adds the component of this type on the same object, if there is one.</summary>
    public static bool TryGetAndAdd<T>(this ICollection<T> collection, Component component) where T : Component =>
        collection.TryGetAndAdd(component.sceneObject);

    public static bool TryGetAndAdd<T>(this ICollection<T> collection, SceneObject sceneObject) where T : Component
    {
        if (!sceneObject.TryGetComponent<T>(out var found)) return false;
        collection.Add(found);
        return true;
    }

    /// <summary>Adds a clone of the blueprint, or null if the clone has another type.</summary>
    public static T? InstantiateAndAdd<T>(this List<T> list, EngineObject blueprint, Vector3 position, Quaternion quaternion)
        where T : EngineObject
    {
        var clone = Objects.Clone(blueprint, position, quaternion) as T;
        list.Add(clone!);
        return clone;
    }

    /// <summary>Moves the first matching element to the position, or creates a clone there.</summary>
    public static T? GetOrInstantiate<T>(this List<T> list, EngineObject blueprint, Vector3 position, Quaternion quaternion,
        Func<T, bool> condition)
        where T : Component
    {
        var found = list.First(condition);
        if (!found.IsAlive()) return list.InstantiateAndAdd(blueprint, position, quaternion);
        found.transform.SetPositionAndRotation(position, quaternion);
        return found;
    }

    public static SceneObject? GetOrInstantiate(this List<SceneObject> list, SceneObject blueprint, Vector3 position, Quaternion quaternion,
        Func<SceneObject, bool> condition)
    {
        var found = list.First(condition);
        if (!found.IsAlive()) return list.InstantiateAndAdd(blueprint, position, quaternion);
        found.transform.SetPositionAndRotation(position, quaternion);
        return found;
    }

    public static bool NotContains<T>(this ISet<T> set, T item) => !set.Contains(item);

    public static bool ContainsAny<T>(this ISet<T> set, ICollection<T> itemCollection)
    {
        foreach (var item in itemCollection)
            if (set.Contains(item)) return true;
        return false;
    }

    public static bool TryAdd<T>(this ISet<T> set, T item) => set.Add(item);

    public static bool TryRemove<T>(this ISet<T> set, T item) => set.Remove(item);

    public static IList<T> RemoveIf<T>(this IList<T> list, Predicate<T> predicate)
    {
        for (var i = 0; i < list.Count; i++)
            if (predicate(list[i])) list.RemoveAt(i--);
        return list;
    }

    /// <summary>Calls the action for each matching element, then removes it.</summary>
    public static void RemoveIfAndDo<T>(this IList<T> list, Func<T, bool> condition, Action<T>? action)
    {
        for (var i = 0; i < list.Count; i++)
        {
            if (!condition(list[i])) continue;
            action?.Invoke(list[i]);
            list.RemoveAt(i--);
        }
    }

    /// <summary>Calls one action for every element, and another one for those that are removed afterwards.</summary>
    public static void DoAndRemoveIf<T>(this IList<T> list, EngineAction<T> doAction, Predicate<T> removeCondition,
        EngineAction<T> removeAction)
    {
        for (var i = 0; i < list.Count; i++)
        {
            doAction(list[i]);
            if (!removeCondition(list[i])) continue;
            removeAction(list[i]);
            list.RemoveAt(i--);
        }
    }

    /// <summary>Removes all elements from the front, and calls the action for each before that.</summary>
    public static void DoAndRemove<T>(this IList<T> list, EngineAction<T> action)
    {
        while (list.Count > 0)
        {
            action(list[0]);
            list.RemoveAt(0);
        }
    }

    /// <summary>
    /// Passes each matching element to an action that has to remove it from the list. If it does not, the element is skipped.
    /// </summary>
    public static IList<T> IterateRemovalDo<T>(this IList<T> list, Predicate<T> predicate, EngineAction<T>? action)
    {
        for (var i = 0; i < list.Count; i++)
        {
            if (!predicate(list[i])) continue;
            var count = list.Count;
            action?.Invoke(list[i]);
            if (list.Count < count) i--;
        }
        return list;
    }

    public static void RemoveLatest<T>(this IList<T> list) => list.RemoveAt(list.Count - 1);

    /// <summary>Shifts all elements towards the end and inserts default values at the front.</summary>
    public static void Move<T>(this List<T> list, int count) => list.InsertRange(0, Enumerable.Repeat(default(T)!, count));
}
