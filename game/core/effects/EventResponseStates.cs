namespace Blastrix;

[Toolkit]
public class AnimatorResponseState : MonoStateComponent, IEventResponseState
{
    [Authored] Animator _animator;
    [Authored] string _triggerName = "";

    public void OnNotify() => _animator.SetTrigger(_triggerName);
}

/// <summary>Shakes the camera with the strength that the event passes.</summary>
public class CameraRigImpulseEventState : MonoStateComponent, IEventResponseState<CameraRigImpulseArgs>
{
    const float WeakestShake = 0.05f;

    [Authored] ImpulseSource _cameraRigImpulse;
    /// <summary>Maps the shake's strength to the camera's movement in world units. Without a curve they are equal.</summary>
    [Authored] AnimationCurve? _throwByShake;

    public void OnNotify() { }

    public void OnNotify(CameraRigImpulseArgs args)
    {
        if (args.Shake <= WeakestShake || Camera.Main is not { } camera) return;
        _cameraRigImpulse.RaiseAt(camera.transform.Position, new(0, -(_throwByShake?.Evaluate(args.Shake) ?? args.Shake), 0));
    }
}

/// <summary>Plays a percentage curve once, such as the white flash of a hit.</summary>
public class PercentageEffectedResponseState : MonoStateComponent, IEventResponseState
{
    [Authored, Resolved] DSGetter<PercentageEffectedObjectsDataset> _percentageEffected = new();
    [Authored] AnimationCurve _animationCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] float _duration;
    Routine? _coroutine;

    // A pooled actor that dies during a flash must not come back white.
    protected override void OnExit()
    {
        base.OnExit();
        if (_coroutine is not { IsEnded: false }) return;
        StopRoutine(_coroutine);
        _percentageEffected.Required.Percentage = _animationCurve.Evaluate(1);
    }

    public void OnNotify()
    {
        StopRoutine(_coroutine);
        _coroutine = StartRoutine(Animate());
    }

    IEnumerator Animate()
    {
        for (var timer = new Timer(_duration); !timer.IsFinished;)
        {
            timer.Tick();
            _percentageEffected.Required.Percentage = _animationCurve.Evaluate(timer.Percentage);
            yield return null;
        }
    }
}

/// <summary>Plays a full-screen effect for some time, such as the red of a heavy hit.</summary>
public class PlayRenderFeatureState : MonoStateComponent, IEventResponseState
{
    [Authored] PassList _rendererData;
    /// <summary>The pass of the list that it plays; null for the first one.</summary>
    [Authored] MaterialRenderFeature? _feature;
    [Authored] AnimationCurve _animationCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] float _duration;
    [Authored] string _shaderProperty = "_FinalMultiplier";
    MaterialRenderFeature _materialRenderFeature = null!;
    Routine? _coroutine;
    int _hash;

    protected override void OnFirstEnable()
    {
        base.OnFirstEnable();
        _hash = PropertyId.Of(_shaderProperty);
        _materialRenderFeature = _feature ?? _rendererData.Find<MaterialRenderFeature>()!;
    }

    // The routine stops with the object, but the effect would stay on screen.
    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        if (_coroutine is not null) End();
    }

    public void OnNotify()
    {
        if (!enabled) return;
        StopRoutine(_coroutine);
        _coroutine = StartRoutine(Animate());
    }

    IEnumerator Animate()
    {
        var material = _materialRenderFeature.CurrentSettings.Material!;
        material.SetFloat(_hash, 0);
        _materialRenderFeature.IsActive = true;
        for (var timer = new Timer(_duration); !timer.IsFinished;)
        {
            timer.Tick();
            material.SetFloat(_hash, _animationCurve.Evaluate(timer.Percentage));
            yield return null;
        }
        End();
    }

    void End()
    {
        _materialRenderFeature.IsActive = false;
        _coroutine = null;
    }
}

/// <summary>Marks a moment that should vibrate. It does nothing, since computers do not vibrate.</summary>
[Toolkit]
public class VibrateOnNotifyState : MonoStateComponent, IEventResponseState
{
    [Authored] float _minVibrateInterval = 0.1f;

    public void OnNotify() { }
}
