namespace Engine;

/// <summary>The sounds of one audio source: a clip, and any number of one-shots on top. All values can change while it plays.</summary>
sealed class SoundChannel(SoundMixer mixer, AudioMixerGroup group)
{
    float _volume = 1, _pitch = 1, _start;
    volatile bool _isPaused;

    internal volatile Voice? Main;
    internal volatile int Sounding;

    internal bool IsPaused => _isPaused;

    public AudioMixerGroup Group { get; set; } = group;
    public bool Loop { get; set; }
    public bool BypassReverb { get; set; }

    /// <summary>The fade-out of a stopped sound, in seconds.</summary>
    public float FadeOut { get; init; }

    /// <summary>From 0 to 1.</summary>
    public float Volume
    {
        get => _volume;
        set => _volume = float.IsNaN(value) ? 0 : Math.Clamp(value, 0, 1);
    }

    /// <summary>The speed, which also changes the pitch: 2 is an octave higher and half as long. At 0, the sound is paused.</summary>
    public float Pitch
    {
        get => _pitch;
        set => _pitch = float.IsNaN(value) ? 0 : Math.Clamp(value, 0, 16);
    }

    public bool IsPlaying => Sounding > 0 && !_isPaused;

    /// <summary>The position in the clip in seconds. If set before playing, the next play starts there.</summary>
    public float Time
    {
        get => Main is { } voice ? voice.Time : _start;
        set
        {
            if (Main is not null) mixer.Seek(this, value);
            else _start = Math.Max(0, value);
        }
    }

    /// <summary>Plays the clip from the start, even if it is already playing. Null stops the current clip.</summary>
    public void Play(AudioClip? clip)
    {
        if (clip is null)
        {
            mixer.Stop(this, onlyMain: true);
            _start = 0;
            return;
        }

        _isPaused = false;
        mixer.Begin(this, clip, 1, _start, isMain: true);
        _start = 0;
    }

    /// <summary>Plays the clip once, on top of the sounds that are already playing.</summary>
    public void PlayOneShot(AudioClip? clip, float volume = 1)
    {
        if (clip is not null) mixer.Begin(this, clip, Math.Max(0, volume), 0, isMain: false);
    }

    /// <summary>Stops the clip and all one-shots.</summary>
    public void Stop()
    {
        mixer.Stop(this);
        _isPaused = false;
        _start = 0;
    }

    public void Pause() => _isPaused = Sounding > 0;

    public void UnPause() => _isPaused = false;
}
