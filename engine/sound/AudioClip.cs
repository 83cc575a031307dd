namespace Engine;

/// <summary>
/// A playable sound. Its length is known immediately. Its samples are created in the background if there is a sound output; until then, it
/// plays silently. Loops and music are long, so they are only created when they are first played or requested.
/// </summary>
public sealed class AudioClip : DataAsset, IBulkyAsset
{
    readonly SoundPatch _patch;
    readonly Lock _gate = new();
    volatile Recording? _recording;
    bool _isWanted;

    public AudioClip(string name, SoundPatch patch)
    {
        _patch = patch;
        this.name = name;
    }

    /// <summary>The length at normal pitch, in seconds.</summary>
    public float Length => (float)Frames / _patch.Rate;

    internal int Frames => _patch.Frames;
    internal float Vary => _patch.Vary;
    internal float[] Steps => _patch.Steps;
    internal SoundLevel Level => _patch.Level;
    internal int Rate => _patch.Rate;
    internal bool IsLoop => _patch.Loop > 0;
    internal Recording? Recording => _recording;

    protected internal override void WhenCreated()
    {
        if (!IsLoop && _patch.Beats == 0) LoadAudioData();
    }

    /// <summary>Requests the samples ahead of time.</summary>
    public void LoadAudioData()
    {
        lock (_gate)
        {
            if (_isWanted) return;
            _isWanted = true;
        }
        ClipMaker.Ask(this);
    }

    /// <summary>Frees the samples. The clip can be loaded and played again.</summary>
    public void UnloadAudioData()
    {
        lock (_gate)
        {
            _isWanted = false;
            _recording = null;
        }
    }

    // Without a sound output, loading does nothing. If one opens later, playing the clip requests its samples.
    void IBulkyAsset.BringBulk()
    {
        if (ClipMaker.IsHeard && _recording is null) Make();
    }

    void IBulkyAsset.DropBulk() => UnloadAudioData();

    internal void MakeIfWanted()
    {
        lock (_gate)
            if (!_isWanted || _recording is not null) return;
        Make();
    }

    internal void Make()
    {
        lock (_gate) _isWanted = true;
        var made = new Recording(Synthesiser.Render(_patch), _patch.IsStereo ? 2 : 1, IsLoop);
        lock (_gate)
            if (_isWanted) _recording = made;
    }
}

/// <summary>Creates the samples of clips in the background, the shortest first. Waits until there is a sound output.</summary>
static class ClipMaker
{
    static readonly PriorityQueue<AudioClip, int> _waiting = new();
    static bool _isHeard, _isWorking;

    static ClipMaker() => Statics.OnReset(() =>
    {
        lock (_waiting) _waiting.Clear();
    });

    public static bool IsHeard
    {
        get => Volatile.Read(ref _isHeard);
        set
        {
            lock (_waiting)
            {
                _isHeard = value;
                WorkIfDue();
            }
        }
    }

    public static void Ask(AudioClip clip)
    {
        lock (_waiting)
        {
            _waiting.Enqueue(clip, clip.Frames);
            WorkIfDue();
        }
    }

    static void WorkIfDue()
    {
        if (!_isHeard || _isWorking || _waiting.Count == 0) return;
        _isWorking = true;
        Task.Run(Work);
    }

    static void Work()
    {
        while (true)
        {
            AudioClip? clip;
            lock (_waiting)
                if (!_isHeard || !_waiting.TryDequeue(out clip, out _))
                {
                    _isWorking = false;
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

    readonly float[] _samples;

    public int Channels { get; }

    public Recording(float[] sound, int channels, bool isLoop)
    {
        Channels = channels;
        _samples = new float[sound.Length + (Before + After) * channels];
        sound.CopyTo(_samples, Before * channels);
        if (!isLoop || sound.Length < After * channels) return;

        sound.AsSpan(^(Before * channels)..).CopyTo(_samples);
        sound.AsSpan(0, After * channels).CopyTo(_samples.AsSpan(^(After * channels)..));
    }

    /// <summary>Returns the samples from the given one on, starting with the previous one.</summary>
    public ReadOnlySpan<float> From(int frame) => _samples.AsSpan(frame * Channels);
}
