namespace Engine;

/// <summary>
/// Plays clips by name on its object and all below it, one at a time. The first pose is seen at once; when a clip has ended
/// its last pose stays, and the values belong to code again.
/// </summary>
/// <remarks>
/// Disabled, or inactive through any parent, it is not playing: what ran is forgotten, and what is played meanwhile begins
/// when the object is seen again.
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

    /// <summary>The clip that begins whenever the component is enabled.</summary>
    public string PlayOnEnable { get => _playOnEnable; set => _playOnEnable = value; }
    public AnimationClock Clock { get => _clock; set => _clock = value; }
    public IReadOnlyCollection<string> ClipNames => _clips.Keys;

    /// <summary>True from the call of <see cref="Play"/> on until a clip that plays once has shown its last pose.</summary>
    public bool IsPlaying => current is { IsPlaying: true } && IsActiveAndEnabled;

    /// <summary>The clip that was played last, also when it has ended; empty after a stop.</summary>
    public string CurrentClip => current?.Key as string ?? "";

    /// <summary>Raised with the name of a clip that has come to its end.</summary>
    public event Action<string>? Ended;

    public bool Has(string clip) => _clips.ContainsKey(clip);

    /// <summary>Makes a clip known under a name, in place of another one if there is one.</summary>
    public void Add(string name, AnimationClip clip)
    {
        _clips[name] = clip;
        if (states.Remove(name, out var old) && old == current) current = null;
    }

    /// <summary>How a clip is played by this player: its speed, mode and place in time. Null if there is none of the name.</summary>
    public ClipState? StateOf(string clip)
    {
        if (states.TryGetValue(clip, out var state)) return state;
        if (!_clips.TryGetValue(clip, out var asset)) return null;
        return states[clip] = new ClipState(asset) { Key = clip };
    }

    /// <summary>Plays the clip from its beginning in place of what plays.</summary>
    public bool Play(string clip) => CrossFade(clip, 0);

    /// <summary>The same, passing over from the pose that is on screen.</summary>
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

    /// <summary>Leaves the object as it looks now.</summary>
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
        // However long the fade, a clip comes to its own last pose.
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
