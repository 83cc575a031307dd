namespace Blastrix;

/// <summary>Marks the armory tab as new after a bomb was unlocked, or shows a badge if a bomb has enough cards for an upgrade.</summary>
public class State_MenuTabButton_ArmoryNotification : State_BaseMenuTabButton
{
    [Authored, Resolved] DSGetter<DS_PlayerLogic> _playerLogic = DSGetter<DS_PlayerLogic>.SingleGlobal();
    [Authored] SceneObject _upgradeNotificationGO;

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var list in new[] { _playerLogic.Required.NewUnlockedArmoryItems, _playerLogic.Required.ArmoryUpgradeNotifications })
        {
            list.onChange += OnListChanged;
            UntilExit(() => list.onChange -= OnListChanged);
        }
        UntilExit(() => MenuTabButton.UnRegisterForNewContent(this));
        Check();
    }

    void OnListChanged(SignalingList<ItemKeyProvider, ItemKeyProvider> list) => Check();

    void Check()
    {
        var (tab, logic) = (MenuTabButton, _playerLogic.Required);
        var hasNewBomb = !tab.IsLocked && logic.NewUnlockedArmoryItems.Count > 0;
        if (hasNewBomb) tab.RegisterForNewContent(this);
        else tab.UnRegisterForNewContent(this);
        _upgradeNotificationGO.SetActive(!tab.IsLocked && !hasNewBomb && logic.ArmoryUpgradeNotifications.Count > 0);
    }
}

/// <summary>Locks the armory tab until there is a bomb to buy and the tutorial for it has started.</summary>
public class State_MenuTab_ArmoryPanelLock : State_BaseMenuTabButton
{
    [Authored, Resolved] DSGetter<DS_PlayerLogic> _playerLogic = DSGetter<DS_PlayerLogic>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_TutorialPersistent> _tutorialPersistent = DSGetter<DS_TutorialPersistent>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        var bombs = _playerLogic.Required.ArmoryItems.KeyDictionary.Values;
        if (_tutorialPersistent.Required.SpecialBombStage >= SpecialBombTutorialStage.BuyBomb && bombs.ClosedLocks().Count() < bombs.Count)
            return;
        MenuTabButton.RegisterForLock(this);
        UntilExit(() => MenuTabButton.UnRegisterForLock(this));
    }
}
