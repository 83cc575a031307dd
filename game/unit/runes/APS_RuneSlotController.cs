namespace Blastrix;

/// <summary>The player's rune slots. A slot contains a full item key; null or empty for a free slot.</summary>
public interface IRuneSlotController
{
    int SlotCount { get; }
    /// <summary>Does not raise <see cref="OnRuneSlotChanged"/> for the runes in removed slots.</summary>
    void SetSlotCount(int slotCount);
    /// <summary>Returns null beyond the last slot.</summary>
    string? GetRuneAtSlot(int slotIndex);
    /// <summary>Saves the slot. Does not check the key, and ignores an index beyond the last slot.</summary>
    void SetRuneAtSlot(int slotIndex, string? runeKey);
    /// <summary>Raised on every write. Arguments: slot, old key, new key.</summary>
    event Action<int, string?, string?> OnRuneSlotChanged;
    /// <summary>Arguments: old count, new count.</summary>
    event Action<int, int> OnRuneSlotCountChanged;
    List<ItemKeyProvider> GetUnlockedRuneKeys();
    List<ItemKeyProvider> GetUnlockedAndUnpluggedRuneKeys();
}

public class APS_RuneSlotController : ApplicationMonoService<IRuneSlotController>, IRuneSlotController
{
    DS_RuneGlobal _runeGlobal = null!;
    DS_RuneGlobalPersistent _runeGlobalPersistent = null!;
    IInventory _inventory = null!;

    public event Action<int, string?, string?>? OnRuneSlotChanged;
    public event Action<int, int>? OnRuneSlotCountChanged;

    public int SlotCount => _runeGlobal.RuneSlotCount;
    protected override IRuneSlotController Service => this;
    StringListSyncVar Slots => _runeGlobalPersistent.RuneSlots;
    string ExpanderKey => _runeGlobal.RuneSlotCountExpanderKey.Key;

    public override void OnServiceBegin()
    {
        _runeGlobal = DS_RuneGlobal.GlobalSingle;
        _runeGlobalPersistent = GlobalDataSets.GetDataSet<DS_RuneGlobalPersistent>();
        _inventory = GlobalDataSets.GetDataSet<IInventory>();

        var hasExpander = _inventory.GetItemCount(ExpanderKey) > 0;
        if (!hasExpander) _inventory.RegisterItemChange(ExpanderKey, OnRuneSlotExpanderCountChanged);
        SetSlotCount(hasExpander ? SlotCount + 1 : SlotCount);
        ClearInvalidSlots();
    }

    public override void OnServiceStop() => _inventory.UnregisterItemChange(ExpanderKey, OnRuneSlotExpanderCountChanged);

    public void SetSlotCount(int slotCount)
    {
        while (Slots.Count < slotCount) Slots.Add("");
        while (Slots.Count > slotCount) Slots.RemoveAt(Slots.Count - 1);
        var oldCount = SlotCount;
        if (oldCount == slotCount) return;
        _runeGlobal.RuneSlotCount = slotCount;
        OnRuneSlotCountChanged?.Invoke(oldCount, slotCount);
    }

    public string? GetRuneAtSlot(int slotIndex)
    {
        if (slotIndex >= SlotCount) return null;
        // A download can replace the list with one of a different length.
        if (Slots.Count != SlotCount) SetSlotCount(SlotCount);
        return Slots[slotIndex];
    }

    public void SetRuneAtSlot(int slotIndex, string? runeKey)
    {
        if (slotIndex >= SlotCount) return;
        var oldKey = GetRuneAtSlot(slotIndex);
        // Never store null: a download removes null entries, which would shift the later slots.
        Slots[slotIndex] = runeKey ?? "";
        _runeGlobalPersistent.SaveData(null);
        OnRuneSlotChanged?.Invoke(slotIndex, oldKey, runeKey);
    }

    public List<ItemKeyProvider> GetUnlockedRuneKeys() =>
        [.. _runeGlobal.RuneList.Pairs.Select(pair => pair.KeyProvider!).Where(rune => rune.GetDataSet<DS_LockedItem>().IsUnlocked)];

    public List<ItemKeyProvider> GetUnlockedAndUnpluggedRuneKeys() => GetUnlockedRuneKeys().FindAll(rune => !Slots.Contains(rune.Key));

    // Removes unknown keys, and all but the first rune of each family.
    void ClearInvalidSlots()
    {
        var families = new HashSet<string>();
        for (var slot = 0; slot < Slots.Count; slot++)
        {
            if (RuneKeys.Find(Slots[slot]) is not { } rune) Slots[slot] = "";
            else if (!families.Add(RuneKeys.FamilyOf(rune))) SetRuneAtSlot(slot, "");
        }
    }

    void OnRuneSlotExpanderCountChanged(string itemKey, int oldCount, int newCount)
    {
        if (newCount <= 0) return;
        _inventory.UnregisterItemChange(itemKey, OnRuneSlotExpanderCountChanged);
        SetSlotCount(SlotCount + 1);
    }
}
