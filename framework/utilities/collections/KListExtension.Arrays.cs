namespace Norvane;

// List operations for arrays. Each returns a new array and does not change the old one.
public static partial class KListExtension
{
    public static T[] ArrayAdd<T>(this T[] target, T item) => [.. target, item];

    public static T[] ArrayAdd<T>(this T[]? target, T[]? items) => [.. target ?? [], .. items ?? []];

    public static T[] ArrayAddRange<T>(this T[]? target, ICollection<T>? items) => [.. target ?? [], .. items ?? []];

    public static T[] ArrayRemoveAt<T>(this T[] source, int index) => [.. source[..index], .. source[(index + 1)..]];

    /// <summary>Returns the same array if nothing matches.</summary>
    public static T[] ArrayRemoveIf<T>(this T[] givenArray, Predicate<T> predicate)
    {
        var rest = Array.FindAll(givenArray, item => !predicate(item));
        return rest.Length == givenArray.Length ? givenArray : rest;
    }

    /// <summary>Removes the last element that equals the item.</summary>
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
