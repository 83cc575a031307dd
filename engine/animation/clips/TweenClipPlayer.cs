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

    ClipState? state;
    ClipPose? pose;
    Action? onCompleted;

    public AnimationClip Clip
    {
        get => _clip;
        set
        {
            Stop();
            (_clip, state) = (value, null);
        }
    }

    public SceneObject Root { get => _root ?? sceneObject; set => (_root, pose) = (value, null); }
    public bool PlayOnEnable { get => _playOnEnable; set => _playOnEnable = value; }
    public AnimationClock Clock { get => _clock; set => _clock = value; }
    public bool IsPlaying => state is { IsPlaying: true };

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
        onCompleted = completeCallback;
        (state ??= new(_clip)).Restart();
        if (IsActiveAndEnabled && sceneObject.IsLive) Show();
    }

    /// <summary>Returns to the clip's first pose and drops the callback. A clip that has already ended keeps its last pose.</summary>
    public void Stop()
    {
        onCompleted = null;
        if (!IsPlaying) return;
        state!.Restart();
        state.Stop();
        if (pose is not null) Show();
    }

    internal void Update()
    {
        if (state is not { IsPlaying: true } playing) return;
        playing.Advance(_clock.Delta(this));
        Show();
        playing.Tell(Root);
        if (IsPlaying || onCompleted is not { } callback) return;
        onCompleted = null;
        Guard.Run(callback, this);
    }

    void Show()
    {
        pose ??= new(Root);
        pose.Prepare(_clip);
        pose.Begin();
        pose.BeginLayer();
        state!.Sample(pose, 1);
        pose.EndLayer();
        pose.Write(returnsToRest: false);
    }

    IEnumerable<string> IChecked.Faults() => _clip.IsAlive() ? _clip.FaultsOn(Root) : [];
}
