namespace Blastrix;

/// <summary>Scenery on rock or hanging from it. It shrinks away while that rock is gone, so that it never hangs in the air.</summary>
public class Rooted : Component
{
    const float ProbeRadius = 0.2f, ChangeDuration = 0.25f;
    static readonly Wait _betweenLooks = Wait.Seconds(0.4f);
    static readonly QueryFilter _rock =
        BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround, BrixLayersHelper.KnownLayers.Environment);

    /// <summary>Points relative to the object, all of which must be in rock.</summary>
    [Authored] Vector2[] _roots = [];
    Vector3 _fullScale;

    protected override void WhenCreated() => _fullScale = transform.LocalScale;

    protected override void WhenEnabled()
    {
        transform.LocalScale = _fullScale;
        StartRoutine(Watch());
    }

    protected override void WhenDisabled() => Tweens.Kill(transform);

    // Keeps checking when the rock is gone, because it may only be inactive, far from the unit.
    IEnumerator Watch()
    {
        var wasHolding = true;
        while (true)
        {
            var holds = HoldsOn();
            if (holds != wasHolding)
            {
                Tweens.Kill(transform);
                transform.ScaleTo(holds ? _fullScale : Vector3.Zero, ChangeDuration);
            }
            wasHolding = holds;
            yield return _betweenLooks;
        }
    }

    bool HoldsOn()
    {
        foreach (var root in _roots)
            if (Physics.OverlapCircle(transform.Position.XY() + root * _fullScale.XY(), ProbeRadius, _rock) is null) return false;
        return true;
    }
}
