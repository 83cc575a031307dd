namespace Blastrix;

/// <summary>Keeps the widget's shadow in the same direction on screen when the widget is rotated.</summary>
public class ShadowDirectionKeeper : Component
{
    /// <summary>The shadow's offset at a rotation of 0.</summary>
    [Authored] Vector2 _baseEffectDistance = new(0, -0.5f);
    WidgetShadow? _shadow;

    protected override void WhenCreated() => _shadow = GetComponent<WidgetShadow>();

    protected override void WhenLateTicked() =>
        _shadow?.EffectDistance = Vector2.Transform(_baseEffectDistance, Quaternion.Inverse(transform.Rotation));
}
