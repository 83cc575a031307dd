namespace Blastrix;

/// <summary>
/// Renames the runes in downloaded lists, because another device may still run an older version. Must enter before the slot service begins,
/// which removes unknown keys.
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
