namespace Blastrix;

/// <summary>Renames the bombs that older saves hold under a number.</summary>
public class MigrateBombs : Component
{
    const string KeyPrefix = "ItemType=Bomb,ItemTypeCount=";

    /// <summary>In the order of their old numbers, from 1.</summary>
    static readonly string[] _names =
    [
        "Default", "TripleExplosion", "ExplosiveDriller", "DemolitionDriller", "Sawing", "DeadlyWorm", "ChaosWorm", "MagmaMeltdown",
        "SuperNova", "Dualburst", "TrinityBlast", "SmartBugs", "DynamiteLauncher", "Shotgun", "MachineGun", "LaserTurret",
        "MobileLaserGun", "LaserBeamMania", "FlameGun", "C4Planter", "NuclearBomb",
    ];

    readonly Dictionary<string, string> _namingDictionary =
        _names.Index().ToDictionary(bomb => KeyPrefix + (bomb.Index + 1), bomb => KeyPrefix + bomb.Item);

    protected override void WhenEnabled()
    {
        var inventory = GlobalDataSets.GetDataSet<IInventory>();
        foreach (var (oldKey, newKey) in _namingDictionary)
        {
            if (!inventory.ContainsKey(oldKey)) continue;
            // The new entry first: a listener may save in between.
            inventory.SetItemCount(newKey, inventory.GetItemCount(oldKey), saveImmediately: false);
            inventory.DeleteItemEntry(oldKey, saveImmediately: false);
        }
    }
}
