namespace Engine;

/// <summary>
/// A rectangle inside its parent's rectangle. The anchors are two points of the parent, as shares of its size. The rectangle keeps its
/// distance from them, so it moves or stretches with the parent. Positions and sizes are always up to date when read, even if a parent's
/// layout has changed.
/// </summary>
public sealed class RectTransform : Transform
{
    [Authored] Vector2 _anchorMin = new(0.5f);
    [Authored] Vector2 _anchorMax = new(0.5f);
    [Authored] Vector2 _pivot = new(0.5f);
    [Authored] Vector2 _anchoredPosition;
    [Authored] Vector2 _sizeDelta = new(100);

    Vector2 _size;
    bool _isSettled;

    public RectTransform() : base(isLaidOut: true) { }

    // Cached references to active components on the same object, which layout, drawing and input use very often.
    internal Graphic? graphic;
    internal Canvas? canvas;
    internal CanvasGroup? canvasGroup;
    internal Mask? mask;
    internal Control? control;
    internal LayoutGroup? group;
    internal ContentFit? fit;
    internal LayoutElement? element;

    public Vector2 AnchorMin { get => _anchorMin; set => Change(ref _anchorMin, value); }
    public Vector2 AnchorMax { get => _anchorMax; set => Change(ref _anchorMax, value); }

    /// <summary>The point of the rectangle that is at its position and around which it rotates, as a share of its size.</summary>
    public Vector2 Pivot { get => _pivot; set => Change(ref _pivot, value); }

    /// <summary>
    /// The size relative to the distance between the anchors. If both anchors are the same point, this is the size itself.
    /// </summary>
    public Vector2 SizeDelta { get => _sizeDelta; set => Change(ref _sizeDelta, value); }

    /// <summary>The position of the pivot relative to the anchors.</summary>
    public Vector2 AnchoredPosition
    {
        get => _anchoredPosition;
        set
        {
            if (value != _anchoredPosition) LocalPosition += (value - _anchoredPosition).XYZ();
        }
    }

    /// <summary>The lower left corner relative to the lower left anchor.</summary>
    public Vector2 OffsetMin
    {
        get => _anchoredPosition - _sizeDelta * _pivot;
        set => SetOffsets(value, OffsetMax);
    }

    /// <summary>The upper right corner relative to the upper right anchor.</summary>
    public Vector2 OffsetMax
    {
        get => _anchoredPosition + _sizeDelta * (Vector2.One - _pivot);
        set => SetOffsets(OffsetMin, value);
    }

    /// <summary>The rectangle in its local space, with the pivot as the origin.</summary>
    public Rect Rect
    {
        get
        {
            Layouts.Resolve();
            SettleLayout();
            return new(-_size * _pivot, _size);
        }
    }

    /// <summary>The size on the screen without scales.</summary>
    public Vector2 Size
    {
        get => Rect.Size;
        set
        {
            SetSize(0, value.X);
            SetSize(1, value.Y);
        }
    }

    public RectTransform? ParentRect => Parent as RectTransform;

    /// <summary>Sets the width (axis 0) or height (axis 1) to this length, without changing the anchors.</summary>
    public void SetSize(int axis, float length)
    {
        SettleLayout();
        var delta = _sizeDelta;
        delta[axis] += length - _size[axis];
        SizeDelta = delta;
    }

    /// <summary>Fills the space between the anchors, with these distances to it.</summary>
    public void SetOffsets(Vector2 min, Vector2 max)
    {
        SizeDelta = max - min;
        AnchoredPosition = min + _sizeDelta * _pivot;
    }

    public void SetAnchors(Vector2 min, Vector2 max)
    {
        AnchorMin = min;
        AnchorMax = max;
    }

    /// <summary>Fills the whole parent, whatever its size.</summary>
    public RectTransform Fill(float margin = 0)
    {
        SetAnchors(Vector2.Zero, Vector2.One);
        SetOffsets(new(margin), new(-margin));
        return this;
    }

    /// <summary>Returns the corners in world space: lower left, upper left, upper right, lower right.</summary>
    public void GetWorldCorners(Span<Vector3> corners)
    {
        var (rect, toWorld) = (Rect, LocalToWorld);
        corners[0] = Vector3.Transform(rect.Min.XYZ(), toWorld);
        corners[1] = Vector3.Transform(new(rect.X, rect.Y + rect.Height, 0), toWorld);
        corners[2] = Vector3.Transform(rect.Max.XYZ(), toWorld);
        corners[3] = Vector3.Transform(new(rect.X + rect.Width, rect.Y, 0), toWorld);
    }

    /// <summary>Returns the axis-aligned bounds of this rectangle in the space of another transform; null for world space.</summary>
    public Rect RectIn(Transform? space)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        GetWorldCorners(corners);
        var (min, max) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var corner in corners)
        {
            var point = (space is null ? corner : space.InverseTransformPoint(corner)).XY();
            min = Vector2.Min(min, point);
            max = Vector2.Max(max, point);
        }
        return new(min, max - min);
    }

    void Change(ref Vector2 field, Vector2 value)
    {
        if (field == value) return;
        field = value;
        Unsettle();
        Layouts.SizeChanged(this);
    }

    /// <summary>Marks size and position as changed, for this rectangle and its descendants.</summary>
    void Unsettle()
    {
        if (_isSettled)
        {
            _isSettled = false;
            if (group is not null) Layouts.Add(this);
            foreach (var child in Children)
                if (child is RectTransform rect) rect.Unsettle();
            graphic?.MarkMoved();
        }
        MarkStale();
    }

    private protected override void SettleLayout()
    {
        if (_isSettled) return;
        _isSettled = true;
        var area = default(Rect);
        if (Parent is RectTransform parent)
        {
            parent.SettleLayout();
            area = new(-parent._size * parent._pivot, parent._size);
        }
        _size = _sizeDelta + (_anchorMax - _anchorMin) * area.Size;
        Place(area.Min + area.Size * (_anchorMin + (_anchorMax - _anchorMin) * _pivot) + _anchoredPosition);
    }

    private protected override void WhenMovedByCode(Vector3 step) => _anchoredPosition += step.XY();

    protected override void WhenPoseChanged() => graphic?.MarkMoved();

    private protected override void ForgetLayout() => Unsettle();

    protected override void WhenParentChanged()
    {
        Layouts.SizeChanged(this);
        Canvas.MarkOrderChanged(Parent);
        canvas?.Settle();
    }

    protected override void WhenChildrenChanged()
    {
        if (group is not null) Layouts.Add(this);
        Canvas.MarkOrderChanged(this);
    }

    protected internal override void WhenEnabled()
    {
        Layouts.SizeChanged(this);
        Canvas.MarkOrderChanged(this);
    }

    protected internal override void WhenDisabled()
    {
        Layouts.SizeChanged(this);
        Canvas.MarkOrderChanged(this);
    }
}
