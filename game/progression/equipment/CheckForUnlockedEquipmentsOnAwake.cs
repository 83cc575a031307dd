namespace Blastrix;

/// <summary>
/// Records all equipment whose lock is already open, so that it stays unlocked if the lock's condition becomes false again.
/// </summary>
public class CheckForUnlockedEquipmentsOnAwake : Component
{
    [Authored] ItemRepresentationList[] _equipments = [];
    DS_UnlockedEquipments _unlockedEquipments = null!;

    protected override void WhenCreated()
    {
        _unlockedEquipments = GlobalDataSets.GetDataSet<DS_UnlockedEquipments>();
        Check();
    }

    void Check()
    {
        foreach (var list in _equipments)
            foreach (var (key, item) in list.DSContextDictionary)
                if (item.GetDataSet<DS_LockedItem>().IsUnlocked) _unlockedEquipments.AddUnlockedEquipment(list.KeyDictionary[key]);
    }
}
