namespace Blastrix;

/// <summary>Lets animation clips change the sorting order of a canvas.</summary>
[Toolkit]
public class AnimationCanvasProxy : Component
{
    [Authored] Canvas _canvas;
    public int Sorting = 1;

    protected override void WhenTicked() => _canvas.Order = Sorting;
}
