namespace Blastrix;

/// <summary>Shows the sprite of a burrow only while its creature is in the rock.</summary>
public class FadesInTheOpen : Component
{
    const float FadeSeconds = 0.15f;
    static readonly QueryFilter rock = new(BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround));

    SpriteRenderer burrow;
    float opacity;

    protected override void WhenCreated()
    {
        burrow = GetComponent<SpriteRenderer>()!;
        opacity = burrow.Color.A;
    }

    protected override void WhenTicked()
    {
        var goal = Physics.OverlapPoint(transform.Position.XY(), rock) is null ? 0 : opacity;
        var step = opacity * Clock.Delta / FadeSeconds;
        burrow.Color = burrow.Color with { A = goal.Clamp(burrow.Color.A - step, burrow.Color.A + step) };
    }
}
