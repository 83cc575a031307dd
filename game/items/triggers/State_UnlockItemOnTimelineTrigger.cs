namespace Blastrix;

/// <summary>Unlocks the actor's item at the end of the timeline. Once the item is unlocked, the object is never shown again.</summary>
public class State_UnlockItemOnTimelineTrigger : State_TimelineTriggerControl
{
    [Authored] DSGetter<DS_LockedItem> _lockItem = new();
    [Authored] DSVarGetter<ItemKeyProvider> _itemKeyDataset = new();
    /// <summary>If positive, sets the player's count of the item to this number.</summary>
    [Authored] int _initialGivenCount;
    /// <summary>If true, unlocks the item only when the state exits, for an owner that has to show something else first.</summary>
    [Authored] bool _unlockOnExit;
    bool _isTriggered;

    protected ItemKeyProvider Item => _itemKeyDataset.Value;
    protected override bool ActivateTrigger => !_lockItem.Required.IsUnlocked;

    protected override void OnGetData()
    {
        base.OnGetData();
        _itemKeyDataset.GetDataSet(Actor);
        _lockItem.GetDataSet(Item.GetDefaultKeeperItemContext());
    }

    protected override void OnEnter()
    {
        _isTriggered = false; // reset it first, as the base may finish the state and so make it exit
        base.OnEnter();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_isTriggered && _unlockOnExit) Unlock();
    }

    protected override void OnTimelineStopped(TimelineDirector timeline)
    {
        _isTriggered = true;
        if (_initialGivenCount > 0) Item.SetToDefaultInventory(_initialGivenCount);
        if (!_unlockOnExit) Unlock();
        base.OnTimelineStopped(timeline);
    }

    void Unlock() => _lockItem.Required.Lock?.Unlock();
}

/// <summary>Also shows a panel, and keeps it loaded until the player closes it.</summary>
[Toolkit]
public class State_UnlockItemOnTimelineTriggerWithPopup : State_UnlockItemOnTimelineTrigger
{
    [Authored] GenericKey _unlockedPanelKey;
    IActor? _panelInstance;
    bool _registeredToPanel;

    static IToggleableProvideService ProvideService => GlobalServices.GetService<IToggleableProvideService>();

    protected override void OnExit()
    {
        base.OnExit();
        // An open panel stays loaded until it has closed.
        if (_registeredToPanel || _panelInstance is not null) ReleasePanel();
        StopAllRoutines();
    }

    protected override void OnTimelineStopped(TimelineDirector timeline)
    {
        base.OnTimelineStopped(timeline);
        _registeredToPanel = true;
        ProvideService.PrepareToggleable(_unlockedPanelKey.ID, this, OnPanelPrepared);
    }

    void OnPanelPrepared(IActor panel)
    {
        _registeredToPanel = false;
        StartRoutine(Delay(panel));
    }

    IEnumerator Delay(IActor panel)
    {
        _panelInstance = panel;
        ToggleableRequestProvider.OpenToggleable(_unlockedPanelKey);
        var toggleable = panel.GetDataSet<DS_IToggleable>();
        while (toggleable.IsOpening || toggleable.IsOpened) yield return Wait.Frame;
        ReleasePanel();
        FinishIfNot();
    }

    void ReleasePanel()
    {
        (_registeredToPanel, _panelInstance) = (false, null);
        // When the game is closing, the service is already gone.
        if (GlobalServices.TryGetService<IToggleableProvideService>(out var panels))
            panels.ReleaseToggleable(_unlockedPanelKey.ID, this, OnPanelPrepared);
    }
}
