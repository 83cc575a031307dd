namespace Engine;

/// <summary>
/// Works out rectangles that layout groups and content fits arrange, once for all changes of a frame, or earlier if
/// somebody reads a size. Widths come first, from the outside in, then heights, since text wraps to its width.
/// </summary>
public static class Layouts
{
    static readonly List<RectTransform> pending = [];
    static bool isResolving;

    static Layouts()
    {
        Statics.OnReset(() => { pending.Clear(); isResolving = false; });
        Loop.Add(Phase.Layout, Resolve, order: -10);
    }

    /// <summary>Arranges the children of this rectangle and all below anew, at once.</summary>
    public static void Rebuild(RectTransform rect)
    {
        Add(rect);
        Resolve();
    }

    internal static void Add(RectTransform rect)
    {
        if (!isResolving && !pending.Contains(rect)) pending.Add(rect);
    }

    /// <summary>Something that a layout above may go by has changed: a size, a text, the activity.</summary>
    internal static void SizeChanged(RectTransform rect)
    {
        if (isResolving) return;
        if (rect.fit is not null || rect.group is not null) Add(rect);
        if (rect.ParentRect is { group: not null } above) Add(above);
    }

    internal static void Resolve()
    {
        if (pending.Count == 0 || isResolving) return;
        isResolving = true;
        try
        {
            // Children may outgrow what their parents gave them, so each change is worked out from the outermost layout.
            for (var i = 0; i < pending.Count; i++)
                if (Outermost(pending[i]) is var top && pending.IndexOf(top, 0, i) < 0)
                {
                    pending[i] = top;
                    if (top.IsGone) continue;
                    Arrange(top, 0);
                    Arrange(top, 1);
                }
        }
        finally
        {
            pending.Clear();
            isResolving = false;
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

    // Children that follow their content come first, or a group would place them by their previous size.
    static void Fit(RectTransform rect, int axis)
    {
        if (rect.group is not null)
            foreach (var child in rect.Children)
                if (child is RectTransform { sceneObject.ActiveSelf: true, fit: not null } inner) Fit(inner, axis);
        if (rect.fit is { } fit && fit.Fits(axis)) rect.SetSize(axis, Preferred(rect, axis));
    }

    internal static float Minimum(RectTransform rect, int axis) =>
        rect.element is { } element && element.Minimum[axis] >= 0 ? element.Minimum[axis] : rect.group?.Needs(axis, Minimum) ?? 0;

    /// <summary>The size that the content would like to have.</summary>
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

/// <summary>What a layout group above should know of this rectangle; a negative number leaves it to the content.</summary>
public sealed class LayoutElement : Component
{
    [Authored] Vector2 _minimum = new(-1);
    [Authored] Vector2 _preferred = new(-1);
    [Authored] Vector2 _flexible = new(-1);
    [Authored] bool _isIgnored;

    public Vector2 Minimum { get => _minimum; set => Change(ref _minimum, value); }
    public Vector2 Preferred { get => _preferred; set => Change(ref _preferred, value); }
    /// <summary>The share that it takes of room left over.</summary>
    public Vector2 Flexible { get => _flexible; set => Change(ref _flexible, value); }

    /// <summary>Whether groups leave it where it is.</summary>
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

/// <summary>Makes a rectangle as large as its text, picture or layout group wants it.</summary>
public sealed class ContentFit : Component
{
    [Authored] bool _width = true;
    [Authored] bool _height = true;

    internal bool Fits(int axis) => axis == 0 ? _width : _height;

    /// <summary>Chooses the axes that follow the content.</summary>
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
