namespace Blastrix;

/// <summary>Shows a card as locked, with the progress towards unlocking its item.</summary>
[Toolkit]
public class State_CardItemLocked : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<DS_UnlockableItemDisplay> _unlockDataset = new();
    [Authored] SceneObject? _unlockedNotification;

    protected override void OnEnter()
    {
        base.OnEnter();
        var locked = _itemKeyDataset.Value.GetVariable<ItemKeyProvider>().Value.GetDataSet<DS_LockedItem>();
        _unlockDataset.Required.ShowLocked(locked);
        if (_unlockedNotification.IsAlive()) _unlockedNotification.SetActive(locked.IsUnlocked);
    }
}
