using System.Runtime.CompilerServices;

namespace Norvane;

/// <summary>
/// A dictionary for generic classes with hundreds of instantiations. For each type of value, the runtime loads about fifteen types for a
/// normal dictionary. Here it only loads one, because the values are stored as objects.
/// </summary>
public sealed class LeanDictionary<TKey, TValue>(IEqualityComparer<TKey>? comparer = null) : Dictionary<TKey, object?>(comparer)
    where TKey : notnull where TValue : class
{
    public new TValue? this[TKey key]
    {
        get => Unsafe.As<TValue?>(base[key]);
        set => base[key] = value;
    }

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value)
    {
        var isThere = base.TryGetValue(key, out var found);
        value = Unsafe.As<TValue>(found);
        return isThere;
    }

    /// <summary>Returns null if there is no such key.</summary>
    public TValue? Find(TKey key) => TryGetValue(key, out var value) ? value : null;

    /// <summary>Returns a normal dictionary with the same entries.</summary>
    public Dictionary<TKey, TValue> ToDictionary()
    {
        var copy = new Dictionary<TKey, TValue>(Comparer);
        foreach (var (key, value) in this) copy.Add(key, (TValue)value!);
        return copy;
    }
}
