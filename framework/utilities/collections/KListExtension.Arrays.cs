namespace Norvane;

// Arrays edited like lists: each change gives a new array, and the old one stays as it is.
public static partial class KListExtension
{
    public static T[] ArrayAdd<T>(this T[] target, T item) => [.. target, item];

    public static T[] ArrayAdd<T>(this T[]? target, T[]? items) => [.. target ?? [], .. items ?? []];

    public static T[] ArrayAddRange<T>(this T[]? target, ICollection<T>? items) => [.. target ?? [], .. items ?? []];

    public static T[] ArrayRemoveAt<T>(this T[] source, int index) => [.. source[..index], .. source[(index + 1)..]];

    /// <summary>The array without the matching elements; the very same array when nothing matches.</summary>
    public static T[] ArrayRemoveIf<T>(this T[] givenArray, Predicate<T> predicate)
    {
        var rest = Array.FindAll(givenArray, item => !predicate(item));
        return rest.Length == givenArray.Length ? givenArray : rest;
    }

    /// <summary>The array without the last element equal to the item.</summary>
    public static T[] ArrayRemoveSingle<T>(this T[] target, T item)
    {
        var index = Array.LastIndexOf(target, item);
        return index < 0 ? target : target.ArrayRemoveAt(index);
    }

    public static T[] ArrayRemoveMultiple<T>(this T[] target, T item) =>
        target.ArrayRemoveIf(element => EqualityComparer<T>.Default.Equals(element, item));

    public static T GetLatest<T>(this T[] array) => array[^1];

    public static T SetLatest<T>(this T[] array, T item) => array[^1] = item;
}
