namespace Blastrix;

/// <summary>A box that opens when it is clicked.</summary>
public class Actor_ItemBoxListDisplay_None : Actor_ItemBoxListDisplay_Base
{
    [Authored] Button _unlockButton;

    protected override void SetupButtonListeners() => _unlockButton.Clicked += OnUnlockButtonClicked;
    protected override void CleanupButtonListeners() => _unlockButton.Clicked -= OnUnlockButtonClicked;

    protected override void UpdateUI()
    {
        _unlockButton.sceneObject.SetActive(true);
        _unlockButton.IsInteractable = true;
    }

    public override bool CanUnlock() => true;
}

/// <summary>A box that opens with a key, or offers to buy one.</summary>
public class Actor_ItemBoxListDisplay_KeyItem : Actor_ItemBoxListDisplay_Base
{
    [Authored] EventField<ItemKeyProvider> _butKeyButtonClicked = new();
    [Authored] Button _unlockWithKeyButton, _buyKeyButton;
    [Authored] Label[] _ownedKeyCountTexts = [];
    [Authored] Mono_ItemIcon _requiredKeyIconDisplay;
    bool _isConsumeAnimationPlaying;

    int OwnedKeys => _itemBox.RequiredKey is { } key ? _inventory.GetItemCount(key) : 0;

    protected override void SetupButtonListeners()
    {
        _unlockWithKeyButton.Clicked += OnUnlockWithKey;
        _buyKeyButton.Clicked += OnBuyKey;
    }

    protected override void CleanupButtonListeners()
    {
        _unlockWithKeyButton.Clicked -= OnUnlockWithKey;
        _buyKeyButton.Clicked -= OnBuyKey;
        _isConsumeAnimationPlaying = false;
    }

    protected override void RegisterInventoryChanges()
    {
        if (_itemBox.RequiredKey is not { } key) return;
        _inventory.RegisterItemChange(key.Key, OnKeyCountChanged);
        _requiredKeyIconDisplay.Configure(key, "Default");
    }

    protected override void UnregisterInventoryChanges()
    {
        if (_itemBox.RequiredKey is { } key) _inventory.UnregisterItemChange(key.Key, OnKeyCountChanged);
    }

    protected override void UpdateUI()
    {
        _ownedKeyCountTexts.Write($"{OwnedKeys}/1");
        _unlockWithKeyButton.sceneObject.SetActive(CanUnlock());
        _buyKeyButton.sceneObject.SetActive(!CanUnlock());
    }

    public override bool CanUnlock() => OwnedKeys > 0;

    void OnKeyCountChanged(string itemKey, int oldCount, int newCount) => UpdateUI();

    void OnUnlockWithKey()
    {
        if (_isConsumeAnimationPlaying || IsOpening || !CanUnlock()) return;
        _isConsumeAnimationPlaying = true;
        GlobalServices.GetService<IBlastrixOverlayUIItemAnimation>().PlayItemConsumeAnimation(_itemBox.RequiredKey!, () =>
        {
            if (!IsRunning) return;
            _isConsumeAnimationPlaying = false;
            OpenItemBox();
        });
    }

    void OnBuyKey()
    {
        if (_itemBox.RequiredKey is { } key) _butKeyButtonClicked.Raise(this, key);
    }
}

/// <summary>A box that can be opened after some time, or earlier for an ad or a ticket.</summary>
public class Actor_ItemBoxListDisplay_TimeLocked : Actor_ItemBoxListDisplay_Base
{
    static readonly Wait _second = Wait.Seconds(1);

    [Authored] Button _unlockButton;
    [Authored] BlastrixRewardedBoostButton _unlockWithAdButton;
    [Authored] Label[] _remainingTimeTexts = [];
    [Authored] SceneObject _timeLockedDisplay, _readyToOpenDisplay;

    DateTime OpenTime => DS_ItemBoxGlobalPersistent.GlobalSingle.GetItemBoxOpenTime(_itemKeyProvider, Index);

    protected override void SetupButtonListeners()
    {
        _unlockWithAdButton.OnRewardedBoostFinished += OnRewardedBoostFinished;
        _unlockButton.Clicked += OnUnlockButtonClicked;
    }

    protected override void CleanupButtonListeners()
    {
        _unlockWithAdButton.OnRewardedBoostFinished -= OnRewardedBoostFinished;
        _unlockButton.Clicked -= OnUnlockButtonClicked;
    }

    protected override void OnBeginSetup()
    {
        if (IsActiveAndEnabled) StartRoutine(CountDown());
    }

    // The shelf is rebuilt while it is hidden behind a box that is being opened.
    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        if (!IsRunning) return;
        StopAllRoutines();
        OnBeginSetup();
    }

    protected override void UpdateUI()
    {
        var left = OpenTime - Clock.LocalTime;
        var isReady = left <= TimeSpan.Zero;
        _timeLockedDisplay.SetActive(!isReady);
        _unlockWithAdButton.sceneObject.SetActive(!isReady);
        _readyToOpenDisplay.SetActive(isReady);
        _unlockButton.sceneObject.SetActive(isReady);
        if (!isReady)
            _remainingTimeTexts.Write(left.TotalHours < 1 ? left.FormatDuration() : left.FormatHours("{0}h {1}m"));
    }

    public override bool CanUnlock()
    {
        Log.Info($"Current Time: {Clock.LocalTime}, Open Time: {OpenTime}");
        return Clock.LocalTime >= OpenTime;
    }

    IEnumerator CountDown()
    {
        while (true)
        {
            UpdateUI();
            yield return _second;
        }
    }

    // The box stays ready if it cannot be opened now, because the player has started a run or quits the game.
    void OnRewardedBoostFinished(bool success, bool isTicketUsed)
    {
        if (!success) return;
        DS_ItemBoxGlobalPersistent.GlobalSingle.EndWait(_itemKeyProvider, Index);
        OpenItemBox();
    }
}

/// <summary>An empty slot for another box.</summary>
public class Actor_ItemBoxListDisplay_EmptySlot : Actor_ItemBoxListDisplay_Base
{
    [Authored] Label _slotText;
    [Authored] SceneObject _cardBoxIcon, _otherBoxIcon;

    protected override void UpdateUI()
    {
        _slotText.Text = "SLOT " + (Index + 1);
        var holdsCards = _itemKeyProvider.name.Contains("Card");
        _cardBoxIcon.SetActive(holdsCards);
        _otherBoxIcon.SetActive(!holdsCards);
    }

    public override bool CanUnlock() => false;
}
