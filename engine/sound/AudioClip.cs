namespace Engine;

/// <summary>A sound that can be played. Its length is known at once; its samples are made when they are asked for.</summary>
public sealed class AudioClip : DataAsset
{
    readonly SoundPatch patch;
    readonly Lock making = new();
    volatile Recording? recording;

    public AudioClip(string name, SoundPatch patch)
    {
        this.patch = patch;
        this.name = name;
        Frames = patch.Frames;
    }

    /// <summary>Seconds at normal pitch.</summary>
    public float Length => (float)Frames / patch.Rate;

    internal int Frames { get; }
    internal int Rate => patch.Rate;

    /// <summary>The samples, or nothing as long as they have not been made: until then the clip plays silently.</summary>
    internal Recording? Recording => recording;

    /// <summary>Makes the samples, unless they are there. May be called from any thread and takes a few milliseconds, for music more.</summary>
    public void LoadAudioData()
    {
        lock (making) recording ??= new(Synthesiser.Render(patch), patch.IsStereo ? 2 : 1, patch.Loop > 0);
    }

    /// <summary>Gives the memory back. The clip can be loaded again.</summary>
    public void UnloadAudioData()
    {
        lock (making) recording = null;
    }
}

/// <summary>The samples of a clip, with a few more around them, so that a reader between two samples never looks outside.</summary>
sealed class Recording
{
    const int Before = 1, After = 3;

    readonly float[] samples;

    public int Channels { get; }

    public Recording(float[] sound, int channels, bool isLoop)
    {
        Channels = channels;
        samples = new float[sound.Length + (Before + After) * channels];
        sound.CopyTo(samples, Before * channels);
        if (!isLoop || sound.Length < After * channels) return;

        sound.AsSpan(^(Before * channels)..).CopyTo(samples);
        sound.AsSpan(0, After * channels).CopyTo(samples.AsSpan(^(After * channels)..));
    }

    /// <summary>The samples from the given one on, beginning with the one before it.</summary>
    public ReadOnlySpan<float> From(int frame) => samples.AsSpan(frame * Channels);
}
