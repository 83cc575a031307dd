namespace Blastrix;

/// <summary>Shows and runs the tabs of the unit panel that are available.</summary>
[ListedAfter(typeof(State_BlastrixPanelControl))] // which lists the skins
public class State_BlastrixPanelGroup : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BlastrixPanel> _blastrixPanel = new();
    [Authored, Resolved]
    DSGetter<DS_PlayerShellSkinLogicPersistent> _skinLogicPersistent = DSGetter<DS_PlayerShellSkinLogicPersistent>.SingleGlobal();
    DS_PlayerAbilityLogicPersistent _abilityLogicPersistent = null!;

    protected override void OnGetData() => _abilityLogicPersistent = GlobalDataSets.GetDataSet<DS_PlayerAbilityLogicPersistent>();

    protected override void OnEnter()
    {
        var panel = _blastrixPanel.Required;
        ShowTab(panel.AttributesTabButton, true);
        ShowTab(panel.SkillsTabButton, DS_PlayerAbilityLogic.GlobalSingle.UpgradePanelAbilities.KeyDictionary.Values.Any(IsUnlocked));
        ShowTab(panel.BlastrixSelectionTabButton, panel.ShellSkinList.Count(IsUnlocked) > 1);
        StartRoutine(ShowNews(panel));
    }

    protected override void OnExit()
    {
        StopAllRoutines();
        _blastrixPanel.Required.StopTabs();
    }

    // A tab is new until it has been opened.
    IEnumerator ShowNews(DS_BlastrixPanel panel)
    {
        while (true)
        {
            panel.AbilityNotification.SetActive(_abilityLogicPersistent.HasNewUnlockedAbilityNotification);
            panel.BlastrixNotification.SetActive(_skinLogicPersistent.Required.BlastrixSkinNotifications.Count > 0);
            yield return Wait.Frame;
        }
    }

    static bool IsUnlocked(ItemKeyProvider item) => item.GetDataSet<DS_LockedItem>().IsUnlocked;

    // The bar's layout centres the visible tabs.
    void ShowTab(Actor tab, bool isShown)
    {
        tab.sceneObject.SetActive(isShown);
        if (isShown) Actor.StartTransientUsedActor(tab);
        else Actor.StopTransientUsedActor(tab);
    }
}

/// <summary>Lists the skins of the unit panel, and records the player's selection.</summary>
public class State_BlastrixPanelControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_PlayerShellSkinLogic> _skinLogic = DSGetter<DS_PlayerShellSkinLogic>.SingleGlobal();
    [Authored, Resolved]
    DSGetter<DS_PlayerShellSkinLogicPersistent> _skinLogicPersistent = DSGetter<DS_PlayerShellSkinLogicPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_BlastrixPanel> _blastrixPanel = new();
    [Authored] EventField<ChangeBlastrixRequest> _changeBlastrixRequest = new();

    protected override void OnEnter()
    {
        _blastrixPanel.Required.ShellSkinList = _skinLogic.Required.MarketBlastrixs;
        RegisterToEventField(_changeBlastrixRequest, OnChangeRequested);
    }

    protected override void OnExit()
    {
        var panel = _blastrixPanel.Required;
        panel.AbilityNotification.SetActive(false);
        panel.BlastrixNotification.SetActive(false);
        panel.StopTabs();
    }

    void OnChangeRequested(EventArgs args, ChangeBlastrixRequest request) =>
        _skinLogicPersistent.Required.AddEverSelectedBlastrix(request.RequestedSkinKey.MinimizedKey);
}
