namespace Blastrix;

/// <summary>Sets a shader value that grows as the actor loses health, for cracks or scorch marks.</summary>
public class ACM_HealthMaterialEffect : ActorBehaviour
{
    [Authored] DSGetter<INumericAttribute> _health = new();
    [Authored] string _propertyName = "_OverlayPower";
    /// <summary>The shader value just below full health (x) and at zero health (y). At full health it is 0.</summary>
    [Authored] Vector2 _mapRange = new(0, 1);
    [Authored] Renderer[] _renderers = [];
    readonly PropertySet _propertyBlock = new();
    int _overlayLerp;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _overlayLerp = PropertyId.Of(_propertyName);
        _health.GetDataSet(Actor)!.onAnyCurrentChanged += OnHealthChanged;
        OnHealthChanged(Actor);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _health.Required.onAnyCurrentChanged -= OnHealthChanged;
    }

    void OnHealthChanged(IActor? actor) => SetPropertyBlock(_health.Required.Current / _health.Required.CurrentMax);

    void SetPropertyBlock(float healthPercent)
    {
        var value = healthPercent < 1 ? float.Lerp(_mapRange.X, _mapRange.Y, (1 - healthPercent).Clamp01()) : 0;
        foreach (var renderer in _renderers)
        {
            // Keep the renderer's other values, such as a running hit flash.
            renderer.GetProperties(_propertyBlock);
            _propertyBlock.SetFloat(_overlayLerp, value);
            renderer.SetProperties(_propertyBlock);
        }
    }
}
