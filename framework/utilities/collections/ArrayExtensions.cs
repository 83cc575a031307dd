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

    /// <summary>Sorts in place. Not stable, but the same input always gives the same order of equal elements.</summary>
    public static void QuickSort<T>(this T[] list) where T : IComparable<T> => QuickSortInternal(list, 0, list.Length - 1);

    static void QuickSortInternal<T>(T[] list, int left, int right) where T : IComparable<T>
    {
        while (left < right)
        {
            var pivot = PartitionInternal(list, left, right);
            // Only recurse into the shorter side, so that a sorted list cannot overflow the stack.
            if (pivot - left < right - pivot)
            {
                QuickSortInternal(list, left, pivot - 1);
                left = pivot + 1;
            }
            else
            {
                QuickSortInternal(list, pivot + 1, right);
                right = pivot - 1;
            }
        }
    }

    /// <summary>Moves the last element to its final index, which is returned, and those that are not greater in front of it.</summary>
    static int PartitionInternal<T>(T[] list, int left, int right) where T : IComparable<T>
    {
        var (pivot, store) = (list[right], left);
        for (var i = left; i < right; i++)
            if (list[i].CompareTo(pivot) <= 0)
            {
                (list[i], list[store]) = (list[store], list[i]);
                store++;
            }
        (list[right], list[store]) = (list[store], pivot);
        return store;
    }
}
