namespace Blastrix;

/// <summary>Base class for widgets that fade out while something else needs their place. A hidden one ignores clicks.</summary>
public abstract class FadingGroup : Component
{
    const float FadeSeconds = 0.15f;

    CanvasGroup _group = null!;

    protected abstract bool IsInTheWay { get; }

    protected override void WhenCreated() => _group = GetComponent<CanvasGroup>()!;

    protected override void WhenLateTicked()
    {
        var (alpha, goal) = (_group.Alpha, IsInTheWay ? 0 : 1);
        _group.BlocksInput = goal > 0;
        if (alpha == goal) return;
        var step = Clock.RealDelta / FadeSeconds;
        _group.Alpha = (alpha + Math.Clamp(goal - alpha, -step, step)).Clamp01();
    }
}
