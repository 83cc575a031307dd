/*
 * Writes an item's description and lock texts into labels, and switches the parts for the locked
 * and the unlocked state, when Evaluate receives a key.
 */
namespace Blastrix;

/// <summary>Shows the description of the display's item, and the condition of its lock.</summary>
public class State_ItemDescriptionTexts : ItemKeyOwnerBaseState
{
    [Authored] Label[] _descriptions = [];
    [Authored] Label[] _lockLabels = [];
    [Authored] Label[] _lockDescriptions = [];
    [Authored] SceneObject[] _whileLocked = [], _whileUnlocked = [];

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        if (itemKey is null) return;
        _descriptions.Write(itemKey.TryGetDataSet<DS_BrixObtainedItem>(out var item) ? item.Description : "");
        // Without lock data, the lock labels and both groups of parts keep the state they had.
        if (!itemKey.TryGetDataSet<DS_LockedItem>(out var locked)) return;
        _lockLabels.Write(locked.GetLockLabel());
        _lockDescriptions.Write(locked.GetLockDescription());
        foreach (var part in _whileLocked) part.SetActive(!locked.IsUnlocked);
        foreach (var part in _whileUnlocked) part.SetActive(locked.IsUnlocked);
    }
}
