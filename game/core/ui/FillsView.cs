namespace Blastrix;

/// <summary>
/// Marks an effect that fills the view for a moment, so that no button over an object in the world is drawn on top of it.
/// </summary>
public class FillsView : Component
{
    static int _count;

    static FillsView() => Statics.OnReset(() => _count = 0);

    public static bool IsAnyActive => _count > 0;

    protected override void WhenEnabled() => _count++;
    protected override void WhenDisabled() => _count--;
}
