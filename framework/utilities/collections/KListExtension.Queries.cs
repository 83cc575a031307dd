namespace Norvane;

// Queries, random selection, sorting and aggregation.
public static partial class KListExtension
{
    static Random rng => Chance.Generator;

    public static bool ConditionExists<T>(this ICollection<T> collection, Predicate<T> condition) =>
        collection.TryFindFirstWith(condition, out _);

    public static bool ConditionNotExists<T>(this ICollection<T> collection, Predicate<T> condition) =>
        !collection.TryFindFirstWith(condition, out _);

    public static bool TryFindFirstWith<T>(this ICollection<T> collection, Predicate<T> condition, [MaybeNullWhen(false)] out T element)
    {
        foreach (var candidate in collection)
        {
            if (!condition(candidate)) continue;
            element = candidate;
            return true;
        }
        element = default;
        return false;
    }

    /// <summary>Returns all matching elements, or null if there are none.</summary>
    public static List<T>? FindAllWith<T>(this ICollection<T> collection, Predicate<T> condition)
    {
        List<T>? found = null;
        foreach (var element in collection)
            if (condition(element)) (found ??= []).Add(element);
        return found;
    }

    /// <summary>Returns the first matching element. Unlike LINQ, returns the default if there is none or the list is null.</summary>
    public static T? First<T>(this List<T>? list, Func<T, bool> func)
    {
        for (var i = 0; i < list?.Count; i++)
            if (func(list[i])) return list[i];
        return default;
    }

    public static bool Some<T>(this List<T>? list, Func<T, bool> func)
    {
        for (var i = 0; i < list?.Count; i++)
            if (func(list[i])) return true;
        return false;
    }

    public static int LastIndex<T>(this ICollection<T> collection) => collection.Count - 1;

    public static T Latest<T>(this List<T> list) => list[^1];

    public static T GetRandom<T>(this List<T> list, T defaultValue) => list.Count == 0 ? defaultValue : list[Chance.Range(0, list.Count)];

    public static void Shuffle<T>(this IList<T> list)
    {
        for (var n = list.Count - 1; n > 0; n--) Swap(list, rng.Next(n + 1), n);
    }

    /// <summary>Swaps two random elements, the given number of times.</summary>
    public static void RandomizeListOrder<T>(this List<T> list, int iteration)
    {
        for (var i = 0; i < iteration; i++) Swap(list, Chance.Range(0, list.Count), Chance.Range(0, list.Count));
    }

    static void Swap<T>(IList<T> list, int a, int b) => (list[a], list[b]) = (list[b], list[a]);

    /// <summary>Sorts in place. The comparison returns whether the first argument comes before the second.</summary>
    public static void QuickSort<T>(this List<T> list, Func<T, T, bool> comparison) => list.Sort((a, b) =>
        (comparison(a, b), comparison(b, a)) switch { (true, false) => -1, (false, true) => 1, _ => 0 });

    /// <summary>Combines the list into one value, starting at the front, without the elements to skip.</summary>
    public static TResult Reduce<T, TResult>(this List<T>? list, Func<TResult, TResult, TResult> reducer, Func<T, TResult> getValue,
        TResult initialValue, Func<T, bool>? skip = null)
    {
        var result = initialValue;
        for (var i = 0; i < list?.Count; i++)
            if (skip?.Invoke(list[i]) != true) result = reducer(result, getValue(list[i]));
        return result;
    }

    /// <summary>Passes an argument to the reducer, so that no closure is needed.</summary>
    public static TResult Reduce<T, TResult, TArg>(this List<T>? list, Func<TResult, TResult, TArg, TResult> reducer,
        Func<T, TResult> getValue, TResult initialValue, TArg reducerArg1, Func<T, bool>? skip = null)
    {
        var result = initialValue;
        for (var i = 0; i < list?.Count; i++)
            if (skip?.Invoke(list[i]) != true) result = reducer(result, getValue(list[i]), reducerArg1);
        return result;
    }

    public static float ReturnMaxFloat(float acc, float cur) => acc > cur ? acc : cur;

    public static float ReturnMinFloat(float acc, float cur) => acc < cur ? acc : cur;
}
