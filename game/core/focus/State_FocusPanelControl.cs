namespace Blastrix;

/// <summary>Handles focus requests: points a hand at the target, or dims everything around it.</summary>
/// <remarks>The dimming blocks clicks and keys only while its hole shows a button that works, so it cannot lock the player in.</remarks>
public class State_FocusPanelControl : MonoStateComponent
{
    const float HandCaptionDistance = 120, DarkenCaptionDistance = 35;
    const float HandWidth = 240, HandLength = 290;
    /// <summary>Start of a caption beside the hand, relative to the fingertip: if the hand points up, and if it points left.</summary>
    static readonly Vector2 _besideHand = new(0.3f * HandWidth, -0.85f * HandLength), _behindHand = new(HandLength - 30, 0);
    const float FollowSpeed = 10;
    /// <summary>Distance of the fingertip from the middle of a button, as a share of its size, to keep the label readable.</summary>
    const float LabelClearance = 0.48f;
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
        PlaceHand(focus);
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

    void Offer(Button? pressable)
    {
        FocusRequestProvider.FocusedButton = pressable;
        // In a run, the hand can stay for long, while Enter is needed for the panels of what is found. What begins with Space, like a
        // journey, is not for players who go on through panels with Enter.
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
                PlaceHand(focus);
                PlaceKey(focus);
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

    // The hand points up by default. Near an edge of the screen it comes from the middle of the screen instead, and to the left edge of a
    // hole from outside. In a row of buttons at the top it comes from below, between the button and the caption.
    void PlaceHand(in FocusPanelRequestArgs focus)
    {
        var hand = Overlay.FocusHand;
        hand.AnchoredPosition = focus.HandOffset;
        var place = hand.Position.XY();
        var isInRow = place.Y > 0.75f * Screen.Size.Y && place.X > 0.75f * Screen.Size.X && focus.HandOffset == default && _button.IsAlive()
            && LiesOnOtherButton(place - Vector2.UnitX * HandLength);
        hand.Rotation = Rotations.AboutZ((place / Screen.Size) switch
        {
            _ when focus.HandOffset.X < 0 => -90,
            _ when isInRow => 0,
            { Y: < 0.2f } => -180,
            { X: < 0.25f } when focus.HandOffset == default => 90,
            { X: > 0.75f } => -90,
            _ => 0,
        });
        if (focus.HandOffset == default && _button.IsAlive())
            hand.AnchoredPosition -= hand.Up.XY() * ((RectTransform)_button.transform).Size * LabelClearance;
        Overlay.FocusTextPositioner.Start = focus.IsTextBesideHand
            ? hand.AnchoredPosition + (hand.Up.X < -0.5f ? _behindHand : _besideHand) : null;
        Overlay.FocusTextPositioner.Center = focus.CaptionPlace.IsAlive()
            ? Hole.InverseTransformPoint(focus.CaptionPlace.TransformPoint(focus.CaptionPlace.Rect.Center.XYZ())).XY()
            : null;
        // Leave room for a hand on this side of the button.
        var distance = _captionDistance;
        if (_button.IsAlive() && (isInRow || place.Y < 0.2f * Screen.Size.Y))
            distance = Math.Max(distance, Math.Abs(hand.AnchoredPosition.Y) + HandLength + 30 - focus.FocusSize.Y / 2);
        if (Overlay.FocusTextPositioner.CenterOffset != distance) Overlay.FocusTextPositioner.CenterOffset = distance;
    }

    // The button's own key cap is enough, unless the key is borrowed or the hand covers the cap. Otherwise the hand shows the key: beside
    // an upright hand. If the hand lies on its side, the key is on the caption's corner, or behind the hand if that text is elsewhere. If
    // it would land on another button and seem to be that one's key, it moves to the other side or above the hand.
    void PlaceKey(in FocusPanelRequestArgs focus)
    {
        var isOwnFree = focus.EquivalentButton is null && !_isKeyLent && _button.IsAlive() && _button.KeyCap.IsAlive()
            && !LiesUnderHand((RectTransform)_button.KeyCap.transform);
        if (isOwnFree != _isOwnKeyCapShown)
        {
            ShowOwnKeyCap(isOwnFree);
            Overlay.HandKey.Show(isOwnFree || !_button.IsAlive() ? Key.None : _button.Key);
        }
        var key = (RectTransform)Overlay.HandKey.transform;
        key.Rotation = Quaternion.Identity;
        var (half, hand) = (key.Size * key.LocalScale.XY() / 2, Overlay.FocusHand);
        var isUpright = Math.Abs(hand.Up.Y) > 0.5f;
        if (!isUpright && (focus.FollowsText || !focus.CaptionPlace.IsAlive())
            && Overlay.FocusTextBackgroundImage is { ActiveSelf: true, transform: RectTransform plate })
        {
            // Below the text.
            key.Position = plate.TransformPoint(new(plate.Rect.X + plate.Rect.Width - half.X, plate.Rect.Y - half.Y / 2, 0));
            return;
        }
        Vector2 usual = isUpright
            ? new(Math.Sign(hand.Up.Y) * (HandWidth / 2 + half.X), (hand.Up.Y > 0 ? -0.75f : -0.38f) * HandLength)
            : new(20, -HandLength - half.X);
        key.AnchoredPosition = usual;
        var place = OnScreen.CenterOf(key);
        if (!LiesOnOtherButton(place) && place.X + half.X < Screen.Size.X) return;
        key.AnchoredPosition = isUpright ? usual with { X = -usual.X }
            : new(Math.Sign(hand.Right.Y) * (HandWidth / 2 + half.Y), -HandLength / 2);
        if (LiesOnOtherButton(OnScreen.CenterOf(key))) key.AnchoredPosition = usual;
    }

    bool LiesUnderHand(RectTransform cap)
    {
        var hand = Overlay.FocusHand;
        var fromHand = cap.TransformPoint(cap.Rect.Center.XYZ()) - (hand.Position - hand.Up * HandLength / 2);
        var reach = cap.Size / 2 + (Math.Abs(hand.Up.Y) > 0.5f ? new Vector2(HandWidth, HandLength) : new(HandLength, HandWidth)) / 2;
        return Math.Abs(fromHand.X) < reach.X && Math.Abs(fromHand.Y) < reach.Y;
    }

    bool LiesOnOtherButton(Vector2 place) =>
        Pointers.HitTest(place)?.GetComponentInParent<Button>() is { } other && other != _button;
}
