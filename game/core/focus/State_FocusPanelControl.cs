namespace Blastrix;

/// <summary>Handles focus requests: points a hand at the target, or dims everything around it.</summary>
/// <remarks>The dimming blocks clicks and keys only while its hole shows a button that works, so it cannot lock the player in.</remarks>
public class State_FocusPanelControl : MonoStateComponent
{
    const float HandCaptionDistance = 120, DarkenCaptionDistance = 35;
    const float FollowSpeed = 10;
    /// <summary>The key of a focused button that has none of its own.</summary>
    const Key SpareKey = Key.Enter;

    [Authored, Resolved] DSGetter<DS_Canvas> _canvasDataset = DSGetter<DS_Canvas>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_FocusTutorialPanel> _focusTutorial = new();
    [Authored] EventField<FocusPanelRequestArgs> _focusTransformWithHandEvent = new();
    [Authored] EventField<FocusPanelRequestArgs> _focusTransformWithDarkenEvent = new();
    [Authored] EventField _endFocusEvent = new();
    [Authored] float _focusMovementDuration = 0.7f;
    [Authored] float _focusFadeInDuration = 0.3f;
    [Authored] float _sizeDuration = 0.45f;
    [Authored] float _sizeDelay;
    [Authored] Ease _sizeEase = Ease.OutCubic;
    FocusPanelRequestArgs _previousFocusArgs;
    Button? _button;
    bool _hasHand, _isKeyLent, _isOwnKeyCapShown;
    float _captionDistance;

    DS_FocusTutorialPanel Overlay => _focusTutorial.Required;
    RectTransform Hole => Overlay.FocusMask;
    FocusHand Hand => new(Overlay, _button.OrNull());

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_focusTransformWithHandEvent, OnFocusWithHand);
        RegisterToEventField(_focusTransformWithDarkenEvent, OnFocusWithDarken);
        RegisterToEventField(_endFocusEvent, OnEndFocus);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopMoving();
        SetButton(null);
        _previousFocusArgs = default;
        if (Overlay.FocusPanel.IsAlive()) Overlay.FocusPanel.sceneObject.SetActive(false);
    }

    void OnFocusWithHand(EventArgs args, FocusPanelRequestArgs focus)
    {
        Show(focus, isHandFocus: true);
        (Hole.Position, Hole.SizeDelta) = (TargetPosition(focus), focus.FocusSize);
        Hand.Place(focus, _captionDistance);
        StartRoutine(Follow(focus));
        Remember(focus);
    }

    void OnFocusWithDarken(EventArgs args, FocusPanelRequestArgs focus)
    {
        Show(focus, isHandFocus: false);
        Hole.ResizeTo(focus.FocusSize, _sizeDuration).Eased(_sizeEase).Delayed(_sizeDelay).InRealTime();
        Hole.MoveTo(TargetPosition(focus), _focusMovementDuration / 2).InRealTime().Then(() => StartRoutine(Follow(focus)));
        Remember(focus);
    }

    void OnEndFocus(EventArgs args) => EndFocus();

    void EndFocus()
    {
        StopMoving();
        SetButton(null);
        var group = Overlay.FocusPanel;
        group.FadeTo(0, _focusFadeInDuration / 2).InRealTime().Then(() => group.sceneObject.SetActive(false));
        Overlay.FocusHand.sceneObject.SetActive(false);
        Overlay.FocusTextBackgroundImage.SetActive(false);
        Remember(default);
    }

    void Show(in FocusPanelRequestArgs focus, bool isHandFocus)
    {
        StopMoving();
        SetButton(focus.EquivalentButton ?? (focus.IsWorldSpaceTransform ? null : ButtonAt(focus.FocusTransform)));
        _hasHand = isHandFocus;
        ShowOwnKeyCap(!_hasHand);
        var hasCaption = !string.IsNullOrEmpty(focus.TextOnFocusedObject);
        Overlay.TextOnFocus.Text = focus.TextOnFocusedObject ?? "";
        Overlay.FocusTextPositioner.IsBehindHand = focus.HandOffset.X < 0;
        (Overlay.FocusTextPositioner.Start, Overlay.FocusTextPositioner.Center) = (null, null);
        Overlay.FocusTextPositioner.CenterOffset = _captionDistance =
            (_hasHand ? HandCaptionDistance : DarkenCaptionDistance) + focus.TextOnFocusedObjectOffset;
        Overlay.TextOnFocus.sceneObject.SetActive(hasCaption);
        Overlay.FocusTextBackgroundImage.SetActive(_hasHand && hasCaption);
        Overlay.FocusHand.sceneObject.SetActive(_hasHand);
        Overlay.FocusMaskComponent.enabled = !isHandFocus;
        foreach (var image in Overlay.FocusImages) image.enabled = !isHandFocus;
        Overlay.FocusPanel.sceneObject.SetActive(true);
        Overlay.FocusPanel.FadeTo(1, _focusFadeInDuration).InRealTime();
        Overlay.Veil.Alpha = 1;
        Overlay.HandKey.Show(_button?.Key ?? Key.None);
        StartRoutine(Watch(focus.FocusTransform));
    }

    static Button? ButtonAt(Transform target) => target.GetComponentInParent<Button>() ?? target.GetComponentInChildren<Button>();

    void SetButton(Button? next)
    {
        if (_isKeyLent && _button.IsAlive()) _button.Key = Key.None;
        ShowOwnKeyCap(true);
        (_button, _isKeyLent) = (next, next is { Key: Key.None });
        if (_isKeyLent) _button!.Key = SpareKey;
        Offer(null);
    }

    void ShowOwnKeyCap(bool isShown)
    {
        _isOwnKeyCapShown = isShown;
        if (_button.IsAlive() && _button.KeyCap.IsAlive()) _button.KeyCap.Show(isShown ? _button.Key : Key.None);
    }

    // The button's own key cap is enough, unless the key is borrowed or the hand covers the cap. Otherwise the hand shows the key.
    void ShowOneKey(in FocusPanelRequestArgs focus)
    {
        var isOwnFree = focus.EquivalentButton is null && !_isKeyLent && _button.IsAlive() && _button.KeyCap.IsAlive()
            && !Hand.Covers((RectTransform)_button.KeyCap.transform);
        if (isOwnFree == _isOwnKeyCapShown) return;
        ShowOwnKeyCap(isOwnFree);
        Overlay.HandKey.Show(isOwnFree || !_button.IsAlive() ? Key.None : _button.Key);
    }

    void Offer(Button? pressable)
    {
        FocusRequestProvider.FocusedButton = pressable;
        // Enter also clicks the button that the player is led to. But not during a run, where it closes the panels of finds, not after
        // texts that it has just closed, and not if the button starts a journey, which has the fire key.
        var isEnterTaken = _hasHand && BrixGameStateProvider.IsPlayerReleased || _previousFocusArgs.FollowsText
            || pressable?.Key == KeyFinger.FireKey;
        Button.Pointed = isEnterTaken ? null : pressable;
        if (Overlay.FocusPanel.IsAlive()) Overlay.FocusPanel.BlocksInput = pressable is not null;
    }

    IEnumerator Watch(Transform target)
    {
        yield return Wait.Frame;
        while (target.IsAlive() && target.sceneObject.IsActive)
        {
            if (_button.IsAlive() && !_button.sceneObject.IsActive && ButtonAt(target) is { } next)
            {
                SetButton(next); // another button has taken its place
                Overlay.HandKey.Show(next.Key);
            }
            var isCovered = _button.IsAlive() && IsCovered(_button);
            Overlay.Veil.Alpha = isCovered ? 0 : 1;
            Offer(!isCovered && _button.IsAlive() && _button is { IsActiveAndEnabled: true, CanInteract: true } ? _button : null);
            yield return Wait.Frame;
        }
        EndFocus();
    }

    // The overlay itself only covers the button until its hole has arrived.
    bool IsCovered(Button target) => Pointers.HitTest(OnScreen.CenterOf(target.transform)) is { transform: var hit }
        && !hit.IsChildOf(target.transform) && !hit.IsChildOf(Overlay.FocusPanel.transform);

    void StopMoving()
    {
        StopAllRoutines();
        Tweens.Kill(Hole);
        Tweens.Kill(Overlay.FocusPanel);
    }

    // Call the old callback last, because it may request the next focus.
    void Remember(FocusPanelRequestArgs focus)
    {
        var onEnded = _previousFocusArgs.OnFocusEnded;
        _previousFocusArgs = focus;
        onEnded?.Invoke();
    }

    IEnumerator Follow(FocusPanelRequestArgs focus)
    {
        while (focus.FocusTransform.IsAlive())
        {
            Hole.Position = Vector3.Lerp(Hole.Position, TargetPosition(focus), Math.Min(FollowSpeed * Clock.RealDelta, 1));
            if (_hasHand)
            {
                Hand.Place(focus, _captionDistance);
                ShowOneKey(focus);
                Hand.PlaceKey(focus);
            }
            yield return Wait.Frame;
        }
    }

    Vector3 TargetPosition(in FocusPanelRequestArgs focus)
    {
        // The pivot of a widget in a corner is not at its middle.
        var position = focus.FocusTransform is RectTransform widget
            ? widget.TransformPoint(widget.Rect.Center.XYZ())
            : focus.FocusTransform.Position;
        if (focus.IsWorldSpaceTransform) position = _canvasDataset.Required.GetWorldToCanvasOrientatedWorldPosition(position);
        return position with { Z = 0 };
    }
}
