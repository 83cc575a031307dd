namespace Norvane;

/// <summary>Hears how the count of one item has changed.</summary>
public delegate void InventoryItemCountChangeHandler(string itemKey, int oldCount, int newCount);

/// <summary>Counts by item key. Whatever the player owns, from coins to upgrade levels, is a count in an inventory.</summary>
public interface IInventory : IDataSet
{
    string DisplayName { get; }

    /// <summary>The item and the size of the change.</summary>
    event Action<string, int>? onItemAdded;
    event Action<string, int>? onItemRemoved;
    /// <summary>The item and its new count.</summary>
    event Action<string, int>? onItemChanged;
    event Action<string>? onKeyAdded;
    event Action<string>? onKeyRemoved;
    void RegisterItemChange(string key, InventoryItemCountChangeHandler onCountChange);
    void UnregisterItemChange(string key, InventoryItemCountChangeHandler onCountChange);
    /// <summary>Stands for all changes of a <see cref="RemoveAll"/>.</summary>
    event Action? onRemoveAll;

    int GetItemCount(string itemKey);
    int GetItemCount(ItemKeyProvider itemKeyProvider);
    int TotalItemCount { get; }
    int ItemKeyCount { get; }
    /// <summary>Whether there is an entry, perhaps of 0.</summary>
    bool ContainsKey(string key);
    bool CanAddItem(string itemKey, int count);
    bool CanRemoveItem(string itemKey, int count);

    /// <summary>Answers the new count.</summary>
    int AddItem(string itemKey, int count, bool saveImmediately);
    int AddItem(ItemKeyProvider itemKeyProvider, int count, bool saveImmediately);
    void AddItem(IEnumerable<(string, int)> items, bool saveImmediately);
    void AddItem(IEnumerable<(ItemKeyProvider, int)> items, bool saveImmediately);

    /// <summary>Takes at most what is there; answers the new count.</summary>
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

    /// <summary>Starts over with a copy of these counts and tells nobody.</summary>
    void Initialize(IReadOnlyDictionary<string, int>? defaultDictionary);
    string[] AvailableItemKeys { get; }
    /// <summary>The counts themselves, in the order in which the items came.</summary>
    Dictionary<string, int> Dictionary { get; }
}
