namespace Norvane;

/// <summary>An animation to play, and the status of its last playback.</summary>
public class AnimPlayerPlayData
{
    // The same animation is registered with a second key, so that it can cross-fade to itself.
    const string SwapKey = "SwapBased";

    [Authored] string _key = "";
    [Authored("transition")] ITransition? _animPlayerTransition;
    [Authored] float _speed = 1;
    /// <summary>If true, the curves below are applied while it plays.</summary>
    public bool UseCustomRootMotion;
    public bool HasRootMotionData;
    public CurveVector3? CustomRootT;
    public CurveQuaternion? CustomRootQ;

    readonly Timer _slowMoTimer = new();
    float _currentSlowMoMultiplier = 1;
    Vector2 _vector2Parameter;
    float _floatParameter;
    /// <summary>The state whose end is being waited for.</summary>
    AnimationState? _tracked;

    /// <summary>Raised for the animation's named events, after a call of <see cref="RegisterEvents"/>.</summary>
    public event Action<string>? onAnimPlayerEvent;
    public event Action<AnimPlayerPlayData>? onEnd;

    public string Key => _key;
    public ITransition? AnimPlayerTransition => _animPlayerTransition;
    public AnimationPlayer? LatestAnimPlayer { get; private set; }
    public AnimationState? PrimeState { get; private set; }
    public float LatestMultiplier { get; private set; } = 1;
    /// <summary>For code that slows the actor down. It does not affect the animation itself.</summary>
    public float SlowMoMultiplier => _currentSlowMoMultiplier;
    public Timer SlowMoTimer => _slowMoTimer;

    /// <summary>Sets the parameter of a blend with two dimensions.</summary>
    public Vector2 Vector2Parameter
    {
        get => _vector2Parameter;
        set => Mix(_vector2Parameter = value, "AnimPlayData is not MixerState<Vector2>!");
    }

    /// <summary>Sets the parameter of a blend with one dimension.</summary>
    public float FloatParameter { get => _floatParameter; set => Mix(_floatParameter = value, "AnimPlayData is not MixerState<Float>!"); }

    void Mix<T>(T parameter, string error)
    {
        if (PrimeState is MixerState<T> mixer) mixer.Parameter = parameter;
        else Log.Error(error);
    }

    public void PlayOnAnimPlayer(AnimationPlayer animPlayer) => PlayOnAnimPlayer(0, animPlayer, false, false);

    /// <summary>Plays it on a layer.</summary>
    /// <param name="swapBased">
    /// If true, <paramref name="isSwap"/> selects the first or second key. Alternate it to cross-fade the animation to itself.
    /// </param>
    /// <param name="normalizedStartTime">Ignored: the animation always starts at the beginning.</param>
    public void PlayOnAnimPlayer(int layer, AnimationPlayer animPlayer, bool swapBased, bool isSwap, float normalizedStartTime = 0)
    {
        if (_animPlayerTransition is not { } transition) return;
        StopTracking();
        var state = swapBased && isSwap
            ? animPlayer.Find(transition.Key + SwapKey) ?? CreateSwapState()
            : animPlayer.Find(transition.Key) ?? CreateNormalState();
        animPlayer.Play(state, transition.Fade, transition.FadeMode, layer);
        transition.Apply(state);
        state.Speed = _speed;

        (LatestAnimPlayer, PrimeState, _tracked) = (animPlayer, state, state);
        StaticUpdater.onUpdate += Update;
        state.OnEnd += OnEndAnimation;
    }

    public AnimationState CreateNormalState() => _animPlayerTransition!.CreateState();

    public AnimationState CreateSwapState()
    {
        var state = CreateNormalState();
        state.Key += SwapKey;
        return state;
    }

    /// <summary>Uses a state that other code is playing.</summary>
    public void SetPrimeState(AnimationState state) => PrimeState = state;

    public void Stop() => PrimeState?.Stop();

    /// <summary>Enables the named events for the last playback.</summary>
    public void RegisterEvents()
    {
        if (PrimeState is not null) PrimeState.OnEvent = OnAnimPlayerEvent;
    }

    public void ClearEvents()
    {
        if (PrimeState is null) return;
        PrimeState.OnEvent = null;
        PrimeState.Speed = 1;
    }

    public void InvokeAnimationEndEvent() => onEnd?.Invoke(this);
    public void OnAnimPlayerEvent(string name) => onAnimPlayerEvent?.Invoke(name);

    /// <summary>Changes the speed until it is played again.</summary>
    /// <param name="normalizeTime">Ignored.</param>
    public void SetSpeedMultiplier(float multiplier, bool normalizeTime = false)
    {
        LatestMultiplier = multiplier;
        if (PrimeState is not null) PrimeState.Speed = _speed * multiplier;
    }

    public void ApplySlowMo(float duration, float multiplier)
    {
        _slowMoTimer.Duration = duration;
        _slowMoTimer.Reset();
        _currentSlowMoMultiplier = Math.Clamp(multiplier, 0, 1);
    }

    /// <summary>Applies the root motion curves for the current time. Call it every frame while it plays.</summary>
    public void Update()
    {
        // If the player is destroyed, the animation never ends by itself.
        if (!LatestAnimPlayer.IsAlive()) StopTracking();
        if (!UseCustomRootMotion || PrimeState is not { } state) return;
        CustomRootT?.Evaluate(state.Time);
        CustomRootQ?.Evaluate(state.Time);
    }

    /// <summary>Returns an independent copy.</summary>
    public AnimPlayerPlayData CreateInstanceCopy()
    {
        var copy = new AnimPlayerPlayData { _key = _key, _animPlayerTransition = _animPlayerTransition, _speed = _speed };
        if (HasRootMotionData) (copy.CustomRootT, copy.CustomRootQ) = (CustomRootT?.Copy(), CustomRootQ?.Copy());
        return copy;
    }

    void StopTracking()
    {
        if (_tracked is not { } state) return;
        _tracked = null;
        StaticUpdater.onUpdate -= Update;
        state.OnEnd -= OnEndAnimation;
    }

    void OnEndAnimation()
    {
        // An earlier listener to the end may have started it again.
        if (_tracked is not { IsPlaying: false }) return;
        StopTracking();
        InvokeAnimationEndEvent();
    }
}

/// <summary>A movement in three dimensions, with one curve for each axis.</summary>
public class CurveVector3
{
    public AnimationCurve X = new(), Y = new(), Z = new();

    public Vector3 LastEvaluation { get; private set; }

    public Vector3 Evaluate(float time) => LastEvaluation = new(X.Evaluate(time), Y.Evaluate(time), Z.Evaluate(time));

    internal CurveVector3 Copy() => new() { X = new(X.Keys), Y = new(Y.Keys), Z = new(Z.Keys) };
}

/// <summary>A rotation, with one curve for each component of a quaternion.</summary>
public class CurveQuaternion
{
    public AnimationCurve X = new(), Y = new(), Z = new(), W = new();

    public Quaternion LastEvaluation { get; private set; }

    public Quaternion Evaluate(float time) => LastEvaluation = new(X.Evaluate(time), Y.Evaluate(time), Z.Evaluate(time), W.Evaluate(time));

    internal CurveQuaternion Copy() => new() { X = new(X.Keys), Y = new(Y.Keys), Z = new(Z.Keys), W = new(W.Keys) };
}
