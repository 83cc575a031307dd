namespace Engine;

/// <summary>
/// Lets its object be heard: one clip at a time, and any number of one-shots over it. It falls silent when the object does not
/// act any more, and can be played before its own callbacks have run.
/// </summary>
public sealed class AudioSource : Component
{
    [Authored] AudioClip? clip;
    [Authored] float volume = 1;
    [Authored] float pitch = 1;
    [Authored] bool loop;
    [Authored] bool playOnEnable;
    [Authored] bool bypassReverb;
    /// <summary>Seconds in which a stopped sound dies away. It no longer counts as playing meanwhile.</summary>
    [Authored] float fadeOut = 0;
    [Authored] AudioMixerGroup? outputGroup;

    SoundChannel? channel;
    bool isMuted;

    // Made when first needed: by then the authored fields are there.
    SoundChannel Channel =>
        channel ??= new(Sound.Mixer, OutputGroup) { Volume = volume, Pitch = pitch, Loop = loop, BypassReverb = bypassReverb, FadeOut = fadeOut };

    protected internal override void WhenEnabled()
    {
        if (playOnEnable && !IsPlaying) Play();
    }

    protected internal override void WhenDisabled() => channel?.Stop();

    /// <summary>What <see cref="Play"/> plays. Another clip ends the one that sounds.</summary>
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

    /// <summary>0 to 1, for the clip and all one-shots.</summary>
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

    /// <summary>Silences the source without changing its volume or stopping it.</summary>
    public bool Mute
    {
        get => isMuted;
        set => Channel.Volume = (isMuted = value) ? 0 : volume;
    }

    /// <summary>Speed and pitch; 1 is the clip as it was made.</summary>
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

    /// <summary>The volume above this one; effects unless something else is chosen.</summary>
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

    /// <summary>Seconds into the clip. Set before playing, it is where the next <see cref="Play"/> starts.</summary>
    public float Time
    {
        get => channel?.Time ?? 0;
        set => Channel.Time = value;
    }

    /// <summary>Whether the clip or a one-shot sounds; also at volume 0, and on a machine without sound.</summary>
    public bool IsPlaying => channel is { IsPlaying: true };

    /// <summary>Plays the clip from its beginning.</summary>
    public void Play()
    {
        if (CanSound()) Channel.Play(clip);
    }

    /// <summary>Plays a clip once, over whatever sounds already.</summary>
    public void PlayOneShot(AudioClip? oneShot, float volumeScale = 1)
    {
        if (CanSound()) Channel.PlayOneShot(oneShot, volumeScale);
    }

    /// <summary>Silences the clip and all one-shots.</summary>
    public void Stop() => channel?.Stop();

    /// <summary>Holds everything that sounds until <see cref="UnPause"/>.</summary>
    public void Pause() => channel?.Pause();

    public void UnPause() => channel?.UnPause();

    bool CanSound()
    {
        if (!IsActiveAndEnabled || !sceneObject.IsLive) return false;
        // Played by a neighbour's callback before its own turn: enabled now, so that it is told when the object stops acting.
        if (!IsRunning) Lifecycle.Refresh(this);
        return IsRunning;
    }
}
