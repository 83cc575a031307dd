/*
 * Maps the keys that runes used to have to their present ones and applies the map to saved data.
 * An entry keeps a copied list of the old keywords but refers to the rune itself, so the new key
 * is the one the rune has when the renaming runs. Unlocked equipment is matched by minimized key,
 * slots and inventory by full key. MigrateRuneData runs the renaming on save files, and the two
 * Rename methods can also be called on live lists.
 */
namespace Blastrix;

/// <summary>The keys that runes had in earlier versions.</summary>
public class LegacyRuneKeys : DataAsset
{
    public List<LegacyRuneKeyData> Runes = [];
    /// <summary>The runes from which <see cref="FillMigrateData"/> fills the table.</summary>
    [Authored] ItemRepresentationList _runeList;

    /// <summary>Fills the table with the present keys. For authors, before they change the keys.</summary>
    public void FillMigrateData() => Runes =
    [
        .. _runeList.KeyDictionary.Values.Select(rune => new LegacyRuneKeyData
        {
            NewRuneKey = rune, LegacyRuneKeys = [.. rune.KeyWordInfos],
        }),
    ];

    /// <summary>Replaces earlier keys in the list of unlocked equipment, which holds minimized ones.</summary>
    public void RenameUnlocked(StringListSyncVar unlocked)
    {
        // Entries whose key stayed the same are skipped. Remove reports whether the old key was
        // there, so a rune that was not unlocked does not become so. The new key moves to the end
        // of the list.
        foreach (var rune in Runes)
            if (rune.MinimizedKey != rune.NewRuneKey.MinimizedKey && unlocked.Remove(rune.MinimizedKey))
            {
                unlocked.Add(rune.NewRuneKey.MinimizedKey);
                Log.Info($"Migrated Rune In UnlockedEquipments: {rune.MinimizedKey} to {rune.NewRuneKey.MinimizedKey}");
            }
    }

    /// <summary>
    /// Replaces keys in place, because the position in the list is the slot's number. Keys without
    /// an entry, and those already up to date, stay untouched.
    /// </summary>
    public void RenameSlots(StringListSyncVar slots)
    {
        for (var slot = 0; slot < slots.Count; slot++)
            if (Runes.Find(rune => rune.LegacyFullKey == slots[slot]) is { } rune && slots[slot] != rune.NewRuneKey.Key)
            {
                slots[slot] = rune.NewRuneKey.Key;
                Log.Info($"Migrated Rune In RuneSlots: {rune.LegacyFullKey} to {rune.NewRuneKey.MinimizedKey}");
            }
    }

    public class LegacyRuneKeyData
    {
        public List<KeywordInfo> LegacyRuneKeys = [];
        public ItemKeyProvider NewRuneKey;

        /// <summary>
        /// Rebuilds the old full key: keywords with IDs A and B and values 3 and 2 give "A=3,B=2"
        /// here and "3_2" as the minimized key. The order of the keywords counts, and both strings
        /// are cached on first use, so later edits to the list do not show.
        /// </summary>
        public string LegacyFullKey =>
            field ??= string.Join(',', LegacyRuneKeys.Select(keyword => $"{keyword.Key.ID}={keyword.FinalValue}"));
        public string MinimizedKey => field ??= string.Join('_', LegacyRuneKeys.Select(keyword => keyword.FinalValue));
    }
}

/// <summary>Renames the runes of older saves.</summary>
public class MigrateRuneData : InitializeSaveFileProcess
{
    const string Equipments = "Equipments";

    [Authored] LegacyRuneKeys _legacyRuneKeys;

    public string ProcessName => "Runes have a family and a rarity in their keys";

    public void Process()
    {
        if (SaveMigrations.Load<DS_UnlockedEquipments>(Equipments) is { } unlocked)
        {
            _legacyRuneKeys.RenameUnlocked(unlocked.UnlockedEquipments);
            SaveMigrations.Save(Equipments, unlocked);
        }
        if (SaveMigrations.Load<DS_RuneGlobalPersistent>(Equipments) is { } runes)
        {
            _legacyRuneKeys.RenameSlots(runes.RuneSlots);
            SaveMigrations.Save(Equipments, runes);
        }
        // Ends the method when there is no inventory to load, so a new step that does not need one
        // belongs above this line.
        if (SaveMigrations.Load<InventoryData>(DataSet.DefaultCategoryString) is not { } inventory) return;
        foreach (var rune in _legacyRuneKeys.Runes)
            if (inventory.Dictionary.Remove(rune.LegacyFullKey, out var count))
            {
                // Carries the whole count over to the new key. Saving is put off to the single
                // Save after the loop.
                inventory.AddItem(rune.NewRuneKey.Key, count, saveImmediately: false);
                Log.Info($"Migrated Rune In Inventory: {rune.LegacyFullKey} to {rune.NewRuneKey.MinimizedKey} Count: {count}");
            }
        SaveMigrations.Save(DataSet.DefaultCategoryString, inventory);
    }
}
