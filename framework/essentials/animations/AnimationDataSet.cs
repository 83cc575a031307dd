/*
 * Plays an actor's animation on a layer of an AnimationPlayer and raises events at set places in
 * it. PlayOnAnimPlayer finds or creates a state, starts it and listens for its end. Separately,
 * NotifyBeginningMaintainingAnimation hooks AdvanceMoments to the frame update until the matching
 * ending call. Both paths meet in _playingState, from which AdvanceMoments reads the place in the
 * loop. When the state ends, OnStateEnded raises the remaining moments first and onEnd last. The
 * parameter classes add a blend value that survives from one playback to the next.
 */
namespace Norvane;

/// <summary>Marks an object that keeps an animation running, including its moments.</summary>
public interface IAnimationMaintainer;

/// <summary>An animation of an actor.</summary>
public interface IAnimationDataSet : IDataSet, ITarvosAnimationStateInfoHolder
{
    ITransition Transition { get; }
    bool IsPlaying { get; }
    /// <summary>
    /// Still gives the last state after the animation has ended; use IsPlaying to tell whether it
    /// runs.
    /// </summary>
    AnimationState? PlayingState { get; }
    AnimationPlayer? PlayingAnimPlayer { get; }
    int PlayingLayer { get; }
    /// <summary>
    /// Raised when the state ends, but not for a run that a new call of PlayOnAnimPlayer replaces.
    /// </summary>
    event Action<IActor> onEnd;
    /// <summary>With a factor of 0, there is no cross-fade.</summary>
    void PlayOnAnimPlayer(int layer, AnimationPlayer animPlayer, float transitionFactor);
    void NotifyBeginningMaintainingAnimation(IAnimationMaintainer maintainer);
    void NotifyEndingMaintainingAnimation();
    AnimationState CreateSwapState();
    AnimationState CreateNormalState();
    float SpeedMultiplier { get; set; }
}

/// <summary>
/// Lets code drive a blend when it knows only the type of the parameter and not the kind of
/// animation.
/// </summary>
public interface ITarvosParameterAnimation<TParam> : IBindableData
{
    TParam Parameter { get; set; }
}

/// <summary>Where a data set gets its transition from.</summary>
public enum TransitionSelectMode { OnData = 0, FromAsset = 1, Custom = 2 }

/// <summary>Base class for an animation of an actor: what it plays, how fast, and the moments at which events are raised.</summary>
public abstract class AnimationDataSet<TTransition, TTransitionAsset>
    : DataSet, IAnimationDataSet, IAnimationMomentHandler, IConfiguredUpdateObject
    where TTransition : class, ITransition, new() where TTransitionAsset : DataAsset, ITransition
{
    /// <summary>A state with a higher weight than this continues to fade out, and a second one is started.</summary>
    const float SeenFrom = 0.01f;

    /// <summary>If true, moments are checked while an object keeps the animation running.</summary>
    [Authored] bool _onHandleStartEventUpdate = true;
    [Authored] float _speedMultiplier = 1;
    [Authored] TransitionSelectMode _selectMode;
    [Authored] TTransitionAsset? _transitionAsset;
    [Authored] ReturnEventField<IAnimationDataSet, ITransition> _transitionSelectEvent = new();
    [Authored] TTransition _transition = new();
    [Authored] List<AnimPlayMoment> _momentSetups = [];
    [Authored] List<MomentWindow> _momentWindowSetups = [];
    [Authored] List<MomentWindowGroup> _momentWindowGroupSetup = [];
    readonly Dictionary<string, AnimPlayMoment> _momentDictionary = [];
    readonly Dictionary<string, MomentWindow> _momentWindowDict = [];
    readonly Dictionary<string, MomentWindowGroup> _momentWindowGroupDict = [];
    /// <summary>
    /// Null until the first playback, then the speed that the state had before any multiplier.
    /// </summary>
    float? _defaultSpeed;
    /// <summary>
    /// _registeredUpdate is true between the beginning and ending notifications, and guards against
    /// subscribing twice.
    /// </summary>
    bool _isPlaying, _registeredUpdate;
    AnimationState? _playingState;
    AnimationPlayer? _playingAnimPlayer;
    int _playingLayer;
    /// <summary>
    /// The place in the loop at the last check, from 0 to 1. A smaller place at the next check
    /// means that a new loop has begun.
    /// </summary>
    double _previousModTime;
    /// <summary>Incremented whenever the moments start to be checked.</summary>
    int _watches;

    public event Action<IActor>? onEnd;

    public virtual bool IsPlaying => _isPlaying;
    public virtual AnimationState? PlayingState => _playingState;
    public virtual AnimationPlayer? PlayingAnimPlayer => _playingAnimPlayer;
    public virtual int PlayingLayer => _playingLayer;
    public List<AnimPlayMoment> MomentSetups => _momentSetups;
    public List<MomentWindow> MomentWindowSetups => _momentWindowSetups;
    public List<MomentWindowGroup> MomentWindowGroupSetup => _momentWindowGroupSetup;
    public virtual Dictionary<string, AnimPlayMoment> MomentDictionary => _momentDictionary;
    public virtual Dictionary<string, MomentWindow> MomentWindowDict => _momentWindowDict;
    public virtual Dictionary<string, MomentWindowGroup> MomentWindowGroupDict => _momentWindowGroupDict;

    /// <summary>
    /// In Custom mode, every read raises the select event anew, so one playback can raise it more
    /// than once: PlayOnAnimPlayer reads it, and so does the creation of a state.
    /// </summary>
    public virtual ITransition Transition => _selectMode switch
    {
        TransitionSelectMode.Custom => _transitionSelectEvent.Raise(Actor, this)!,
        TransitionSelectMode.FromAsset => _transitionAsset!,
        _ => _transition,
    };

    public virtual double NormalizedTime => _playingState is { } state ? PlaceInRound(state) : 0;

    public virtual float SpeedMultiplier
    {
        get => _speedMultiplier;
        set
        {
            _speedMultiplier = value;
            // Before the first playback there is no state to change. The value is kept and takes
            // effect when PlayOnAnimPlayer applies the speed.
            if (_isPlaying) ApplySpeed();
        }
    }

    public virtual MomentWindowGroup GetWindowGroup(string id) => _momentWindowGroupDict[id];
    public virtual MomentWindow GetWindow(string id) => _momentWindowDict[id];
    public virtual AnimPlayMoment GetMoment(string id) => _momentDictionary[id];

    public virtual AnimationState CreateNormalState() => Transition.CreateState();

    public virtual AnimationState CreateSwapState()
    {
        var state = Transition.CreateState();
        // The suffix keeps this state apart from the normal one in the player, and
        // PlayOnAnimPlayer looks it up by the same "-2". Change both together.
        state.Key += "-2";
        return state;
    }

    public virtual void PlayOnAnimPlayer(int layer, AnimationPlayer animPlayer, float transitionFactor)
    {
        // The old state may go on fading out. If it kept this listener, its end would be taken for
        // the end of the new run, and playing the same state again would subscribe twice.
        if (_isPlaying) _playingState!.OnEnd -= OnStateEnded;
        var transition = Transition;
        var on = animPlayer.Layer(layer);
        var state = animPlayer.Find(transition.Key) ?? on.Add(CreateNormalState());
        // A state that is still visible cannot restart without a jump. If the first one has weight
        // 0.8, the second is played and the two cross-fade; at weight 0.005 the first is simply
        // used again.
        if (state.EffectiveWeight > SeenFrom) state = animPlayer.Find(transition.Key + "-2") ?? on.Add(CreateSwapState());
        animPlayer.Play(state, transition.Fade * transitionFactor, transition.FadeMode, layer);
        transition.Apply(state);

        (_playingState, _playingAnimPlayer, _playingLayer) = (state, animPlayer, layer);
        OnBeginPlayOnAnimPlayer(state);
        _isPlaying = true;
        state.OnEnd += OnStateEnded;
        // Must follow Apply, since the first call takes the state's current speed as its default.
        ApplySpeed();
    }

    public virtual void NotifyBeginningMaintainingAnimation(IAnimationMaintainer maintainer)
    {
        // A repeated call before the ending does nothing, so the moments that have passed are not
        // reset in the middle of a run.
        if (!_onHandleStartEventUpdate || _registeredUpdate) return;
        _registeredUpdate = true;
        _watches++;
        StaticUpdater.onUpdate += AdvanceMoments;
        foreach (var moment in _momentDictionary.Values) moment.ResetMoment();
        foreach (var window in _momentWindowDict.Values) window.Register(this);
        foreach (var group in _momentWindowGroupDict.Values) group.Register(this);
        // No place is below 0, so the first check cannot be mistaken for a new loop.
        _previousModTime = 0;
        // Raises moments at the very start without waiting a frame. It comes after the
        // subscription, so that a listener which ends the maintaining at once also removes the
        // update.
        AdvanceMoments();
    }

    /// <summary>
    /// Moments that have not been reached are not raised here; only the end of the state does that.
    /// </summary>
    public virtual void NotifyEndingMaintainingAnimation()
    {
        if (!_onHandleStartEventUpdate || !_registeredUpdate) return;
        _registeredUpdate = false;
        StaticUpdater.onUpdate -= AdvanceMoments;
        foreach (var window in _momentWindowDict.Values) window.Unregister();
        foreach (var group in _momentWindowGroupDict.Values) group.Unregister();
    }

    /// <summary>
    /// Needs an owning actor, because the actor runs the callbacks.
    /// </summary>
    public virtual void RegisterConfiguredUpdate(string tag, UpdateArgs args, Action callback) =>
        Actor!.RegisterConfiguredUpdate(tag, args, callback);
    public virtual void UnregisterConfiguredUpdate(string tag, Action callback) => Actor!.UnregisterConfiguredUpdate(tag, callback);

    protected virtual void OnBeginPlayOnAnimPlayer(AnimationState state) { }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        // Add throws on a repeated ID, so IDs must be unique among the moments. Windows and groups
        // have dictionaries of their own and may use the same IDs again.
        foreach (var moment in _momentSetups) _momentDictionary.Add(moment.MomentID, moment);
        foreach (var window in _momentWindowSetups) _momentWindowDict.Add(window.WindowID, window);
        foreach (var group in _momentWindowGroupSetup) _momentWindowGroupDict.Add(group.GroupID, group);
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IAnimationDataSet>(context);
        BindField<IAnimationMomentHolder>(context);
        BindField<IConfiguredUpdateObject>(context);
    }

    // Read the state's own speed once, before any factor has been applied.
    void ApplySpeed()
    {
        _defaultSpeed ??= _playingState!.Speed;
        // Computed from the stored default and not from the current speed, so that factors do not
        // pile up: with a default of 1.5, a multiplier of 2 gives 3, and going back to 1 gives
        // 1.5.
        _playingState!.Speed = _speedMultiplier * _defaultSpeed.Value;
    }

    void OnStateEnded()
    {
        // Raise all remaining moments before the end.
        if (_registeredUpdate) AdvanceMoments();
        // A listener to the last moment may have started it again.
        if (_playingState is { IsPlaying: true }) return;
        // Cleared before onEnd, so that a listener can play the animation again and its new run
        // stays marked as playing.
        _isPlaying = false;
        _playingState!.OnEnd -= OnStateEnded;
        onEnd?.Invoke(Actor!);
    }

    // Each moment is raised once per loop, even if a long frame skips it. The moments of a new loop follow in the next frame.
    void AdvanceMoments()
    {
        // While the speed is 0 nothing is checked, and the previous place is kept for when it
        // continues.
        if (_playingState is not { Speed: not 0 } state) return;
        // The watch number is remembered because a restart from a listener has already reset the
        // moments and the previous place. Carrying on would overwrite them with values of the old
        // run.
        var (place, watch) = (PlaceInRound(state), _watches);
        // Going from 0.9 to 0.1 is a new loop: a moment at 0.95 is still raised now, then all are
        // reset. One at 0.05 follows at the next check, say at 0.15.
        var isNewRound = place < _previousModTime;
        foreach (var moment in _momentDictionary.Values)
        {
            if (moment.Moment <= (isNewRound ? 1 : place)) moment.InvokeMomentIfNotPassed();
            // A listener has stopped the animation and started it again.
            if (watch != _watches) return;
        }
        if (isNewRound)
            foreach (var moment in _momentDictionary.Values) moment.ResetMoment();
        _previousModTime = place;
    }

    /// <summary>
    /// A looping state at 2.25 is at 0.25 of its third round. One that does not loop stays at 1
    /// after its end, so moments at 1 are still reached.
    /// </summary>
    static double PlaceInRound(AnimationState state) =>
        state.IsLooping ? state.NormalizedTime - Math.Floor(state.NormalizedTime) : Math.Clamp(state.NormalizedTime, 0, 1);
}

/// <summary>Base class for an animation with a blend parameter, which is set every frame during movement.</summary>
public abstract class ParameterAnimationDataSet<TTransition, TParam, TTransitionAsset>
    : AnimationDataSet<TTransition, TTransitionAsset>, ITarvosParameterAnimation<TParam>
    where TTransition : class, ITransition, new() where TTransitionAsset : DataAsset, ITransition
{
    [Authored] TParam _parameter = default!;
    /// <summary>
    /// Null before the first playback, and also if the state played is not a mixer for this type of
    /// parameter.
    /// </summary>
    MixerState<TParam>? _playingMixerState;

    /// <summary>Arguments: actor, old value, new value.</summary>
    public event Action<IActor?, TParam, TParam>? onParameterChanged;

    /// <summary>
    /// The value is stored in every case. Without a mixer, or if EvaluateParameterChange returns
    /// false, the event is not raised and the running animation keeps its blend; the next playback
    /// starts with the stored value.
    /// </summary>
    public virtual TParam Parameter
    {
        get => _parameter;
        set
        {
            var old = _parameter;
            var applies = EvaluateParameterChange(old, value);
            _parameter = value;
            if (!applies || _playingMixerState is null) return;
            _playingMixerState.Parameter = value;
            onParameterChanged?.Invoke(Actor, old, value);
        }
    }

    public virtual MixerState<TParam>? PlayingMixerState => _playingMixerState;

    /// <summary>
    /// As it returns true here, setting an equal value also raises the event. Override it to filter
    /// changes.
    /// </summary>
    protected virtual bool EvaluateParameterChange(TParam old, TParam value) => true;

    protected override void OnBeginPlayOnAnimPlayer(AnimationState state)
    {
        base.OnBeginPlayOnAnimPlayer(state);
        // Replaced at every playback, so later changes go to the new state, while one that is
        // fading out keeps its last blend.
        _playingMixerState = state as MixerState<TParam>;
        // Set directly on the mixer, so starting a playback does not raise onParameterChanged.
        if (_playingMixerState is not null) _playingMixerState.Parameter = _parameter;
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<ITarvosParameterAnimation<TParam>>(context);
    }
}

public class ClipAnimationDataSet : AnimationDataSet<ClipTransition, ClipTransitionAsset>;

[Toolkit]
public class LinearAnimationDataSet : ParameterAnimationDataSet<LineMixTransition, float, LineMixTransitionAsset>;

public class Mixer2DAnimationDataSet : ParameterAnimationDataSet<PlaneMixTransition, Vector2, PlaneMixTransitionAsset>;

public class ClipAnimationListManifest : TemplateDataListManifest<ClipAnimationDataSet>;

[Toolkit]
public class LinearAnimationListManifest : TemplateDataListManifest<LinearAnimationDataSet>;

[Toolkit]
public class Mixer2DAnimationListManifest : TemplateDataListManifest<Mixer2DAnimationDataSet>;

/// <summary>For actors with one animation.</summary>
public class ClipAnimationManifest : TemplateSingleDataManifest<ClipAnimationDataSet>;
