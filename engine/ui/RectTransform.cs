namespace Engine;

/// <summary>
/// A rectangle in its parent's rectangle. The anchors are two points of the parent, as shares of its size; the rectangle
/// keeps its distance from them, so it moves or stretches along. Reading a place or size always gives what is on screen
/// next, even if a layout above has yet to be worked out.
/// </summary>
public sealed class RectTransform : Transform
{
    [Authored] Vector2 _anchorMin = new(0.5f);
    [Authored] Vector2 _anchorMax = new(0.5f);
    [Authored] Vector2 _pivot = new(0.5f);
    [Authored] Vector2 _anchoredPosition;
    [Authored] Vector2 _sizeDelta = new(100);

    Vector2 size;
    bool isSettled;

    public RectTransform() : base(isLaidOut: true) { }

    // The running components on the same object that layout, drawing and input ask for all the time.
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

    /// <summary>The point of the rectangle that stands at its position and about which it turns, as a share of its size.</summary>
    public Vector2 Pivot { get => _pivot; set => Change(ref _pivot, value); }

    /// <summary>The size beyond that of the space between the anchors; the size itself if they are one point.</summary>
    public Vector2 SizeDelta { get => _sizeDelta; set => Change(ref _sizeDelta, value); }

    /// <summary>The pivot's place, seen from the anchors.</summary>
    public Vector2 AnchoredPosition
    {
        get => _anchoredPosition;
        set
        {
            if (value != _anchoredPosition) LocalPosition += (value - _anchoredPosition).XYZ();
        }
    }

    /// <summary>The lower left corner, seen from the lower left anchor.</summary>
    public Vector2 OffsetMin
    {
        get => _anchoredPosition - _sizeDelta * _pivot;
        set => SetOffsets(value, OffsetMax);
    }

    /// <summary>The upper right corner, seen from the upper right anchor.</summary>
    public Vector2 OffsetMax
    {
        get => _anchoredPosition + _sizeDelta * (Vector2.One - _pivot);
        set => SetOffsets(OffsetMin, value);
    }

    /// <summary>The rectangle in its own space, whose origin is the pivot.</summary>
    public Rect Rect
    {
        get
        {
            Layouts.Resolve();
            SettleLayout();
            return new(-size * _pivot, size);
        }
    }

    /// <summary>The size on screen, but for scales.</summary>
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

    /// <summary>Gives width (axis 0) or height (axis 1) exactly this length, with the anchors as they are.</summary>
    public void SetSize(int axis, float length)
    {
        SettleLayout();
        var delta = _sizeDelta;
        delta[axis] += length - size[axis];
        SizeDelta = delta;
    }

    /// <summary>Fills the space between the anchors exactly, or keeps these distances to it.</summary>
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

    /// <summary>Covers the whole parent, whatever its size.</summary>
    public RectTransform Fill(float margin = 0)
    {
        SetAnchors(Vector2.Zero, Vector2.One);
        SetOffsets(new(margin), new(-margin));
        return this;
    }

    /// <summary>The corners in world space: lower left, upper left, upper right, lower right.</summary>
    public void GetWorldCorners(Span<Vector3> corners)
    {
        var (rect, toWorld) = (Rect, LocalToWorld);
        corners[0] = Vector3.Transform(rect.Min.XYZ(), toWorld);
        corners[1] = Vector3.Transform(new(rect.X, rect.Y + rect.Height, 0), toWorld);
        corners[2] = Vector3.Transform(rect.Max.XYZ(), toWorld);
        corners[3] = Vector3.Transform(new(rect.X + rect.Width, rect.Y, 0), toWorld);
    }

    /// <summary>The upright rectangle around this one in the space of another transform; null stands for the world.</summary>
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

    /// <summary>Size and place follow anew from anchors and parent, here and below.</summary>
    void Unsettle()
    {
        if (isSettled)
        {
            isSettled = false;
            if (group is not null) Layouts.Add(this);
            foreach (var child in Children)
                if (child is RectTransform rect) rect.Unsettle();
            graphic?.MarkMoved();
        }
        MarkStale();
    }

    private protected override void SettleLayout()
    {
        if (isSettled) return;
        isSettled = true;
        var area = default(Rect);
        if (Parent is RectTransform parent)
        {
            parent.SettleLayout();
            area = new(-parent.size * parent._pivot, parent.size);
        }
        size = _sizeDelta + (_anchorMax - _anchorMin) * area.Size;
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
