namespace Blastrix;

/// <summary>Scenery that stands on rock or hangs from it. It shrinks away while that rock is gone, so that it never floats in the air.</summary>
public class Rooted : Component
{
    const float ProbeRadius = 0.2f, ChangeDuration = 0.25f;
    static readonly Wait betweenLooks = Wait.Seconds(0.4f);
    static readonly QueryFilter rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround, BrixLayersHelper.KnownLayers.Environment);

    /// <summary>Points relative to the object. Each must lie in rock.</summary>
    [Authored] Vector2[] _roots = [];
    Vector3 fullScale;

    protected override void WhenCreated() => fullScale = transform.LocalScale;

    protected override void WhenEnabled()
    {
        transform.LocalScale = fullScale;
        StartRoutine(Watch());
    }

    protected override void WhenDisabled() => Tweens.Kill(transform);

    // Looks on when the rock is gone: it may only sleep, far from the unit.
    IEnumerator Watch()
    {
        var wasHolding = true;
        while (true)
        {
            var holds = HoldsOn();
            if (holds != wasHolding)
            {
                Tweens.Kill(transform);
                transform.ScaleTo(holds ? fullScale : Vector3.Zero, ChangeDuration);
            }
            wasHolding = holds;
            yield return betweenLooks;
        }
    }

    bool HoldsOn()
    {
        foreach (var root in _roots)
            if (Physics.OverlapCircle(transform.Position.XY() + root * fullScale.XY(), ProbeRadius, rock) is null) return false;
        return true;
    }
}
