/*
 * Passes each inventory call, property and event subscription on to OriginalInventory and keeps no
 * items of its own. A change made through the clone is therefore a change to the original, and
 * both report the same counts. The manifest first looks up the original, then stores it in the
 * clone, and only then installs the clone for the actor. From then on, the clone is also bound as
 * the actor's IInventory.
 */
namespace Blastrix;

/// <summary>Forwards to another actor's inventory. Through it, the unit has the player's inventory as its own.</summary>
public class DS_CloneInventory : DataSet, IInventory
{
    /// <summary>
    /// Must be set before any other inventory member is used, because they all dereference it
    /// without a check.
    /// </summary>
    public IInventory OriginalInventory { get; set; } = null!;

    public string DisplayName => OriginalInventory.DisplayName;

    /// <summary>
    /// Handlers are attached to the original itself, so they also hear changes that were not made
    /// through the clone. They do not move along if OriginalInventory is replaced: unsubscribe
    /// while the same original is still set, or the handler stays on the old one.
    /// </summary>
    public event Action<string, int>? onItemAdded
    {
        add => OriginalInventory.onItemAdded += value;
        remove => OriginalInventory.onItemAdded -= value;
    }

    public event Action<string, int>? onItemRemoved
    {
        add => OriginalInventory.onItemRemoved += value;
        remove => OriginalInventory.onItemRemoved -= value;
    }

    public event Action<string, int>? onItemChanged
    {
        add => OriginalInventory.onItemChanged += value;
        remove => OriginalInventory.onItemChanged -= value;
    }

    public event Action<string>? onKeyAdded
    {
        add => OriginalInventory.onKeyAdded += value;
        remove => OriginalInventory.onKeyAdded -= value;
    }

    public event Action<string>? onKeyRemoved
    {
        add => OriginalInventory.onKeyRemoved += value;
        remove => OriginalInventory.onKeyRemoved -= value;
    }

    public event Action? onRemoveAll { add => OriginalInventory.onRemoveAll += value; remove => OriginalInventory.onRemoveAll -= value; }
    /// <summary>
    /// The original keeps these handlers too, so the same rule holds as for the events: unregister
    /// before OriginalInventory is replaced.
    /// </summary>
    public void RegisterItemChange(string key, InventoryItemCountChangeHandler onCountChange) =>
        OriginalInventory.RegisterItemChange(key, onCountChange);
    public void UnregisterItemChange(string key, InventoryItemCountChangeHandler onCountChange) =>
        OriginalInventory.UnregisterItemChange(key, onCountChange);

    /// <summary>
    /// Nothing is cached here, so a count is as current as the original's.
    /// </summary>
    public int GetItemCount(string itemKey) => OriginalInventory.GetItemCount(itemKey);
    public int GetItemCount(ItemKeyProvider itemKeyProvider) => OriginalInventory.GetItemCount(itemKeyProvider);
    public int TotalItemCount => OriginalInventory.TotalItemCount;
    public int ItemKeyCount => OriginalInventory.ItemKeyCount;
    public bool ContainsKey(string key) => OriginalInventory.ContainsKey(key);
    /// <summary>
    /// Limits are the original's alone; the clone adds none for its actor.
    /// </summary>
    public bool CanAddItem(string itemKey, int count) => OriginalInventory.CanAddItem(itemKey, count);
    public bool CanRemoveItem(string itemKey, int count) => OriginalInventory.CanRemoveItem(itemKey, count);

    /// <summary>
    /// The result and the handling of saveImmediately come from the original. The clone does not
    /// save anything itself.
    /// </summary>
    public int AddItem(string itemKey, int count, bool saveImmediately) => OriginalInventory.AddItem(itemKey, count, saveImmediately);
    public int AddItem(ItemKeyProvider itemKeyProvider, int count, bool saveImmediately) =>
        OriginalInventory.AddItem(itemKeyProvider, count, saveImmediately);
    /// <summary>
    /// The sequence is handed on without being enumerated here, so a lazy one is not consumed
    /// before the original reads it.
    /// </summary>
    public void AddItem(IEnumerable<(string, int)> items, bool saveImmediately) => OriginalInventory.AddItem(items, saveImmediately);
    public void AddItem(IEnumerable<(ItemKeyProvider, int)> items, bool saveImmediately) =>
        OriginalInventory.AddItem(items, saveImmediately);

    public int RemoveItem(string itemKey, int count, bool saveImmediately) => OriginalInventory.RemoveItem(itemKey, count, saveImmediately);
    public int RemoveItem(ItemKeyProvider itemKeyProvider, int count, bool saveImmediately) =>
        OriginalInventory.RemoveItem(itemKeyProvider, count, saveImmediately);
    public void RemoveItem(IEnumerable<(string, int)> items, bool saveImmediately) => OriginalInventory.RemoveItem(items, saveImmediately);
    public void RemoveItem(IEnumerable<(ItemKeyProvider, int)> items, bool saveImmediately) =>
        OriginalInventory.RemoveItem(items, saveImmediately);
    public bool DeleteItemEntry(string itemKey, bool saveImmediately) => OriginalInventory.DeleteItemEntry(itemKey, saveImmediately);

    public int SetItemCount(string itemKey, int count, bool saveImmediately) =>
        OriginalInventory.SetItemCount(itemKey, count, saveImmediately);
    public int SetItemCount(ItemKeyProvider itemKeyProvider, int count, bool saveImmediately) =>
        OriginalInventory.SetItemCount(itemKeyProvider, count, saveImmediately);
    public void SetItemCount(IEnumerable<(string, int)> items, bool saveImmediately) =>
        OriginalInventory.SetItemCount(items, saveImmediately);
    public void SetItemCount(IEnumerable<(ItemKeyProvider, int)> items, bool saveImmediately) =>
        OriginalInventory.SetItemCount(items, saveImmediately);
    /// <summary>
    /// Empties the original, and so affects everyone who uses it, not just the clone's actor.
    /// </summary>
    public void RemoveAll(bool saveImmediately) => OriginalInventory.RemoveAll(saveImmediately);

    /// <summary>
    /// Also acts on the shared original. Installing the clone does not call this, so the items
    /// already there are kept.
    /// </summary>
    public void Initialize(IReadOnlyDictionary<string, int>? defaultDictionary) => OriginalInventory.Initialize(defaultDictionary);
    public string[] AvailableItemKeys => OriginalInventory.AvailableItemKeys;
    /// <summary>
    /// Returns the very object that the original returns; no copy is made here.
    /// </summary>
    public Dictionary<string, int> Dictionary => OriginalInventory.Dictionary;

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        // Binds the clone under the interface as well, for code that asks for an IInventory and
        // does not know this class.
        BindField<IInventory>(context);
    }
}

/// <summary>Gives an actor a <see cref="DS_CloneInventory"/> for the inventory that the getter finds.</summary>
[Toolkit]
public class MNF_CloneInventory : MBDataSetManifest
{
    [Authored] DSInstaller<DS_CloneInventory> _cloneInventory = new();
    [Authored] DSGetter<IInventory> _fetchedInventory = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        // Has to precede the installation. Once the clone is bound as the actor's IInventory, the
        // getter could find the clone itself, and each forwarded call would then recurse without
        // end. The getter must find an inventory: a null would pass here and fail only when the
        // clone is first used.
        _cloneInventory.DataSet!.OriginalInventory = _fetchedInventory.GetDataSet(actor)!;
        _cloneInventory.InstallField(actor);
    }
}
