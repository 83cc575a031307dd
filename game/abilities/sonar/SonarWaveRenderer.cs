/*
 * Fades a sonar wave by writing two colours with a falling alpha into a property set on the
 * renderer, which leaves the shared material unchanged. ShowAndFade puts both colours at their
 * starting alpha and starts a delayed tween for each; it does not activate or scale the object.
 */
namespace Blastrix;

/// <summary>Shows a sonar wave, and then fades its ring and its filling.</summary>
public class SonarWaveRenderer : Component
{
    [Authored] float _ringFadeDuration = 1;
    [Authored] float _ringBaseAlpha = 1;
    [Authored] float _baseColorFadeDuration = 0.5f;
    [Authored] float _baseColorAlpha = 0.2f;
    [Authored] string _outerRingColorProperty = "_RingColor";
    [Authored] string _baseColorProperty = "_BaseColor";

    readonly PropertySet _mpb = new();
    Renderer? _renderer;

    public bool IsShown { get => sceneObject.ActiveSelf; set => sceneObject.SetActive(value); }
    public Vector2 Center => transform.Position.XY();
    /// <summary>
    /// The scale is the diameter, so a scale of 14 gives a radius of 7.
    /// </summary>
    public float Radius => transform.LocalScale.X / 2;

    protected override void WhenCreated() => _renderer = GetComponent<Renderer>();
    protected override void WhenDestroyed() => Tweens.Kill(this);

    public void ShowAndFade(float showDuration)
    {
        // Both tweens are tied to this component, so this one call ends them before a new pulse
        // writes the same colours.
        Tweens.Kill(this);
        if (_renderer is null) return;
        _renderer.GetProperties(_mpb);
        // With the default times and a showDuration of 2, the ring is gone after 3 seconds and the
        // filling after 2.5.
        Fade(_outerRingColorProperty, _ringBaseAlpha, _ringFadeDuration, showDuration);
        Fade(_baseColorProperty, _baseColorAlpha, _baseColorFadeDuration, showDuration);
    }

    void Fade(string property, float alpha, float seconds, float delay)
    {
        var material = _renderer!.SharedMaterial;
        var color = material?.HasProperty(property) == true ? material.GetColor(property) : Color.White;
        SetAlpha(alpha);
        Tweens.To(() => alpha, SetAlpha, 0f, seconds, this).Delayed(delay);

        void SetAlpha(float value)
        {
            _mpb.SetColor(property, color.WithAlpha(value));
            _renderer.SetProperties(_mpb);
        }
    }
}
