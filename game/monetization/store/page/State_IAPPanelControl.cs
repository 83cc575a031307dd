namespace Blastrix;

/// <summary>Controls the store's page, with its groups of cards and the two free gifts.</summary>
public class State_IAPPanelControl : MonoStateComponent
{
    const int GivenCells = 5, GivenBombCharge = 100;
    const float ScrollSeconds = 0.25f;

    [Authored, Resolved] DSGetter<DS_IAPPanel> _iapPanel = new();
    [Authored] EventField<PanelNavigationRequest> _navigationCompleted = new();
    [Authored, Resolved] DSGetter<DS_BlastrixIAPGlobal> _brixIAPGlobal = DSGetter<DS_BlastrixIAPGlobal>.SingleGlobal();
    IBlastrixAdsService _ads = null!;

    public DS_IAPPanel Panel => _iapPanel.Required;
    public bool IsAdsAvailable => _ads.IsRewardedBoostAllowed(RewardedPlacementType.IAPPanel);

    protected override void OnEnter()
    {
        base.OnEnter();
        _ads = GlobalServices.GetService<IBlastrixAdsService>();
        _brixIAPGlobal.Required.StoreNotificationTriggered = false;
        Listen(Panel.EnergyButton, OnEnergyButton);
        Listen(Panel.BombButton, OnBombButton);
        Listen(Panel.ExpandButton, OnExpandButton);
        RegisterToEventField(_navigationCompleted, OnNavigationCompleted);
        var purchases = GlobalDataSets.GetDataSet<IAPControlService>();
        purchases.OnUniquePurchaseCompleted += OnPurchased;
        UntilExit(() => purchases.OnUniquePurchaseCompleted -= OnPurchased);
        EvaluatePanelStatus();
        Panel.ScrollTo.ScrollToStart();
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        foreach (var card in Panel.PanelPacks.SelectMany(group => group.Actors)) card.StopIfNot();
        Panel.IsExpanded = false;
    }

    public void EvaluatePanelStatus()
    {
        foreach (var group in Panel.PanelPacks)
        {
            var isVisible = !group.IsLocked && (Panel.IsExpanded || !group.IsHiddenInStart);
            group.Container?.SetActive(isVisible);
            if (isVisible) ShowCards(group);
            else
                foreach (var card in group.Actors) card.StopIfNot();
        }
        foreach (var part in Panel.ExpandedSceneObjects) part.SetActive(Panel.IsExpanded);
        foreach (var part in Panel.FoldedSceneObjects) part.SetActive(!Panel.IsExpanded);
        LockGifts(!IsAdsAvailable);
        Panel.BombGivenCountText.Text =
            "+" + BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBombProvider!.GetDataSet<DS_DefaultBombProvider>().DefaultBombCount;
    }

    void LockGifts(bool isLocked)
    {
        Panel.EnergyLock.SetActive(isLocked);
        var isEndless = DS_BlastrixBoostGlobal.IsOwned(Panel.EndlessBombBoost);
        Panel.BombLock.SetActive(isLocked || isEndless);
        if (isEndless) Panel.BombLockText.Text = "Endless";
    }

    void Listen(Button button, Action onClicked)
    {
        button.Clicked += onClicked;
        UntilExit(() => button.Clicked -= onClicked);
    }

    void ShowCards(IAPPanelPack group)
    {
        var remaining = 0;
        foreach (var card in group.Actors)
        {
            card.UserActor = Actor;
            card.InitializeIfNot();
            card.BeginIfNot();
            if (card.TryGetDataSet<DS_BrixIAPItemDisplay>() is { NonConsumableAvailable: true }) remaining++;
        }
        foreach (var text in group.NonConsumableRemainingCount) text.Text = $"{remaining}/{group.Actors.Length}";
    }

    void OnExpandButton() => Expand(!Panel.IsExpanded);

    void Expand(bool isExpanded)
    {
        Panel.IsExpanded = isExpanded;
        EvaluatePanelStatus();
    }

    void ScrollTo(IAPPanelPack group)
    {
        if (group.Container is { } container) Panel.ScrollTo.ScrollTo((RectTransform)container.transform, ScrollSeconds);
    }

    // A pack can contain the product of another card.
    void OnPurchased(IAPCompleteArgs purchase)
    {
        foreach (var card in Panel.PanelPacks.SelectMany(group => group.Actors).Where(card => card.IsRunning))
            card.GetComponentInChildren<State_IAPPack>()?.Evaluate();
        EvaluatePanelStatus();
    }

    void OnNavigationCompleted(EventArgs args, PanelNavigationRequest request)
    {
        if (string.IsNullOrEmpty(request.NavigateArgs)) return;
        var index = Array.FindIndex(Panel.PanelPacks, group => group.NavigationKey == request.NavigateArgs);
        if (index < 0) return;
        var target = Panel.PanelPacks[index];
        if (target.IsHiddenInStart && !Panel.IsExpanded) Expand(true);
        ScrollTo(target);
    }

    void OnEnergyButton() => GiveForClip("RV_Market_Energy", Panel.JokerFuelCell, GivenCells, Panel.EnergyLock);
    void OnBombButton() => GiveForClip("RV_Market_Bomb", Panel.BombItemKey, GivenBombCharge, Panel.BombLock);

    void GiveForClip(string placement, ItemKeyProvider item, int count, SceneObject lockOverlay)
    {
        if (!IsAdsAvailable) return;
        EnRewardedVideoProvider.TryShowRewarded(placement, isRewarded =>
        {
            if (!isRewarded) return;
            // In the same frame, so that gift and limit are saved together.
            _ads.RecordUse(RewardedPlacementType.IAPPanel);
            DefaultPlayerInventory.AddItem(item, count, saveImmediately: true);
            lockOverlay.SetActive(true);
            if (!IsAdsAvailable) LockGifts(true);
        });
    }
}

/// <summary>Opens the store's group of subscriptions.</summary>
public class State_IAPPanelRemote : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_IAPPanel> _iapPanel = new();
    [Authored] SceneObject _subscriptionUIGroup;

    public DS_IAPPanel IAPPanel => _iapPanel.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _subscriptionUIGroup.SetActive(true);
        var groups = IAPPanel.PanelPacks;
        var index = Array.FindIndex(groups, group => group.Container == _subscriptionUIGroup);
        if (index >= 0) groups[index].IsLocked = false;
    }
}
