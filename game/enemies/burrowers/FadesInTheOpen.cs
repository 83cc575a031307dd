namespace Blastrix;

/// <summary>Shows the sprite of a burrow only while its creature is inside rock.</summary>
public class FadesInTheOpen : Component
{
    const float FadeSeconds = 0.15f;
    static readonly QueryFilter _rock = new(BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround));

    SpriteRenderer _burrow = null!;
    float _opacity;

    protected override void WhenCreated()
    {
        _burrow = GetComponent<SpriteRenderer>()!;
        _opacity = _burrow.Color.A;
    }

    protected override void WhenTicked()
    {
        var goal = Physics.OverlapPoint(transform.Position.XY(), _rock) is null ? 0 : _opacity;
        var step = _opacity * Clock.Delta / FadeSeconds;
        _burrow.Color = _burrow.Color with { A = goal.Clamp(_burrow.Color.A - step, _burrow.Color.A + step) };
    }
}
