namespace Engine;

/// <summary>
/// A playable sound. Its length is known immediately. Its samples are created in the background if there is a sound output; until then, it
/// plays silently. Loops and music are long, so they are only created when they are first played or requested.
/// </summary>
public sealed class AudioClip : DataAsset, IBulkyAsset
{
    readonly SoundPatch patch;
    readonly Lock gate = new();
    volatile Recording? recording;
    bool isWanted;

    public AudioClip(string name, SoundPatch patch)
    {
        this.patch = patch;
        this.name = name;
    }

    /// <summary>The length at normal pitch, in seconds.</summary>
    public float Length => (float)Frames / patch.Rate;

    /// <summary>Returns the start of the bar at the given time, which is a good place to continue.</summary>
    public float BarBefore(float seconds)
    {
        var bar = patch.Seconds(patch.Bar);
        return MathF.Floor(seconds / bar) * bar;
    }

    internal int Frames => patch.Frames;
    internal float Vary => patch.Vary;
    internal float[] Steps => patch.Steps;
    internal SoundLevel Level => patch.Level;
    internal int Rate => patch.Rate;
    internal bool IsLoop => patch.Loop > 0;
    internal Recording? Recording => recording;

    protected internal override void WhenCreated()
    {
        if (!IsLoop && patch.Beats == 0) LoadAudioData();
    }

    /// <summary>Requests the samples ahead of time.</summary>
    public void LoadAudioData()
    {
        lock (gate)
        {
            if (isWanted) return;
            isWanted = true;
        }
        ClipMaker.Ask(this);
    }

    /// <summary>Frees the samples. The clip can be loaded and played again.</summary>
    public void UnloadAudioData()
    {
        lock (gate)
        {
            isWanted = false;
            recording = null;
        }
    }

    // Without a sound output, loading does nothing. If one opens later, playing the clip requests its samples.
    void IBulkyAsset.BringBulk()
    {
        if (ClipMaker.IsHeard && recording is null) Make();
    }

    void IBulkyAsset.DropBulk() => UnloadAudioData();

    internal void MakeIfWanted()
    {
        lock (gate)
            if (!isWanted || recording is not null) return;
        Make();
    }

    internal void Make()
    {
        lock (gate) isWanted = true;
        var made = new Recording(Synthesiser.Render(patch), patch.IsStereo ? 2 : 1, IsLoop);
        lock (gate)
            if (isWanted) recording = made;
    }
}

/// <summary>Creates the samples of clips in the background, the shortest first. Waits until there is a sound output.</summary>
static class ClipMaker
{
    static readonly PriorityQueue<AudioClip, int> waiting = new();
    static bool isHeard, isWorking;

    static ClipMaker() => Statics.OnReset(() =>
    {
        lock (waiting) waiting.Clear();
    });

    public static bool IsHeard
    {
        get => Volatile.Read(ref isHeard);
        set
        {
            lock (waiting)
            {
                isHeard = value;
                WorkIfDue();
            }
        }
    }

    public static void Ask(AudioClip clip)
    {
        lock (waiting)
        {
            waiting.Enqueue(clip, clip.Frames);
            WorkIfDue();
        }
    }

    static void WorkIfDue()
    {
        if (!isHeard || isWorking || waiting.Count == 0) return;
        isWorking = true;
        Task.Run(Work);
    }

    static void Work()
    {
        while (true)
        {
            AudioClip? clip;
            lock (waiting)
                if (!isHeard || !waiting.TryDequeue(out clip, out _))
                {
                    isWorking = false;
                    return;
                }
            Guard.Run(clip.MakeIfWanted, clip);
        }
    }
}

/// <summary>The samples of a clip, with some extra ones at both ends, so that interpolation never reads outside the array.</summary>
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

    /// <summary>Returns the samples from the given one on, starting with the previous one.</summary>
    public ReadOnlySpan<float> From(int frame) => samples.AsSpan(frame * Channels);
}
