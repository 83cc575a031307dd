namespace Blastrix;

/// <summary>Plays all sounds of the game. Each request gets its own audio source, so no sound is cut off by another one.</summary>
public interface IPooledSoundPlayer : IBindableData, ICastableInterface, INorvaneObject
{
    void PlaySound(PlaySoundArgs args);
}

public class APS_PooledSoundPlayer : ApplicationMonoService<IPooledSoundPlayer>, IPooledSoundPlayer
{
    [Authored] EventField<PlaySoundArgs> _playEffectSound = new();
    [Authored] SceneObject _pooledAudioSource_FX;

    protected override IPooledSoundPlayer Service => this;

    public override void OnServiceBegin() => _playEffectSound.Register(null, PlaySoundEffect);
    public override void OnServiceStop() => _playEffectSound.Unregister(null, PlaySoundEffect);

    public void PlaySound(PlaySoundArgs args)
    {
        // States also play sounds when they exit, and when the game quits, the pool may already be gone.
        if (App.IsQuitting) return;
        var sound = DefaultPoolProvider.GetGOPool()!.Retrieve(_pooledAudioSource_FX, args.Position, Quaternion.Identity)!;
        sound.GetComponent<PooledAudioSource>()!.PlaySoundArgs = args;
        sound.SetActive(true);
    }

    void PlaySoundEffect(EventArgs eventArgs, PlaySoundArgs args) => PlaySound(args);
}

/// <summary>Plays one sound: it starts when its object is activated, and returns the object to the pool when it has ended.</summary>
public class PooledAudioSource : Component
{
    DistanceVolumeAdjuster? _distanceVolumeAdjuster;

    public AudioSource Source { get; private set; } = null!;
    public GOPoolMember PoolMember { get; private set; } = null!;
    /// <summary>The sound to play; if null, plays the source as set up in content.</summary>
    public PlaySoundArgs? PlaySoundArgs { get; set; }

    protected override void WhenCreated()
    {
        Source = GetComponent<AudioSource>()!;
        PoolMember = GetComponent<GOPoolMember>()!;
        _distanceVolumeAdjuster = GetComponent<DistanceVolumeAdjuster>();
    }

    protected override void WhenEnabled()
    {
        if (PlaySoundArgs is not { } args)
        {
            Play();
            return;
        }
        Source.Clip = args.AudioClip;
        Source.BypassReverb = args.BypassReverbZones;
        Source.Pitch = args.Pitch;
        SetVolume(args.Volume, args.IsVolumeDependOnDistance);
        transform.Position = args.Position;
        if (args.FollowTransform is { } target) StartRoutine(FollowRoutine(target));
        if (args.Delay > float.Epsilon) StartRoutine(DelayedPlay(args.Delay));
        else Play();
    }

    public void SetVolume(float volume, bool isVolumeDependOnDistance)
    {
        if (_distanceVolumeAdjuster is { } adjuster)
        {
            adjuster.enabled = isVolumeDependOnDistance;
            if (isVolumeDependOnDistance)
            {
                adjuster.Initialize();
                adjuster.InitialVolume = volume;
                adjuster.SetVolume();
                return;
            }
        }
        Source.Volume = volume;
    }

    void Play()
    {
        Source.Play();
        StartRoutine(CheckRoutine());
    }

    IEnumerator FollowRoutine(Transform target)
    {
        // If the target disappears, the sound stays at its last position.
        while (target.IsAlive())
        {
            transform.Position = target.Position;
            yield return null;
        }
    }

    IEnumerator DelayedPlay(float delay)
    {
        yield return Wait.Seconds(delay);
        Play();
    }

    IEnumerator CheckRoutine()
    {
        do yield return null;
        while (Source.IsPlaying);
        PlaySoundArgs = null;
        PoolMember.ReturnToPool();
    }
}
