namespace Blastrix;

public class AnimatorResponseState : MonoStateComponent, IEventResponseState
{
    [Authored] Animator _animator;
    [Authored] string _triggerName = "";

    public void OnNotify() => _animator.SetTrigger(_triggerName);
}

/// <summary>Shakes the camera as strongly as the event says.</summary>
public class CameraRigImpulseEventState : MonoStateComponent, IEventResponseState<CameraRigImpulseArgs>
{
    const float WeakestShake = 0.05f;

    [Authored] ImpulseSource _cameraRigImpulse;
    /// <summary>From a shake's strength to how far it throws the picture, in world units. Without it they are the same.</summary>
    [Authored] AnimationCurve? _throwByShake;

    public void OnNotify() { }

    public void OnNotify(CameraRigImpulseArgs args)
    {
        if (args.Shake <= WeakestShake || Camera.Main is not { } camera) return;
        _cameraRigImpulse.RaiseAt(camera.transform.Position, new(0, -(_throwByShake?.Evaluate(args.Shake) ?? args.Shake), 0));
    }
}

/// <summary>Lets a look run along a curve once, such as the flash of who was hit.</summary>
public class PercentageEffectedResponseState : MonoStateComponent, IEventResponseState
{
    [Authored, Resolved] DSGetter<PercentageEffectedObjectsDataset> _percentageEffected = new();
    [Authored] AnimationCurve _animationCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] float _duration;
    Routine? _coroutine;

    // Who dies in the middle of a flash must not come back from the pool white.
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

/// <summary>Lays an effect over the whole picture for a while, such as the red of a heavy hit.</summary>
public class PlayRenderFeatureState : MonoStateComponent, IEventResponseState
{
    [Authored] PassList _rendererData;
    /// <summary>Which of the list's passes it plays; the first one if null.</summary>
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

    // The routine ends with the object, the picture stays.
    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        if (_coroutine is not null) End();
    }

    public void OnNotify()
    {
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

/// <summary>Marks where something could be felt; what really vibrates is the game's own feedback.</summary>
public class VibrateOnNotifyState : MonoStateComponent, IEventResponseState
{
    [Authored] float _minVibrateInterval = 0.1f;

    public void OnNotify() { }
}
