namespace Blastrix;

/// <summary>An icon that jumps out of the spin machine, grows, and flies to its counter.</summary>
public class SpinContainerFlying : Component
{
    const float ShrunkScale = 0.5f, ShrinkTime = 0.5f, ShrinkDelay = 0.55f;

    // Ranges of random values, picked for each flight.
    [Authored] Vector2 _startScaleRange = new(0.75f, 1.25f);
    [Authored] Vector2 _endScaleRange = new(1.3f, 1.6f);
    /// <summary>Duration of the jump in seconds.</summary>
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

    /// <summary>The target's position is read after the jump, because it may have moved by then.</summary>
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
        // The icon is pooled: stop the tween, or it carries over into the next flight.
        Tweens.Kill(_rectTransform);
        if (OnReached is not null) Guard.Run(OnReached, sceneObject, this);
        _goPool.ReturnToPool();
    }
}
