namespace Blastrix;

/// <summary>Makes a mission available under a condition, and then sets its display priority.</summary>
public abstract class MissionStatusProvider : IMissionStatusProvider
{
    [Authored] int _displayPriority;

    public int DisplayPriority => IsMissionAvailable() ? _displayPriority : -1;

    public abstract bool IsMissionAvailable();
}

/// <summary>Available once the given number of unique treasure bugs has appeared.</summary>
public class IMissionStatusProviderGoblinUniqueSpawnCount : MissionStatusProvider
{
    public int GoblinUniqueSpawnCount;

    public override bool IsMissionAvailable() =>
        GlobalDataSets.GetDataSet<DS_TreasureBugStatPersistent>().UniqueSpawnedTreasureBugCount >= GoblinUniqueSpawnCount;
}

/// <summary>Available while the player has enough of an item.</summary>
public class IMissionStatusProviderInventoryContains : MissionStatusProvider
{
    public ItemKeyProviderCountPack MissionItem;

    public override bool IsMissionAvailable() => MissionItem.ItemKey.GetCountInDefaultInventory() >= MissionItem.Count;
}
