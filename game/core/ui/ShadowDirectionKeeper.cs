namespace Blastrix;

/// <summary>Keeps the widget's shadow falling the same way on screen, however the widget is turned.</summary>
public class ShadowDirectionKeeper : Component
{
    /// <summary>The offset while the widget is upright.</summary>
    [Authored] Vector2 _baseEffectDistance = new(0, -0.5f);
    WidgetShadow? _shadow;

    protected override void WhenCreated() => _shadow = GetComponent<WidgetShadow>();

    protected override void WhenLateTicked() =>
        _shadow?.EffectDistance = Vector2.Transform(_baseEffectDistance, Quaternion.Inverse(transform.Rotation));
}
