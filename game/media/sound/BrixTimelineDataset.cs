namespace Blastrix;

/// <summary>A timeline of an actor. Its object is only active while it plays, and its sound fades out if it is stopped early.</summary>
public class BrixTimelineDataset : DataSet
{
    public TimelineDirector Director;
    public bool HasAudioSource;
    public AudioSource? AudioSource;
    public float SoundFadeOutDuration;
    /// <summary>Called when it was stopped by code.</summary>
    [RunTime] public Action? OnStopped;
    /// <summary>Called whenever it ends.</summary>
    [RunTime] public Action? OnEnded;
    readonly UpdateListener _updateListener = new();
    float _initialVolume;
    Timer? _fadeOutTimer;

    public BrixTimelineDataset() => _updateListener.onInvoked += SoundFadeOut;

    public bool IsPlaying => Director.IsPlaying;
    public bool IsStopping => _updateListener.IsRegistered;

    public void Play()
    {
        if (HasAudioSource)
        {
            _updateListener.UnregisterTry();
            AudioSource!.Volume = _initialVolume;
        }
        Director.Stopped -= OnEnd;
        Director.Stopped += OnEnd;
        Director.sceneObject.SetActive(true);
        Director.Play();
    }

    public void StopIfNot()
    {
        if (!IsPlaying || IsStopping) return;
        if (!HasAudioSource)
        {
            Stop();
            return;
        }
        _fadeOutTimer = new(SoundFadeOutDuration);
        _updateListener.RegisterTry(StaticUpdater.Instance);
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (HasAudioSource) _initialVolume = AudioSource!.Volume;
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        if (!Director.IsAlive()) return;
        Director.Stopped -= OnEnd;
        _updateListener.UnregisterTry();
    }

    void SoundFadeOut()
    {
        AudioSource!.Volume = _initialVolume * (1 - _fadeOutTimer!.Percentage);
        _fadeOutTimer.Tick();
        if (!_fadeOutTimer.IsFinished) return;
        _updateListener.UnregisterTry();
        Stop();
    }

    void Stop()
    {
        Director.Stop();
        Director.sceneObject.SetActive(false);
        OnStopped?.Invoke();
    }

    void OnEnd(TimelineDirector director)
    {
        director.Stopped -= OnEnd;
        OnEnded?.Invoke();
        // A listener may have started it again.
        if (!director.IsPlaying) director.sceneObject.SetActive(false);
    }
}

public class BrixTimelineManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<BrixTimelineDataset> _timelineDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _timelineDataset.InstallField(actor);
}

/// <summary>Plays the actor's timeline while the state runs.</summary>
public class PlayTimelineDataState : MonoStateComponent
{
    [Authored] DSGetter<BrixTimelineDataset> _timelineDataset = new();

    protected BrixTimelineDataset Timeline => _timelineDataset.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _timelineDataset.GetDataSet(Actor)!.Play();
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _timelineDataset.Required.StopIfNot();
    }
}

/// <summary>Plays the actor's timeline on an event.</summary>
[Toolkit]
public class PlayTimelineOnEventState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BrixTimelineDataset> _timelineDataset = new();
    [Authored] EventField _event = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_event, Play);
        FinishIfNot();
    }

    void Play(EventArgs args) => _timelineDataset.Required.Play();
}

/// <summary>Plays a timeline while the state runs, and can fade out its sound on exit.</summary>
[Toolkit]
public class PlayTimelineState : MonoStateComponent
{
    [Authored] bool _stopWithLoweringSound;
    [Authored] float _stopDuration;
    [Authored] TimelineDirector _timeline;
    Routine? _routine;
    bool _isFadingOut;
    float _initialVolume;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_isFadingOut)
        {
            StaticUpdater.StopStaticRoutine(_routine);
            _timeline.GetComponent<AudioSource>()!.Volume = _initialVolume;
            _isFadingOut = false;
        }
        _timeline.sceneObject.SetActive(true);
        _timeline.Play();
    }

    protected override void OnExit()
    {
        if (_stopWithLoweringSound) _routine = StaticUpdater.StartStaticRoutine(FadeOut());
        else _timeline.sceneObject.SetActive(false);
        base.OnExit();
    }

    IEnumerator FadeOut()
    {
        _isFadingOut = true;
        var source = _timeline.GetComponent<AudioSource>()!;
        _initialVolume = source.Volume;
        for (var timer = new Timer(_stopDuration); !timer.IsFinished && source.IsAlive(); timer.Tick())
        {
            source.Volume = _initialVolume * (1 - timer.Percentage);
            yield return Wait.Frame;
        }
        _isFadingOut = false;
        if (!source.IsAlive()) yield break;
        _timeline.sceneObject.SetActive(false);
        source.Volume = _initialVolume;
    }
}
