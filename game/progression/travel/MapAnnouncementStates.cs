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
public class State_ForestDLCMapOfferNotificationRequest() : PointNotificationRequestState(State_ForestDLCMapOfferNotification.ID)
{
    /// <summary>The lock of the forest while it is for sale, otherwise null.</summary>
    public static ItemLock? Offer
    {
        get
        {
            var maps = DS_MapLogic.GlobalSingle;
            var level = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel;
            return level >= maps.ForestDLCOfferPlayerLevel
                && maps.ForestDLCMapKey?.GetDataSet<DS_LockedItem>() is { IsUnlocked: false } forest ? forest.Lock : null;
        }
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Offer is not { } offer) return;
        Request(true);
        offer.OnCompletedFirstTime += Withdraw;
        UntilExit(() => offer.OnCompletedFirstTime -= Withdraw);
    }

    void Withdraw(string _) => Request(false);
}

/// <summary>Shows an object while the forest is for sale.</summary>
public class State_ShowWhileForestIsForSale : MonoStateComponent
{
    [Authored] SceneObject _shown;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (State_ForestDLCMapOfferNotificationRequest.Offer is not { } offer) return;
        _shown.SetActive(true);
        offer.OnCompletedFirstTime += Hide;
        UntilExit(() => offer.OnCompletedFirstTime -= Hide);
    }

    void Hide(string _) => _shown.SetActive(false);
}
