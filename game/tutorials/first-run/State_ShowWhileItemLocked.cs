namespace Blastrix;

/// <summary>Shows an object, such as an arrow to a find, until the player has unlocked an item.</summary>
public class State_ShowWhileItemLocked : MonoStateComponent
{
    [Authored] ItemKeyProvider _item;
    [Authored] SceneObject _shown;

    protected override void OnEnter()
    {
        base.OnEnter();
        var item = _item.GetDataSet<DS_LockedItem>();
        if (Lessons.AreSkipped || item.IsUnlocked || item.Lock is not { } itemLock) return;
        _shown.SetActive(true);
        itemLock.OnCompletedFirstTime += Hide;
        UntilExit(() =>
        {
            itemLock.OnCompletedFirstTime -= Hide;
            Hide("");
        });
    }

    void Hide(string itemKey)
    {
        if (_shown.IsAlive()) _shown.SetActive(false);
    }
}
