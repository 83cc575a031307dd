namespace Blastrix;

/// <summary>
/// Plays its tracks in turn during a run, while the player is within a range of depths. The volume adjuster sets that range. Only the
/// current track is kept in memory.
/// </summary>
public class SAB_BackgroundMusic : AmbrelGameModeBehaviour
{
    static readonly Wait Poll = Wait.Seconds(0.15f);

    [Authored] DSGetter<NumericAttributeDataSet> _playerDamageAbleDataSet = new();
    [Authored] EventField _playerReleased = new();
    [Authored] EventField _playerRebased = new();
    [Authored] LoadableAudioClipData[] _clipDataLoadable = [];
    [Authored] AudioSource _audioSource;
    [Authored] DistanceVolumeAdjuster _volumeAdjuster;
    /// <summary>Seconds before the first track, and the maximum deviation from that.</summary>
    [Authored] float _initialDelay, _initialDelayRandomness;
    /// <summary>The same for every later track.</summary>
    [Authored] float _playDelay, _playDelayRandomness;

    Transform _playerTransform = null!;
    AudioClip? _currentClip;
    LoadableAudioClipData? _currentClipData;
    DS_BlastrixMusicGlobal _musicGlobal = null!;

    public bool IsBackgroundMusicDisabled => _musicGlobal.IsBackgroundMusicDisabled;

    bool IsPlayerInZone => _playerTransform.IsAlive()
        && MathF.Abs(_playerTransform.Position.Y - transform.Position.Y) < _volumeAdjuster.MaxDistance;

    public override void OnGameModeStart(bool wasRunning)
    {
        base.OnGameModeStart(wasRunning);
        _playerDamageAbleDataSet.GetDataSet(null);
        _playerTransform = _playerDamageAbleDataSet.Required.Actor!.MovementTransform;
        _musicGlobal = DS_BlastrixMusicGlobal.GlobalSingle;
        _playerReleased.Register(null, OnPlayerReleased);
        _playerRebased.Register(null, OnPlayerRebased);
    }

    public override void OnGameModeStopped(bool wasStopped)
    {
        base.OnGameModeStopped(wasStopped);
        Unsubscribe();
    }

    protected override void OnDisabled() => StopMusic();

    protected override void OnValidDestroy() => Unsubscribe();

    void Unsubscribe()
    {
        _playerReleased.Unregister(null, OnPlayerReleased);
        _playerRebased.Unregister(null, OnPlayerRebased);
    }

    void OnPlayerReleased(EventArgs args)
    {
        StopMusic();
        if (_clipDataLoadable.Length > 0 && IsActiveAndEnabled) StartRoutine(WaitingRoutine());
    }

    void OnPlayerRebased(EventArgs args) => StopMusic();

    void StopMusic()
    {
        StopAllRoutines();
        ReleaseTrack();
    }

    IEnumerator WaitingRoutine()
    {
        while (true)
        {
            while (!IsPlayerInZone) yield return Poll;
            LoadTrack(_clipDataLoadable[Chance.Range(0, _clipDataLoadable.Length)]);
            while (_currentClip is null) yield return null;
            if (IsPlayerInZone) yield return MusicRoutine();
            ReleaseTrack();
        }
    }

    /// <summary>Runs until the player leaves the zone.</summary>
    IEnumerator MusicRoutine()
    {
        if (_initialDelay > 0) yield return Delay(_initialDelay, _initialDelayRandomness);
        PlayTrack();
        while (IsPlayerInZone)
        {
            if (IsBackgroundMusicDisabled) _audioSource.Stop();
            else if (!_audioSource.IsPlaying)
            {
                LoadNextTrack();
                while (_currentClip is null) yield return null;
                if (_playDelay > 0) yield return Delay(_playDelay, _playDelayRandomness);
                PlayTrack();
            }
            yield return Poll;
        }
    }

    static IEnumerator Delay(float seconds, float randomness)
    {
        var timer = new Timer(seconds + Chance.Range(-randomness, randomness));
        while (timer.Tick()) yield return null;
    }

    void PlayTrack()
    {
        // The switch may have been turned off during the delay.
        if (IsBackgroundMusicDisabled) return;
        _volumeAdjuster.Initialize();
        _volumeAdjuster.InitialVolume = _currentClipData!.Volume;
        _volumeAdjuster.SetVolume();
        _audioSource.Clip = _currentClip;
        _audioSource.Play();
    }

    void LoadNextTrack()
    {
        if (_clipDataLoadable.Length == 1) return;
        var next = _clipDataLoadable[(Array.IndexOf(_clipDataLoadable, _currentClipData) + 1) % _clipDataLoadable.Length];
        ReleaseTrack();
        LoadTrack(next);
    }

    void LoadTrack(LoadableAudioClipData track)
    {
        _currentClipData = track;
        track.AudioClip.RequestAsset(this, OnClipLoaded).Forget();
    }

    void OnClipLoaded(AudioClip? clip) => _currentClip = clip;

    // The registry unloads the samples with the last request, so a zone that shares the track keeps playing it.
    void ReleaseTrack()
    {
        _audioSource.Stop();
        _audioSource.Clip = null;
        _currentClipData?.AudioClip.RequestRelease(this, OnClipLoaded);
        (_currentClipData, _currentClip) = (null, null);
    }
}

/// <summary>A track that is loaded on demand, and its volume.</summary>
public class LoadableAudioClipData
{
    [Brief] public LoadableReferenceHandlerAudioClip AudioClip = new();
    public float Volume = 1;
}
