namespace Blastrix;

/// <summary>Locks the map tab until the player has two maps, and then introduces it once.</summary>
public class State_MenuTabButton_MapPanel : State_BaseMenuTabButton
{
    const string TutorialID = "MapPanelOpened";

    [Authored, Resolved] DSGetter<DS_MenuPanel> _menuPanel = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored] RectTransform _icon;

    protected override void OnEnter()
    {
        base.OnEnter();
        var (maps, menu) = (DS_MapLogic.GlobalSingle, _menuPanel.Required);
        if (maps.DLCMaps.OwnItems().Concat(maps.RegularMaps.OwnItems()).Count(map => map.GetDataSet<DS_LockedItem>().IsUnlocked) < 2)
            MenuTabButton.RegisterForLock(this);
        else if (FeatureAnnouncement.TryBegin(menu, TutorialID, tutorials => tutorials.IsMapOpenedShown))
            menu.MapsOpenedPopup.GetComponent<MenuItemUnlockedPopup>()!.Show(_icon, OnPopupClosed);
    }

    protected override void OnExit()
    {
        base.OnExit();
        MenuTabButton.UnRegisterForLock(this);
        _menuPanel.Required.MapsOpenedPopup.SetActive(false);
        _menuPanel.Required.MenuRunningTutorials.Remove(TutorialID);
    }

    void OnPopupClosed()
    {
        _menuPanel.Required.MenuRunningTutorials.Remove(TutorialID);
        ToggleableRequestProvider.OpenToggleable(MenuTabButton.TargetPanelKey);
    }
}

/// <summary>Introduces the forest once. Runs on the offer's button.</summary>
public class State_ForestDLCMapOfferNotification : MonoStateComponent
{
    public const string ID = "ForestDLCMap";

    [Authored] DSGetter<DS_MenuPanel> _menuPanel = new();
    [Authored] RectTransform _icon;

    // The button is spawned by a slot, whose actor has no user, so find the menu through the hierarchy.
    protected override void OnGetData() => _menuPanel.GetDataSet(GetComponentInParent<MNF_MenuPanel>()!.GetComponent<IActor>());

    protected override void OnEnter()
    {
        base.OnEnter();
        var menu = _menuPanel.Required;
        if (GlobalDataSets.GetDataSet<DS_TutorialPersistent>().IsForestDLCMapOpenedShown.Value)
            (_icon.AnchoredPosition, _icon.SizeDelta) = (Vector2.Zero, Vector2.Zero);
        else if (FeatureAnnouncement.TryBegin(menu, ID, tutorials => tutorials.IsForestDLCMapOpenedShown))
            menu.DLCMapOpenedPopup.GetComponent<MenuItemUnlockedPopup>()!.Show(_icon, End);
        UntilExit(End);
    }

    void End()
    {
        _menuPanel.Required.MenuRunningTutorials.Remove(ID);
        _menuPanel.Required.DLCMapOpenedPopup.SetActive(false);
    }
}

/// <summary>Requests the button of the forest's offer, from a certain player level on and until the player owns the forest.</summary>
public class State_ForestDLCMapOfferNotificationRequest : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_PointNotifications> _notifications = new();
    [Authored] SceneObject _blueprint;

    static DS_MapLogic MapLogicGlobal => DS_MapLogic.GlobalSingle;

    protected override void OnEnter()
    {
        base.OnEnter();
        var level = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel;
        if (MapLogicGlobal.ForestDLCMapKey is not { } forest || level < MapLogicGlobal.ForestDLCOfferPlayerLevel) return;
        if (forest.GetDataSet<DS_LockedItem>() is not { IsUnlocked: false, Lock: { } offer }) return;

        _notifications.Required.TryAddNotification(new(State_ForestDLCMapOfferNotification.ID, _blueprint));
        offer.OnCompletedFirstTime += Withdraw;
        UntilExit(() => offer.OnCompletedFirstTime -= Withdraw);
        UntilExit(() => Withdraw(""));
    }

    void Withdraw(string _) => _notifications.Required.TryRemoveNotification(State_ForestDLCMapOfferNotification.ID);
}
