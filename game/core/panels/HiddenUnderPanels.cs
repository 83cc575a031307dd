namespace Blastrix;

/// <summary>Hides a layer of panels while one of a higher layer is open, since both have their texts in the middle of the screen.</summary>
public class HiddenUnderPanels : Component
{
    const float FadeSeconds = 0.15f;

    [Authored] GenericKey _higherLayer = null!;
    CanvasGroup group = null!;
    ToggleableGroupDataSet? panels;

    protected override void WhenCreated() => group = GetComponent<CanvasGroup>()!;

    protected override void WhenLateTicked()
    {
        if (panels is null && !GlobalDataSets.TryGetDataSet(_higherLayer.ID, out panels)) return;
        var (alpha, goal) = (group.Alpha, panels.OpenedOrOpening is null ? 1 : 0);
        if (alpha == goal) return;
        var step = Clock.RealDelta / FadeSeconds;
        group.Alpha = (alpha + Math.Clamp(goal - alpha, -step, step)).Clamp01();
    }
}
