/*
 * Three independent states that react to the same change event of the actor's
 * `DS_RadarDetectable`: one switches between child states, one fades a renderer, one scales an
 * object. They subscribe on entering and unsubscribe on exit, so changes in between reach only
 * entered states. The fade state can also write the flag, because it may clear `IsDetected` when
 * it exits, which the other listeners then see.
 */
namespace Blastrix;

/// <summary>Runs one state while the actor is detected and another while it is not.</summary>
[Toolkit]
public class SM_RadarDetected : BranchMonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_RadarDetectable> _radarDetectable = new();
    [Authored] StateField _detected = new();
    [Authored] StateField _notDetected = new();

    /// <summary>
    /// Evaluated on every read, so `OnDetectedChanged` reuses it to choose the next state. This
    /// relies on `IsDetected` holding its new value when the event is raised.
    /// </summary>
    protected override IActorState? InitialState => (_radarDetectable.Required.IsDetected ? _detected : _notDetected).State;

    protected override void OnInitialize(ISOPool? pool)
    {
        _detected.InitializeIfNeedsInitialize(pool);
        _notDetected.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var detectable = _radarDetectable.Required;
        detectable.onIsDetectedChanged += OnDetectedChanged;
        UntilExit(() => detectable.onIsDetectedChanged -= OnDetectedChanged);
    }

    void OnDetectedChanged(IActor? actor, bool old, bool isDetected) => SwitchStateIfNotEntered(InitialState);
}

/// <summary>Fades in the object's renderer when it is detected, and fades it out when it is hidden again.</summary>
public class State_RadarDetectableRendererFade : MonoStateComponent
{
    static readonly int BaseColor = PropertyId.Of("_BaseColor");

    [Authored, Resolved] DSGetter<DS_RadarDetectable> _radar = new();
    [Authored] float _fadeDuration = 1;
    [Authored] bool _setUndetectedOnExit = true;

    Tween? _fade;

    DS_RadarDetectable Detectable => _radar.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!Detectable.RendererFadeIn) return;
        // Brings the renderer in line with the current flag at once; only later changes fade.
        EndFade();
        Detectable.onIsDetectedChanged += OnDetectedChanged;
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Must come before the flag is cleared, or that change would start a new fade while the
        // state is being left. If nothing was subscribed, this does nothing.
        Detectable.onIsDetectedChanged -= OnDetectedChanged;
        if (_setUndetectedOnExit) Detectable.IsDetected = false;
        if (Detectable.RendererFadeIn) EndFade();
    }

    void OnDetectedChanged(IActor? actor, bool old, bool isDetected)
    {
        var material = Detectable.RendererMaterialInstance;
        // A material from the pool has the alpha of its last user.
        var color = _fade is null ? Detectable.OriginalRendererMaterial!.GetColor(BaseColor) : material.GetColor(BaseColor);
        _fade?.Kill();
        // Detection starts from alpha 0, even if it interrupts a fade-out. Hiding starts from the
        // present alpha: a fade-in stopped at 0.4 goes from 0.4 to 0.
        material.SetColor(BaseColor, isDetected ? color.WithAlpha(0) : color);
        Detectable.Renderer!.SharedMaterial = material;
        // Needed for fading out too; `EndFade` switches the renderer off afterwards if the object
        // is still hidden.
        Detectable.Renderer.enabled = true;

        var goal = color.WithAlpha(isDetected ? 1 : 0);
        _fade = Tweens.To(() => material.GetColor(BaseColor), value => material.SetColor(BaseColor, value), goal, _fadeDuration, this)
            .Then(EndFade);
    }

    /// <summary>
    /// Also runs when a tween completes. Clearing `_fade` makes the next change read its colour
    /// from the original material, as the instance has been given back.
    /// </summary>
    void EndFade()
    {
        _fade?.Kill();
        _fade = null;
        Detectable.ReturnMaterialInstance();
        Detectable.Renderer!.SharedMaterial = Detectable.OriginalRendererMaterial;
        Detectable.Renderer.enabled = Detectable.IsDetected;
    }
}

/// <summary>Shows an object when it is detected, and enlarges it from its current scale.</summary>
[Toolkit]
public class State_RadarDetectableScaleIn : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_RadarDetectable> _radar = new();
    [Authored] float _scaleInDuration;
    [Authored] Ease _scaleInEase;

    SceneObject Target => _radar.Required.ScaleInTarget!;

    protected override void OnEnter()
    {
        base.OnEnter();
        var detectable = _radar.Required;
        if (!detectable.ScaleIn) return;
        // An object found earlier appears at full size, without the animation.
        if (detectable.IsDetected)
        {
            Target.SetActive(true);
            Target.transform.LocalScale = Vector3.One;
        }
        detectable.onIsDetectedChanged += OnDetectedChanged;
        UntilExit(() => detectable.onIsDetectedChanged -= OnDetectedChanged);
    }

    void OnDetectedChanged(IActor? actor, bool old, bool isDetected)
    {
        // Hiding takes effect at once; only the appearance is animated.
        Target.SetActive(isDetected);
        if (isDetected) Target.transform.ScaleTo(1, _scaleInDuration).Eased(_scaleInEase);
    }
}
