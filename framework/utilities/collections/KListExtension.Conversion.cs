namespace Norvane;

/// <summary>An action that can change the index of the loop.</summary>
public delegate void ForAction<T1>(T1 element, ref int index);

// Conversions between collections, loops with different parameters, and returning collections to their pools.
public static partial class KListExtension
{
    public static HashSet<T> CreateSet<T>(this ICollection<T> collection) => [.. collection];

    public static List<T> CreateList<T>(this ISet<T> set) => [.. set];

    public static T[] CreateArray<T>(this ISet<T> set) => [.. set];

    /// <summary>Casts every element. Those of another type become null.</summary>
    public static TTo?[] CastToArray<TFrom, TTo>(this ICollection<TFrom> collection) where TFrom : class? where TTo : class, TFrom =>
        [.. collection.Select(element => element as TTo)];

    public static ICollection<TTo?> CastToCollection<TFrom, TTo>(this ICollection<TFrom> collection) where TFrom : class?
        where TTo : class, TFrom =>
            collection.CastToArray<TFrom, TTo>();

    /// <summary>Returns only the elements of the derived type.</summary>
    public static List<TTo> ToListLower<TFrom, TTo>(this IList<TFrom> from) where TFrom : class? where TTo : class, TFrom =>
        [.. from.OfType<TTo>()];

    public static List<TUpper> ToListUpper<TLower, TUpper>(this IList<TLower> from) where TLower : class?, TUpper where TUpper : class? =>
        [.. from];

    public static List<object?> GetBoxedList<T>(this IList<T> unboxedList) => [.. unboxedList];

    public static object?[] GetBoxedArray<T>(this IList<T> unboxedList) => [.. unboxedList];

    public static ICollection<TOut> GetCollectionAs<TIn, TOut>(this ICollection<TIn> collection, Func<TIn, TOut> converter) =>
        collection.Select(converter).ToArray();

    public static Dictionary<TKeyOut, TValueOut> GetDictionaryAs<TKeyIn, TValueIn, TKeyOut, TValueOut>(
        this Dictionary<TKeyIn, TValueIn> dictionary)
        where TKeyIn : class, TKeyOut where TValueIn : class, TValueOut where TKeyOut : class where TValueOut : class =>
        dictionary.ToDictionary(pair => (TKeyOut)pair.Key, pair => (TValueOut)pair.Value);

    public static void DoForeach<T>(this ICollection<T> collection, Action<T>? action)
    {
        if (action is null) return;
        foreach (var element in collection) action(element);
    }

    public static IList<T> DoForeach<T>(this IList<T> list, EngineAction<T>? action)
    {
        if (action is null) return list;
        foreach (var element in list) action(element);
        return list;
    }

    public static IList<T> DoForeach<T>(this T[] array, EngineAction<T>? action)
    {
        if (action is null) return array;
        foreach (var element in array) action(element);
        return array;
    }

    public static void DoForeachIf<T>(this ICollection<T> collection, EngineAction<T>? action, Predicate<T> predicate)
    {
        foreach (var element in collection)
            if (predicate(element)) action?.Invoke(element);
    }

    public static void DoFor(this int count, Action<int> action)
    {
        for (var i = 0; i < count; i++) action(i);
    }

    public static void DoFor<T>(this IList<T> list, ForAction<T> action)
    {
        for (var i = 0; i < list.Count; i++) action(list[i], ref i);
    }

    public static void DoFor<T>(this T[] array, ForAction<T> action) => DoFor((IList<T>)array, action);

    // The overloads below pass parameters to the action, so that a static lambda without allocations can be used.

    public static void ForEach<T>(this List<T>? list, Action<T, int> action)
    {
        for (var i = 0; i < list?.Count; i++) action(list[i], i);
    }

    public static void ForEach<T, P1>(this List<T>? list, Action<T, P1> action, P1 param1)
    {
        for (var i = 0; i < list?.Count; i++) action(list[i], param1);
    }

    public static void ForEach<T, P1, P2>(this List<T>? list, Action<T, P1, P2> action, P1 param1, P2 param2)
    {
        for (var i = 0; i < list?.Count; i++) action(list[i], param1, param2);
    }

    public static void ForEach<T, P1, P2, P3>(this List<T>? list, Action<T, P1, P2, P3> action, P1 param1, P2 param2, P3 param3)
    {
        for (var i = 0; i < list?.Count; i++) action(list[i], param1, param2, param3);
    }

    public static void ForEach<T, P1>(this List<T>? list, Action<T, int, P1> action, P1 param1)
    {
        for (var i = 0; i < list?.Count; i++) action(list[i], i, param1);
    }

    public static void ForEach<T, P1, P2>(this List<T>? list, Action<T, int, P1, P2> action, P1 param1, P2 param2)
    {
        for (var i = 0; i < list?.Count; i++) action(list[i], i, param1, param2);
    }

    public static void ForEach<T, P1, P2, P3>(this List<T>? list, Action<T, int, P1, P2, P3> action, P1 param1, P2 param2, P3 param3)
    {
        for (var i = 0; i < list?.Count; i++) action(list[i], i, param1, param2, param3);
    }

    public static void ForEach<T, V, P1>(this List<T>? list, Func<T, V> selector, Action<V, P1> action, P1 param1)
    {
        for (var i = 0; i < list?.Count; i++) action(selector(list[i]), param1);
    }

    public static void ForEach<T, V, P1, P2>(this List<T>? list, Func<T, V> selector, Action<V, P1, P2> action, P1 param1, P2 param2)
    {
        for (var i = 0; i < list?.Count; i++) action(selector(list[i]), param1, param2);
    }

    public static void ForEach<T, V, P1, P2, P3>(this List<T>? list, Func<T, V> selector, Action<V, P1, P2, P3> action, P1 param1,
        P2 param2, P3 param3)
    {
        for (var i = 0; i < list?.Count; i++) action(selector(list[i]), param1, param2, param3);
    }

    /// <summary>Calls the action for each element of the depend list, with the element of the loop list at the same index.</summary>
    public static void DoDependentLoopAction<T1, T2>(this List<T1> loopList, List<T2> dependList,
        Action<T1, T2, int, int, List<T1>, List<T2>> loopAction)
    {
        var length = Math.Min(loopList.Count, dependList.Count);
        for (var i = 0; i < dependList.Count; i++)
        {
            var loopIndex = length == 0 ? 0 : i % length;
            loopAction(loopList[loopIndex], dependList[i], loopIndex, i, loopList, dependList);
        }
    }

    public static void PoolReturn<T>(this HashSet<T> instance) => HHashSetPool<T>.Return(instance);

    public static void PoolReturn<T>(this List<T> instance) => HListPool<T>.Return(instance);

    public static void PoolReturn<T>(this T[] instance) => HArrayPool<T>.Return(instance);
}
