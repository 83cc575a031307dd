/*
 * Runs an effect through the phases of appearing, staying and disappearing, driven by the start
 * and end of named animation windows. The base class subscribes to the windows on entry, moves
 * between the phases in a per-frame update and calls virtual hooks, which the subclasses fill in
 * for turn speed and particles. The update runs only from the first window start until the effect
 * is finalized, which happens when it has disappeared or when the state exits.
 */
namespace Norvane;

/// <summary>
/// Base class for states that show an effect during windows of the actor's animation. If another window starts while the effect disappears,
/// it appears again.
/// </summary>
public abstract class BaseMomentWindowEffectState : MonoStateComponent
{
    enum FXState { Appearing = 0, Staying = 1, Disappearing = 2 }

    [Authored, Resolved] DSGetter<IAnimationMomentHolder> _momentHolder = new();
    [Authored] List<string> _windowIDs = [];
    /// <summary>
    /// Holds the very windows that were subscribed to, so that exit releases the same ones without
    /// looking them up again.
    /// </summary>
    readonly List<MomentWindow> _windows = [];
    /// <summary>
    /// Stays true while the effect disappears, up to FinalizeEffect, and so keeps the update from
    /// being registered twice.
    /// </summary>
    bool _isEffectOnGoing;
    FXState _effectState;
    MomentWindow? _activeWindow;

    /// <summary>The window that was started last.</summary>
    public MomentWindow? ActiveWindow => _activeWindow;

    protected override void OnEnter()
    {
        base.OnEnter();
        var holder = _momentHolder.Required;
        foreach (var id in _windowIDs)
        {
            var window = holder.GetWindow(id);
            window.onStartMoment += OnStartMoment;
            window.onEndMoment += OnEndMoment;
            _windows.Add(window);
        }
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var window in _windows)
        {
            window.onStartMoment -= OnStartMoment;
            window.onEndMoment -= OnEndMoment;
        }
        _windows.Clear();
        // The effect is cut off here without its disappearing phase, so cleanup belongs in
        // OnFinalizeCurrentFX and not in OnBeginStopFX.
        if (_isEffectOnGoing) FinalizeEffect();
    }

    protected virtual void OnFinalizeCurrentFX() { }
    protected virtual void OnBeginStartFX() { }
    protected virtual void OnBeginStopFX() { }
    protected virtual void UpdateDisappear() { }
    /// <summary>
    /// A subclass that keeps this default is finalized in the first update after its window ends.
    /// </summary>
    protected virtual bool DecideEffectDisappeared() => true;
    protected virtual void UpdateAppearing() { }
    protected virtual bool DecideEffectAppeared() => true;
    protected virtual void UpdateStaying() { }

    void OnStartMoment(MomentWindow window)
    {
        _activeWindow = window;
        _effectState = FXState.Appearing;
        // A window that starts while the effect is still running only sets the phase back to
        // Appearing. OnBeginStartFX is not called again.
        if (_isEffectOnGoing) return;
        _isEffectOnGoing = true;
        OnBeginStartFX();
        RegisterUpdate(UpdateMode.Update, UpdateFX);
    }

    void OnEndMoment(MomentWindow window)
    {
        if (!_isEffectOnGoing) return;
        OnBeginStopFX();
        _effectState = FXState.Disappearing;
    }

    void UpdateFX()
    {
        switch (_effectState)
        {
            case FXState.Appearing:
                UpdateAppearing();
                // The phase changes after the check, so UpdateStaying first runs one update later,
                // even with the default that returns true at once.
                if (DecideEffectAppeared()) _effectState = FXState.Staying;
                break;
            case FXState.Staying:
                UpdateStaying();
                break;
            default:
                UpdateDisappear();
                if (DecideEffectDisappeared()) FinalizeEffect();
                break;
        }
    }

    void FinalizeEffect()
    {
        OnFinalizeCurrentFX();
        _isEffectOnGoing = false;
        UnregisterUpdate(UpdateMode.Update, UpdateFX);
    }
}

/// <summary>Changes the actor's rotation speed during a window.</summary>
[Toolkit]
public class MomentWindowCanRotateState : BaseMomentWindowEffectState
{
    [Authored] DSGetter<NumericAttributeDataSet> _turnSpeed = new();
    [Authored] AnimationCurve _curve = new();
    /// <summary>The factors for the base speed at the curve's values 0 and 1.</summary>
    [Authored] Vector2 _range;
    float _enteredValue;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Read on entry, before this state changes the speed. Each finalized effect restores this
        // value, not the one at the start of its window.
        _enteredValue = _turnSpeed.GetDataSet(Actor)!.Current;
    }

    protected override void UpdateStaying()
    {
        base.UpdateStaying();
        // The curve's value is clamped, so the factor stays within the range. With a range of 0.2
        // to 1, a curve value of 0.5 gives 0.6, and a base speed of 10 becomes 6.
        var share = Math.Clamp(_curve.Evaluate((float)ActiveWindow!.CalculateAndGetWindowPercentage()), 0, 1);
        _turnSpeed.Required.Current = _turnSpeed.Required.Base * float.Lerp(_range.X, _range.Y, share);
    }

    protected override void OnFinalizeCurrentFX()
    {
        base.OnFinalizeCurrentFX();
        _turnSpeed.Required.Current = _enteredValue;
    }
}

/// <summary>Starts particles at the beginning of a window. They end by themselves, or when the state exits.</summary>
[Toolkit]
public class MomentWindowParticleEffectState : BaseMomentWindowEffectState
{
    [Authored] ParticleSystem _particleSystem;

    protected override void OnBeginStartFX()
    {
        base.OnBeginStartFX();
        _particleSystem.Play();
    }

    /// <summary>
    /// Keeps the effect in its disappearing phase until the particles have run out. A window that
    /// starts before then does not call Play again.
    /// </summary>
    protected override bool DecideEffectDisappeared() => !_particleSystem.IsAnyPlaying;

    protected override void OnFinalizeCurrentFX()
    {
        base.OnFinalizeCurrentFX();
        // Matters mainly on exit, when particles may still be playing. After a normal end they
        // have already run out.
        _particleSystem.Stop();
    }
}
