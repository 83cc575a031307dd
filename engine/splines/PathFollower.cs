namespace Engine;

/// <summary>Moves its object along a spline while it is enabled and playing. On a closed spline, it never ends.</summary>
public sealed class PathFollower : Component
{
    [Authored, MayBeOmitted] Spline _path = null!;
    /// <summary>In units per second.</summary>
    [Authored] float _speed = 1;

    float _share;
    bool _isPlaying;

    /// <summary>Raised at the end of the path, once for each <see cref="Play"/>.</summary>
    public event Action? Arrived;

    public Spline Path { get => _path; set => _path = value; }
    public float Speed { get => _speed; set => _speed = value; }

    /// <summary>The position as a share of the path. Setting it moves the object.</summary>
    public float Share
    {
        get => _share;
        set
        {
            _share = Math.Clamp(value, 0, 1);
            transform.Position = _path.PointAt(_share);
        }
    }

    /// <summary>The position as a distance from the start of the path.</summary>
    public float Distance
    {
        get => _share * _path.Length;
        set => Share = _path.Length > 0 ? value / _path.Length : 0;
    }

    /// <summary>Continues from the current position.</summary>
    public void Play() => _isPlaying = true;
    public void Stop() => _isPlaying = false;

    protected internal override void WhenTicked()
    {
        if (!_isPlaying) return;
        var length = _path.Length;
        var next = length > 0 ? _share + _speed * Clock.Delta / length : 1;
        Share = _path.IsClosed ? next % 1 : next;
        if (_share < 1) return;
        _isPlaying = false;
        Arrived?.Invoke();
    }
}
