namespace Blastrix;

/// <summary>Plays the item overlays of a level. Each overlay starts its animation when its object is activated.</summary>
public class BlastrixOverlayUIItemAnimation : GameModeMonoService<IBlastrixOverlayUIItemAnimation>, IBlastrixOverlayUIItemAnimation
{
    const float GainSeconds = 2.23f;
    /// <summary>Half the width of an overlay in the window.</summary>
    const float HalfWidth = 700;
    static readonly Wait _consuming = Wait.Seconds(2), _requiring = Wait.Seconds(1), _tail = Wait.Seconds(1);

    [Authored] SceneObject _itemConsumedAnimationSceneObject;
    [Authored] SceneObject _itemRequiredAnimationSceneObject;
    [Authored] SceneObject _itemGainedAnimationSceneObject;
    /// <summary>The pooled image of an obtained item's icon, which flies to its counter.</summary>
    [Authored] SceneObject _itemGainedFlowBlueprint;
    // Icons in portrait format are rotated before they are torn.
    [Authored] Image _tearedItemImage_Left_90, _tearedItemImage_Left_0;
    [Authored] Image _tearedItemImage_Right_90, _tearedItemImage_Right_0;
    [Authored] Image _requiredItemImage, _gainedItemImage;
    [Authored] Label _gainedItemAmountText, _gainedItemNameText;
    IconRequester_Sprite? _iconRequester;
    Action? _pendingOnEnded;

    public bool IsPlayingAnimation { get; private set; }

    protected override IBlastrixOverlayUIItemAnimation Service => this;

    public override void OnServiceBegin() { }
    public override void OnServiceStop() => CallAndClearCallbacks();

    public void PlayItemConsumeAnimation(ItemKeyProvider consumedItem, Action? onEnded) =>
        Play(consumedItem, onEnded, ShowAndHide(_itemConsumedAnimationSceneObject, _consuming));

    public void PlayItemRequiredAnimation(ItemKeyProvider requiredItem, Action? onEnded) =>
        Play(requiredItem, onEnded, ShowAndHide(_itemRequiredAnimationSceneObject, _requiring));

    public void PlayItemGainedAnimation(ItemKeyProvider gainedItem, int amount, Action? onEnded) =>
        Play(gainedItem, onEnded, ShowAndFly(gainedItem, amount));

    void Play(ItemKeyProvider item, Action? onEnded, IEnumerator animation)
    {
        CallAndClearCallbacks();
        (IsPlayingAnimation, _pendingOnEnded) = (true, onEnded);
        ((RectTransform)transform).AnchoredPosition = new(OffsetOfUnit(), 0);
        _iconRequester = new("Default", 1, OnSpriteReceived);
        _iconRequester.Request(item);
        StartRoutine(animation);
    }

    // At the edges of the map, the camera stops and the unit leaves the centre of the window.
    static float OffsetOfUnit()
    {
        if (!BrixGameStateProvider.IsPlayerReleased || PlayArea.IsCovered || BRIXPlayerHelper_Blastrix.MovementTransform is not { } unit)
            return 0;
        var place = GlobalDataSets.GetDataSet<DS_Canvas>().GetWorldToCanvasOrientatedWorldPosition(unit.Position);
        var room = Math.Max(0, Screen.Size.X / 2 - HalfWidth);
        return Math.Clamp(place.X - Screen.Size.X / 2, -room, room);
    }

    void CallAndClearCallbacks()
    {
        // A callback may start another animation, which must be ended too.
        while (_pendingOnEnded is not null) ReportEnd();
        StopAllRoutines();
        IsPlayingAnimation = false;
        _iconRequester?.Release();
        _iconRequester = null;
        _itemConsumedAnimationSceneObject.SetActive(false);
        _itemRequiredAnimationSceneObject.SetActive(false);
        _itemGainedAnimationSceneObject.SetActive(false);
    }

    void ReportEnd()
    {
        var onEnded = _pendingOnEnded;
        (IsPlayingAnimation, _pendingOnEnded) = (false, null);
        onEnded.InvokeSafe();
    }

    void OnSpriteReceived(Sprite? sprite)
    {
        if (sprite is null) return;
        var isPortrait = sprite.Rect.Width.RoundToInt() < sprite.Rect.Height.RoundToInt();
        ShowHalf(_tearedItemImage_Left_90, isPortrait);
        ShowHalf(_tearedItemImage_Right_90, isPortrait);
        ShowHalf(_tearedItemImage_Left_0, !isPortrait);
        ShowHalf(_tearedItemImage_Right_0, !isPortrait);
        _requiredItemImage.Sprite = _gainedItemImage.Sprite = sprite;

        void ShowHalf(Image half, bool isShown)
        {
            half.Sprite = sprite;
            half.sceneObject.SetActive(isShown);
        }
    }

    IEnumerator ShowAndHide(SceneObject overlay, Wait length)
    {
        yield return Wait.Frame;
        overlay.SetActive(true);
        yield return length;
        ReportEnd();
        yield return _tail;
        overlay.SetActive(false);
    }

    IEnumerator ShowAndFly(ItemKeyProvider item, int amount)
    {
        _gainedItemAmountText.Text = $"+{amount}";
        _gainedItemNameText.Text = item.TryGetDataSet<StringVar>(out var name) ? name.Value ?? "" : "";
        yield return Wait.Frame;
        _itemGainedAnimationSceneObject.SetActive(true);
        // If a panel opens in the meantime, it shows the same item and needs the centre of the screen.
        for (var end = Clock.Now + GainSeconds; Clock.Now < end && !PlayArea.IsCovered;) yield return Wait.Frame;
        // Start the copy first, because the callback may change the icon.
        if (!PlayArea.IsCovered) FlyToCounter(item);
        _itemGainedAnimationSceneObject.SetActive(false);
        ReportEnd();
    }

    void FlyToCounter(ItemKeyProvider item)
    {
        var icon = (RectTransform)_gainedItemImage.transform;
        var copy = (RectTransform)DefaultPoolProvider.Retrieve(_itemGainedFlowBlueprint)!.transform;
        copy.SetParent(GlobalDataSets.GetDataSet<DS_ItemFlyTransforms>().DefaultTransform);
        (copy.Position, copy.Rotation, copy.SizeDelta, copy.LocalScale) = (icon.Position, icon.Rotation, icon.Size, icon.LocalScale);
        copy.GetComponent<Image>()!.Sprite = _gainedItemImage.Sprite;
        GlobalServices.GetService<ICurveMotionItemMover>().MoveItem(
            new() { Instance = copy.sceneObject, ItemKey = item, DestroyOrReturnPoolOnMovementComplete = true },
            new() { SpawnTransform = icon, SplineType = CurveMotionSplineType.UShapedSpline, ScaleType = CurveMotionScaleType.None },
            default);
    }
}
