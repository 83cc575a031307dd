/*
 * Runs the world buttons that sit above caves and take their price: an item, an ad or ticket, or
 * just a click. A lock calls Show, which stores its callback through Follow and moves the button
 * to the cave. A press leads to OnPressed, which pays if needed and runs the callback, and Hide
 * drops the callback again. One button serves several caves, so payments hold their own copy of
 * the callback while an animation or ad plays.
 */
namespace Blastrix;

/// <summary>
/// A button that is shared by all caves with the same type of lock. Showing it for another cave replaces the callback and the target.
/// </summary>
public interface IHiddenRewardCaveButton
{
    void Hide();
}

public interface IHiddenRewardCaveButtonWithItemKey : IHiddenRewardCaveButton
{
    void Show(Transform caveTransform, ItemKeyProvider requiredKey, Action onPurchased);
}

public interface IHiddenRewardCaveButtonWithRV : IHiddenRewardCaveButton
{
    void Show(Transform caveTransform, Action onPurchased);
}

public interface IHiddenRewardCaveButtonWithPanel : IHiddenRewardCaveButton
{
    void Show(Transform caveTransform, Action onClicked);
}

/// <summary>Base class for buttons above a cave, which take its price.</summary>
public abstract class HiddenRewardCaveButton<T> : WorldButtonActor<T>, IHiddenRewardCaveButton where T : class
{
    protected const RewardedPlacementType Placement = RewardedPlacementType.HiddenRewardCave;

    protected Action? Callback { get; private set; }
    /// <summary>
    /// True while the consume animation plays. It keeps one button from charging twice, and also
    /// blocks the ad while a ticket is being spent.
    /// </summary>
    protected bool IsPaying { get; private set; }

    protected static IBlastrixAdsService Ads => GlobalServices.GetService<IBlastrixAdsService>();
    protected static ItemKeyProvider Ticket => DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey;

    public void Hide()
    {
        Callback = null;
        FollowingButton.Deactivate();
    }

    protected void Follow(Transform cave, Action callback)
    {
        Callback = callback;
        FollowingButton.Activate(cave);
    }

    /// <summary>
    /// Takes one of the item and then runs the callback. With none in the inventory it only plays
    /// the hint animation, and the button stays up for another try.
    /// </summary>
    protected void PayWith(ItemKeyProvider item)
    {
        Log.Info($"HiddenRewardCaveButton{(item == Ticket ? " ticket" : "")} clicked, onPurchased null ? {Callback is null}"
            + $" isTicketConsumeAnimationPlaying ? {IsPaying}", this);
        if (IsPaying || Callback is not { } onPurchased) return;
        var overlay = GlobalServices.GetService<IBlastrixOverlayUIItemAnimation>();
        if (item.GetCountInDefaultInventory() < 1)
        {
            overlay.PlayItemRequiredAnimation(item, null);
            return;
        }
        IsPaying = true;
        // Pass the callback to the payment, because the unit may leave the cave during the animation.
        overlay.PlayItemConsumeAnimation(item, () =>
        {
            // Cleared before the running check, so that a button stopped during the animation can
            // take payments when it runs again.
            IsPaying = false;
            if (!IsRunning) return;
            // The count was checked before the animation but may have changed since, so the
            // callback depends on the item really being taken. The button hides either way.
            if (TryTake(item))
            {
                Log.Info($"HiddenRewardCaveButton: {(item == Ticket ? "Ticket" : item)} consumed", this);
                onPurchased();
            }
            Hide();
        });
    }

    // Not saved here, because the cave saves it together with the reward.
    static bool TryTake(ItemKeyProvider item)
    {
        // Tickets go through the ads service together with the placement; other items leave the
        // inventory directly.
        if (item == Ticket) return Ads.TryConsumeRemoveAdsTicket(Placement);
        if (item.GetCountInDefaultInventory() < 1) return false;
        GlobalDataSets.GetDataSet<IInventory>().RemoveItem(item, 1, saveImmediately: false);
        return true;
    }
}

public class Button_HiddenRewardCaveWithItemKey
    : HiddenRewardCaveButton<IHiddenRewardCaveButtonWithItemKey>, IHiddenRewardCaveButtonWithItemKey
{
    [Authored] Mono_ItemIcon _requiredItemIcon;
    [Authored] Sprite _keyFace, _noKeyFace;
    ItemKeyProvider _requiredKey = null!;

    public void Show(Transform caveTransform, ItemKeyProvider requiredKey, Action onPurchased)
    {
        Follow(caveTransform, onPurchased);
        _requiredItemIcon.Configure(_requiredKey = requiredKey, "Default");
        // The face is chosen at the moment of showing. A count of 0 gives _noKeyFace, but the
        // button can still be pressed, and PayWith then plays the hint.
        _button.GetComponent<Image>()!.Sprite = requiredKey.GetCountInDefaultInventory() > 0 ? _keyFace : _noKeyFace;
    }

    protected override void OnPressed() => PayWith(_requiredKey);
}

public class Button_HiddenRewardCaveWithPanel : HiddenRewardCaveButton<IHiddenRewardCaveButtonWithPanel>, IHiddenRewardCaveButtonWithPanel
{
    public void Show(Transform caveTransform, Action onClicked) => Follow(caveTransform, onClicked);

    protected override void OnPressed() => Callback?.Invoke();
}

/// <summary>The main button shows an ad. A second one appears next to it if the player has a ticket.</summary>
public class Button_HiddenRewardCaveWithRV : HiddenRewardCaveButton<IHiddenRewardCaveButtonWithRV>, IHiddenRewardCaveButtonWithRV
{
    [Authored] Button _ticketButton;
    [Authored] SceneObject _rewardedVideoLoadingIcon, _rewardedVideoLoadedContainer;
    [Authored] RectTransform _container;
    [Authored] float _singleButtonWidth, _doubleButtonWidth;
    float _rewardedButtonDoubleButtonPositionX;

    RectTransform VideoButton => (RectTransform)_button.transform;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        // Read before Show first moves the button. Read later, it could be 0, the position used
        // without a ticket, and the place in the two-button layout would be lost.
        _rewardedButtonDoubleButtonPositionX = VideoButton.AnchoredPosition.X;
        _ticketButton.Clicked += () => PayWith(Ticket);
    }

    public void Show(Transform caveTransform, Action onPurchased)
    {
        Follow(caveTransform, onPurchased);
        _rewardedVideoLoadingIcon.SetActive(!Ads.IsRewardedVideoAvailable);
        _rewardedVideoLoadedContainer.SetActive(Ads.IsRewardedVideoAvailable);

        var hasTicket = Ads.HasRemoveAdsTicket;
        _ticketButton.sceneObject.SetActive(hasTicket);
        _container.SizeDelta = _container.SizeDelta with { X = hasTicket ? _doubleButtonWidth : _singleButtonWidth };
        VideoButton.AnchoredPosition = VideoButton.AnchoredPosition with { X = hasTicket ? _rewardedButtonDoubleButtonPositionX : 0 };
    }

    protected override void OnPressed()
    {
        if (IsPaying || Callback is not { } onPurchased) return;
        Ads.TryShowRewardedAd(Placement, (success, _) =>
        {
            // An ad without success leaves the callback and the button in place, so the player can
            // press again.
            if (!success || !IsRunning) return;
            onPurchased();
            Hide();
        });
    }
}
