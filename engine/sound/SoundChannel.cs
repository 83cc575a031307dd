namespace Engine;

/// <summary>
/// What one source sends into the mix: a clip of its own, and any number of one-shots over it. Everything may change while it plays.
/// </summary>
sealed class SoundChannel(SoundMixer mixer, AudioMixerGroup group)
{
    float volume = 1, pitch = 1, start;
    volatile bool isPaused;

    internal volatile Voice? Main;
    internal volatile int Sounding;

    internal bool IsPaused => isPaused;

    public AudioMixerGroup Group { get; set; } = group;
    public bool Loop { get; set; }
    public bool BypassReverb { get; set; }

    /// <summary>Seconds in which a stopped sound dies away.</summary>
    public float FadeOut { get; init; }

    /// <summary>0 to 1.</summary>
    public float Volume
    {
        get => volume;
        set => volume = float.IsNaN(value) ? 0 : Math.Clamp(value, 0, 1);
    }

    /// <summary>Speed, and with it the pitch: 2 is an octave higher and half as long. At 0 the sound stands still.</summary>
    public float Pitch
    {
        get => pitch;
        set => pitch = float.IsNaN(value) ? 0 : Math.Clamp(value, 0, 16);
    }

    public bool IsPlaying => Sounding > 0 && !isPaused;

    /// <summary>Seconds into the clip. Set before playing, it is where the next play starts.</summary>
    public float Time
    {
        get => Main is { } voice ? voice.Time : start;
        set
        {
            if (Main is not null) mixer.Seek(this, value);
            else start = Math.Max(0, value);
        }
    }

    /// <summary>Plays the clip from its beginning, also when it plays already. Without a clip, the last one ends.</summary>
    public void Play(AudioClip? clip)
    {
        if (clip is null)
        {
            mixer.Stop(this, onlyMain: true);
            start = 0;
            return;
        }

        isPaused = false;
        mixer.Begin(this, clip, 1, start, isMain: true);
        start = 0;
    }

    /// <summary>Plays the clip once, over whatever sounds already.</summary>
    public void PlayOneShot(AudioClip? clip, float volume = 1)
    {
        if (clip is not null) mixer.Begin(this, clip, Math.Max(0, volume), 0, isMain: false);
    }

    /// <summary>Silences the clip and all one-shots.</summary>
    public void Stop()
    {
        mixer.Stop(this);
        isPaused = false;
        start = 0;
    }

    public void Pause() => isPaused = Sounding > 0;

    public void UnPause() => isPaused = false;
}
