/*
 * Tick runs each frame and moves the ability through its stages: an optional start clip, the main
 * clip, which may loop for a set time, and an optional end clip. During the main stage it also
 * enters and exits the windows' states by the clip's normalized time. After the last stage the
 * actor is stopped, unless that is switched off. The current animation state is null outside a
 * run, which is how Tick and the window loop notice that the ability has ended.
 */
namespace Blastrix;

/// <summary>
/// Plays an ability's start, main and end animations on its user and then ends the ability. States can run during parts of the main
/// animation.
/// </summary>
public class State_AbilityAnimationHandler : MonoStateComponent, IInitializedSubState
{
    public enum AbilityStage { Start = 0, Main = 1, End = 2 }

    /// <summary>
    /// In seconds: the end stage counts as done this long before its clip runs out.
    /// </summary>
    const float EndMargin = 0.05f;

    [Authored] ClipTransition? _startTransition;
    [Authored] ClipTransition _clipTransition = new();
    [Authored] ClipTransition? _endTransition;
    public AnimationWindow[] Windows = [];
    [Authored] bool _dontFinishOnAnimationEnd;
    [Authored] bool _loopMainAnimation;
    [Authored] float _loopDuration;

    /// <summary>
    /// States already entered in this run. Each is entered at most once, even if the main clip
    /// loops.
    /// </summary>
    readonly HashSet<MonoStateComponent> _firedStates = [];
    AnimationPlayer _player = null!;
    AnimationState? _currentState;
    AbilityStage _currentAbilityStage;
    float _currentLoopTimer;

    public bool IsInitialized { get; private set; }

    public void Initialize(ISOPool? pool)
    {
        if (IsInitialized) return;
        IsInitialized = true;
        foreach (var window in Windows) window.State?.TryInitializeIfInitializedSubState(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _firedStates.Clear();
        _currentLoopTimer = 0;
        if (this.Owner().sceneObject.GetComponentInChildren<AnimationPlayer>() is not { } found)
        {
            // Without a player no clip could ever end the ability, so stop it now.
            Actor.StopIfNot();
            return;
        }
        _player = found;
        PlayStage(HasClip(_startTransition) ? AbilityStage.Start : AbilityStage.Main);
        RegisterUpdate(UpdateMode.Update, Tick);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Detach the handler, or the animation state could still call Rewind after this state has
        // exited.
        _currentState?.OnEnd = null;
        _currentState = null;
        // Windows are not processed after the main stage, so a state that is still running then
        // lasts until this point.
        foreach (var window in Windows)
            if (window.State is { IsRunning: true } state) state.CheckoutExit();
    }

    static bool HasClip([NotNullWhen(true)] ClipTransition? transition) => transition?.Clip is not null;

    void PlayStage(AbilityStage stage)
    {
        if (!IsRunning) return;
        _currentAbilityStage = stage;
        var state = _currentState = _player.Play(stage switch
        {
            AbilityStage.Start => _startTransition!,
            AbilityStage.End => _endTransition!,
            _ => _clipTransition,
        });
        if (stage == AbilityStage.Main && _loopMainAnimation) state.OnEnd = Rewind;
    }

    void Rewind() => _currentState?.Time = 0;

    void Tick()
    {
        if (_currentState is null) return;
        CheckStageProgression(_currentState);
        if (_currentAbilityStage == AbilityStage.Main) ProcessWindows();
    }

    /// <summary>
    /// Stages change early by a fade, so that the clips overlap. If the main clip fades in over 0.2
    /// seconds, it starts when the start clip has 0.2 seconds left.
    /// </summary>
    void CheckStageProgression(AnimationState state)
    {
        switch (_currentAbilityStage)
        {
            case AbilityStage.Start when EndsWithin(_clipTransition.Fade):
                PlayStage(AbilityStage.Main);
                break;
            case AbilityStage.Main when _loopMainAnimation:
                // Adds up frame time, because rewinding resets the clip's own time. The loop is
                // left when the duration is reached, even in the middle of a pass.
                if ((_currentLoopTimer += Clock.Delta) < _loopDuration) break;
                state.OnEnd = null;
                LeaveMain();
                break;
            case AbilityStage.Main when EndsWithin((HasClip(_endTransition) ? _endTransition : _clipTransition).Fade):
                LeaveMain();
                break;
            case AbilityStage.End when EndsWithin(EndMargin):
                Finish();
                break;
        }

        // The second test catches a clip that has stopped playing, which might never come close to
        // its end.
        bool EndsWithin(float seconds) => state.Length - state.Time <= seconds || !state.IsPlaying;
    }

    void LeaveMain()
    {
        if (HasClip(_endTransition)) PlayStage(AbilityStage.End);
        else Finish();
    }

    void Finish()
    {
        // With the flag set, the ability runs on until something else stops it.
        if (!_dontFinishOnAnimationEnd) Actor.StopIfNot();
    }

    void ProcessWindows()
    {
        foreach (var window in Windows)
        {
            // A window's state may have ended the ability.
            if (_currentState is null) return;
            if (window.State is not { } state) continue;
            // When looping, only the fraction counts: 1.3 becomes 0.3.
            var time = _loopMainAnimation ? _currentState.NormalizedTime % 1 : _currentState.NormalizedTime;
            // Add comes last, so a state is marked only when it is really entered. If one frame
            // jumps over a whole window, say from 0.39 to 0.45 past 0.4 to 0.42, the state still
            // enters and exits on the next tick.
            if (time >= window.NormalizedTimeRange.X && !state.IsRunning && _firedStates.Add(state)) state.CheckoutEnter(Actor);
            else if (time >= window.NormalizedTimeRange.Y && state.IsRunning) state.CheckoutExit();
        }
    }
}

/// <summary>A state that runs during a part of an ability's main animation.</summary>
public class AnimationWindow
{
    /// <summary>
    /// X is the start and Y the end, as fractions of the main clip: 0.25 to 0.5 of a 2-second clip
    /// is from 0.5 to 1 second.
    /// </summary>
    public Vector2 NormalizedTimeRange;
    public MonoStateComponent? State;
}
