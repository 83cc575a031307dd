namespace Blastrix;

static class UnitPanelPlayCommands
{
    [PlayCommand("unlock")]
    static void Unlock(ItemKeyProvider item) => item.GetDataSet<DS_LockedItem>().Lock?.Unlock();

    [PlayCommand("unlock-cargo")]
    static void UnlockCargo() => GlobalDataSets.GetDataSet<DS_TutorialPersistent>().CargoUpgradeUnlocked = true;
}
