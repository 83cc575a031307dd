/*
 * Moves bomb counts in the saved inventory from numbered keys to named ones. It loads the
 * inventory, replaces each old key it finds, and saves the result, or does nothing if there is no
 * inventory. A repeated run finds no old keys and leaves the counts as they are.
 */
namespace Blastrix;

/// <summary>Renames the bombs that older saves identify by a number.</summary>
public class MigrateBombs : InitializeSaveFileProcess
{
    const string KeyPrefix = "ItemType=Bomb,ItemTypeCount=";

    /// <summary>In the order of their old numbers, from 1.</summary>
    static readonly string[] _names =
    [
        "Default", "TripleExplosion", "ExplosiveDriller", "DemolitionDriller", "Sawing", "DeadlyWorm", "ChaosWorm", "MagmaMeltdown",
        "SuperNova", "Dualburst", "TrinityBlast", "SmartBugs", "DynamiteLauncher", "Shotgun", "MachineGun", "LaserTurret",
        "MobileLaserGun", "LaserBeamMania", "FlameGun", "C4Planter", "NuclearBomb",
    ];

    /// <summary>
    /// The index starts at 0 and the old numbers at 1, so the third name maps
    /// "ItemType=Bomb,ItemTypeCount=3" to "ItemType=Bomb,ItemTypeCount=ExplosiveDriller".
    /// </summary>
    readonly Dictionary<string, string> _namingDictionary =
        _names.Index().ToDictionary(bomb => KeyPrefix + (bomb.Index + 1), bomb => KeyPrefix + bomb.Item);

    public string ProcessName => "Bombs have names instead of numbers";

    public void Process()
    {
        if (SaveMigrations.Load<InventoryData>(DataSet.DefaultCategoryString) is not { } inventory) return;
        foreach (var (oldKey, newKey) in _namingDictionary)
            if (inventory.Dictionary.Remove(oldKey, out var count)) inventory.Dictionary[newKey] = count;
        SaveMigrations.Save(DataSet.DefaultCategoryString, inventory);
    }
}
