namespace Engine;

/// <summary>
/// Updates the rectangles that depend on layout groups and content fits. This happens once per frame, or earlier if code reads a size.
/// Widths are computed first, from the outside in, followed by heights, because the height of a text depends on its width.
/// </summary>
public static class Layouts
{
    static readonly List<RectTransform> _pending = [];
    static bool _isResolving;

    static Layouts()
    {
        Statics.OnReset(() => { _pending.Clear(); _isResolving = false; });
        Loop.Add(Phase.Layout, Resolve, order: -10);
    }

    /// <summary>Arranges the children of this rectangle and all descendants immediately.</summary>
    public static void Rebuild(RectTransform rect)
    {
        Add(rect);
        Resolve();
    }

    internal static void Add(RectTransform rect)
    {
        if (!_isResolving && !_pending.Contains(rect)) _pending.Add(rect);
    }

    /// <summary>Call this when something has changed that a parent layout may depend on: a size, a text or the activity.</summary>
    internal static void SizeChanged(RectTransform rect)
    {
        if (_isResolving) return;
        if (rect.fit is not null || rect.group is not null) Add(rect);
        if (rect.ParentRect is { group: not null } above) Add(above);
    }

    internal static void Resolve()
    {
        if (_pending.Count == 0 || _isResolving) return;
        _isResolving = true;
        try
        {
            // A changed child may affect its parents, so start each update at the outermost layout.
            for (var i = 0; i < _pending.Count; i++)
                if (Outermost(_pending[i]) is var top && _pending.IndexOf(top, 0, i) < 0)
                {
                    _pending[i] = top;
                    if (top.IsGone) continue;
                    Arrange(top, 0);
                    Arrange(top, 1);
                }
        }
        finally
        {
            _pending.Clear();
            _isResolving = false;
        }
    }

    static RectTransform Outermost(RectTransform rect)
    {
        while (rect.ParentRect is { } above && (above.group is not null || above.fit is not null)) rect = above;
        return rect;
    }

    static void Arrange(RectTransform rect, int axis)
    {
        Fit(rect, axis);
        rect.group?.Arrange(axis);
        foreach (var child in rect.Children)
            if (child is RectTransform { sceneObject.ActiveSelf: true } inner) Arrange(inner, axis);
    }

    // Update children that fit their content first, or a group would use their previous size.
    static void Fit(RectTransform rect, int axis)
    {
        if (rect.group is not null)
            foreach (var child in rect.Children)
                if (child is RectTransform { sceneObject.ActiveSelf: true, fit: not null } inner) Fit(inner, axis);
        if (rect.fit is { } fit && fit.Fits(axis)) rect.SetSize(axis, Preferred(rect, axis));
    }

    internal static float Minimum(RectTransform rect, int axis) =>
        rect.element is { } element && element.Minimum[axis] >= 0 ? element.Minimum[axis] : rect.group?.Needs(axis, Minimum) ?? 0;

    /// <summary>Returns the preferred size of the content.</summary>
    internal static float Preferred(RectTransform rect, int axis)
    {
        if (rect.element is { } element && element.Preferred[axis] >= 0) return Math.Max(Minimum(rect, axis), element.Preferred[axis]);
        var content = rect.group?.Needs(axis, Preferred) ?? 0;
        if (rect.graphic is { } graphic) content = Math.Max(content, graphic.PreferredSize(axis));
        return Math.Max(Minimum(rect, axis), content);
    }

    internal static float Flexible(RectTransform rect, int axis) =>
        rect.element is { } element && element.Flexible[axis] >= 0 ? element.Flexible[axis] : 0;
}

/// <summary>
/// Overrides the sizes that a parent layout group uses for this rectangle. With a negative number, the size of the content is used.
/// </summary>
public sealed class LayoutElement : Component
{
    [Authored] Vector2 _minimum = new(-1);
    [Authored] Vector2 _preferred = new(-1);
    [Authored] Vector2 _flexible = new(-1);
    [Authored] bool _isIgnored;

    public Vector2 Minimum { get => _minimum; set => Change(ref _minimum, value); }
    public Vector2 Preferred { get => _preferred; set => Change(ref _preferred, value); }
    /// <summary>The share of the remaining space that it gets.</summary>
    public Vector2 Flexible { get => _flexible; set => Change(ref _flexible, value); }

    /// <summary>Whether layout groups ignore it.</summary>
    public bool IsIgnored
    {
        get => _isIgnored;
        set
        {
            _isIgnored = value;
            if (transform is RectTransform rect) Layouts.SizeChanged(rect);
        }
    }

    void Change(ref Vector2 field, Vector2 value)
    {
        field = value;
        if (transform is RectTransform rect) Layouts.SizeChanged(rect);
    }

    protected internal override void WhenEnabled()
    {
        if (transform is not RectTransform rect) return;
        rect.element = this;
        Layouts.SizeChanged(rect);
    }

    protected internal override void WhenDisabled()
    {
        if (transform is not RectTransform rect) return;
        rect.element = null;
        Layouts.SizeChanged(rect);
    }
}

/// <summary>Resizes a rectangle to fit its text, image or layout group.</summary>
public sealed class ContentFit : Component
{
    [Authored] bool _width = true;
    [Authored] bool _height = true;

    internal bool Fits(int axis) => axis == 0 ? _width : _height;

    /// <summary>Selects the axes that fit the content.</summary>
    public void Set(bool width, bool height)
    {
        (_width, _height) = (width, height);
        if (transform is RectTransform { fit: not null } rect) Layouts.Add(rect);
    }

    protected internal override void WhenEnabled()
    {
        if (transform is not RectTransform rect) return;
        rect.fit = this;
        Layouts.Add(rect);
    }

    protected internal override void WhenDisabled()
    {
        if (transform is RectTransform rect) rect.fit = null;
    }
}
