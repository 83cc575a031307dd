namespace Blastrix;

/// <summary>
/// Renames the runes in lists that are downloaded, as another device may still run an earlier version. Enter it before the slot service
/// begins, which drops every key that it does not know.
/// </summary>
public class State_MigrateRuneData : MonoStateComponent
{
    [Authored] LegacyRuneKeys _legacyRuneKeys;

    protected override void OnEnter()
    {
        var unlocked = GlobalDataSets.GetDataSet<DS_UnlockedEquipments>().UnlockedEquipments;
        var slots = GlobalDataSets.GetDataSet<DS_RuneGlobalPersistent>().RuneSlots;
        unlocked.onValueChanged += OnUnlockedReplaced;
        UntilExit(() => unlocked.onValueChanged -= OnUnlockedReplaced);
        slots.onValueChanged += OnSlotsReplaced;
        UntilExit(() => slots.onValueChanged -= OnSlotsReplaced);
        FinishIfNot();

        void OnUnlockedReplaced(List<string> oldList, List<string> newList) => _legacyRuneKeys.RenameUnlocked(unlocked);
        void OnSlotsReplaced(List<string> oldList, List<string> newList) => _legacyRuneKeys.RenameSlots(slots);
    }
}
