namespace Engine;

/// <summary>
/// Plays sounds for its object: one clip at a time, and any number of one-shots on top. It stops when the object becomes inactive. It can
/// be played before its own callbacks have run.
/// </summary>
public sealed class AudioSource : Component
{
    [Authored] AudioClip? _clip;
    [Authored] float _volume = 1;
    [Authored] float _pitch = 1;
    [Authored] bool _loop;
    [Authored] bool _playOnEnable;
    [Authored] bool _bypassReverb;
    /// <summary>The fade-out of a stopped sound in seconds. It no longer counts as playing during the fade.</summary>
    [Authored] float _fadeOut = 0;
    [Authored] AudioMixerGroup? _outputGroup;

    SoundChannel? _channel;
    bool _isMuted;

    // Created on first use, when the authored fields have been set.
    SoundChannel Channel =>
        _channel ??= new(Sound.Mixer, OutputGroup)
        {
            Volume = _volume, Pitch = _pitch, Loop = _loop, BypassReverb = _bypassReverb, FadeOut = _fadeOut
        };

    protected internal override void WhenEnabled()
    {
        if (_playOnEnable && !IsPlaying) Play();
    }

    protected internal override void WhenDisabled() => _channel?.Stop();

    /// <summary>The clip for <see cref="Play"/>. Setting another clip stops the current one.</summary>
    public AudioClip? Clip
    {
        get => _clip;
        set
        {
            if (_clip == value) return;
            _clip = value;
            _channel?.Play(null);
        }
    }

    /// <summary>From 0 to 1, for the clip and all one-shots.</summary>
    public float Volume
    {
        get => _volume;
        set
        {
            Channel.Volume = value;
            _volume = Channel.Volume;
            if (_isMuted) Channel.Volume = 0;
        }
    }

    /// <summary>Mutes the source without changing its volume or stopping it.</summary>
    public bool Mute
    {
        get => _isMuted;
        set => Channel.Volume = (_isMuted = value) ? 0 : _volume;
    }

    /// <summary>Speed and pitch; 1 is normal.</summary>
    public float Pitch
    {
        get => _pitch;
        set
        {
            Channel.Pitch = value;
            _pitch = Channel.Pitch;
        }
    }

    public bool Loop
    {
        get => _loop;
        set => Channel.Loop = _loop = value;
    }

    public bool BypassReverb
    {
        get => _bypassReverb;
        set => Channel.BypassReverb = _bypassReverb = value;
    }

    /// <summary>The mixer group whose volume applies; by default, the one for effects.</summary>
    public AudioMixerGroup OutputGroup
    {
        get => _outputGroup ?? AudioMixer.Main.Effects;
        set => Channel.Group = _outputGroup = value;
    }

    public bool PlayOnEnable
    {
        get => _playOnEnable;
        set => _playOnEnable = value;
    }

    /// <summary>The position in the clip in seconds. If set before playing, the next <see cref="Play"/> starts there.</summary>
    public float Time
    {
        get => _channel?.Time ?? 0;
        set => Channel.Time = value;
    }

    /// <summary>Whether the clip or a one-shot is playing, even at volume 0 or without a sound output.</summary>
    public bool IsPlaying => _channel is { IsPlaying: true };

    /// <summary>Plays the clip from the start.</summary>
    public void Play()
    {
        if (CanSound()) Channel.Play(_clip);
    }

    /// <summary>Plays a clip once, on top of the sounds that are already playing.</summary>
    public void PlayOneShot(AudioClip? oneShot, float volumeScale = 1)
    {
        if (CanSound()) Channel.PlayOneShot(oneShot, volumeScale);
    }

    /// <summary>Stops the clip and all one-shots.</summary>
    public void Stop() => _channel?.Stop();

    /// <summary>Pauses all sounds until <see cref="UnPause"/>.</summary>
    public void Pause() => _channel?.Pause();

    public void UnPause() => _channel?.UnPause();

    bool CanSound()
    {
        if (!IsActiveAndEnabled || !sceneObject.IsLive) return false;
        // Another component's callback played it before its own turn. Enable it now, so that it is notified when the object becomes
        // inactive.
        if (!IsRunning) Lifecycle.Refresh(this);
        return IsRunning;
    }
}
