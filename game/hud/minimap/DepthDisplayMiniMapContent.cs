namespace Blastrix;

/// <summary>The picture of a minimap content in the strip beside the depth; it fades towards the ends of the strip.</summary>
public class DepthDisplayMiniMapContent : Component
{
    /// <summary>How clearly it is seen, by its distance from the middle of the strip.</summary>
    [Authored] AnimationCurve _yPositionAlphaCurve = AnimationCurve.Constant(0, 1, 1);
    [Authored] protected Image? _normalIcon;
    [Authored] CanvasGroup? _canvasGroup;
    protected Image? _activeImage;
    protected MiniMapContent? _miniMapContent;
    protected Transform? _playerTransform;

    public virtual void SetData(MiniMapContent miniMapContent, Transform playerTransform)
    {
        (_miniMapContent, _playerTransform, _activeImage) = (miniMapContent, playerTransform, _normalIcon);
        _normalIcon?.sceneObject.SetActive(true);
    }

    public float GetAlpha() => _yPositionAlphaCurve.Evaluate(MathF.Abs(((RectTransform)transform).AnchoredPosition.Y));

    protected override void WhenTicked()
    {
        var alpha = GetAlpha();
        if (_activeImage is not null) _activeImage.Alpha = alpha;
        if (_canvasGroup is not null) _canvasGroup.Alpha = alpha;
    }

    protected override void WhenDisabled() => (_miniMapContent, _playerTransform) = (null, null);
}
