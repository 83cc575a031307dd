namespace Engine;

/// <summary>
/// Plays sounds for its object: one clip at a time, and any number of one-shots on top. It stops when the object becomes inactive. It can
/// be played before its own callbacks have run.
/// </summary>
public sealed class AudioSource : Component
{
    [Authored] AudioClip? clip;
    [Authored] float volume = 1;
    [Authored] float pitch = 1;
    [Authored] bool loop;
    [Authored] bool playOnEnable;
    [Authored] bool bypassReverb;
    /// <summary>The fade-out of a stopped sound in seconds. It no longer counts as playing during the fade.</summary>
    [Authored] float fadeOut = 0;
    [Authored] AudioMixerGroup? outputGroup;

    SoundChannel? channel;
    bool isMuted;

    // Created on first use, when the authored fields have been set.
    SoundChannel Channel =>
        channel ??= new(Sound.Mixer, OutputGroup) { Volume = volume, Pitch = pitch, Loop = loop, BypassReverb = bypassReverb, FadeOut = fadeOut };

    protected internal override void WhenEnabled()
    {
        if (playOnEnable && !IsPlaying) Play();
    }

    protected internal override void WhenDisabled() => channel?.Stop();

    /// <summary>The clip for <see cref="Play"/>. Setting another clip stops the current one.</summary>
    public AudioClip? Clip
    {
        get => clip;
        set
        {
            if (clip == value) return;
            clip = value;
            channel?.Play(null);
        }
    }

    /// <summary>From 0 to 1, for the clip and all one-shots.</summary>
    public float Volume
    {
        get => volume;
        set
        {
            Channel.Volume = value;
            volume = Channel.Volume;
            if (isMuted) Channel.Volume = 0;
        }
    }

    /// <summary>Mutes the source without changing its volume or stopping it.</summary>
    public bool Mute
    {
        get => isMuted;
        set => Channel.Volume = (isMuted = value) ? 0 : volume;
    }

    /// <summary>Speed and pitch; 1 is normal.</summary>
    public float Pitch
    {
        get => pitch;
        set
        {
            Channel.Pitch = value;
            pitch = Channel.Pitch;
        }
    }

    public bool Loop
    {
        get => loop;
        set => Channel.Loop = loop = value;
    }

    public bool BypassReverb
    {
        get => bypassReverb;
        set => Channel.BypassReverb = bypassReverb = value;
    }

    /// <summary>The mixer group whose volume applies; by default, the one for effects.</summary>
    public AudioMixerGroup OutputGroup
    {
        get => outputGroup ?? AudioMixer.Main.Effects;
        set => Channel.Group = outputGroup = value;
    }

    public bool PlayOnEnable
    {
        get => playOnEnable;
        set => playOnEnable = value;
    }

    /// <summary>The position in the clip in seconds. If set before playing, the next <see cref="Play"/> starts there.</summary>
    public float Time
    {
        get => channel?.Time ?? 0;
        set => Channel.Time = value;
    }

    /// <summary>Whether the clip or a one-shot is playing, even at volume 0 or without a sound output.</summary>
    public bool IsPlaying => channel is { IsPlaying: true };

    /// <summary>Plays the clip from the start.</summary>
    public void Play()
    {
        if (CanSound()) Channel.Play(clip);
    }

    /// <summary>Plays a clip once, on top of the sounds that are already playing.</summary>
    public void PlayOneShot(AudioClip? oneShot, float volumeScale = 1)
    {
        if (CanSound()) Channel.PlayOneShot(oneShot, volumeScale);
    }

    /// <summary>Stops the clip and all one-shots.</summary>
    public void Stop() => channel?.Stop();

    /// <summary>Pauses all sounds until <see cref="UnPause"/>.</summary>
    public void Pause() => channel?.Pause();

    public void UnPause() => channel?.UnPause();

    bool CanSound()
    {
        if (!IsActiveAndEnabled || !sceneObject.IsLive) return false;
        // Another component's callback played it before its own turn. Enable it now, so that it is notified when the object becomes inactive.
        if (!IsRunning) Lifecycle.Refresh(this);
        return IsRunning;
    }
}
