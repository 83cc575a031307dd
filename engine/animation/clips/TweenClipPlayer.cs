namespace Engine;

/// <summary>Plays one authored clip on its object and those below it, and calls back when that play ends.</summary>
/// <remarks>Disabling the player stops it. A play that is requested while it is disabled begins when it is enabled.</remarks>
public sealed class TweenClipPlayer : Component, IChecked
{
    internal static readonly Roll<TweenClipPlayer> Running = new();

    [Authored] AnimationClip _clip = null!;
    /// <summary>The object that the clip's paths start from, if not the player's own.</summary>
    [Authored] SceneObject? _root;
    [Authored] bool _playOnEnable;
    [Authored] AnimationClock _clock;

    ClipState? _state;
    ClipPose? _pose;
    Action? _onCompleted;

    public AnimationClip Clip
    {
        get => _clip;
        set
        {
            Stop();
            (_clip, _state) = (value, null);
        }
    }

    public SceneObject Root { get => _root ?? sceneObject; set => (_root, _pose) = (value, null); }
    public bool PlayOnEnable { get => _playOnEnable; set => _playOnEnable = value; }
    public AnimationClock Clock { get => _clock; set => _clock = value; }
    public bool IsPlaying => _state is { IsPlaying: true };

    protected internal override void WhenEnabled()
    {
        Running.Add(this);
        if (IsPlaying) Show();
        else if (_playOnEnable) Play();
    }

    protected internal override void WhenDisabled()
    {
        Running.Remove(this);
        Stop();
    }

    public void Play() => Play(null);

    /// <summary>Restarts the clip. The callback is called once at its end, unless this play is stopped or replaced first.</summary>
    public void Play(Action? completeCallback)
    {
        _onCompleted = completeCallback;
        (_state ??= new(_clip)).Restart();
        if (IsActiveAndEnabled && sceneObject.IsLive) Show();
    }

    /// <summary>Returns to the clip's first pose and drops the callback. A clip that has already ended keeps its last pose.</summary>
    public void Stop()
    {
        _onCompleted = null;
        if (!IsPlaying) return;
        _state!.Restart();
        _state.Stop();
        if (_pose is not null) Show();
    }

    internal void Update()
    {
        if (_state is not { IsPlaying: true } playing) return;
        playing.Advance(_clock.Delta(this));
        Show();
        playing.Tell(Root);
        if (IsPlaying || _onCompleted is not { } callback) return;
        _onCompleted = null;
        Guard.Run(callback, this);
    }

    void Show()
    {
        _pose ??= new(Root);
        _pose.Prepare(_clip);
        _pose.Begin();
        _pose.BeginLayer();
        _state!.Sample(_pose, 1);
        _pose.EndLayer();
        _pose.Write(returnsToRest: false);
    }

    IEnumerable<string> IChecked.Faults() => _clip.IsAlive() ? _clip.FaultsOn(Root) : [];
}
