/*
 * Gives static access to one global InventoryData, so that callers need no reference to it. Calls
 * that read or change counts, and those that subscribe, go through Data and throw while there is
 * no inventory. Calls that unsubscribe go through Leaving and do nothing in that case. The counts
 * and the handlers are kept by the InventoryData, not here. The extension methods offer the same
 * calls on an item key and leave saving to the caller.
 */
namespace Norvane;

/// <summary>Shortcuts to the player's inventory, which is global. Available as soon as the application's data is.</summary>
public class DefaultPlayerInventory : InjectionPersistentSingleton<DefaultPlayerInventory>
{
    [Authored] DSGetter<InventoryData> _mainInventory = DSGetter<InventoryData>.SingleGlobal();

    public static InventoryData Data =>
        instance?._mainInventory.Data ?? throw new InvalidOperationException("There is no main inventory yet.");

    public static event Action<string, int> onItemAdded
    {
        // The handler is attached to the inventory itself, so subscribing before the inventory
        // exists throws.
        add => Data.onItemAdded += value;
        remove => Leaving(data => data.onItemAdded -= value);
    }

    public static event Action<string, int> onItemRemoved
    {
        add => Data.onItemRemoved += value;
        remove => Leaving(data => data.onItemRemoved -= value);
    }

    public static event Action<string, int> onItemChanged
    {
        add => Data.onItemChanged += value;
        remove => Leaving(data => data.onItemChanged -= value);
    }

    /// <summary>
    /// Reads the string key directly, so the key must not be null. The ItemKeyProvider overloads of
    /// InventoryData, which log a missing key and return 0, are not used here.
    /// </summary>
    public static int GetItemCount(ItemKeyProvider key) => Data.GetItemCount(key.Key);

    public static int AddItem(ItemKeyProvider key, int count, bool saveImmediately)
    {
        Data.AddItem(key.Key, count, saveImmediately);
        // The count is read again because handlers may have changed it during the call. With 5
        // held, adding 3 gives 8; if a handler then removes 2, this returns 6, while Data.AddItem
        // itself returns 8.
        return GetItemCount(key);
    }

    public static int SetItemCount(ItemKeyProvider key, int count, bool saveImmediately)
    {
        Data.SetItemCount(key.Key, count, saveImmediately);
        return GetItemCount(key);
    }

    public static int RemoveItem(ItemKeyProvider key, int count, bool saveImmediately)
    {
        Data.RemoveItem(key.Key, count, saveImmediately);
        // Removing more than is held ends at 0: with 5 held, removing 8 returns 0.
        return GetItemCount(key);
    }

    public static void AddItem(IEnumerable<(string, int)> items, bool saveImmediately) => Data.AddItem(items, saveImmediately);
    /// <summary>
    /// Pairs without a key provider are logged and skipped, and the others are still added. If
    /// saving is requested, it happens once, after the last pair.
    /// </summary>
    public static void AddItem(IEnumerable<(ItemKeyProvider, int)> items, bool saveImmediately) => Data.AddItem(items, saveImmediately);
    public static void SetItemCount(IEnumerable<(string, int)> items, bool saveImmediately) => Data.SetItemCount(items, saveImmediately);
    public static void SetItemCount(IEnumerable<(ItemKeyProvider, int)> items, bool saveImmediately) =>
        Data.SetItemCount(items, saveImmediately);
    public static void RemoveItem(IEnumerable<(string, int)> items, bool saveImmediately) => Data.RemoveItem(items, saveImmediately);
    public static void RemoveItem(IEnumerable<(ItemKeyProvider, int)> items, bool saveImmediately) =>
        Data.RemoveItem(items, saveImmediately);

    public static void RegisterItemChange(string key, InventoryItemCountChangeHandler onCountChange) =>
        Data.RegisterItemChange(key, onCountChange);
    public static void RegisterItemChange(ItemKeyProvider key, InventoryItemCountChangeHandler onCountChange) =>
        RegisterItemChange(key.Key, onCountChange);
    public static void UnregisterItemChange(string key, InventoryItemCountChangeHandler onCountChange) =>
        Leaving(data => data.UnregisterItemChange(key, onCountChange));
    public static void UnregisterItemChange(ItemKeyProvider key, InventoryItemCountChangeHandler onCountChange) =>
        UnregisterItemChange(key.Key, onCountChange);

    /// <summary>
    /// Goes through InventoryData.SaveData, so onBeforeSave is raised and loaned counts are
    /// replaced for the save.
    /// </summary>
    public static void SaveData() => Data.SaveData(null);

    protected override void OnInitializeInjected()
    {
        base.OnInitializeInjected();
        // The result is not needed. The call is made for its effect on the getter, whose Data the
        // static members read.
        _mainInventory.GetDataSet(null);
    }

    // Listeners also unsubscribe while the game closes, when the inventory may already be gone.
    static void Leaving(Action<InventoryData> leave)
    {
        if (Present?._mainInventory.Data is { } data) leave(data);
    }
}

/// <summary>Shortcuts to an item's count in the player's inventory.</summary>
public static partial class HInventoryExtensions
{
    public static void RegisterOnChange(this ItemKeyProvider key, InventoryItemCountChangeHandler onCountChange) =>
        DefaultPlayerInventory.RegisterItemChange(key, onCountChange);
    public static void UnregisterOnChange(this ItemKeyProvider key, InventoryItemCountChangeHandler onCountChange) =>
        DefaultPlayerInventory.UnregisterItemChange(key, onCountChange);
    public static int GetCountInDefaultInventory(this ItemKeyProvider key) => DefaultPlayerInventory.GetItemCount(key);
    /// <summary>
    /// These three shortcuts do not save. The change reaches the save with a later SaveData, or
    /// with a later change that saves immediately.
    /// </summary>
    public static void AddToDefaultInventory(this ItemKeyProvider key, int count) => DefaultPlayerInventory.AddItem(key, count, false);
    public static void SetToDefaultInventory(this ItemKeyProvider key, int count) => DefaultPlayerInventory.SetItemCount(key, count, false);
    public static void RemoveFromDefaultInventory(this ItemKeyProvider key, int count) =>
        DefaultPlayerInventory.RemoveItem(key, count, false);
}
