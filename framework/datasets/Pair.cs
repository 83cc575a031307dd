namespace Norvane;

/// <summary>A key and its value; derived classes close it over their own types.</summary>
public class Pair<TKey, TValue>
{
    public TKey Key = default!;
    public TValue Value = default!;
}

/// <summary>A key and value as a struct, for authored dictionary entries.</summary>
public struct TarvosDictionaryPair<TKey, TValue>
{
    public TKey Key;
    public TValue Value;
}
