namespace Blastrix;

/// <summary>Shows on the info panel whether its bomb is locked, and whether a level or something else unlocks it.</summary>
public class State_ArmoryInfoPanelLockControl : ItemKeyOwnerBaseState
{
    [Authored] WidgetEffect[] _itemLockedEffects = [];
    [Authored] SceneObject _levelLocked;
    [Authored] Label _levelLockText;
    [Authored] SceneObject _discoverLocked;
    [Authored] SceneObject _countBadge;

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        if (itemKey is null) return;
        var closedLock = itemKey.GetDataSet<DS_LockedItem>() is { IsUnlocked: false } locked ? locked.Lock : null;
        foreach (var effect in _itemLockedEffects) effect.enabled = closedLock is not null;
        _countBadge.SetActive(closedLock is null);
        _levelLocked.SetActive(closedLock is EquipmentLock_PlayerLevel);
        _discoverLocked.SetActive(closedLock is not (null or EquipmentLock_PlayerLevel));
        // Displayed levels are one higher than stored ones.
        if (closedLock is EquipmentLock_PlayerLevel { RequiredPlayerLevel: var level })
            _levelLockText.Text = $"<size=45%>Available at</size>\nLEVEL {level + 1}";
    }
}
