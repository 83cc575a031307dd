namespace Engine;

/// <summary>
/// Plays clips by name on its object and the objects below it, one at a time. The first pose is visible immediately. When a clip has ended,
/// its last pose stays, and code can change the values again.
/// </summary>
/// <remarks>
/// If it is disabled or becomes inactive, the current clip is dropped. A clip that is played in the meantime starts when the object becomes
/// active again.
/// </remarks>
public sealed class ClipPlayer : Component, IChecked
{
    internal static readonly Roll<ClipPlayer> Running = new();

    [Authored] Dictionary<string, AnimationClip> _clips = [];
    [Authored] string _playOnEnable = "";
    [Authored] AnimationClock _clock;

    readonly Dictionary<string, ClipState> _states = [];
    ClipPose? _pose;
    ClipState? _current;
    float _fadeAge, _fadeLength;

    /// <summary>The clip that starts whenever the component is enabled.</summary>
    public string PlayOnEnable { get => _playOnEnable; set => _playOnEnable = value; }
    public AnimationClock Clock { get => _clock; set => _clock = value; }
    public IReadOnlyCollection<string> ClipNames => _clips.Keys;

    /// <summary>True from the call of <see cref="Play"/> until a clip without looping has shown its last pose.</summary>
    public bool IsPlaying => _current is { IsPlaying: true } && IsActiveAndEnabled;

    /// <summary>The clip that was played last, even if it has ended; empty after a stop.</summary>
    public string CurrentClip => _current?.Key as string ?? "";

    /// <summary>Raised with the clip's name when a clip has ended.</summary>
    public event Action<string>? Ended;

    public bool Has(string clip) => _clips.ContainsKey(clip);

    /// <summary>Adds a clip under a name and replaces any existing one.</summary>
    public void Add(string name, AnimationClip clip)
    {
        _clips[name] = clip;
        if (_states.Remove(name, out var old) && old == _current) _current = null;
    }

    /// <summary>Returns this player's state for a clip, with its speed, mode and time. Null if there is no clip of that name.</summary>
    public ClipState? StateOf(string clip)
    {
        if (_states.TryGetValue(clip, out var state)) return state;
        if (!_clips.TryGetValue(clip, out var asset)) return null;
        return _states[clip] = new ClipState(asset) { Key = clip };
    }

    /// <summary>Plays the clip from the start and replaces the current one.</summary>
    public bool Play(string clip) => CrossFade(clip, 0);

    /// <summary>Like <see cref="Play"/>, but fades over from the current pose.</summary>
    public bool CrossFade(string clip, float seconds)
    {
        if (StateOf(clip) is not { } state)
        {
            Log.Error($"{name} has no clip {clip}.", this);
            return false;
        }
        if (_current != state) _current?.Stop();
        _current = state;
        state.Restart();
        (_fadeAge, _fadeLength) = (0, seconds);
        if (IsActiveAndEnabled && sceneObject.IsLive) Begin();
        return true;
    }

    /// <summary>Stops the clip and leaves the object as it is.</summary>
    public void Stop()
    {
        _current?.Stop();
        _current = null;
    }

    void Begin()
    {
        _pose ??= new(sceneObject);
        _pose.Prepare(_current!.Clip);
        _pose.Capture();
        Show();
    }

    internal void Update()
    {
        if (_current is not { IsPlaying: true } state) return;
        var seconds = _clock.Delta(this);
        state.Advance(seconds);
        if (!state.IsNew) _fadeAge += seconds;
        Show();
        state.Tell(sceneObject);
        if (state.IsPlaying || state != _current || Ended is not { } listeners) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener, CurrentClip, this);
    }

    void Show()
    {
        // Even with a longer fade, a clip must reach its own last pose.
        var share = _fadeLength <= 0 || _current!.IsComplete ? 1 : Math.Min(1, _fadeAge / _fadeLength);
        _pose!.Begin();
        _pose.BeginLayer();
        _current!.Sample(_pose, 1);
        _pose.EndLayer(share);
        _pose.Write(returnsToRest: false);
    }

    protected internal override void WhenEnabled()
    {
        Running.Add(this);
        if (_current is { IsPlaying: true }) Begin();
        else if (_playOnEnable.Length > 0) Play(_playOnEnable);
    }

    protected internal override void WhenDisabled()
    {
        Running.Remove(this);
        Stop();
    }

    IEnumerable<string> IChecked.Faults()
    {
        if (_playOnEnable.Length > 0 && !Has(_playOnEnable)) yield return $"There is no clip {_playOnEnable} to play.";
        foreach (var clip in _clips.Values)
            foreach (var fault in clip.FaultsOn(sceneObject)) yield return fault;
    }
}
