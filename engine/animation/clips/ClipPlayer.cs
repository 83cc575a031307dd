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

    readonly Dictionary<string, ClipState> states = [];
    ClipPose? pose;
    ClipState? current;
    float fadeAge, fadeLength;

    /// <summary>The clip that starts whenever the component is enabled.</summary>
    public string PlayOnEnable { get => _playOnEnable; set => _playOnEnable = value; }
    public AnimationClock Clock { get => _clock; set => _clock = value; }
    public IReadOnlyCollection<string> ClipNames => _clips.Keys;

    /// <summary>True from the call of <see cref="Play"/> until a clip without looping has shown its last pose.</summary>
    public bool IsPlaying => current is { IsPlaying: true } && IsActiveAndEnabled;

    /// <summary>The clip that was played last, even if it has ended; empty after a stop.</summary>
    public string CurrentClip => current?.Key as string ?? "";

    /// <summary>Raised with the clip's name when a clip has ended.</summary>
    public event Action<string>? Ended;

    public bool Has(string clip) => _clips.ContainsKey(clip);

    /// <summary>Adds a clip under a name and replaces any existing one.</summary>
    public void Add(string name, AnimationClip clip)
    {
        _clips[name] = clip;
        if (states.Remove(name, out var old) && old == current) current = null;
    }

    /// <summary>Returns this player's state for a clip, with its speed, mode and time. Null if there is no clip of that name.</summary>
    public ClipState? StateOf(string clip)
    {
        if (states.TryGetValue(clip, out var state)) return state;
        if (!_clips.TryGetValue(clip, out var asset)) return null;
        return states[clip] = new ClipState(asset) { Key = clip };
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
        if (current != state) current?.Stop();
        current = state;
        state.Restart();
        (fadeAge, fadeLength) = (0, seconds);
        if (IsActiveAndEnabled && sceneObject.IsLive) Begin();
        return true;
    }

    /// <summary>Stops the clip and leaves the object as it is.</summary>
    public void Stop()
    {
        current?.Stop();
        current = null;
    }

    void Begin()
    {
        pose ??= new(sceneObject);
        pose.Prepare(current!.Clip);
        pose.Capture();
        Show();
    }

    internal void Update()
    {
        if (current is not { IsPlaying: true } state) return;
        var seconds = _clock.Delta(this);
        state.Advance(seconds);
        if (!state.IsNew) fadeAge += seconds;
        Show();
        state.Tell(sceneObject);
        if (state.IsPlaying || state != current || Ended is not { } listeners) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener, CurrentClip, this);
    }

    void Show()
    {
        // Even with a longer fade, a clip must reach its own last pose.
        var share = fadeLength <= 0 || current!.IsComplete ? 1 : Math.Min(1, fadeAge / fadeLength);
        pose!.Begin();
        pose.BeginLayer();
        current!.Sample(pose, 1);
        pose.EndLayer(share);
        pose.Write(returnsToRest: false);
    }

    protected internal override void WhenEnabled()
    {
        Running.Add(this);
        if (current is { IsPlaying: true }) Begin();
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
