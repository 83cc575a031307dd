using System.Text.RegularExpressions;

namespace Engine;

/// <summary>Lets play scripts and tests check what a player would see. Too slow for use in the game.</summary>
public static partial class OnScreen
{
    const float FaintestAlpha = 0.1f;
    /// <summary>The tolerance for rounding errors, in screen units.</summary>
    const float Tolerance = 2;
    /// <summary>The empty space above and below the letters of a line, as a share of the font size.</summary>
    const float LineSlack = 0.3f;

    /// <summary>
    /// Returns the active objects with a name. <c>Haul/Close</c> is a Close anywhere below a Haul, and <c>"Sell"</c> in quotes is a label
    /// that contains this text.
    /// </summary>
    public static IEnumerable<Transform> Find(string name)
    {
        if (name is ['"', .. var text, '"'])
            return Objects.FindAll<Label>().Where(label => label.Text.Contains(text)).Select(label => label.transform);
        var path = name.Split('/');
        return Objects.FindAll<Transform>().Where(transform => Matches(transform, path));
    }

    /// <summary>Returns whether <see cref="Find"/> would return the object for this name or path.</summary>
    public static bool IsCalled(Transform transform, string name) => Matches(transform, name.Split('/'));

    /// <summary>Like <see cref="Find"/>, but only returns visible objects. Objects in the world only need to be active.</summary>
    public static IEnumerable<Transform> FindShowing(string name) => Find(name).Where(IsShowing);

    public static Vector2 CenterOf(Transform transform)
    {
        var center = transform is RectTransform rect ? rect.TransformPoint(rect.Rect.Center.XYZ()) : transform.Position;
        if (IsFlat(transform)) return center.XY();
        var camera = Canvas.Above(transform)?.Top.Camera ?? Camera.Main ?? Objects.FindFirst<Camera>();
        return camera is not null && ScreenPoints.TryFromWorld(center, camera, out var point) ? point : center.XY();
    }

    /// <summary>Returns why a click on the centre of the object would not reach it; null if it would.</summary>
    public static string? ObstacleToPressing(Transform target)
    {
        if (target is not RectTransform) return null;
        var control = target.sceneObject.GetComponentInParent<Control>();
        if (control is { CanInteract: false }) return "it is disabled";
        if (Pointers.HitTest(CenterOf(target)) is not { } hit) return "it takes no presses";
        return hit.transform.IsChildOf(control?.transform ?? target) ? null : $"{hit.sceneObject.Path} covers it";
    }

    /// <summary>
    /// Returns a description of each visible text that does not fit its box and each visible control that is partly outside the window.
    /// </summary>
    public static List<string> LayoutFaults()
    {
        var faults = new List<string>();
        var controls = new HashSet<Control>();
        foreach (var (graphic, _, _, _, mask) in VisibleItems())
        {
            if (graphic is Label label && Overflow(label) is { } overflow)
                faults.Add($"The text \"{label.Text.ReplaceLineEndings(" ")}\" of {label.sceneObject.Path} leaves its box: {overflow}.");
            // Ignore controls that are scrolled out of view.
            if (mask?.Clip is null && graphic.GetComponentInParent<Control>() is { } control && controls.Add(control)
                && LeavesWindow(control))
                faults.Add($"The {control.GetType().Name.ToLowerInvariant()} {control.sceneObject.Path} leaves the window.");
        }
        return faults;
    }

    static bool Matches(Transform transform, string[] path)
    {
        if (!HasName(transform, path[^1])) return false;
        var left = path.Length - 1;
        for (var at = transform.Parent; at is not null && left > 0; at = at.Parent)
            if (HasName(at, path[left - 1])) left--;
        return left == 0;
    }

    static bool HasName(Transform transform, string name) =>
        transform.name.StartsWith(name, StringComparison.Ordinal) && CopySuffix().IsMatch(transform.name.AsSpan(name.Length));

    [GeneratedRegex(@"^(\(Clone\)| \[Pooled_\d+\])*$")]
    private static partial Regex CopySuffix();

    static bool IsShowing(Transform transform) => Canvas.Above(transform) is null && transform is not RectTransform
        || VisibleItems().Any(item => item.Graphic.transform.IsChildOf(transform) && IsInView(item));

    static List<Canvas.Item> VisibleItems() =>
    [
        .. Canvas.Sheets.ToArray().SelectMany(sheet => sheet.Items).Where(item => item.Alpha * item.Graphic.Color.A > FaintestAlpha
            && item.Graphic.Rect.WorldScale is { X: not 0, Y: not 0 } && item.Graphic is not Label { Text: "" }),
    ];

    static bool IsInView(Canvas.Item item)
    {
        if (!IsFlat(item.Graphic.transform)) return true;
        var (rect, view) = (item.Graphic.Rect.RectIn(null), item.Mask?.Clip ?? new(Vector2.Zero, Screen.Size));
        return rect.Max.X > view.Min.X && rect.Min.X < view.Max.X && rect.Max.Y > view.Min.Y && rect.Min.Y < view.Max.Y;
    }

    static bool IsFlat(Transform transform) => transform is RectTransform && Canvas.Above(transform) is { IsInWorld: false };

    /// <summary>
    /// Rectangles with a length of zero are only used as anchors, so their size is ignored. The same applies to the height of a single
    /// line.
    /// </summary>
    static string? Overflow(Label label)
    {
        var (size, margins, text) = (label.Rect.Rect.Size, label.Margins, label.TextSize);
        var box = size - new Vector2(margins.Left + margins.Right, margins.Top + margins.Bottom);
        var isTooWide = size.X > 0 && text.X > box.X + Tolerance;
        var isTooHigh = size.Y > 0 && label.LineCount > 1 && text.Y > box.Y + Tolerance + LineSlack * label.FontSize;
        return isTooWide || isTooHigh ? $"{text.X:0} x {text.Y:0} in {box.X:0} x {box.Y:0}" : null;
    }

    static bool LeavesWindow(Control control)
    {
        if (!IsFlat(control.transform)) return false;
        var rect = ((RectTransform)control.transform).RectIn(null);
        // A background that closes its panel may be larger than the window.
        if (rect.Width >= Screen.Width && rect.Height >= Screen.Height) return false;
        return rect.Min.X < -Tolerance || rect.Min.Y < -Tolerance || rect.Max.X > Screen.Width + Tolerance
            || rect.Max.Y > Screen.Height + Tolerance;
    }
}
