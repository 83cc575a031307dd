namespace Blastrix;

/// <summary>An icon that jumps out of the spin machine, grows, and flies to where it is counted.</summary>
public class SpinContainerFlying : Component
{
    const float ShrunkScale = 0.5f, ShrinkTime = 0.5f, ShrinkDelay = 0.55f;

    // Drawn anew for each flight, from x to y.
    [Authored] Vector2 _startScaleRange = new(0.75f, 1.25f);
    [Authored] Vector2 _endScaleRange = new(1.3f, 1.6f);
    /// <summary>How long the jump takes.</summary>
    [Authored] Vector2 _moveDelayRange = new(0.5f, 1);
    [Authored] Vector2 _firstMoveOffsetMin;
    [Authored] Vector2 _firstMoveOffsetMax;
    [Authored] float _scaleUpDuration = 0.75f;
    [Authored] float _movementDuration = 1.5f;
    GOPoolMember _goPool = null!;
    RectTransform _rectTransform = null!;
    Image _image = null!;
    float _moveDelay;
    Func<Vector3> _local = null!;

    /// <summary>Called with the icon's object when it arrives.</summary>
    public Action<SceneObject>? OnReached;

    protected override void WhenCreated()
    {
        _goPool = GetComponent<GOPoolMember>()!;
        _image = GetComponent<Image>()!;
        _rectTransform = (RectTransform)transform;
    }

    public void Move(Vector3 local, Sprite icon, Action<SceneObject>? onReached) => Move(() => local, icon, onReached);

    /// <summary>The target is asked for when the icon sets off for it, after the jump; it may have moved by then.</summary>
    public void Move(Func<Vector3> local, Sprite icon, Action<SceneObject>? onReached)
    {
        _local = local;
        _moveDelay = _moveDelayRange.GetRandomFloat();
        _rectTransform.LocalScale = new(_startScaleRange.GetRandomFloat());
        var offset = new Vector2(
            Chance.Range(_firstMoveOffsetMin.X, _firstMoveOffsetMax.X), Chance.Range(_firstMoveOffsetMin.Y, _firstMoveOffsetMax.Y));
        _rectTransform.MoveAnchoredTo(_rectTransform.AnchoredPosition + offset, _moveDelay).Then(FlyToTarget);
        _rectTransform.ScaleTo(_endScaleRange.GetRandomFloat(), _scaleUpDuration).Then(Shrink);
        _image.Sprite = icon;
        OnReached = onReached;
    }

    void FlyToTarget() => _rectTransform.MoveLocalTo(_local(), _movementDuration).Eased(Ease.InCubic).Then(Arrive);

    void Shrink() => _rectTransform.ScaleTo(ShrunkScale, ShrinkTime).Delayed(_moveDelay + ShrinkDelay);

    void Arrive()
    {
        // It may still be shrinking, which is nothing to its next flight.
        Tweens.Kill(_rectTransform);
        if (OnReached is not null) Guard.Run(OnReached, sceneObject, this);
        _goPool.ReturnToPool();
    }
}
