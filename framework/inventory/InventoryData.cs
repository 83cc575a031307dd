/*
 * Keeps item counts in a dictionary and tells listeners about changes. Single changes work out the
 * new count in long, store it, raise the events through Put, TellCount and Drop, and then save if
 * asked. Bulk changes call the single ones without saving and save once at the end. The setup
 * methods, which take a config or a whole dictionary, write the counts directly, without events or
 * saving. SaveData briefly swaps in the counts of CountsAfterLoan, so that loaned items do not
 * reach the save.
 */
namespace Norvane;

/// <summary>
/// Item counts by key. Events are raised after the new count is set, in this order: key added, amount, handlers of the item, new count, key
/// removed. Counts are limited to the range of int.
/// </summary>
public class InventoryData : DataSet, IInventory
{
    [Authored] StringIntDictionary _itemDictionary = [];
    [Authored] bool _autoRemoveKeysOnZeroAmount;
    [Authored] string _displayName = "";
    [Authored, NonSerialized] string _serializedJson_itemDictionary = "";
    [Authored, NonSerialized] List<EngineObject> _serializedObject_itemDictionary = [];
    /// <summary>
    /// Handlers by item key. A value becomes null when its last handler is removed; the key stays.
    /// </summary>
    readonly Dictionary<string, InventoryItemCountChangeHandler?> _itemChangeSpecificEvents = [];

    /// <summary>
    /// The event is static, so without the reset its handlers would outlive the objects that
    /// registered them.
    /// </summary>
    static InventoryData() => Statics.OnReset(() => onBeforeSave = null);

    /// <summary>
    /// Raised before an inventory is saved. The sources of its items must be saved at the same moment. Otherwise, if the game is closed in
    /// between, the items would exist twice.
    /// </summary>
    public static event Action? onBeforeSave;

    public event Action<string, int>? onItemAdded;
    public event Action<string, int>? onItemRemoved;
    public event Action<string, int>? onItemChanged;
    public event Action<string>? onKeyAdded;
    public event Action<string>? onKeyRemoved;
    public event Action? onRemoveAll;

    /// <summary>
    /// Counts that are saved instead of the current ones, by item key. For items on loan, which the player must not keep if the game is
    /// killed.
    /// </summary>
    public Dictionary<string, int> CountsAfterLoan { get; } = [];

    public string DisplayName { get => _displayName; set => _displayName = value; }
    public Dictionary<string, int> Dictionary => _itemDictionary;
    public string[] AvailableItemKeys => [.. Dictionary.Keys];
    public int ItemKeyCount => Dictionary.Count;

    public int TotalItemCount
    {
        get
        {
            // The sum is made in long because it can exceed int: two counts of 2,000,000,000 would
            // overflow, but end at int.MaxValue here.
            long total = 0;
            foreach (var count in Dictionary.Values) total += count;
            return total.ToInt();
        }
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IInventory>(context);
    }

    public override void SaveData(string? category)
    {
        // Raised before the swap, so handlers see the real counts and can still change them or the
        // loans. A handler that saves an inventory raises this event again.
        onBeforeSave.InvokeSafe();
        SwapLoans();
        // The counts are swapped back even if saving throws; otherwise the player would go on with
        // the saved counts.
        try { base.SaveData(category); }
        finally { SwapLoans(); }
    }

    /// <summary>A negative count in a save is loaded as 0.</summary>
    public override object LoadData(string? category)
    {
        var loaded = (InventoryData)base.LoadData(category);
        // If the base call returns this same object, its current counts are left as they are.
        if (loaded == this) return this;
        // AvailableItemKeys is a copy of the keys, so the dictionary can be written during the
        // loop.
        foreach (var itemKey in loaded.AvailableItemKeys) loaded.Dictionary[itemKey] = Math.Max(0, loaded.Dictionary[itemKey]);
        return loaded;
    }

    public int GetItemCount(string itemKey) => Dictionary.GetValueOrDefault(itemKey);
    public int GetItemCount(ItemKeyProvider itemKeyProvider) =>
        IsThere(itemKeyProvider, "GetItemCount") ? GetItemCount(itemKeyProvider.Key) : 0;
    public bool ContainsKey(string key) => Dictionary.ContainsKey(key);
    public bool CanAddItem(string itemKey, int count) => true;
    /// <summary>
    /// False for an item without an entry, even if the count is 0.
    /// </summary>
    public bool CanRemoveItem(string itemKey, int count) => Dictionary.TryGetValue(itemKey, out var held) && held >= count;

    public int AddItem(string itemKey, int count, bool saveImmediately)
    {
        var old = GetItemCount(itemKey);
        // Added in long and then limited. With 2,147,483,640 held, adding 10 gives 2,147,483,647,
        // and onItemAdded reports 7, the amount that was really added.
        var now = ((long)old + count).ToInt();
        // Adding 0 of an unknown item still creates an entry and raises onKeyAdded, but no count
        // events follow.
        Put(itemKey, now);
        if (now != old)
        {
            onItemAdded?.Invoke(itemKey, now - old);
            TellCount(itemKey, old, now);
        }
        if (saveImmediately) SaveIfPersistent();
        return now;
    }

    public int RemoveItem(string itemKey, int count, bool saveImmediately)
    {
        if (!Dictionary.TryGetValue(itemKey, out var old))
        {
            Log.Info("Key no longer exists");
            return 0;
        }
        // With 5 held, removing 8 gives -3, which becomes 0, and onItemRemoved reports 5.
        var now = (int)Math.Clamp((long)old - count, 0, int.MaxValue);
        Dictionary[itemKey] = now;
        if (now != old)
        {
            onItemRemoved?.Invoke(itemKey, old - now);
            TellCount(itemKey, old, now);
        }
        // The entry is looked up again because handlers may have changed it. If one of them has
        // added 1 in the meantime, the key stays; if one has already removed the key, it is not
        // dropped twice.
        if (_autoRemoveKeysOnZeroAmount && Dictionary.TryGetValue(itemKey, out var left) && left == 0) Drop(itemKey);
        if (saveImmediately) SaveIfPersistent();
        return now;
    }

    public int SetItemCount(string itemKey, int count, bool saveImmediately)
    {
        var old = GetItemCount(itemKey);
        Put(itemKey, count);
        // No count event is raised for an unchanged count, though Put may have just raised
        // onKeyAdded for a new entry of 0.
        if (count == old) return count;

        // The difference is taken in long, as two int values can lie further apart than int can
        // hold.
        if (count > old) onItemAdded?.Invoke(itemKey, ((long)count - old).ToInt());
        else onItemRemoved?.Invoke(itemKey, ((long)old - count).ToInt());
        TellCount(itemKey, old, count);
        if (saveImmediately) SaveIfPersistent();
        return count;
    }

    public bool DeleteItemEntry(string itemKey, bool saveImmediately)
    {
        if (!Dictionary.TryGetValue(itemKey, out var old)) return false;
        // Set to 0 first, so that handlers read 0 while the entry still exists. The key then goes
        // whatever _autoRemoveKeysOnZeroAmount says. An entry that is already 0 raises just
        // onKeyRemoved.
        Dictionary[itemKey] = 0;
        if (old != 0)
        {
            onItemRemoved?.Invoke(itemKey, old);
            TellCount(itemKey, old, 0);
        }
        Drop(itemKey);
        if (saveImmediately) SaveIfPersistent();
        return true;
    }

    public void RemoveAll(bool saveImmediately)
    {
        // Neither branch calls the handlers of single items or onKeyRemoved, so code that follows
        // an item through RegisterItemChange must listen to onRemoveAll as well.
        if (_autoRemoveKeysOnZeroAmount) Dictionary.Clear();
        else
            foreach (var itemKey in AvailableItemKeys) Dictionary[itemKey] = 0;
        onRemoveAll?.Invoke();
        if (saveImmediately) SaveIfPersistent();
    }

    public int AddItem(ItemKeyProvider itemKeyProvider, int count, bool saveImmediately) =>
        IsThere(itemKeyProvider, "AddItem") ? AddItem(itemKeyProvider.Key, count, saveImmediately) : 0;

    public int RemoveItem(ItemKeyProvider itemKeyProvider, int count, bool saveImmediately) =>
        IsThere(itemKeyProvider, "RemoveItem") ? RemoveItem(itemKeyProvider.Key, count, saveImmediately) : 0;

    public int SetItemCount(ItemKeyProvider itemKeyProvider, int count, bool saveImmediately) =>
        IsThere(itemKeyProvider, "SetItemCount") ? SetItemCount(itemKeyProvider.Key, count, saveImmediately) : 0;

    // Save only once after all changes.

    public void AddItem(IEnumerable<(string, int)> items, bool saveImmediately)
    {
        foreach (var (itemKey, count) in items) AddItem(itemKey, count, false);
        if (saveImmediately) SaveIfPersistent();
    }

    public void RemoveItem(IEnumerable<(string, int)> items, bool saveImmediately)
    {
        foreach (var (itemKey, count) in items) RemoveItem(itemKey, count, false);
        if (saveImmediately) SaveIfPersistent();
    }

    public void SetItemCount(IEnumerable<(string, int)> items, bool saveImmediately)
    {
        foreach (var (itemKey, count) in items) SetItemCount(itemKey, count, false);
        if (saveImmediately) SaveIfPersistent();
    }

    public void AddItem(IEnumerable<(ItemKeyProvider, int)> items, bool saveImmediately) =>
        AddItem(ByKey(items, "bulk add"), saveImmediately);
    public void RemoveItem(IEnumerable<(ItemKeyProvider, int)> items, bool saveImmediately) =>
        RemoveItem(ByKey(items, "bulk remove"), saveImmediately);
    public void SetItemCount(IEnumerable<(ItemKeyProvider, int)> items, bool saveImmediately) =>
        SetItemCount(ByKey(items, "bulk set"), saveImmediately);

    /// <summary>
    /// The item needs no entry yet. Adding to a missing or null delegate gives the handler alone,
    /// and a handler that is registered twice is called twice.
    /// </summary>
    public void RegisterItemChange(string key, InventoryItemCountChangeHandler onCountChange) =>
        _itemChangeSpecificEvents[key] = _itemChangeSpecificEvents.GetValueOrDefault(key) + onCountChange;

    public void UnregisterItemChange(string key, InventoryItemCountChangeHandler onCountChange)
    {
        if (_itemChangeSpecificEvents.TryGetValue(key, out var handlers)) _itemChangeSpecificEvents[key] = handlers - onCountChange;
    }

    // No events are raised, because this is used to set up inventories.

    public void Initialize(IReadOnlyDictionary<string, int>? defaultDictionary)
    {
        // A new dictionary is made instead of clearing the old one, so this inventory's own
        // Dictionary can be passed in. A reference to Dictionary that was taken earlier no longer
        // shows the current counts. Null gives an empty inventory.
        _itemDictionary = [];
        foreach (var (itemKey, count) in defaultDictionary ?? new Dictionary<string, int>()) _itemDictionary.Add(itemKey, count);
    }

    /// <summary>
    /// The four config methods differ in what they keep. With a = 5 and b = 1 held and a = 3 in the
    /// config, adding gives a = 8 and b = 1, setting gives a = 3 and b = 1, removing leaves b = 1,
    /// and equalizing leaves a = 3.
    /// </summary>
    public void AddItemsFromConfig(CD_ItemCountConfig config)
    {
        foreach (var (itemKey, count) in config.GetDictionary()) Dictionary[itemKey] = ((long)GetItemCount(itemKey) + count).ToInt();
    }

    public void SetItemsFromConfig(CD_ItemCountConfig config)
    {
        foreach (var (itemKey, count) in config.GetDictionary()) Dictionary[itemKey] = count;
    }

    public void RemoveItemsByConfig(CD_ItemCountConfig config)
    {
        // The whole entry goes, whatever count the config has for it.
        foreach (var itemKey in config.GetDictionary().Keys) Dictionary.Remove(itemKey);
    }

    public void EqualizeFromConfig(CD_ItemCountConfig config) => Initialize(config.GetDictionary());

    /// <summary>Copies the counts to text, for code that can only store text.</summary>
    public void Serialize() =>
        HSerialization.GraphSerialize(_itemDictionary, out _serializedObject_itemDictionary, out _serializedJson_itemDictionary);

    /// <summary>
    /// Replaces the current counts with those of the last Serialize, or with none if nothing can be
    /// read.
    /// </summary>
    public void Deserialize()
    {
        HSerialization.GraphDeserialize<StringIntDictionary>(out var stored, _serializedObject_itemDictionary,
            _serializedJson_itemDictionary);
        _itemDictionary = stored ?? [];
    }

    void SwapLoans()
    {
        // The right side is read before either value is written, so this is a true exchange, and a
        // second call restores both. With 5 held and 2 after the loan, the save gets 2, and then 5
        // is held again.
        foreach (var itemKey in CountsAfterLoan.Keys)
            (CountsAfterLoan[itemKey], Dictionary[itemKey]) = (GetItemCount(itemKey), CountsAfterLoan[itemKey]);
    }

    void Put(string itemKey, int count)
    {
        // Must be checked before the write, which creates the entry. The event comes after it, so
        // handlers can read the new count.
        var isNew = !Dictionary.ContainsKey(itemKey);
        Dictionary[itemKey] = count;
        if (isNew) onKeyAdded?.Invoke(itemKey);
    }

    void Drop(string itemKey)
    {
        Dictionary.Remove(itemKey);
        onKeyRemoved?.Invoke(itemKey);
    }

    void TellCount(string itemKey, int old, int now)
    {
        if (_itemChangeSpecificEvents.TryGetValue(itemKey, out var handlers)) handlers?.Invoke(itemKey, old, now);
        onItemChanged?.Invoke(itemKey, now);
    }

    static IEnumerable<(string, int)> ByKey(IEnumerable<(ItemKeyProvider, int)> items, string operation)
    {
        // Runs lazily, so each item is checked just before it is changed. For A, a missing item
        // and B, the middle one is logged, and A and B are still changed.
        foreach (var (item, count) in items)
            if (IsThere(item, operation)) yield return (item.Key, count);
    }

    static bool IsThere(ItemKeyProvider? item, string operation)
    {
        if (item.IsAlive()) return true;
        // The exception is logged, not thrown, so a missing key provider does not stop the caller,
        // which returns 0 or skips the item.
        Log.Exception(new ArgumentNullException(null, $"ItemKeyProvider is null in {operation}."));
        return false;
    }
}

/// <summary>Installs an inventory.</summary>
public class MNF_InventoryData : MBDataSetManifest
{
    [Authored] DSInstaller<InventoryData> _inventory = new();

    public override void OnInstallManifestData(IActor? actor) => _inventory.InstallField(actor);
}

/// <summary>Initial item counts.</summary>
public class CD_ItemCountConfig : DataAsset
{
    [Authored] Dictionary<ItemKeyProvider, int> _dictionary = [];

    /// <summary>
    /// Builds a new dictionary on each call, so callers can change it freely. Two providers with
    /// the same string key make ToDictionary throw.
    /// </summary>
    public Dictionary<string, int> GetDictionary() => _dictionary.ToDictionary(entry => entry.Key.Key, entry => entry.Value);
}

/// <summary>Gives the player an initial amount of the main currency.</summary>
[Toolkit]
public class OnEnterSetItemCountState : MonoStateComponent
{
    [Authored] DSGetter<InventoryData> _inventoryData = DSGetter<InventoryData>.SingleGlobal();
    [Authored] ItemKeyProvider _mainCurrencyKey;
    [Authored] int _initialMainCurrencyAmount;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Sets the amount instead of adding it, so entering the state again returns the currency
        // to the initial amount. Listeners are told of a change, but nothing is saved here.
        _inventoryData.GetDataSet(Actor)!.SetItemCount(_mainCurrencyKey, _initialMainCurrencyAmount, false);
    }
}
