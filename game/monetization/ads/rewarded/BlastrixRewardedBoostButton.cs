namespace Blastrix;

/// <summary>
/// A button that offers a reward for an ad or a ticket, and shows the remaining cooldown of its placement. Its owner subscribes to <see
/// cref="OnRewardedBoostFinished"/> and gives the reward.
/// </summary>
public class BlastrixRewardedBoostButton : ActorBehaviour
{
    // Real time, because cooldowns continue while a panel pauses the game.
    static readonly Wait WaitForSeconds = Wait.RealSeconds(1);

    [Authored] Label[] _cooldownTexts = [];
    /// <summary>The first one shows the remaining seconds. The second one replaces it if the cooldown ends on another day.</summary>
    [Authored] SceneObject _countdown, _tomorrow;
    [Authored] SceneObject _rewardedBoostAvailable;
    [Authored] SceneObject _rewardedBoostUnavailable;
    [Authored] RewardedBoostCallOnButtonOptions _callOnButtonOptions = new();
    [Authored] RewardedBoostCallWithPanelOptions _callWithPanelOptions = new();
    [Authored] RewardedPlacementType _rewardedPlacement;
    IBlastrixAdsService _adsService = null!;
    DS_BlastrixAds _blastrixAds = null!;
    RewardedBoostData _boost = null!;
    IInventory _inventory = null!;
    string _ticketKey = "";
    IBlastrixRewardedTypeSelectionPopup? _rewardedTypeSelectionPopup;
    Routine? _cooldownRoutine;
    bool _isAwaitingResult;

    /// <summary>Raised just before the ad is shown or the ticket is used. Not raised if the player chooses in the popup.</summary>
    public event Action? OnRewardedBoostStarted;
    /// <summary>All handlers that were subscribed at the click are called, even if they have unsubscribed since.</summary>
    public event OnRewardedBoostFinished? OnRewardedBoostFinished;

    public Button Button => field ??= GetComponent<Button>()!;
    public bool RVAvailable => _adsService.IsRewardedAvailable && _adsService.IsRewardedBoostAllowed(_rewardedPlacement);
    public RewardedVideoABType RewardedVideoType => _blastrixAds.RewardedVideoType;
    public SceneObject RewardedVideoAvailable => _callOnButtonOptions.RewardedVideoAvailable;
    public SceneObject RewardedTicketAvailable => _callOnButtonOptions.RewardedTicketAvailable;
    public string BigTitleTextOnPanel { get => _callWithPanelOptions.BigTitleText; set => _callWithPanelOptions.BigTitleText = value; }
    public string SmallTitleTextOnPanel
    {
        get => _callWithPanelOptions.SmallTitleText;
        set => _callWithPanelOptions.SmallTitleText = value;
    }

    public IBlastrixRewardedTypeSelectionPopup? RewardedTypeSelectionPopup => _rewardedTypeSelectionPopup ??= FindPopup();

    bool UsesPopup => RewardedVideoType == RewardedVideoABType.VideoOrTicketPopup;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _adsService = GlobalServices.GetService<IBlastrixAdsService>();
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        _blastrixAds = DS_BlastrixAds.GlobalSingle;
        _ticketKey = DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey.Key;
        _boost = _adsService.GetRewardedBoostData(_rewardedPlacement)
            ?? throw new InvalidOperationException($"The boost table has no entry for {_rewardedPlacement}. Add one to AdsData.");

        Button.Clicked += OnButtonClicked;
        _boost.onRewardedBoostAllowedChanged += Evaluate;
        DS_BlastrixAds.onRewardedBoostAvailableChanged += Evaluate;
        _inventory.RegisterItemChange(_ticketKey, OnRewardedTicketChanged);
        Evaluate();
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        Button.Clicked -= OnButtonClicked;
        _boost.onRewardedBoostAllowedChanged -= Evaluate;
        DS_BlastrixAds.onRewardedBoostAvailableChanged -= Evaluate;
        _inventory.UnregisterItemChange(_ticketKey, OnRewardedTicketChanged);
        StopRoutine(_cooldownRoutine);
    }

    void OnRewardedTicketChanged(string itemKey, int oldCount, int newCount) => Evaluate();

    void Evaluate(bool _ = false)
    {
        if (!IsActiveAndEnabled || !Actor.IsRunning) return;
        var isAvailable = RVAvailable;
        _rewardedBoostAvailable.SetActive(isAvailable);
        _rewardedBoostUnavailable.SetActive(!isAvailable);
        _callOnButtonOptions.UsageOnButtonContainer.SetActive(!UsesPopup);
        _callWithPanelOptions.UsageWithPanelContainer.SetActive(UsesPopup);

        if (!isAvailable)
        {
            StopRoutine(_cooldownRoutine);
            _cooldownRoutine = StartRoutine(CooldownRoutine());
        }
        else if (!UsesPopup)
        {
            RewardedVideoAvailable.SetActive(!_adsService.HasRemoveAdsTicket);
            RewardedTicketAvailable.SetActive(_adsService.HasRemoveAdsTicket);
        }
    }

    IEnumerator CooldownRoutine()
    {
        while (!RVAvailable)
        {
            var seconds = _adsService.GetRemainingRewardedBoostCooldown(_rewardedPlacement).RoundToInt();
            foreach (var text in _cooldownTexts) text.Write(seconds);
            _countdown.SetActive(_boost.CooldownType != RewardedBoostCooldownType.TimesPerDay);
            _tomorrow.SetActive(!_countdown.ActiveSelf);
            yield return WaitForSeconds;
        }
        Evaluate();
    }

    void OnButtonClicked()
    {
        Log.Info("BlastrixRewardedBoostButton clicked, RewardedVideoType : " + RewardedVideoType);
        if (UsesPopup) ShowPopup();
        // The ticket's animation does not block the input, so a double click would use two.
        else if (RVAvailable && !_isAwaitingResult) UseBoost();
    }

    void ShowPopup()
    {
        if (RewardedTypeSelectionPopup is not { } popup) return;
        var options = _callWithPanelOptions;
        if (options is { UsePositioningByRect: true, PositionedArea: { } area })
            popup.Show(options.BigTitleText, options.SmallTitleText, _rewardedPlacement, area,
                RewardedBoostCallWithPanelOptions.PopupOffsetY, options.UseMasking, OnRewardedBoostFinished, null, null);
        else popup.Show(options.BigTitleText, options.SmallTitleText, _rewardedPlacement, OnRewardedBoostFinished, null, null);
    }

    // The panel layers have no user, so continue with the actor that contains them.
    IBlastrixRewardedTypeSelectionPopup? FindPopup()
    {
        for (var actor = Actor; actor is not null; actor = actor.UserActor ?? actor.transform.Parent?.GetComponentInParent<IActor>())
            if (actor.TryGetDataSet<IBlastrixRewardedTypeSelectionPopup>(out var popup)) return popup;
        return null;
    }

    void UseBoost()
    {
        OnRewardedBoostStarted?.Invoke();
        var listeners = OnRewardedBoostFinished;
        _isAwaitingResult = true;
        _adsService.TryUseRewardedBoost(_rewardedPlacement, (success, isTicketUsed) =>
        {
            _isAwaitingResult = false;
            listeners?.Invoke(success, isTicketUsed);
        });
    }
}

/// <summary>The parts of a button that starts its boost immediately.</summary>
public class RewardedBoostCallOnButtonOptions
{
    public SceneObject UsageOnButtonContainer;
    public SceneObject RewardedVideoAvailable;
    public SceneObject RewardedTicketAvailable;
}

/// <summary>The parts and settings of a button that opens the popup.</summary>
public class RewardedBoostCallWithPanelOptions
{
    /// <summary>The gap between the area and the popup.</summary>
    public const float PopupOffsetY = 20;

    public SceneObject UsageWithPanelContainer;
    public string BigTitleText = "";
    public string SmallTitleText = "";
    public bool UsePositioningByRect;
    public RectTransform? PositionedArea;
    /// <summary>Whether the area stays visible while everything else is dimmed.</summary>
    public bool UseMasking;
}
