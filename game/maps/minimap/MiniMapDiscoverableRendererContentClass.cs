namespace Blastrix;

/// <summary>An object that counts as discovered once it has been on screen.</summary>
public interface IMiniMapDiscoverableRendererContent
{
    /// <summary>False if the object cannot be discovered at the moment.</summary>
    bool IsActive { get; set; }
    bool IsDiscovered { get; }
    /// <summary>The ID under which the discovery is saved.</summary>
    string? MiniMapContentName { get; set; }
    event Action OnDiscovered;
}

/// <summary>Checks once per second whether its object is in the main camera's view, and records the discovery for the active map.</summary>
public class MiniMapDiscoverableRendererContentClass : IMiniMapDiscoverableRendererContent
{
    static readonly Wait BetweenChecks = Wait.Seconds(1);

    [Authored] bool _isActive;
    [Authored] bool _useCustomBounds;
    /// <summary>Relative to the object's transform.</summary>
    [Authored] Rect _customBounds;
    [Authored] string? _miniMapContentName;

    DS_MiniMapGlobalPersistent? _miniMapMapSpesificGlobalPersistent;
    Renderer? _renderer;
    Transform _transform = null!;
    Routine? _check;
    bool _isEnabled;

    /// <summary>Only raised while calculation is enabled.</summary>
    public event Action<bool>? OnActiveChanged;
    public event Action? OnDiscovered;

    public bool UseCustomBounds { get => _useCustomBounds; set => _useCustomBounds = value; }
    public Rect CustomBounds { get => _customBounds; set => _customBounds = value; }
    public string? MiniMapContentName { get => _miniMapContentName; set => _miniMapContentName = value; }
    public bool IsDiscovered => CanBeDiscovered && _miniMapMapSpesificGlobalPersistent!.IsItemDiscovered(_miniMapContentName!, false);

    public bool IsActive
    {
        get => _isActive;
        set
        {
            if (_isActive == value) return;
            _isActive = value;
            if (!_isEnabled) return;
            RestartCheck();
            OnActiveChanged?.Invoke(value);
        }
    }

    /// <summary>The custom bounds, or else those of the renderer, or else a unit square.</summary>
    public Rect WorldRect => _useCustomBounds ? CustomWorldRect
        : _renderer.IsAlive() ? _renderer.Bounds.ToRect()
        : Rect.FromCenter(_transform.Position.XY(), Vector2.One);

    bool CanBeDiscovered => _isActive && !string.IsNullOrEmpty(_miniMapContentName) && _miniMapMapSpesificGlobalPersistent is not null;

    Rect CustomWorldRect
    {
        get
        {
            var a = _transform.TransformPoint(_customBounds.Min.XYZ()).XY();
            var b = _transform.TransformPoint(_customBounds.Max.XYZ()).XY();
            return new(Vector2.Min(a, b), Vector2.Abs(b - a));
        }
    }

    public void Initialize(Renderer? renderer, Transform transform) => (_renderer, _transform) = (renderer, transform);

    /// <summary>Uses the actor's name if the content has no name.</summary>
    public void UseDefaultName(IActor actor)
    {
        if (!string.IsNullOrEmpty(_miniMapContentName)) return;
        _miniMapContentName = string.IsNullOrEmpty(actor.CategoryID) ? actor.ActorID : actor.CategoryID + "_" + actor.ActorID;
    }

    public void EnableCalculation()
    {
        _miniMapMapSpesificGlobalPersistent = DS_MiniMapGlobalPersistent.GlobalSingle;
        _isEnabled = true;
        RestartCheck();
    }

    public void DisableCalculation()
    {
        _isEnabled = false;
        RestartCheck();
    }

    void RestartCheck()
    {
        StaticUpdater.StopStaticRoutine(_check);
        if (!_isEnabled || !_isActive || IsDiscovered) return;
        _check = StaticUpdater.StartStaticRoutine(CheckRoutine());
    }

    IEnumerator CheckRoutine()
    {
        while (!CanBeDiscovered || !IsVisible()) yield return BetweenChecks;
        if (_miniMapMapSpesificGlobalPersistent!.AddDiscoveredItem(_miniMapContentName!)) OnDiscovered?.Invoke();
    }

    bool IsVisible()
    {
        if (Camera.Main is not { } camera) return false;
        if (_useCustomBounds) return camera.CanSee(Bounds.FromSize(CustomWorldRect.Center.XYZ(), CustomWorldRect.Size.XYZ()));
        if (_renderer.IsAlive()) return camera.CanSee(_renderer.Bounds);
        return camera.WorldToViewportPoint(_transform.Position) is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 };
    }
}
