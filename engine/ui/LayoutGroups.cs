namespace Engine;

/// <summary>How a smaller rectangle is aligned in a larger one.</summary>
public enum Alignment
{
    UpperLeft, Upper, UpperRight,
    Left, Center, Right,
    LowerLeft, Lower, LowerRight,
}

static class AlignmentShares
{
    /// <summary>0 for the left, 1 for the right.</summary>
    public static float X(this Alignment alignment) => (int)alignment % 3 / 2f;
    /// <summary>0 for the top, 1 for the bottom.</summary>
    public static float Down(this Alignment alignment) => (int)alignment / 3 / 2f;
}

/// <summary>The space along the edges.</summary>
public record struct Padding(float Left, float Right, float Top, float Bottom)
{
    public float Left = Left, Right = Right, Top = Top, Bottom = Bottom;

    public Padding(float all) : this(all, all, all, all) { }

    internal readonly float Before(int axis) => axis == 0 ? Left : Top;
    internal readonly float Both(int axis) => axis == 0 ? Left + Right : Top + Bottom;
}

/// <summary>
/// Base class for components that arrange the active children of their rectangle. While disabled, code can move the children.
/// </summary>
public abstract class LayoutGroup : Component
{
    [Authored] Padding _padding;
    [Authored] Alignment _alignment;

    readonly List<RectTransform> _children = [];

    public Padding Padding { get => _padding; set => Change(ref _padding, value); }
    /// <summary>The alignment of the children if there is space left.</summary>
    public Alignment Alignment { get => _alignment; set => Change(ref _alignment, value); }

    protected RectTransform Rect => (RectTransform)transform;

    /// <summary>Returns the length that the children need according to this measure, including padding and spacing.</summary>
    internal abstract float Needs(int axis, Func<RectTransform, int, float> measure);
    internal abstract void Arrange(int axis);

    protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (transform is RectTransform { group: not null } rect) Layouts.Add(rect);
    }

    protected List<RectTransform> ActiveChildren()
    {
        _children.Clear();
        foreach (var child in transform.Children)
            if (child is RectTransform { sceneObject.ActiveSelf: true, element: null or { IsIgnored: false } } rect) _children.Add(rect);
        return _children;
    }

    /// <summary>Moves a child to this distance from the left or the top, regardless of its anchors and pivot.</summary>
    protected void Put(RectTransform child, int axis, float start, bool usesScale = true)
    {
        var (outer, inner) = (Rect.Rect, child.Rect);
        var place = child.LocalPosition;
        var length = inner.Size[axis] * (usesScale ? child.LocalScale[axis] : 1);
        place[axis] = axis == 0
            ? outer.X + start + length * child.Pivot.X
            : outer.Y + outer.Height - start - length * (1 - child.Pivot.Y);
        child.LocalPosition = place;
    }

    protected internal override void WhenEnabled()
    {
        if (transform is not RectTransform rect)
        {
            Log.Error($"{name} has a layout group but no rectangle.", this);
            return;
        }
        rect.group = this;
        Layouts.Add(rect);
    }

    protected internal override void WhenDisabled()
    {
        if (transform is RectTransform rect) rect.group = null;
    }
}

/// <summary>Base class for rows and columns.</summary>
public abstract class LineLayout(int along) : LayoutGroup
{
    [Authored] float _spacing;
    [Authored] bool _sizesWidth;
    [Authored] bool _sizesHeight;
    [Authored] bool _expandsWidth;
    [Authored] bool _expandsHeight;
    [Authored] bool _isReversed;

    public float Spacing { get => _spacing; set => Change(ref _spacing, value); }
    /// <summary>Whether it sets the width of the children, between their minimum and preferred width.</summary>
    public bool SizesWidth { get => _sizesWidth; set => Change(ref _sizesWidth, value); }
    public bool SizesHeight { get => _sizesHeight; set => Change(ref _sizesHeight, value); }
    /// <summary>Whether the children fill the whole width. If their width is not set, they are spread out.</summary>
    public bool ExpandsWidth { get => _expandsWidth; set => Change(ref _expandsWidth, value); }
    public bool ExpandsHeight { get => _expandsHeight; set => Change(ref _expandsHeight, value); }
    /// <summary>Whether the order of the children is reversed.</summary>
    public bool IsReversed { get => _isReversed; set => Change(ref _isReversed, value); }

    bool Sizes(int axis) => axis == 0 ? _sizesWidth : _sizesHeight;
    bool Expands(int axis) => axis == 0 ? _expandsWidth : _expandsHeight;

    internal override float Needs(int axis, Func<RectTransform, int, float> measure)
    {
        var (sum, longest) = (0f, 0f);
        var all = ActiveChildren();
        for (var i = 0; i < all.Count; i++)
        {
            var length = Sizes(axis) ? measure(all[i], axis) : all[i].Size[axis] * all[i].LocalScale[axis];
            sum += length + (i > 0 ? _spacing : 0);
            longest = Math.Max(longest, length);
        }
        return (axis == along ? sum : longest) + Padding.Both(axis);
    }

    internal override void Arrange(int axis)
    {
        var all = ActiveChildren();
        if (all.Count == 0) return;
        var room = Rect.Size[axis] - Padding.Both(axis);
        if (axis == along) ArrangeAlong(all, axis, room);
        else
            foreach (var child in all)
            {
                if (Sizes(axis))
                    child.SetSize(axis, Expands(axis) || Layouts.Flexible(child, axis) > 0 ? room
                        : Math.Min(room, Layouts.Preferred(child, axis)));
                Put(child, axis, Padding.Before(axis) + (room - child.Size[axis] * child.LocalScale[axis]) * Share(axis));
            }
    }

    void ArrangeAlong(List<RectTransform> all, int axis, float room)
    {
        var (least, wanted, flexible) = (0f, 0f, 0f);
        var gaps = _spacing * (all.Count - 1);
        foreach (var child in all)
        {
            least += Sizes(axis) ? Layouts.Minimum(child, axis) : child.Size[axis] * child.LocalScale[axis];
            wanted += Sizes(axis) ? Layouts.Preferred(child, axis) : child.Size[axis] * child.LocalScale[axis];
            flexible += Flexible(child, axis);
        }
        var surplus = Math.Max(0, room - gaps - wanted);
        var squeeze = wanted > least ? Math.Clamp((room - gaps - least) / (wanted - least), 0, 1) : 1;
        var at = Padding.Before(axis) + (flexible > 0 ? 0 : (room - gaps - wanted) * Share(axis));

        for (var i = 0; i < all.Count; i++)
        {
            var child = all[_isReversed ? all.Count - 1 - i : i];
            var extra = flexible > 0 ? surplus * Flexible(child, axis) / flexible : 0;
            if (Sizes(axis))
            {
                var small = Layouts.Minimum(child, axis);
                child.SetSize(axis, small + (Layouts.Preferred(child, axis) - small) * squeeze + extra);
                extra = 0;
            }
            Put(child, axis, at + extra * Share(axis));
            at += child.Size[axis] * child.LocalScale[axis] + extra + _spacing;
        }
    }

    float Flexible(RectTransform child, int axis) =>
        Expands(axis) ? Math.Max(1, Layouts.Flexible(child, axis)) : Sizes(axis) ? Layouts.Flexible(child, axis) : 0;

    float Share(int axis) => axis == 0 ? Alignment.X() : Alignment.Down();
}

/// <summary>Arranges children from left to right.</summary>
public sealed class HorizontalLayout() : LineLayout(0);

/// <summary>Arranges children from top to bottom.</summary>
public sealed class VerticalLayout() : LineLayout(1);

/// <summary>
/// Arranges children of the same size in rows, starting at the upper left. The alignment also applies to an incomplete last row.
/// </summary>
public sealed class GridLayout : LayoutGroup
{
    [Authored] Vector2 _cellSize = new(100);
    [Authored] Vector2 _spacing;
    [Authored] int _columns;

    public Vector2 CellSize { get => _cellSize; set => Change(ref _cellSize, value); }
    public Vector2 Spacing { get => _spacing; set => Change(ref _spacing, value); }
    /// <summary>The number of children per row; 0 for as many as fit.</summary>
    public int Columns { get => _columns; set => Change(ref _columns, value); }

    int ColumnsIn(float width, int count) => _columns > 0 ? _columns
        : Math.Clamp((int)((width - Padding.Both(0) + _spacing.X + 0.01f) / Math.Max(1, _cellSize.X + _spacing.X)), 1, Math.Max(1, count));

    internal override float Needs(int axis, Func<RectTransform, int, float> measure)
    {
        var count = ActiveChildren().Count;
        var columns = ColumnsIn(Rect.Size.X, count);
        var cells = axis == 0 ? Math.Min(columns, count) : (count + columns - 1) / columns;
        return cells * (_cellSize[axis] + _spacing[axis]) - (cells > 0 ? _spacing[axis] : 0) + Padding.Both(axis);
    }

    internal override void Arrange(int axis)
    {
        var all = ActiveChildren();
        var columns = ColumnsIn(Rect.Size.X, all.Count);
        var room = Rect.Size[axis] - Needs(axis, Layouts.Preferred);
        var before = Padding.Before(axis) + room * (axis == 0 ? Alignment.X() : Alignment.Down());
        var last = all.Count % columns;
        for (var i = 0; i < all.Count; i++)
        {
            all[i].SetSize(axis, _cellSize[axis]);
            var place = axis == 0 ? i % columns : (float)(i / columns);
            if (axis == 0 && i >= all.Count - last && all.Count > columns) place += (columns - last) * Alignment.X();
            // Ignore the scale, so that a child that is popping up keeps its cell.
            Put(all[i], axis, before + place * (_cellSize[axis] + _spacing[axis]), usesScale: false);
        }
    }
}
