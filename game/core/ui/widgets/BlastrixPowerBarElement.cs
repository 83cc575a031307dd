namespace Blastrix;

/// <summary>One cell of a <see cref="BlastrixPowerBar"/>. It pops in when reached, and blinks while it is the next one.</summary>
public class BlastrixPowerBarElement : Component
{
    const float BlinkAlpha = 0.65f, BlinkDuration = 0.75f;

    /// <summary>The object that is shown, hidden and scaled.</summary>
    [Authored] SceneObject? _filledElement;
    [Authored] float _scaleDuration = 0.1f;
    [Authored] bool _deactivateOnDisable = true;
    [Authored] bool _isElementFillColorWithUVSet;
    [Authored] bool _isElementSlicedFilledImage;
    /// <summary>Shows this cell's slice of a picture that spans the whole row.</summary>
    [Authored] ImageWithUVSet? _elementFillColorWithUVSet;
    [Authored] Image? _elementFillColor;
    [Authored] Image? _slicedFilledImage;
    [Authored] bool _isActive;
    [Authored] bool _isSelected;
    // The fill without the selection's extra step, so that selecting twice does not add two steps.
    float? _reached;

    public int SubCellCount { get; set; } = 1;
    public float ScaleDuration { get => _scaleDuration; set => _scaleDuration = value; }
    public bool IsActive { get => _isActive; set => SetActive(value); }
    public bool IsSelected { get => _isSelected; set => SetSelected(value); }
    public Color FillColor { get => ColorImage?.Color ?? Color.White; set => ColorImage?.Color = value; }

    public float FillAmount
    {
        get => FillImage?.FillAmount ?? 0;
        set
        {
            _reached = value;
            ShowFill(value);
        }
    }

    Image? ColorImage => _isElementFillColorWithUVSet ? _elementFillColorWithUVSet : _elementFillColor;
    Image? FillImage => _isElementSlicedFilledImage ? _slicedFilledImage : ColorImage;

    protected override void WhenEnabled()
    {
        if (_isElementFillColorWithUVSet && transform.Parent is { ChildCount: var count })
            _elementFillColorWithUVSet?.SetUV(new(transform.SiblingIndex / (float)count, 0), new((transform.SiblingIndex + 1f) / count, 1));
        if (_filledElement is null) return;
        FillAmount = _reached ?? FillAmount;
        Tweens.Kill(_filledElement.transform);
        _filledElement.SetActive(false);
        _filledElement.transform.LocalScale = Vector3.Zero;
        if (_isActive) Pop(_filledElement);
    }

    protected override void WhenDisabled()
    {
        if (!_deactivateOnDisable) return;
        _isActive = false;
        _filledElement?.SetActive(false);
        if (FillImage is { } image) Tweens.Kill(image);
    }

    public void SetActive(bool isActive)
    {
        if (_isActive == isActive) return;
        _isActive = isActive;
        if (_filledElement is null) return;
        Pop(_filledElement);
        SetSelected(_isSelected);
    }

    public void SetSelected(bool isSelected)
    {
        _isSelected = isSelected;
        if (!_isActive && isSelected) Log.Info("Set selected but it is not active", this);
        if (!_isActive || _filledElement is null || FillImage is not { } image) return;
        Tweens.Kill(image);
        image.Alpha = 1;
        if (!isSelected) return;
        ShowFill((_reached ??= FillAmount) + 1f / SubCellCount);
        image.FadeTo(BlinkAlpha, BlinkDuration).Eased(Ease.InOutSine).Repeated(Tween.Endless, backAndForth: true);
    }

    void Pop(SceneObject visual)
    {
        Tweens.Kill(visual.transform);
        if (_isActive || _scaleDuration <= 0) visual.SetActive(_isActive);
        if (_scaleDuration <= 0) visual.transform.LocalScale = _isActive ? Vector3.One : Vector3.Zero;
        else if (_isActive) visual.transform.ScaleTo(1, _scaleDuration).Eased(Ease.OutBack);
        else visual.transform.ScaleTo(0, _scaleDuration).Eased(Ease.InBack).Then(() => visual.SetActive(false));
    }

    void ShowFill(float amount)
    {
        if (FillImage is not { } image) return;
        image.enabled = amount > 0;
        image.FillAmount = amount;
        if (image.Fill == FillDirection.None && amount < 1) image.Fill = FillDirection.Horizontal;
    }
}
