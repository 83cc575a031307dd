/*
 * Offers a rewarded boost for an ad or a ticket, and reports the outcome through the callbacks
 * given to Show. Show stores them, fills in the texts, plays the opening tweens and pauses the
 * game. The two choice buttons then lead to OnAdFinished or ConsumeTicketAndFinish, which report a
 * success and call Hide. _canChoose guards both buttons against a second choice, and
 * _isTicketAnimationPlaying keeps the close buttons from interrupting a ticket. Hide undoes an
 * opening: it lifts the pause, drops the result callback and tells the caller that the panel is
 * closed.
 */
namespace Blastrix;

/// <summary>Lets the player choose between an ad and a ticket. The game is paused while it is open.</summary>
public interface IBlastrixRewardedTypeSelectionPopup
{
    /// <param name="onRewardedEnded">Only called on success. After a failed ad, the player can choose again.</param>
    void Show(string bigTitleText, string smallTitleText, RewardedPlacementType placementType,
        OnRewardedBoostFinished? onRewardedEnded, Action? onPanelClosed, Action? onRewardedBoostStarted);

    /// <summary>Opens above or below a rectangle, which is not dimmed if <paramref name="useMask"/> is set.</summary>
    void Show(string bigTitleText, string smallTitleText, RewardedPlacementType placementType, RectTransform positionedRect,
        float popupOffsetY, bool useMask, OnRewardedBoostFinished? onRewardedEnded, Action? onPanelClosed, Action? onRewardedBoostStarted);

    void Hide();
}

/// <summary>The popup. It installs itself on its user, so that the buttons below that actor can find it.</summary>
public class Actor_BlastrixRewardedTypeSelectionPopup : Actor, IBlastrixRewardedTypeSelectionPopup
{
    const float OpeningDuration = 0.3f;

    [Authored] SceneObject _container;
    [Authored] RectTransform _popupContainer;
    [Authored] PointerDownUpBehaviour _closeButton;
    /// <summary>Also closes the popup, with the Escape key.</summary>
    [Authored] Button _cornerButton;
    [Authored] Label[] _bigTitleTexts = [];
    [Authored] Label[] _smallTitleTexts = [];
    [Authored] Button _ticketButton;
    /// <summary>The sprites of the ticket button with and without a ticket.</summary>
    [Authored] Sprite _ticketFace, _noTicketFace;
    [Authored] Button _rewardedButton;
    [Authored] SceneObject _rewardedVideoReadyObject;
    [Authored] SceneObject _rewardedVideoLoadingObject;
    [Authored] Mask _mask;
    [Authored] RectTransform _blackBackground;
    /// <summary>
    /// The actor that OnBegin shared the popup with, kept so that OnStop withdraws it from that
    /// same actor even if UserActor has changed by then.
    /// </summary>
    IActor? _sharedActor;
    IBlastrixAdsService _adsService = null!;
    GameModeDataSet _gameModeDataSet = null!;
    RectTransform _maskRectTransform = null!;
    Image _blackBackgroundImage = null!;
    /// <summary>
    /// Read once in OnInitialize, because PopUp sets the live alpha to 0 and needs the authored
    /// value as the target of its fade.
    /// </summary>
    float _blackBackgroundInitialAlpha;
    Vector2 _initialPopupAnchoredPosition;

    RewardedPlacementType _currentPlacementType;
    OnRewardedBoostFinished? _onRewardedEnded;
    Action? _onPanelClosed;
    Action? _onRewardedBoostStarted;
    bool _isTicketAnimationPlaying;
    /// <summary>False while an ad or a ticket animation is running, and while the popup is closed.</summary>
    bool _canChoose;

    static ItemKeyProvider Ticket => DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet<IBlastrixRewardedTypeSelectionPopup>(this);
        _adsService = GlobalServices.GetService<IBlastrixAdsService>();
        _gameModeDataSet = GlobalDataSets.GetDataSet<GameModeDataSet>();
        _maskRectTransform = _mask.Area;
        _initialPopupAnchoredPosition = _popupContainer.AnchoredPosition;
        _blackBackgroundImage = _blackBackground.GetComponent<Image>()!;
        _blackBackgroundInitialAlpha = _blackBackgroundImage.Color.A;
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _container.SetActive(false);
        _rewardedButton.Clicked += OnRewardedButtonClicked;
        _ticketButton.Clicked += OnTicketButtonClicked;
        _closeButton.onPointerDown += OnClosePressed;
        _cornerButton.Clicked += Dismiss;
        _sharedActor = UserActor;
        _sharedActor?.ShareDataSet<IBlastrixRewardedTypeSelectionPopup>(this);
    }

    protected override void OnStop()
    {
        base.OnStop();
        // Stopping an open popup must also release the pause and call onPanelClosed. If the popup
        // is already closed, that callback is null and nothing is called.
        Hide();
        _rewardedButton.Clicked -= OnRewardedButtonClicked;
        _ticketButton.Clicked -= OnTicketButtonClicked;
        _closeButton.onPointerDown -= OnClosePressed;
        _cornerButton.Clicked -= Dismiss;
        _sharedActor?.UnShareDataSet<IBlastrixRewardedTypeSelectionPopup>(this);
        _sharedActor = null;
    }

    public void Show(string bigTitleText, string smallTitleText, RewardedPlacementType placementType,
        OnRewardedBoostFinished? onRewardedEnded, Action? onPanelClosed, Action? onRewardedBoostStarted)
    {
        (_currentPlacementType, _onRewardedEnded, _onPanelClosed, _onRewardedBoostStarted) =
            (placementType, onRewardedEnded, onPanelClosed, onRewardedBoostStarted);
        (_isTicketAnimationPlaying, _canChoose) = (false, true);

        _container.SetActive(true);
        foreach (var text in _bigTitleTexts) text.Text = bigTitleText;
        foreach (var text in _smallTitleTexts) text.Text = smallTitleText;
        _rewardedVideoReadyObject.SetActive(_adsService.IsRewardedVideoAvailable);
        _rewardedVideoLoadingObject.SetActive(!_adsService.IsRewardedVideoAvailable);
        _ticketButton.GetComponent<Image>()!.Sprite = _adsService.HasRemoveAdsTicket ? _ticketFace : _noTicketFace;
        // This overload has no area to leave undimmed. The positioned one sets the mask again
        // after calling it.
        _mask.enabled = false;
        PopUp();
        _gameModeDataSet.GameModePauseRequesters.Add(this);
    }

    public void Show(string bigTitleText, string smallTitleText, RewardedPlacementType placementType, RectTransform positionedRect,
        float popupOffsetY, bool useMask, OnRewardedBoostFinished? onRewardedEnded, Action? onPanelClosed, Action? onRewardedBoostStarted)
    {
        // Must come first: it puts the card back at its initial position and turns the mask off,
        // which would undo the placement below.
        Show(bigTitleText, smallTitleText, placementType, onRewardedEnded, onPanelClosed, onRewardedBoostStarted);
        var window = _popupContainer.ParentRect!;
        // Measured in the space of the card's parent, so that CardY compares like with like. The
        // mask is placed by world position, so the centre is converted back for it.
        var area = positionedRect.RectIn(window);
        _maskRectTransform.Position = window.TransformPoint(new(area.Center, 0));
        _maskRectTransform.SizeDelta = area.Size;
        _mask.enabled = useMask;
        _popupContainer.AnchoredPosition =
            _initialPopupAnchoredPosition with { Y = CardY(area, window.Rect, _popupContainer.Size.Y, popupOffsetY) };
    }

    /// <summary>Returns the height of the card's centre: above an area in the lower half of the window, otherwise below it.</summary>
    public static float CardY(Rect area, Rect window, float cardHeight, float gap)
    {
        // Half of both heights plus the gap separates the two centres. For example, an area 100
        // high centred at -200, in a window centred at 0, with a card 300 high and a gap of 20,
        // gives a distance of 220 and a card centre at 20. The card's lower edge is then at -130,
        // which is 20 above the area's upper edge at -150. An area exactly at the window's centre
        // gets the card below it.
        var distance = (area.Height + cardHeight) / 2 + gap;
        return area.Center.Y + (area.Center.Y < window.Center.Y ? distance : -distance);
    }

    public void Hide()
    {
        _gameModeDataSet.GameModePauseRequesters.Remove(this);
        _container.SetActive(false);
        _popupContainer.AnchoredPosition = _initialPopupAnchoredPosition;
        _mask.enabled = false;
        // Copied before the fields are cleared and called last, so that the callback can call Show
        // again without losing the new state. A second Hide finds null and does not repeat the
        // call.
        var onPanelClosed = _onPanelClosed;
        (_isTicketAnimationPlaying, _canChoose, _onPanelClosed, _onRewardedEnded) = (false, false, null, null);
        onPanelClosed?.Invoke();
    }

    /// <summary>
    /// Only reports; it neither closes the popup nor clears the callback. Call it before Hide,
    /// which sets _onRewardedEnded to null.
    /// </summary>
    public void InvokeRewardedEnded(bool success, bool isTicketUsed) => _onRewardedEnded?.Invoke(success, isTicketUsed);

    void PopUp()
    {
        // A tween left over from a recent opening would keep changing the colour, so it is stopped
        // before the start value is set. The new tweens use real time because the game is paused
        // while they play.
        Tweens.Kill(_blackBackgroundImage);
        _blackBackgroundImage.Color = _blackBackgroundImage.Color with { A = 0 };
        _blackBackgroundImage.FadeTo(_blackBackgroundInitialAlpha, OpeningDuration).InRealTime();

        Tweens.Kill(_popupContainer);
        _popupContainer.AnchoredPosition = _initialPopupAnchoredPosition;
        _popupContainer.LocalScale = Vector3.Zero;
        _popupContainer.ScaleTo(1, OpeningDuration).Eased(Ease.OutBack).InRealTime();
    }

    void OnClosePressed(PointerEvent? press) => Dismiss();

    void Dismiss()
    {
        if (!_isTicketAnimationPlaying) Hide();
    }

    void OnRewardedButtonClicked()
    {
        if (!_canChoose) return;
        // Cleared before the request, because the answer may come before TryShowRewardedAd
        // returns. An immediate failure sets it to true again, and clearing it afterwards would
        // lock both buttons.
        _canChoose = false;
        _onRewardedBoostStarted?.Invoke();
        _adsService.TryShowRewardedAd(_currentPlacementType, OnAdFinished);
    }

    void OnAdFinished(bool success, bool isTicketUsed)
    {
        // The answer can arrive after the actor has stopped, when OnStop has already hidden the
        // popup and dropped the callback.
        if (!IsRunning) return;
        if (!success)
        {
            _canChoose = true;
            return;
        }
        InvokeRewardedEnded(true, isTicketUsed);
        Hide();
    }

    void OnTicketButtonClicked()
    {
        if (!_canChoose) return;
        var hasTicket = _adsService.HasRemoveAdsTicket;
        if (hasTicket) _onRewardedBoostStarted?.Invoke();
        if (!GlobalServices.TryGetService<IBlastrixOverlayUIItemAnimation>(out var overlay))
        {
            // Without an overlay there is no animation to wait for, so a ticket is used at once.
            // Without a ticket the click changes nothing.
            if (hasTicket) ConsumeTicketAndFinish();
            return;
        }
        (_isTicketAnimationPlaying, _canChoose) = (true, false);
        // Both flags are set before this call, since OnTicketConsumeAnimationEnded uses a ticket
        // only while _isTicketAnimationPlaying is true.
        if (hasTicket) overlay.PlayItemConsumeAnimation(Ticket, OnTicketConsumeAnimationEnded);
        else overlay.PlayItemRequiredAnimation(Ticket, OnTicketRequiredAnimationEnded);
    }

    void OnTicketConsumeAnimationEnded()
    {
        // If the popup was hidden in the meantime, nothing would give the reward, so don't take the ticket.
        if (_isTicketAnimationPlaying && IsRunning) ConsumeTicketAndFinish();
    }

    void OnTicketRequiredAnimationEnded() => (_isTicketAnimationPlaying, _canChoose) = (false, true);

    void ConsumeTicketAndFinish()
    {
        // The service can still refuse, for example because of a cooldown. The popup then closes
        // without reporting a reward.
        if (_adsService.TryConsumeRemoveAdsTicket(_currentPlacementType)) InvokeRewardedEnded(true, true);
        Hide();
    }
}
