namespace Blastrix;

static class RunePlayCommands
{
    /// <summary>Unlocks a rune and puts it into a slot, counted from 0.</summary>
    [PlayCommand("rune")]
    static void Slot(ItemKeyProvider rune, int slot = 0)
    {
        rune.GetDataSet<DS_LockedItem>().Lock?.Unlock();
        GlobalServices.GetService<IRuneSlotController>().SetRuneAtSlot(slot, rune.Key);
    }
}
