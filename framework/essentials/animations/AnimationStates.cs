/*
 * Ties animation playback to the running time of actor states. Two of the states start animations
 * on a layer, listen for their end and tell each animation when they begin and stop maintaining
 * it: one handles a single animation and its layer weight, the other steps through a list. The
 * third plays nothing, but waits for a moment and then checks the actor out as finished. What a
 * state subscribes to on entry is released on exit at the latest, so an animation that outlives
 * the state no longer calls into it.
 */
namespace Norvane;

/// <summary>Plays an animation of the actor while the state runs, and can finish at its end.</summary>
[Toolkit]
public class State_PlayAnimation : MonoStateComponent, IAnimationMaintainer
{
    [Authored] int _layer;
    /// <summary>If true, the layer's weight follows the curve during the animation.</summary>
    [Authored] bool _animateWeightCurve;
    /// <summary>
    /// With neither a mask nor the weight curve in use, the state leaves the layer's weight alone
    /// on entry and on exit.
    /// </summary>
    [Authored] BodyMask? _layerMask;
    [Authored] AnimationCurve _weightCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored, Resolved] DSGetter<IAnimationDataSet> _animation = new();
    [Authored, Resolved] DSGetter<IAnimPlayerDataSet> _animPlayerData = new();
    [Authored] bool _finishOnEnd;

    AnimationLayer Layer => _animPlayerData.Required.AnimPlayer!.Layer(_layer);

    protected override void OnEnter()
    {
        base.OnEnter();
        var animation = _animation.Required;
        var player = _animPlayerData.Required.AnimPlayer!;
        if (_layerMask.IsAlive()) Layer.Mask = _layerMask;
        animation.PlayOnAnimPlayer(_layer, player, 1);
        animation.onEnd += OnEnd;
        // The curve takes precedence over the mask. With it the weight is set on each update, and
        // without it a masked layer gets full weight at once.
        if (_animateWeightCurve) RegisterUpdate(UpdateMode.Update, UpdateWeight);
        else if (_layerMask.IsAlive()) Layer.Weight = 1;
        // Call it last, because the first moment is raised here and may exit the state.
        animation.NotifyBeginningMaintainingAnimation(this);
    }

    // Reset the weight on exit, even if the animation has not ended.
    protected override void OnExit()
    {
        base.OnExit();
        _animation.Required.onEnd -= OnEnd;
        _animation.Required.NotifyEndingMaintainingAnimation();
        if (_animateWeightCurve || _layerMask.IsAlive()) Layer.Weight = 0;
    }

    /// <summary>
    /// With the default linear curve, a quarter of the way through the animation (0.25) gives a
    /// weight of 0.25.
    /// </summary>
    void UpdateWeight() => Layer.Weight = _weightCurve.Evaluate((float)_animation.Required.NormalizedTime);

    void OnEnd(IActor actor)
    {
        // If finishing exits the state at once, OnExit has already reset the weight, and the
        // IsRunning check below skips the rest. Layer 0 also returns there, so the curve keeps
        // driving its weight after the end while the state runs on.
        if (_finishOnEnd) FinishIfNot();
        if (_layer == 0 || !_animateWeightCurve || !IsRunning) return;
        // The update has to stop before the weight is set to 0, or the next one would write the
        // curve's value again.
        UnregisterUpdate(UpdateMode.Update, UpdateWeight);
        Layer.Weight = 0;
    }
}

/// <summary>Plays several animations in sequence.</summary>
[Toolkit]
public class PlayMultiAnimationState : MonoStateComponent, IAnimationMaintainer
{
    /// <summary>What happens after the last one.</summary>
    public enum ReachedEndHandling { Stay = 0, FinishState = 1, Loop = 2 }

    [Authored] int _layer;
    [Authored] List<DSGetter<IAnimationDataSet>> _animations = [];
    [Authored, Resolved] DSGetter<IAnimPlayerDataSet> _animPlayerData = new();
    [Authored] ReachedEndHandling _reachedEndHandling;
    /// <summary>If true, the index in the list is a variable, which other code can change.</summary>
    [Authored] bool _manualIndexIncrementation;
    [Authored] DSVarGetter<int> _currentIndex = new();
    int _trCurrentIndex;
    /// <summary>
    /// The animation that is subscribed to now, or null. It is stored because CurrentIndex may be
    /// changed by other code during playback and then no longer points to the entry that has to be
    /// released.
    /// </summary>
    IAnimationDataSet? _trackingAnimation;

    public int CurrentIndex
    {
        get => _manualIndexIncrementation ? _currentIndex.Value : _trCurrentIndex;
        set
        {
            if (_manualIndexIncrementation) _currentIndex.Value = value;
            else _trCurrentIndex = value;
        }
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        if (_manualIndexIncrementation) _currentIndex.Get(Actor);
        // PlayCurrent reads the entries through Required, so each one is fetched for the actor
        // beforehand.
        foreach (var animation in _animations) animation.GetDataSet(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        // This also overwrites the variable in manual mode, so an index chosen before entry is
        // lost.
        CurrentIndex = 0;
        PlayCurrent();
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopTracking();
    }

    /// <summary>
    /// CurrentIndex must lie within the list, which therefore needs at least one entry. The
    /// animation is stored and subscribed to before the notification, so that an exit caused by it
    /// can still release everything.
    /// </summary>
    void PlayCurrent()
    {
        var animation = _trackingAnimation = _animations[CurrentIndex].Required;
        animation.PlayOnAnimPlayer(_layer, _animPlayerData.Required.AnimPlayer!, 1);
        animation.onEnd += OnEnd;
        animation.NotifyBeginningMaintainingAnimation(this);
    }

    void StopTracking()
    {
        // Does nothing when the animation was already released, as on exit after the last one has
        // ended.
        if (_trackingAnimation is not { } animation) return;
        _trackingAnimation = null;
        animation.onEnd -= OnEnd;
        animation.NotifyEndingMaintainingAnimation();
    }

    void OnEnd(IActor actor)
    {
        StopTracking();
        // The index is read when the animation ends, so changing the variable does not interrupt
        // playback but decides what follows. With three animations, writing 0 during the last one
        // makes next 1, while an untouched 2 gives 3 and leads to the end handling.
        var next = CurrentIndex + 1;
        if (next >= _animations.Count)
        {
            if (_reachedEndHandling == ReachedEndHandling.FinishState) FinishIfNot();
            // Stay and FinishState both stop here, with the index still on the last entry and
            // nothing tracked.
            if (_reachedEndHandling != ReachedEndHandling.Loop) return;
            next = 0;
        }
        CurrentIndex = next;
        PlayCurrent();
    }
}

/// <summary>Finishes the actor at a certain moment of its animation.</summary>
[Toolkit]
public class State_MomentBasedActorFinisher : InitializedMonoStateComponent
{
    [Authored] string _momentID = "";
    [Authored] DSGetter<IAnimationMomentHolder> _momentHolder = new();
    [Authored] DSGetter<UsableActorDataSet> _usedMainData = new();
    /// <summary>
    /// True while OnMomentPassed is subscribed. The moment, the end of the actor's use and the
    /// state's exit all lead to Forget, and this flag lets only the first of them unsubscribe.
    /// </summary>
    bool _registeredToMoment;

    protected override void OnInitialize(ISOPool? pool) { }

    protected override void OnEnter()
    {
        base.OnEnter();
        // If the actor is cancelled or finished before the moment, the moment must not finish it
        // again.
        _usedMainData.GetDataSet(Actor)!.onActorCancelOrFinish += OnActorEnded;
        _momentHolder.GetDataSet(Actor)!.GetMoment(_momentID).onMomentPassed += OnMomentPassed;
        _registeredToMoment = true;
    }

    protected override void OnExit()
    {
        base.OnExit();
        _usedMainData.Required.onActorCancelOrFinish -= OnActorEnded;
        Forget();
    }

    void OnMomentPassed(AnimPlayMoment moment)
    {
        _usedMainData.Required.CheckoutFinished("MomentFinished");
        Forget();
    }

    void OnActorEnded(UsableActorEventArgs args) => Forget();

    void Forget()
    {
        if (!_registeredToMoment) return;
        _registeredToMoment = false;
        _momentHolder.Required.GetMoment(_momentID).onMomentPassed -= OnMomentPassed;
    }
}
