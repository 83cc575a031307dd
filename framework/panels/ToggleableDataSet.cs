/*
 * Runs a panel's transitions from clip progress. Starting a transition plays its clip and
 * registers an update listener, which passes the clip's normalized time to UpdateVisibility until
 * the end value is reached and the transition is completed through a Checkout method; without a
 * playable clip it completes at once. The opened and closed views then set the final visibility
 * and may play a clip of their own. EndUpdates is the shared cleanup before each transition, on
 * stop and on removal, so that nothing left from an earlier phase acts on a later one.
 */
namespace Norvane;

/// <summary>
/// Panel data that opens and closes with animation clips. Its visibility follows the clip from 0 to 1 and can fade the whole panel. The
/// panel accepts input only while fully open.
/// </summary>
public class ToggleableDataSet : DS_ToggleableBaseImplementation
{
    [Authored] EventField _openIfNot = new();
    [Authored] EventField _closeIfNot = new();
    [Authored] bool _useTransientAnimPlayer;
    [Authored] AnimationPlayer? _transientAnimPlayer;
    /// <summary>The cross-fade between clips, as a fraction of the clip's length.</summary>
    [Authored] float _animationFadeDuration = 0.25f;
    /// <summary>Whether the canvas group fades with the visibility.</summary>
    [Authored] bool _updateCanvasVisibility;
    [Authored] float _openingSpeed = 1;
    [Authored] float _closingSpeed = 1;
    [Authored] AnimationClip? _openingClip;
    [Authored] AnimationClip? _closingClip;
    [Authored] AnimationClip? _openedClip;
    [Authored] AnimationClip? _closedClip;
    readonly UpdateListener _openingUpdate = new(), _closingUpdate = new();
    AnimationState? _openingState, _closingState, _openedState, _closedState;
    Routine? _animationEndFrameDelay;
    bool _handlesCanvasGroup;
    float _visibility;

    public ToggleableDataSet()
    {
        _openingUpdate.onInvoked += () => UpdateVisibility((float)_openingState!.NormalizedTime);
        // The closing clip also runs from 0 to 1, so its time is inverted: a quarter into the clip
        // the visibility is 0.75.
        _closingUpdate.onInvoked += () => UpdateVisibility(1 - (float)_closingState!.NormalizedTime);
    }

    /// <summary>Raised during a transition, after each change of the visibility.</summary>
    public event Action<ToggleableDataSet>? whileOpening;
    public event Action<ToggleableDataSet>? whileClosing;

    /// <summary>
    /// Looked up on each access. With the flag set, the actor's own player is not a fallback, so an
    /// empty transient player gives null and transitions finish without animation.
    /// </summary>
    public AnimationPlayer? UsedAnimPlayer =>
        _useTransientAnimPlayer ? _transientAnimPlayer : Actor?.TryGetDataSet<IAnimPlayerDataSet>()?.AnimPlayer;
    public AnimationClip? OpeningClip => _openingClip;
    public AnimationClip? ClosingClip => _closingClip;
    public float OpeningSpeed => _openingSpeed;
    public float ClosingSpeed => _closingSpeed;
    /// <summary>
    /// The setter only stores the value: it does not clamp, fade the canvas group, raise events or
    /// complete a transition as UpdateVisibility does.
    /// </summary>
    public float Visibility { get => _visibility; set => _visibility = value; }
    public bool UpdatesCanvasGroup => _handlesCanvasGroup && _updateCanvasVisibility;
    public override bool IsAnimated => base.IsAnimated || _openedClip.IsAlive() || _closedClip.IsAlive();

    protected override void OnInitializeInstanceData(IDataSetContext context)
    {
        base.OnInitializeInstanceData(context);
        _handlesCanvasGroup = CanvasGroup.IsAlive();
        _openIfNot.Register(Actor, OpenIfNot);
        _closeIfNot.Register(Actor, CloseIfNot);
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        _openIfNot.Unregister(context as IActor, OpenIfNot);
        _closeIfNot.Unregister(context as IActor, CloseIfNot);
        // The listeners and the delayed switch-off run on the static updater rather than on the
        // actor, so they are ended here explicitly.
        EndUpdates();
    }

    /// <summary>Sets the progress of the current transition, and completes it when the end is reached.</summary>
    public void UpdateVisibility(float visibility)
    {
        // Outside a transition the value is ignored, so an animation that keeps reporting cannot
        // alter a settled panel.
        if (!IsOpening && !IsClosing) return;
        _visibility = Math.Clamp(visibility, 0, 1);
        if (UpdatesCanvasGroup) CanvasGroup!.Alpha = _visibility;
        if (IsOpening)
        {
            whileOpening?.Invoke(this);
            if (_visibility >= 1)
            {
                // Unregister before finishing: code run by the completion may start another
                // transition, and unregistering afterwards could remove the listener it has just
                // registered.
                _openingUpdate.UnregisterTry();
                CheckoutOpeningFinished();
            }
        }
        if (IsClosing)
        {
            whileClosing?.Invoke(this);
            // A closing clip that overshoots to 1.02 gives -0.02, which was clamped to 0 and so
            // completes the closing.
            if (_visibility <= 0)
            {
                _closingUpdate.UnregisterTry();
                CheckoutClosingFinished();
            }
        }
    }

    /// <summary>
    /// Also cancels a pending switch-off; without this, a panel reopened within two frames of its
    /// closed clip's end would lose its player during the opening.
    /// </summary>
    protected override void OnBeforeChangingStatusToOpening() => EndUpdates();

    protected override void ExecuteAnimatedOpening()
    {
        _openingState = Play(_openingClip, _openingSpeed);
        if (_openingState is null) CheckoutOpeningFinished();
        else _openingUpdate.RegisterTry(StaticUpdater.Instance);
    }

    protected override void OnBeforeChangingStatusToClosing()
    {
        // Cleared as closing starts; only Show(1), in the opened view, sets it again.
        if (UpdatesCanvasGroup) CanvasGroup!.BlocksInput = false;
        EndUpdates();
    }

    protected override void ExecuteAnimatedClosing()
    {
        _closingState = Play(_closingClip, _closingSpeed);
        if (_closingState is null) CheckoutClosingFinished();
        else _closingUpdate.RegisterTry(StaticUpdater.Instance);
    }

    protected override void OnExecuteOpenedView()
    {
        Show(1);
        _openedState = Play(_openedClip);
    }

    /// <summary>
    /// After closing, the player is switched off at once if no closed clip plays, after the clip's
    /// end if it plays once, and not at all while it loops.
    /// </summary>
    protected override void OnExecuteClosedView()
    {
        Show(0);
        _closedState = Play(_closedClip);
        if (_closedState is null) SwitchPlayer(false);
        else if (!_closedState.IsLooping) _closedState.OnEnd = EndAnimation;
    }

    protected override void OnExecuteToggleableStopView() => EndUpdates();

    void Show(float visibility)
    {
        _visibility = visibility;
        if (!UpdatesCanvasGroup) return;
        CanvasGroup!.Alpha = visibility;
        CanvasGroup.BlocksInput = visibility > 0;
    }

    AnimationState? Play(AnimationClip? clip, float speed = 1)
    {
        if (!clip.IsAlive() || UsedAnimPlayer is not { } player) return null;
        // The player may still be switched off from the last closing, so turn it on before
        // playing.
        SwitchPlayer(true);
        var state = player.Play(clip, _animationFadeDuration, FadeMode.ShareOfLength);
        state.Speed = speed;
        return state;
    }

    void SwitchPlayer(bool isOn)
    {
        // The delayed call can come after the player was destroyed, so check that it is alive.
        if (UsedAnimPlayer is not { } player || !player.IsAlive()) return;
        player.Animator.enabled = isOn;
        player.enabled = isOn;
    }

    // Waits two frames, so that the last pose is still applied.
    void EndAnimation()
    {
        // Must precede the assignment below, since it clears the routine field; it also detaches
        // the end callback so that it does not fire again.
        EndUpdates();
        _animationEndFrameDelay = StaticUpdater.StartStaticRoutine(SwitchOffLater());

        IEnumerator SwitchOffLater()
        {
            yield return Wait.Frame;
            yield return Wait.Frame;
            SwitchPlayer(false);
        }
    }

    void EndUpdates()
    {
        _openingUpdate.UnregisterTry();
        _closingUpdate.UnregisterTry();
        // An interrupted clip would otherwise call EndAnimation later and switch the player off
        // during the next transition.
        if (_openedState is not null) _openedState.OnEnd = null;
        if (_closedState is not null) _closedState.OnEnd = null;
        _openedState = _closedState = null;
        StaticUpdater.StopStaticRoutine(_animationEndFrameDelay);
        _animationEndFrameDelay = null;
    }
}

/// <summary>Installs toggleable data on an actor that is not a panel itself.</summary>
[Toolkit]
public class TarvosToggleableManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<ToggleableDataSet> _data = new();

    public override void OnInstallManifestData(IActor? actor) => _data.InstallField(actor);
}

/// <summary>The argument of panel events: the sending actor and the panel's data.</summary>
public record struct ToggleArgs(IActor Sender, ToggleableDataSet DataSet);

/// <summary>The events through which an actor reports its panel's status and receives open and close commands.</summary>
[Toolkit]
public class ToggleableEventDataSet : DataSet
{
    [Authored] EventField<ToggleArgs> _onClosed = new();
    [Authored] EventField<ToggleArgs> _onBeginClosing = new();
    [Authored] EventField<ToggleArgs> _onOpened = new();
    [Authored] EventField<ToggleArgs> _onBeginOpening = new();
    [Authored] EventField<ToggleArgs> _whileClosing = new();
    [Authored] EventField<ToggleArgs> _whileOpening = new();
    [Authored] EventField<ToggleArgs> _onStatusChanged = new();
    [Authored] EventField _openIfNot = new();
    [Authored] EventField _closeIfNot = new();

    public EventField<ToggleArgs> OnClosed => _onClosed;
    public EventField<ToggleArgs> OnBeginClosing => _onBeginClosing;
    public EventField<ToggleArgs> OnOpened => _onOpened;
    public EventField<ToggleArgs> OnBeginOpening => _onBeginOpening;
    public EventField<ToggleArgs> WhileClosing => _whileClosing;
    public EventField<ToggleArgs> WhileOpening => _whileOpening;
    public EventField<ToggleArgs> OnStatusChanged => _onStatusChanged;
    public EventField OpenIfNot => _openIfNot;
    public EventField CloseIfNot => _closeIfNot;
}

/// <summary>Drives a panel's visibility from one of its actor's animations.</summary>
[Toolkit]
public class TarvosUpdateToggleableVisibilityByAnimation : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IAnimationDataSet> _animation = new();
    [Authored, Resolved] DSGetter<ToggleableDataSet> _data = new();
    [Authored] bool _inverse;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, UpdateVisibility);
    }

    void UpdateVisibility()
    {
        var share = (float)_animation.Required.NormalizedTime;
        // UpdateVisibility completes an opening at 1 and a closing at 0, so the animation has to
        // reach that end; inverted, a share of 0.3 gives 0.7.
        _data.Required.UpdateVisibility(_inverse ? 1 - share : share);
    }
}
