namespace Blastrix;

/// <summary>While enabled, sorts its canvas relative to the canvas it is drawn in.</summary>
public class CanvasOrderOffset : Component
{
    [Authored] int _offset = 1;

    /// <summary>The nearest canvas above that has its own order, or else the outermost one.</summary>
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
