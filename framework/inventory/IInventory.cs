namespace Norvane;

/// <summary>Called when the count of an item has changed.</summary>
public delegate void InventoryItemCountChangeHandler(string itemKey, int oldCount, int newCount);

/// <summary>Item counts by key. Everything that the player owns, from coins to upgrade levels, is a count in an inventory.</summary>
public interface IInventory : IDataSet
{
    string DisplayName { get; }

    /// <summary>Arguments: item key, amount that was added.</summary>
    event Action<string, int>? onItemAdded;
    event Action<string, int>? onItemRemoved;
    /// <summary>Arguments: item key, new count.</summary>
    event Action<string, int>? onItemChanged;
    event Action<string>? onKeyAdded;
    event Action<string>? onKeyRemoved;
    void RegisterItemChange(string key, InventoryItemCountChangeHandler onCountChange);
    void UnregisterItemChange(string key, InventoryItemCountChangeHandler onCountChange);
    /// <summary>Raised once by <see cref="RemoveAll"/> instead of the events for each item.</summary>
    event Action? onRemoveAll;

    int GetItemCount(string itemKey);
    int GetItemCount(ItemKeyProvider itemKeyProvider);
    int TotalItemCount { get; }
    int ItemKeyCount { get; }
    /// <summary>Returns whether there is an entry, even if its count is 0.</summary>
    bool ContainsKey(string key);
    bool CanAddItem(string itemKey, int count);
    bool CanRemoveItem(string itemKey, int count);

    /// <summary>Returns the new count.</summary>
    int AddItem(string itemKey, int count, bool saveImmediately);
    int AddItem(ItemKeyProvider itemKeyProvider, int count, bool saveImmediately);
    void AddItem(IEnumerable<(string, int)> items, bool saveImmediately);
    void AddItem(IEnumerable<(ItemKeyProvider, int)> items, bool saveImmediately);

    /// <summary>Removes at most the existing amount. Returns the new count.</summary>
    int RemoveItem(string itemKey, int count, bool saveImmediately);
    int RemoveItem(ItemKeyProvider itemKeyProvider, int count, bool saveImmediately);
    void RemoveItem(IEnumerable<(string, int)> items, bool saveImmediately);
    void RemoveItem(IEnumerable<(ItemKeyProvider, int)> items, bool saveImmediately);
    bool DeleteItemEntry(string itemKey, bool saveImmediately);

    int SetItemCount(string itemKey, int count, bool saveImmediately);
    int SetItemCount(ItemKeyProvider itemKeyProvider, int count, bool saveImmediately);
    void SetItemCount(IEnumerable<(string, int)> items, bool saveImmediately);
    void SetItemCount(IEnumerable<(ItemKeyProvider, int)> items, bool saveImmediately);
    void RemoveAll(bool saveImmediately);

    /// <summary>Replaces all counts with a copy of these, without raising events.</summary>
    void Initialize(IReadOnlyDictionary<string, int>? defaultDictionary);
    string[] AvailableItemKeys { get; }
    /// <summary>The counts, in the order in which the items were added.</summary>
    Dictionary<string, int> Dictionary { get; }
}
