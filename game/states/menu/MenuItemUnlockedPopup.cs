namespace Blastrix;

/// <summary>Introduces a new feature of the menu. When it closes, the feature's own icon flies from the popup to its place.</summary>
public class MenuItemUnlockedPopup : Component
{
    const float FadeSeconds = 0.25f, FlightSeconds = 1;

    [Authored] Button _closeButton;
    /// <summary>Moved to the icon's place in the menu.</summary>
    [Authored] Transform? _optionalMask;
    [Authored] Transform _iconPlace;
    /// <summary>Has the clips "Open" and "Close".</summary>
    [Authored] QuickAnimComponent _animComponent;
    RectTransform _originalMarketImageTransform = null!;
    Image? _originalMarketImage;
    Vector2 _originalMarketPosition;
    Vector3 _originalMarketScale;
    Action? _onClosed;
    Routine? _snapRoutine;

    protected override void WhenEnabled() => _closeButton.Clicked += OnCloseClicked;

    protected override void WhenDisabled()
    {
        _closeButton.Clicked -= OnCloseClicked;
        PutIconBack(); // the menu can close the popup while the icon is still in it, or on its way
    }

    public void Show(RectTransform originalMarketImage, Action? onClosed)
    {
        sceneObject.SetActive(true);
        _onClosed = onClosed;
        _optionalMask?.Position = originalMarketImage.Position;

        var icon = _originalMarketImageTransform = originalMarketImage;
        // A button whose pictures are below it has an invisible image, which only takes the presses.
        _originalMarketImage = icon.sceneObject.GetComponent<Image>() is { Color.A: > 0 } picture ? picture : null;
        if (_originalMarketImage is { } image) image.Color = Color.White with { A = 0 };
        else icon.sceneObject.SetActive(false);
        (_originalMarketPosition, _originalMarketScale) = (icon.AnchoredPosition, icon.LocalScale);

        _animComponent.Play("Open");
        StopRoutine(_snapRoutine);
        _snapRoutine = StartRoutine(KeepSnapped());
    }

    IEnumerator KeepSnapped()
    {
        while (true)
        {
            Snap();
            yield return Wait.Frame;
        }
    }

    void Snap()
    {
        _originalMarketImageTransform.Position = _iconPlace.Position;
        _originalMarketImageTransform.LocalScale = _iconPlace.LocalScale;
    }

    void PutIconBack()
    {
        if (!_originalMarketImageTransform.IsAlive()) return;
        Tweens.Kill(_originalMarketImageTransform);
        (_originalMarketImageTransform.AnchoredPosition, _originalMarketImageTransform.LocalScale) =
            (_originalMarketPosition, _originalMarketScale);
        _originalMarketImageTransform.sceneObject.SetActive(true);
        if (_originalMarketImage is null) return;
        Tweens.Kill(_originalMarketImage);
        _originalMarketImage.Color = Color.White;
    }

    void OnCloseClicked()
    {
        _closeButton.Clicked -= OnCloseClicked;
        StopRoutine(_snapRoutine);
        StartRoutine(Close());
    }

    IEnumerator Close()
    {
        var icon = _originalMarketImageTransform;
        Snap();
        _animComponent.Play("Close");
        icon.sceneObject.SetActive(true);
        _originalMarketImage?.ColorTo(Color.White, FadeSeconds);
        yield return Wait.Seconds(FadeSeconds);

        icon.MoveAnchoredTo(_originalMarketPosition, FlightSeconds).Eased(Ease.InBack);
        icon.ScaleTo(_originalMarketScale, FlightSeconds).Eased(Ease.InBack);
        yield return Wait.Seconds(FlightSeconds);

        // Deactivate it first, because the callback may show this popup again.
        sceneObject.SetActive(false);
        _onClosed.InvokeSafe();
    }
}
