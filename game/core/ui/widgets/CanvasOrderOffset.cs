namespace Blastrix;

/// <summary>Sets its canvas's sorting order relative to the canvas it is drawn in, while enabled.</summary>
[Toolkit]
public class CanvasOrderOffset : Component
{
    [Authored] int _offset = 1;

    /// <summary>The nearest parent canvas with its own sorting order, or else the outermost one.</summary>
    public Canvas? CanvasWithOverrideSortingOrMostOuterCanvas => field ??= FindReference();

    Canvas Own => field ??= GetComponent<Canvas>()!;

    protected override void WhenEnabled()
    {
        Own.Order = (CanvasWithOverrideSortingOrMostOuterCanvas?.Order ?? 0) + _offset;
        Own.HasOwnOrder = true;
    }

    protected override void WhenDisabled() => Own.HasOwnOrder = false;

    Canvas? FindReference()
    {
        var canvas = Canvas.Above(transform.Parent);
        while (canvas is { HasOwnOrder: false } && Canvas.Above(canvas.transform.Parent) is { } outer) canvas = outer;
        return canvas;
    }
}
