namespace Blastrix;

/// <summary>A button on the screen that stays over an object in the world.</summary>
public interface IWorldTransformFollowingButton
{
    bool IsActive { get; }
    /// <summary>World units above the followed transform.</summary>
    float YOffset { get; set; }
    void Activate(Transform worldTransform);
    void Deactivate();
}

public class ACS_WorldTransformFollowingButton : ActorMonoService<IWorldTransformFollowingButton>, IWorldTransformFollowingButton
{
    static readonly List<ACS_WorldTransformFollowingButton> _active = [];

    static ACS_WorldTransformFollowingButton() => Statics.OnReset(_active.Clear);

    [Authored] SceneObject _container;
    [Authored] float _yOffset = 2.5f;
    /// <summary>If true, the button stays exactly over the point, without the curve.</summary>
    [Authored] bool _snapPosition;
    /// <summary>Remaps the horizontal distance from the screen's centre, as a share of its width, to keep the button on screen.</summary>
    [Authored] AnimationCurve _xPositionCurve = AnimationCurve.Linear(0, 0, 1, 1);
    /// <summary>Keep the button on screen and clear of the bars at its top, as shares of its height.</summary>
    [Authored] float _lowest = float.NegativeInfinity, _highest = float.PositiveInfinity;
    [Authored] bool _doScaleAnimation;
    [Authored] float _scaleDuration = 0.2f;
    [Authored] Ease _scaleInEase = Ease.OutBack;
    [Authored] Ease _scaleOutEase = Ease.InBack;
    Transform? _requestTransform;
    Camera? _mainCamera;

    public bool IsActive { get; private set; }
    public float YOffset { get => _yOffset; set => _yOffset = value; }

    protected override bool BeginOnActorInitialize => true;
    protected override IWorldTransformFollowingButton Service => this;

    Button? Button => _container.GetComponentInChildren<Button>();

    public override void OnServiceBegin()
    {
        _mainCamera = Camera.Main;
        if (_doScaleAnimation) transform.LocalScale = Vector3.Zero;
        Deactivate();
    }

    public override void OnServiceStop() => Deactivate();

    public void Activate(Transform worldTransform)
    {
        _requestTransform = worldTransform;
        if (IsActive) return;
        IsActive = true;
        _active.Add(this);
        _container.SetActive(true);
        ShowKeys();
        if (_doScaleAnimation) ScaleTo(1, _scaleInEase);
        // Follow in the late update, after the camera has moved, or the button would lag a frame behind.
        StaticUpdater.onLateUpdate += Follow;
        Follow();
    }

    public void Deactivate()
    {
        _requestTransform = null;
        if (!IsActive) return;
        IsActive = false;
        _active.Remove(this);
        ShowKeys();
        StaticUpdater.onLateUpdate -= Follow;
        if (_doScaleAnimation) ScaleTo(0, _scaleOutEase).Then(() => _container.SetActive(false));
        else _container.SetActive(false);
    }

    /// <summary>If several buttons have the same key, it presses the topmost one, so only that one shows it.</summary>
    static void ShowKeys()
    {
        foreach (var lower in _active)
            if (lower.Button is { KeyCap: { } cap, Key: var key })
                cap.IsOthers = _active.Exists(upper => upper.Button?.Key == key && upper.IsAbove(lower));
    }

    bool IsAbove(ACS_WorldTransformFollowingButton other) =>
        transform.Parent == other.transform.Parent && transform.SiblingIndex > other.transform.SiblingIndex;

    Tween ScaleTo(float scale, Ease ease)
    {
        Tweens.Kill(transform);
        return transform.ScaleTo(scale, _scaleDuration).Eased(ease);
    }

    void Follow()
    {
        if (!_mainCamera.IsAlive()) _mainCamera = Camera.Main;
        if (!_requestTransform.IsAlive() || _mainCamera is null) return;
        var point = _mainCamera.WorldToViewportPoint(_requestTransform.Position + _yOffset * Vector3.UnitY).XY();
        if (!_snapPosition)
        {
            var distance = _xPositionCurve.Evaluate(MathF.Abs(point.X - 0.5f));
            point.X = point.X >= 0.5f ? 0.5f + distance : 0.5f - distance;
            point.Y = point.Y.Clamp(_lowest, _highest);
        }
        transform.Position = Screen.FromViewport(point).XYZ();
    }
}
