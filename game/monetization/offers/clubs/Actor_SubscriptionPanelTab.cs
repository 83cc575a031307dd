/*
 * Runs a club's tab: it moves the rewards, the badge and the purchase button in and out, and
 * requests the purchase. Appear and Disappear start a cancellable sequence through Animate, while
 * the immediate variants set the final look through Show. Both ways first cancel the previous
 * sequence and kill its tweens, so the latest call wins. The purchase handler is subscribed only
 * while a click may start a request: a click removes it, and Listen restores it after a failure.
 */
namespace Blastrix;

/// <summary>The tab of one club, with its rewards and a purchase button. Its parts are animated one after another.</summary>
public class Actor_SubscriptionPanelTab : CoreActor
{
    const string Placement = "SubscriptionPanel";
    const float MoveSeconds = 0.3f, StepSeconds = 0.1f;

    /// <summary>The horizontal distance by which hidden parts are moved away.</summary>
    static readonly float DisappearPosition = 750;

    [Authored] EventField<IAPRequestArgs> _purchaseRequestEvent = new();
    [Authored] Button _purchaseButton;
    [Authored] RectTransform[] _rewardDisplays = [];
    [Authored] RectTransform _badge;
    ItemKeyProvider _purchaseItemKey = null!;
    CancellationTokenSource? _cancellationTokenSource;

    /// <summary>
    /// The badge has to stay last, since DisappearAnimation skips the pause after it.
    /// </summary>
    IEnumerable<RectTransform> SidewaysParts => [.. _rewardDisplays, _badge];

    protected override void OnBegin()
    {
        base.OnBegin();
        _purchaseItemKey = this.GetVariable<ItemKeyProvider>().Value;
        Listen();
    }

    protected override void OnStop()
    {
        base.OnStop();
        _cancellationTokenSource = _cancellationTokenSource.CancelAndDispose();
        _purchaseButton.Clicked -= OnPurchaseButtonClicked;
    }

    public void Appear() => Animate(AppearAnimation);
    public void Disappear(bool toLeft) => Animate(token => DisappearAnimation(toLeft, token));
    public void AppearImmediate() => Show(true, 0);
    public void DisappearImmediate(bool toLeft) => Show(false, SideOf(toLeft));

    static float SideOf(bool isLeft) => isLeft ? -DisappearPosition : DisappearPosition;

    void Show(bool isShown, float x)
    {
        // A sequence that is still waiting would otherwise go on later and move or hide the parts
        // that are placed here.
        _cancellationTokenSource = _cancellationTokenSource.CancelAndDispose();
        StopMoves();
        _purchaseButton.transform.LocalScale = new(isShown ? 1 : 0);
        _purchaseButton.sceneObject.SetActive(isShown);
        foreach (var part in SidewaysParts)
        {
            part.AnchoredPosition = part.AnchoredPosition with { X = x };
            part.sceneObject.SetActive(isShown);
        }
    }

    /// <summary>Cancels the running animation and starts another one from the current positions.</summary>
    void Animate(Func<CancellationToken, Task> animation)
    {
        _cancellationTokenSource = _cancellationTokenSource.RefreshToken();
        StopMoves();
        animation(_cancellationTokenSource.Token).Forget(this);
    }

    /// <summary>
    /// Cancelling the token only ends the sequence between its steps; tweens that have already
    /// started run on their own and must be killed separately.
    /// </summary>
    void StopMoves()
    {
        Tweens.Kill(_purchaseButton.transform);
        foreach (var part in SidewaysParts) Tweens.Kill(part);
    }

    /// <summary>
    /// With three rewards, the parts start at 1.0, 1.1 and 1.2 seconds, the badge at 1.3 and the
    /// button at 1.4, which is done at 1.7.
    /// </summary>
    async Task AppearAnimation(CancellationToken token)
    {
        await Wait.Seconds(1).For(token);
        foreach (var part in SidewaysParts)
        {
            part.sceneObject.SetActive(true);
            Slide(part, 0, Ease.OutBack);
            await Wait.Seconds(StepSeconds).For(token);
        }
        // Set before the button is activated, so that it does not appear at full size for a
        // moment.
        _purchaseButton.transform.LocalScale = Vector3.Zero;
        _purchaseButton.sceneObject.SetActive(true);
        ScaleButton(1, Ease.OutBack);
    }

    /// <summary>
    /// With three rewards, the button shrinks at once, the rewards leave at 0.2, 0.3 and 0.4
    /// seconds and the badge at 0.5. The objects are deactivated at 1.1, after the last slide has
    /// ended at 0.8.
    /// </summary>
    async Task DisappearAnimation(bool toLeft, CancellationToken token)
    {
        ScaleButton(0, Ease.InBack);
        await Wait.Seconds(0.2f).For(token);
        foreach (var part in SidewaysParts)
        {
            Slide(part, SideOf(toLeft), Ease.InBack);
            if (part != _badge) await Wait.Seconds(StepSeconds).For(token);
        }
        await Wait.Seconds(MoveSeconds + StepSeconds * _rewardDisplays.Length).For(token);
        _purchaseButton.sceneObject.SetActive(false);
        foreach (var part in SidewaysParts) part.sceneObject.SetActive(false);
    }

    static void Slide(RectTransform part, float x, Ease ease) => part.MoveAnchoredXTo(x, MoveSeconds).Eased(ease);
    void ScaleButton(float scale, Ease ease) => _purchaseButton.transform.ScaleTo(scale, MoveSeconds).Eased(ease);

    void Listen()
    {
        // Removing first keeps it at one subscription, even if a failure is reported after the tab
        // has stopped and begun again.
        _purchaseButton.Clicked -= OnPurchaseButtonClicked;
        _purchaseButton.Clicked += OnPurchaseButtonClicked;
    }

    void OnPurchaseButtonClicked()
    {
        if (GlobalDataSets.GetDataSet<IAPControlService>().IsSubscriptionActive(_purchaseItemKey.Key)) return;
        // Further clicks are ignored while the request runs. There is no handler for success, so
        // afterwards the button stays without effect until the tab begins again.
        _purchaseButton.Clicked -= OnPurchaseButtonClicked;
        _purchaseRequestEvent.Raise(this,
            new() { IAPItemKey = _purchaseItemKey, Placement = Placement, OnPurchaseFailed = OnPurchaseFailed });
    }

    void OnPurchaseFailed()
    {
        // If the panel has closed in the meantime, it subscribes again when it opens.
        if (IsRunning) Listen();
    }
}
