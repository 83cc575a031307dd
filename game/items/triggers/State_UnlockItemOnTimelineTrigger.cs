namespace Blastrix;

/// <summary>A find: unlocks the actor's item when the timeline ends. Once the item is unlocked, the place never shows again.</summary>
public class State_UnlockItemOnTimelineTrigger : State_TimelineTriggerControl
{
    [Authored] DSGetter<DS_LockedItem> _lockItem = new();
    [Authored] DSVarGetter<ItemKeyProvider> _itemKeyDataset = new();
    /// <summary>If positive, the player owns this many of the item afterwards.</summary>
    [Authored] int _initialGivenCount;
    /// <summary>Puts the unlock off until the state exits, for an owner that has more to show first.</summary>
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
        _isTriggered = false; // first, as the base may finish the state and so make it exit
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

/// <summary>A find that also shows a panel, and holds it until the player closes it.</summary>
public class State_UnlockItemOnTimelineTriggerWithPopup : State_UnlockItemOnTimelineTrigger
{
    [Authored] GenericKey _unlockedPanelKey;
    IActor? _panelInstance;
    bool _registeredToPanel;

    static IToggleableProvideService ProvideService => GlobalServices.GetService<IToggleableProvideService>();

    protected override void OnExit()
    {
        base.OnExit();
        // An open panel holds itself until it has closed.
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
        // The service is gone already while the game closes.
        if (GlobalServices.TryGetService<IToggleableProvideService>(out var panels))
            panels.ReleaseToggleable(_unlockedPanelKey.ID, this, OnPanelPrepared);
    }
}
