namespace Engine;

/// <summary>Something that a timeline starts at a given time.</summary>
public sealed class TimelineCue
{
    /// <summary>In seconds from the timeline's start.</summary>
    [Authored] public float At;
    /// <summary>Played by the cue, and stopped if the timeline is stopped early. The timeline never changes its volume.</summary>
    [Authored] public AudioSource? Sound;
    [Authored] public EngineEvent Signal = new();

    internal float End => At + (Sound.IsAlive() ? (Sound.Clip?.Length ?? 0) / Math.Max(0.01f, Sound.Pitch) : 0);
}

/// <summary>
/// Plays a sequence that is authored in content: a clip that animates the objects below this one, along with tracks, sounds and signals. It
/// ends with the last of them, and the final values stay.
/// </summary>
/// <remarks>If it is disabled or becomes inactive, the run is dropped without raising any event.</remarks>
public sealed class TimelineDirector : Component, IChecked
{
    internal static readonly Roll<TimelineDirector> Running = new();

    [Authored] AnimationClip? _clip;
    [Authored] List<TimelineCue> _cues = [];
    [Authored] List<TimelineTrack> _tracks = [];
    [Authored] bool _playOnEnable;

    ClipPose? _pose;
    ClipState? _state;
    float _time;
    int _startedIn;

    /// <summary>Raised once per run, when it ends or at <see cref="Stop"/>.</summary>
    public event Action<TimelineDirector>? Stopped;

    /// <summary>The clip that animates the objects below this one. A new clip is used from the next run on.</summary>
    public AnimationClip? Clip
    {
        get => _clip;
        set => (_clip, _state) = (value, null);
    }

    public List<TimelineCue> Cues => _cues;
    public List<TimelineTrack> Tracks => _tracks;
    public bool PlayOnEnable { get => _playOnEnable; set => _playOnEnable = value; }
    public bool IsPlaying { get; private set; }
    public float Time => _time;

    public float Duration
    {
        get
        {
            var end = _clip.IsAlive() ? _clip.Length : 0;
            foreach (var cue in _cues) end = Math.Max(end, cue.End);
            foreach (var track in _tracks) end = Math.Max(end, track.End);
            return end;
        }
    }

    /// <summary>Binds the animation track at that index.</summary>
    public void Bind(int track, Animator animator) => ((AnimationTrack)_tracks[track]).Animator = animator;

    /// <summary>Binds all camera-rig tracks.</summary>
    public void Bind(CameraRig rig)
    {
        foreach (var track in _tracks) (track as CameraRigTrack)?.Rig = rig;
    }

    /// <summary>Plays from the start. Does nothing while its object is inactive.</summary>
    public void Play()
    {
        if (!IsActiveAndEnabled || !sceneObject.IsLive) return;
        Silence();
        (IsPlaying, _time, _startedIn) = (true, 0, Clock.Frame);
        Running.Add(this);
        if (_clip.IsAlive())
        {
            _state ??= new(_clip);
            _state.Restart();
            _pose ??= new(sceneObject);
            _pose.Prepare(_clip);
            _pose.Capture();
            Show();
        }
        foreach (var track in _tracks) track.Show(0);
        BeginCues(float.NegativeInfinity);
    }

    public void Stop()
    {
        if (!IsPlaying) return;
        Silence();
        End();
    }

    internal void Update()
    {
        if (!IsPlaying || _startedIn == Clock.Frame) return;
        var before = _time;
        var step = Clock.IsSuspended && GoesOnInPause.Covers(this) ? Clock.RealDelta : Clock.Delta;
        _time += step;
        if (_state is not null)
        {
            _state.Advance(step);
            Show();
            _state.Tell(sceneObject);
        }
        for (var i = 0; i < _tracks.Count && IsPlaying; i++) _tracks[i].Show(_time);
        BeginCues(before);
        if (IsPlaying && _time >= Duration) End();
    }

    protected internal override void WhenEnabled()
    {
        if (_playOnEnable) Play();
    }

    protected internal override void WhenDisabled() => Halt();

    // A signal may stop or restart the timeline.
    void BeginCues(float after)
    {
        var play = _startedIn;
        foreach (var cue in _cues)
        {
            if (!IsPlaying || _startedIn != play) return;
            if (cue.At <= after || cue.At > _time) continue;
            if (cue.Sound.IsAlive()) cue.Sound.Play();
            cue.Signal.Invoke();
        }
    }

    void Halt()
    {
        IsPlaying = false;
        Running.Remove(this);
        foreach (var track in _tracks) track.Release();
    }

    void End()
    {
        Halt();
        if (Stopped is not { } listeners) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener, this, this);
    }

    void Silence()
    {
        foreach (var cue in _cues)
            if (cue.Sound.IsAlive()) cue.Sound.Stop();
    }

    void Show()
    {
        _pose!.Begin();
        _pose.BeginLayer();
        _state!.Sample(_pose, 1);
        _pose.EndLayer(1);
        _pose.Write(returnsToRest: false);
    }

    IEnumerable<string> IChecked.Faults() => _clip.IsAlive() ? _clip.FaultsOn(sceneObject) : [];
}
