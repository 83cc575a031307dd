namespace Blastrix;

/// <summary>Gives the HUD's depth scale the colours of the map's sky and of the visible stratum, and the minimap that of the sky.</summary>
public class DepthScaleColors : Component
{
    static readonly int _skyId = PropertyId.Of("_ScaleSky"), _rockId = PropertyId.Of("_ScaleRock");

    [Authored] Color _sky;
    /// <summary>Its times are depths.</summary>
    [Authored] Gradient _rock = new();

    protected override void WhenEnabled() => Material.Shared.SetColor(_skyId, _sky);

    protected override void WhenLateTicked()
    {
        if (Camera.Main is { } camera) Material.Shared.SetColor(_rockId, _rock.Evaluate(-camera.transform.Position.Y));
    }
}
