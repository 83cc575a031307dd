namespace Norvane;

public interface IItemKey
{
    string? SaveID { get; }
    string? ItemCodeName { get; }
}

/// <summary>
/// Identifies one saved object of a kind of item. For keys without a save ID, <see cref="Equals(ItemKey)"/> always returns false, while the
/// operator treats them all as equal.
/// </summary>
public struct ItemKey : IItemKey, IEquatable<ItemKey>
{
    [Authored] string? _saveID;
    [Authored] string? _itemCodeName;
    [Authored] string? _keywords;

    public string? SaveID { readonly get => _saveID; set => _saveID = value; }
    public string? ItemCodeName { readonly get => _itemCodeName; set => _itemCodeName = value; }

    public readonly bool Equals(ItemKey other) => !string.IsNullOrEmpty(other._saveID) && _saveID == other._saveID
        && _itemCodeName == other._itemCodeName;
    public override readonly bool Equals(object? obj) => obj is ItemKey other && Equals(other);
    public override readonly int GetHashCode() => HashCode.Combine(_saveID, _itemCodeName);

    public static bool operator ==(ItemKey left, ItemKey right) =>
        string.IsNullOrEmpty(left._saveID) ? string.IsNullOrEmpty(right._saveID) : left.Equals(right);
    public static bool operator !=(ItemKey left, ItemKey right) => !(left == right);

    public override readonly string ToString() => $"[{_saveID}-{_itemCodeName}{{{_keywords}}}]";
    public readonly void ShowTotal() => Log.Info(ToString());
}

/// <summary>A slot for customization objects on a character; the asset itself is the identity.</summary>
public class SlotKey : DataAsset;

/// <summary>An object that can be put into a slot; the asset itself is the identity.</summary>
[Toolkit]
public class CustomizationObjectKey : DataAsset;
