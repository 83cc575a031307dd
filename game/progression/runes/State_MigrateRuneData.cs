namespace Blastrix;

/// <summary>
/// Renames the runes that saves hold under their earlier keys, and goes on doing so for lists that are downloaded later. Enter it
/// before the slot service begins, which drops every key that it does not know.
/// </summary>
public class State_MigrateRuneData : MonoStateComponent
{
    [Authored] List<LegacyRuneKeyData> _legacyRuneKeyDataList = [];
    DS_UnlockedEquipments _unlockedEquipments = null!;
    IInventory _inventory = null!;
    DS_RuneGlobalPersistent _runeGlobalPersistent = null!;

    public class LegacyRuneKeyData
    {
        public List<KeywordInfo> LegacyRuneKeys = [];
        public ItemKeyProvider NewRuneKey;

        public string LegacyFullKey => field ??= string.Join(',', LegacyRuneKeys.Select(keyword => $"{keyword.Key.ID}={keyword.FinalValue}"));
        public string MinimizedKey => field ??= string.Join('_', LegacyRuneKeys.Select(keyword => keyword.FinalValue));
    }

    StringListSyncVar Unlocked => _unlockedEquipments.UnlockedEquipments;
    StringListSyncVar Slots => _runeGlobalPersistent.RuneSlots;
    // Moving a count onto its own key would delete it.
    IEnumerable<LegacyRuneKeyData> Renamed => _legacyRuneKeyDataList.Where(rune => rune.LegacyFullKey != rune.NewRuneKey.Key);

    protected override void OnGetData()
    {
        _unlockedEquipments = GlobalDataSets.GetDataSet<DS_UnlockedEquipments>();
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        _runeGlobalPersistent = GlobalDataSets.GetDataSet<DS_RuneGlobalPersistent>();
    }

    protected override void OnEnter()
    {
        foreach (var rune in Renamed)
        {
            MigrateUnlock(rune);
            MigrateCount(rune);
            if (Slots.IndexOf(rune.LegacyFullKey) is >= 0 and var slot) MigrateSlot(rune, slot);
        }
        Unlocked.onValueChanged += OnUnlockedReplaced;
        UntilExit(() => Unlocked.onValueChanged -= OnUnlockedReplaced);
        Slots.onValueChanged += OnSlotsReplaced;
        UntilExit(() => Slots.onValueChanged -= OnSlotsReplaced);
        FinishIfNot();
    }

    void MigrateUnlock(LegacyRuneKeyData rune)
    {
        if (!Unlocked.Remove(rune.MinimizedKey)) return;
        Unlocked.Add(rune.NewRuneKey.MinimizedKey);
        Log.Info($"Migrated Rune In UnlockedEquipments: {rune.MinimizedKey} to {rune.NewRuneKey.MinimizedKey}");
    }

    void MigrateCount(LegacyRuneKeyData rune)
    {
        var count = _inventory.GetItemCount(rune.LegacyFullKey);
        if (count <= 0) return;
        _inventory.AddItem(rune.NewRuneKey.Key, count, saveImmediately: false);
        _inventory.DeleteItemEntry(rune.LegacyFullKey, saveImmediately: false);
        Log.Info($"Migrated Rune In Inventory: {rune.LegacyFullKey} to {rune.NewRuneKey.MinimizedKey} Count: {count}");
    }

    void MigrateSlot(LegacyRuneKeyData rune, int slot)
    {
        Slots[slot] = rune.NewRuneKey.Key;
        Log.Info($"Migrated Rune In RuneSlots: {rune.LegacyFullKey} to {rune.NewRuneKey.MinimizedKey}");
    }

    void OnUnlockedReplaced(List<string> oldList, List<string> newList)
    {
        foreach (var rune in Renamed) MigrateUnlock(rune);
    }

    void OnSlotsReplaced(List<string> oldList, List<string> newList)
    {
        for (var slot = 0; slot < newList.Count; slot++)
            if (Renamed.FirstOrDefault(rune => rune.LegacyFullKey == newList[slot]) is { } rune) MigrateSlot(rune, slot);
    }
}
