namespace Blastrix;

/// <summary>Keeps the store closed until the player has reached the required level or a hint has pointed to it for more coins.</summary>
public class SAB_IAPStorePanelLock : AmbrelApplicationBehaviour
{
    [Authored] DSGetter<DS_TutorialPersistent> _tutorialPersistent = DSGetter<DS_TutorialPersistent>.SingleGlobal();
    [Authored] GenericKey _iapStorePanelKey;
    DS_PlayerExpGlobalPersistent? _playerExpGlobalPersistent;
    DS_BlastrixUIGlobal _blastrixUIGlobal = null!;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _playerExpGlobalPersistent = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        _blastrixUIGlobal = DS_BlastrixUIGlobal.GlobalSingle;
        var tutorials = _tutorialPersistent.GetDataSet(null)!;
        if (IsOpen(tutorials, _playerExpGlobalPersistent.PlayerLevel)) return;

        _blastrixUIGlobal.LockPanel(_iapStorePanelKey);
        _playerExpGlobalPersistent.OnPlayerLevelChanged += OnPlayerLevelChanged;
        tutorials.EverSeenMoreCoinsPanel.onValueChanged += OnEverSeenMoreCoinsPanelChanged;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        StopListening();
    }

    public static bool IsOpen(DS_TutorialPersistent tutorials, int playerLevel) =>
        tutorials.EverSeenMoreCoinsPanel.Value || BlastrixFeatureUnlockLevels.PlayerReachedIAPStoreUnlock(playerLevel);

    void OnPlayerLevelChanged(int oldLevel, int newLevel)
    {
        if (BlastrixFeatureUnlockLevels.PlayerReachedIAPStoreUnlock(newLevel)) Unlock();
        else _blastrixUIGlobal.LockPanel(_iapStorePanelKey);
    }

    void OnEverSeenMoreCoinsPanelChanged(bool old, bool isEverSeen)
    {
        if (isEverSeen) Unlock();
    }

    void Unlock()
    {
        _blastrixUIGlobal.UnlockPanel(_iapStorePanelKey);
        StopListening();
    }

    void StopListening()
    {
        _playerExpGlobalPersistent?.OnPlayerLevelChanged -= OnPlayerLevelChanged;
        _tutorialPersistent.Data?.EverSeenMoreCoinsPanel.onValueChanged -= OnEverSeenMoreCoinsPanelChanged;
    }
}

/// <summary>
/// Locks the store's tab until the store is open, introduces it once, and marks it while a free gift there would be useful.
/// </summary>
public class State_MenuButton_IAPStore : State_BaseMenuTabButton
{
    [Authored, Resolved] DSGetter<DS_MenuPanel> _menuPanelData = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored, Resolved] DSGetter<DS_BlastrixIAPGlobal> _iapGlobal = DSGetter<DS_BlastrixIAPGlobal>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_TutorialPersistent> _tutorialPersistent = DSGetter<DS_TutorialPersistent>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<Button> _button = new();
    [Authored] RectTransform _marketImage;
    /// <summary>Says what will open the store.</summary>
    [Authored] ClickHint _lockHint;
    DS_PlayerExpGlobalPersistent _playerExpGlobal = null!;
    FeaturePopup _popup = null!;

    public int UnlockPlayerLevel => BlastrixFeatureUnlockLevels.IAPStoreUnlockLevel;
    public DS_TutorialPersistent TutorialPersistent => _tutorialPersistent.Required;
    public bool IsUnlocked => SAB_IAPStorePanelLock.IsOpen(TutorialPersistent, _playerExpGlobal.PlayerLevel);

    protected override void OnGetData()
    {
        base.OnGetData();
        _playerExpGlobal = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        _popup = new(_menuPanelData.Required, "IAPMarketOpened", _menuPanelData.Required.IAPMarketOpenedPopup,
            TutorialPersistent.IsIAPMarketOpenedShown, TutorialPersistent);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!IsUnlocked) MenuTabButton.RegisterForLock(this);
        else if (TutorialPersistent.IsIAPMarketOpenedShown.Value) ShowNews();
        else if (_playerExpGlobal.PlayerLevel > UnlockPlayerLevel) SkipIntroduction();
        else if (_popup.IsDue)
            _popup.Show(_marketImage, onClosed: () => ToggleableRequestProvider.OpenToggleable(MenuTabButton.TargetPanelKey));
        else
        {
            // Another popup or tutorial is running.
            MenuTabButton.RegisterForLock(this);
            _lockHint.Text = "Opens after your next run";
        }

        _button.Value.Clicked += OnOpenButton;
        UntilExit(() => _button.Value.Clicked -= OnOpenButton);
    }

    protected override void OnExit()
    {
        base.OnExit();
        MenuTabButton.UnRegisterForLock(this);
        MenuTabButton.UnRegisterForNewContent(this);
        _popup.Close();
    }

    void ShowNews()
    {
        if (_iapGlobal.Required.StoreNotificationTriggered) MenuTabButton.RegisterForNewContent(this);
    }

    /// <summary>A player who is beyond the store's level already knows it.</summary>
    void SkipIntroduction()
    {
        TutorialPersistent.IsIAPMarketOpenedShown.Value = true;
        TutorialPersistent.SaveData(null);
    }

    void OnOpenButton()
    {
        _iapGlobal.Required.StoreNotificationTriggered = false;
        MenuTabButton.UnRegisterForNewContent(this);
        _popup.Close();
    }
}

/// <summary>Marks the store while one of its free gifts would be useful, and occasionally when an upgrade is too expensive.</summary>
public class State_IAPStoreButtonNotificationControl : MonoStateComponent
{
    const int MaxTriggerCount = 1;
    const float TriggerChance = 0.1f;
    const int EnoughBombCharge = 100, EnoughCells = 5;

    [Authored, Resolved] DSGetter<DS_BlastrixIAPGlobal> _iapGlobal = DSGetter<DS_BlastrixIAPGlobal>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_TutorialPersistent> _tutorialPersistent = DSGetter<DS_TutorialPersistent>.SingleGlobal();
    [Authored] EventField _nextUpgradeNotAffordable = new();
    [Authored] ItemKeyProvider _defaultBombCurrency;

    public int TriggerSucceedCount => _iapGlobal.Required.StoreNotificationTriggerSucceedCount;
    bool MayInvite => TriggerSucceedCount <= MaxTriggerCount && _tutorialPersistent.Required.BlastrixSelectTutorialCompleted;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_nextUpgradeNotAffordable, OnNotAffordable);
        if (BrixGameStateProvider.PlayerInBase) CheckForDailyVideo();
        BrixGameStateProvider.onPlayerInBaseChanged += OnPlayerInBaseChanged;
        UntilExit(() => BrixGameStateProvider.onPlayerInBaseChanged -= OnPlayerInBaseChanged);
    }

    public void CheckForDailyVideo()
    {
        if (!MayInvite || !GlobalServices.GetService<IBlastrixAdsService>().IsRewardedBoostAllowed(RewardedPlacementType.IAPPanel)) return;
        var fuel = BRIXPlayerHelper_Blastrix.ActiveShellSkinContext.GetDataSet<DS_BlastrixSkinFuelHandler>();
        if (_defaultBombCurrency.GetCountInDefaultInventory() < EnoughBombCharge
            || fuel.JokerFuelCellCount + fuel.ShellFuelCellCount < EnoughCells)
            _iapGlobal.Required.StoreNotificationTriggered = true;
    }

    void OnPlayerInBaseChanged(bool isInBase) => CheckForDailyVideo();

    void OnNotAffordable(EventArgs args)
    {
        if (MayInvite && Chance.Cosmetic.NextSingle() < TriggerChance) _iapGlobal.Required.StoreNotificationTriggered = true;
    }
}
