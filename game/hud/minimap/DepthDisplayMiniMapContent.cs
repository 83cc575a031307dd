namespace Blastrix;

/// <summary>The icon of a minimap content in the strip beside the depth. It fades out towards the ends of the strip.</summary>
public class DepthDisplayMiniMapContent : Component
{
    const float PopSeconds = 0.35f;

    /// <summary>The alpha by distance from the middle of the strip.</summary>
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

    /// <summary>Shows the object with a short scale animation.</summary>
    public void DoActivate(SceneObject objectToActivate)
    {
        objectToActivate.SetActive(true);
        Tweens.Kill(objectToActivate.transform);
        objectToActivate.transform.LocalScale = Vector3.Zero;
        objectToActivate.transform.ScaleTo(1, PopSeconds).Eased(Ease.OutBack);
    }
}

/// <summary>An icon with an arrow that points left or right, towards its content.</summary>
public class DepthDisplayMiniMapContent_Navigate : DepthDisplayMiniMapContent
{
    [Authored] SceneObject _goRight;
    [Authored] SceneObject _goLeft;

    protected override void WhenTicked()
    {
        if (_miniMapContent is null || !_playerTransform.IsAlive()) return;
        var isRight = _playerTransform.Position.X < _miniMapContent.WorldPosition.X;
        _goRight.SetActive(isRight);
        _goLeft.SetActive(!isRight);
        base.WhenTicked();
    }
}

/// <summary>The icon of buried ore. It turns into the sonar's icon when the player is near.</summary>
public class DepthDisplayMiniMapContent_BuriedResource : DepthDisplayMiniMapContent_Navigate
{
    const float NearDistance = 8;

    [Authored] Image _radarDetectableIcon;

    public override void SetData(MiniMapContent miniMapContent, Transform playerTransform)
    {
        base.SetData(miniMapContent, playerTransform);
        _radarDetectableIcon.sceneObject.SetActive(false);
    }

    protected override void WhenTicked()
    {
        if (_miniMapContent is null || !_playerTransform.IsAlive()) return;
        var isNear = Vector2.Distance(_playerTransform.Position.XY(), _miniMapContent.WorldPosition) < NearDistance;
        var icon = isNear ? _radarDetectableIcon : _normalIcon!;
        if (icon != _activeImage)
        {
            _activeImage!.sceneObject.SetActive(false);
            _activeImage = icon;
            DoActivate(icon.sceneObject);
        }
        base.WhenTicked();
    }
}
