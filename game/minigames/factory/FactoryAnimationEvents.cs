namespace Blastrix;

// The clips of the factory's machines call these methods by name.

/// <summary>Makes the crucible and its oven glow.</summary>
public class F_CrucibleAnimationEvents : Component
{
    static readonly int _heatSlider = PropertyId.Of("_HeatSlider"), _heated = PropertyId.Of("_Heated");

    [Authored] Material _heaterMat, _podMat;
    Routine? _podRoutine, _heaterRoutine;

    protected override void WhenEnabled()
    {
        _podMat.SetFloat(_heatSlider, 0);
        _heaterMat.SetFloat(_heated, 0);
    }

    public void HeatThePod()
    {
        StopRoutine(_podRoutine);
        _podRoutine = StartRoutine(Pulse(_podMat, _heatSlider, to: 1, duration: 2, hold: 2.5f));
    }

    public void HeatTheHeater()
    {
        StopRoutine(_heaterRoutine);
        _heaterRoutine = StartRoutine(Pulse(_heaterMat, _heated, to: 0.5f, duration: 1, hold: 1));
    }

    static IEnumerator Pulse(Material material, int property, float to, float duration, float hold)
    {
        var half = duration / 2;
        for (var timer = 0f; timer < half; timer += Clock.Delta)
        {
            material.SetFloat(property, to * timer / half);
            yield return Wait.Frame;
        }
        material.SetFloat(property, to);
        yield return Wait.Seconds(hold);
        for (var timer = half; timer > 0; timer -= Clock.Delta)
        {
            material.SetFloat(property, to * timer / half);
            yield return Wait.Frame;
        }
        material.SetFloat(property, 0);
    }
}

/// <summary>Makes the water of the settling pond surge.</summary>
public class F_SettlingPondAnimationEvents : Component
{
    const float Surge = 0.7f, Seconds = 2;
    static readonly int _panner = PropertyId.Of("_Panner");

    [Authored] Material _bulgMat;
    Routine? _bulge;

    protected override void WhenEnabled() => _bulgMat.SetFloat(_panner, 0);

    public void TriggerBulge()
    {
        StopRoutine(_bulge);
        _bulge = StartRoutine(Bulge());
    }

    IEnumerator Bulge()
    {
        for (var timer = 0f; timer < Seconds; timer += Clock.Delta)
        {
            _bulgMat.SetFloat(_panner, Surge * (1 - timer / Seconds));
            yield return Wait.Frame;
        }
        _bulgMat.SetFloat(_panner, 0);
    }
}

/// <summary>Lets the worker shovel whenever the belt starts.</summary>
public class F_WorkerAnimationEvents : Component
{
    static readonly int _trigger = Animator.IdOf("Trigger");

    [Authored] Animator _workerAnimator;

    public void EnableWorkerAnimation() => _workerAnimator.SetTrigger(_trigger);

    /// <summary>Does nothing: the worker finishes his stroke even if the belt has stopped.</summary>
    public void DisableWorkerAnimation() { }
}
