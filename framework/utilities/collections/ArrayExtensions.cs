namespace Norvane;

/// <summary>Random picks, searches and sorting for arrays and sequences.</summary>
public static class ArrayExtensions
{
    /// <summary>Returns a random element, or the default for an empty or null array.</summary>
    public static T? GetRandom<T>(this T[]? array) => array is { Length: > 0 } ? array[Chance.Range(0, array.Length)] : default;

    /// <summary>Returns the index of the first match, or -1.</summary>
    public static int FindIndex<T>(this IEnumerable<T> items, Func<T, bool> predicate)
    {
        var index = 0;
        foreach (var item in items)
        {
            if (predicate(item)) return index;
            index++;
        }
        return -1;
    }

    public static int FindIndex<T>(this T[] array, T item) => Array.IndexOf(array, item);

    public static int IndexOf<T>(this IEnumerable<T> list, Func<T, bool> condition) => list.FindIndex(condition);

    public static void QuickSort<T>(this T[] list) where T : IComparable<T> => Array.Sort(list);
}
