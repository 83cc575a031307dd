namespace Engine;

/// <summary>
/// Scrolls content that is larger than its view, by dragging with inertia or with the mouse wheel. Code can change the content's size and
/// position in any frame.
/// </summary>
public sealed class ScrollList : Component, IPointerDown, IPointerDrag, IPointerScroll
{
    /// <summary>The share of the speed that is left after a second, and how quickly content returns that was pulled too far.</summary>
    const float SwingLeft = 0.135f, Return = 12;
    const float PerNotch = 240;

    [Authored] RectTransform? _content;
    [Authored] bool _movesAcross;
    [Authored] bool _movesDown = true;
    [Authored] RectTransform? _thumb;

    Vector2 _swing, _grabbed, _contentAtGrab;
    bool _isHeld;

    /// <summary>Raised when the content has been moved by the player or by inertia.</summary>
    public event Action<Vector2>? Scrolled;

    public RectTransform? Content { get => _content; set => _content = value; }
    public bool MovesAcross { get => _movesAcross; set => _movesAcross = value; }
    public bool MovesDown { get => _movesDown; set => _movesDown = value; }
    /// <summary>The thumb of the scroll bar, whose parent is the track. Both are hidden if the content fits.</summary>
    public RectTransform? Thumb { get => _thumb; set => _thumb = value; }

    /// <summary>The axis of the scroll bar.</summary>
    internal int BarAxis => _movesDown ? 1 : 0;
    RectTransform View => (RectTransform)transform;

    /// <summary>
    /// The visible part: 0 is the left or lower end, 1 the right or upper one. Content that fits is aligned to its start.
    /// </summary>
    public Vector2 Position
    {
        get => new(PositionOn(0), PositionOn(1));
        set
        {
            SetPosition(0, value.X);
            SetPosition(1, value.Y);
        }
    }

    /// <summary>1 at the top, 0 at the bottom.</summary>
    public float VerticalPosition { get => PositionOn(1); set => SetPosition(1, value); }
    public float HorizontalPosition { get => PositionOn(0); set => SetPosition(0, value); }

    public void Stop() => _swing = default;

    /// <summary>Scrolls to a position along the scroll bar as if the player had done it, so the event is raised.</summary>
    internal void ScrollTo(float position)
    {
        Stop();
        SetPosition(BarAxis, Math.Clamp(position, 0, 1));
        Tell();
    }

    bool Moves(int axis) => axis == 0 ? _movesAcross : _movesDown;

    /// <summary>Returns whether the content is larger than the view on that axis.</summary>
    bool CanScroll(int axis) => Moves(axis) && _content!.RectIn(View).Size[axis] - View.Rect.Size[axis] > 0.01f;

    float PositionOn(int axis)
    {
        if (!_content.IsAlive()) return axis;
        var (view, content) = (View.Rect, _content.RectIn(View));
        var hidden = content.Size[axis] - view.Size[axis];
        return hidden > 0.01f ? (view.Min[axis] - content.Min[axis]) / hidden : axis;
    }

    void SetPosition(int axis, float position)
    {
        if (!_content.IsAlive()) return;
        var (view, content) = (View.Rect, _content.RectIn(View));
        var hidden = content.Size[axis] - view.Size[axis];
        // Content that fits starts at the left or at the top.
        var start = hidden > 0.01f ? view.Min[axis] - hidden * position : axis == 0 ? view.X : view.Max.Y - content.Height;
        Shift(axis, start - content.Min[axis]);
    }

    void Shift(int axis, float way)
    {
        if (way == 0) return;
        var step = Vector3.Zero;
        step[axis] = way;
        _content!.Position += View.TransformVector(step);
    }

    /// <summary>Returns the offset by which content must move back if it was pulled too far.</summary>
    float WayBack(int axis)
    {
        var (view, content) = (View.Rect, _content!.RectIn(View));
        if (content.Size[axis] <= view.Size[axis]) return axis == 0 ? view.X - content.X : view.Max.Y - content.Max.Y;
        if (content.Min[axis] > view.Min[axis]) return view.Min[axis] - content.Min[axis];
        return Math.Max(0, view.Max[axis] - content.Max[axis]);
    }

    void IPointerDown.OnPointerDown(PointerEvent pointer) => Stop();

    void IPointerDrag.OnDragBegan(PointerEvent pointer)
    {
        if (!_content.IsAlive()) return;
        _isHeld = true;
        _swing = default;
        ScreenPoints.TryToLocal(View, pointer.Position - pointer.Delta, pointer.Camera, out _grabbed);
        _contentAtGrab = _content.RectIn(View).Min;
    }

    void IPointerDrag.OnDrag(PointerEvent pointer)
    {
        if (!_isHeld || !_content.IsAlive() || !ScreenPoints.TryToLocal(View, pointer.Position, pointer.Camera, out var place)) return;
        for (var axis = 0; axis < 2; axis++)
        {
            if (!CanScroll(axis)) continue;
            var before = _content.RectIn(View).Min[axis];
            Shift(axis, _contentAtGrab[axis] + place[axis] - _grabbed[axis] - before);
            // The farther the content is pulled past its end, the less it moves.
            if (WayBack(axis) is not 0 and var back)
            {
                var size = View.Rect.Size[axis];
                Shift(axis, back * (1 - 1 / (1 + MathF.Abs(back) / size)));
            }
            var speed = (_content.RectIn(View).Min[axis] - before) / Math.Max(Clock.RealDelta, 0.001f);
            _swing[axis] += (speed - _swing[axis]) * 0.5f;
        }
        Tell();
    }

    void IPointerDrag.OnDragEnded(PointerEvent pointer) => _isHeld = false;

    void IPointerScroll.OnScroll(PointerEvent pointer, float notches)
    {
        if (!_content.IsAlive()) return;
        var axis = CanScroll(1) ? 1 : 0;
        if (!CanScroll(axis)) return;
        _swing = default;
        Shift(axis, notches * PerNotch * (axis == 1 ? -1 : 1));
        Shift(axis, WayBack(axis));
        Tell();
    }

    protected internal override void WhenDisabled()
    {
        _isHeld = false;
        _swing = default;
    }

    protected internal override void WhenLateTicked()
    {
        if (!_content.IsAlive()) return;
        ShowThumb();
        if (_isHeld)
        {
            // If the finger rests before it is released, there is no inertia.
            _swing *= MathF.Pow(1e-8f, Clock.RealDelta);
            return;
        }
        var moved = false;
        for (var axis = 0; axis < 2; axis++)
        {
            if (!Moves(axis)) continue;
            if (WayBack(axis) is not 0 and var back)
            {
                _swing[axis] = 0;
                Shift(axis, MathF.Abs(back) < 0.5f ? back : back * Math.Min(1, Return * Clock.RealDelta));
                moved = true;
            }
            else if (_swing[axis] != 0)
            {
                Shift(axis, _swing[axis] * Clock.RealDelta);
                _swing[axis] *= MathF.Pow(SwingLeft, Clock.RealDelta);
                if (MathF.Abs(_swing[axis]) < 5) _swing[axis] = 0;
                moved = true;
            }
        }
        if (moved) Tell();
    }

    void ShowThumb()
    {
        if (!_thumb.IsAlive()) return;
        var axis = BarAxis;
        var canScroll = CanScroll(axis);
        _thumb.Parent!.sceneObject.SetActive(canScroll);
        if (!canScroll) return;
        var length = Math.Max(0.08f, View.Rect.Size[axis] / _content!.RectIn(View).Size[axis]);
        var start = Math.Clamp(PositionOn(axis), 0, 1) * (1 - length);
        var (min, max) = (Vector2.Zero, Vector2.One);
        (min[axis], max[axis]) = (start, start + length);
        if (_thumb.AnchorMin != min || _thumb.AnchorMax != max) _thumb.SetAnchors(min, max);
    }

    void Tell()
    {
        if (Scrolled is not { } listeners) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener, Position, this);
    }
}
