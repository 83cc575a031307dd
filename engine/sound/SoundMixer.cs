using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Mixes all sounds into a stereo stream. The sound output requests the samples. Without one, the game's clock advances the sounds instead,
/// so that they always end at the same time.
/// </summary>
/// <remarks>
/// The game loop and the audio thread share a lock, which is held for a few microseconds per block. Mixing allocates nothing.
/// </remarks>
sealed class SoundMixer
{
    /// <summary>Samples per second.</summary>
    public const int Rate = 48_000;

    internal const int Block = 256;

    readonly Lock _gate = new();
    readonly float[] _toReverb = new float[Block * 2];
    readonly Limiter _limiter = new();

    // The playing voices come first, followed by the idle ones.
    Voice[] _voices = [];
    int _count;
    double _clock, _unpulled;
    long _clockFrames;
    int _variations;

    /// <summary>The number of sounds that are playing, including those that fade out.</summary>
    internal int Voices => _count;

    /// <summary>True while a sound output requests the stream.</summary>
    internal bool IsPulled { get; set; }

    /// <summary>The reverb for all sounds that do not bypass it.</summary>
    public IReverb? Reverb { get; set; }

    /// <summary>Called for each clip that starts, on the thread that plays it.</summary>
    public Action<AudioClip>? Started { get; set; }

    /// <summary>The lowest gain of the limiter since this was last set to 1.</summary>
    public float LeastGain { get; set; } = 1;

    /// <summary>Advances the sounds by the elapsed time. Does nothing while a sound output does this.</summary>
    public void Advance(double seconds)
    {
        if (!(seconds > 0)) return;
        // If the sound output was disconnected, sounds must still end. A single long frame does not mean that it was.
        if (IsPulled && (_unpulled += Math.Min(seconds, 0.1)) < 1) return;

        // Computed from the total time to avoid accumulating rounding errors.
        _clock += seconds;
        var frames = (long)Math.Round(_clock * Rate) - _clockFrames;
        _clockFrames += frames;

        lock (_gate)
            for (var i = _count - 1; i >= 0; i--)
                if (!_voices[i].Skip(frames))
                    Remove(i);
    }

    /// <summary>Fills the buffer with the next samples, left and right interleaved.</summary>
    public void Mix(Span<float> stereo)
    {
        _unpulled = 0;
        while (!stereo.IsEmpty)
        {
            var block = stereo[..Math.Min(Block * 2, stereo.Length)];
            var sent = _toReverb.AsSpan(0, block.Length);
            block.Clear();
            sent.Clear();

            lock (_gate)
                for (var i = _count - 1; i >= 0; i--)
                    if (!_voices[i].Mix(_voices[i].Channel.BypassReverb ? block : sent))
                        Remove(i);

            for (var i = 0; i < block.Length; i++) block[i] += sent[i];
            Reverb?.Answer(sent, block);
            _limiter.Run(block);
            LeastGain = Math.Min(LeastGain, _limiter.Gain);
            stereo = stereo[block.Length..];
        }
    }

    internal void Begin(SoundChannel channel, AudioClip clip, float volume, float start, bool isMain)
    {
        clip.LoadAudioData();
        Started?.Invoke(clip);
        lock (_gate)
        {
            // Before the old sound ends, because a sound that keeps restarting is heard as often as one that overlaps itself.
            volume *= ShareAmongTwins(channel, clip, volume);
            if (isMain) End(channel, onlyMain: true);
            Add(channel, clip, volume, start, isMain);
        }
    }

    /// <summary>Jumps to another position in the clip. The old position fades out to avoid a click.</summary>
    internal void Seek(SoundChannel channel, float time)
    {
        lock (_gate)
        {
            if (channel.Main is not { } voice) return;
            End(channel, onlyMain: true);
            Add(channel, voice.Clip, voice.Volume, time, isMain: true);
        }
    }

    internal void Stop(SoundChannel channel, bool onlyMain = false)
    {
        lock (_gate) End(channel, onlyMain);
    }

    /// <summary>Creates the samples of playing clips immediately, on this thread.</summary>
    internal void MakeSoundingClips()
    {
        for (var i = 0; i < _count; i++)
            if (!_voices[i].IsEnding) _voices[i].Clip.MakeIfWanted();
    }

    /// <summary>Removes all sounds.</summary>
    internal void Clear()
    {
        lock (_gate)
            while (_count > 0) Remove(_count - 1);
        _variations = 0;
    }

    void Add(SoundChannel channel, AudioClip clip, float volume, float start, bool isMain)
    {
        if (_count == _voices.Length)
        {
            Array.Resize(ref _voices, Math.Max(32, _count * 2));
            for (var i = _count; i < _voices.Length; i++) _voices[i] = new();
        }

        var voice = _voices[_count];
        voice.Begin(channel, clip, volume, NextPitch(clip), start, isMain);
        _count++;
        channel.Sounding++;
        if (isMain) channel.Main = voice;
    }

    /// <summary>
    /// Picks the next pitch in the clip's range by the golden ratio. Consecutive pitches always differ, and the game's random numbers are
    /// not changed.
    /// </summary>
    float NextPitch(AudioClip clip)
    {
        if (clip.Vary == 0 && clip.Steps.Length == 0) return 1;
        var place = (float)(++_variations * 0.618034 % 1);
        var semitones = clip.Vary * (place * 2 - 1);
        if (clip.Steps.Length > 0) semitones += clip.Steps[(int)(place * clip.Steps.Length)];
        return MathF.Pow(2, semitones / 12);
    }

    /// <summary>
    /// Reduces the volume when the same clip is played many times at once, as when collecting 30 pickups. Identical waves add up more than
    /// different ones do, and the limiter would turn down all other sounds.
    /// </summary>
    /// <returns>The factor for the volume of the next copy.</returns>
    float ShareAmongTwins(SoundChannel channel, AudioClip clip, float volume)
    {
        const float Window = 0.1f;
        var own = volume * channel.Volume;
        if (channel.Loop || own <= 0) return 1;

        var twins = 0f;
        for (var i = 0; i < _count; i++)
            if (_voices[i] is { IsEnding: false, Time: < Window } voice && voice.Clip == clip && voice.Channel.Pitch == channel.Pitch)
                twins += voice.Volume * voice.Channel.Volume;
        return (MathF.Sqrt(twins * twins + own * own) - twins) / own;
    }

    void End(SoundChannel channel, bool onlyMain)
    {
        for (var i = 0; i < _count; i++)
        {
            var voice = _voices[i];
            if (voice.Channel != channel || voice.IsEnding || (onlyMain && !voice.IsMain)) continue;
            voice.IsEnding = true;
            channel.Sounding--;
        }
        channel.Main = null;
    }

    void Remove(int index)
    {
        var voice = _voices[index];
        if (!voice.IsEnding)
        {
            voice.Channel.Sounding--;
            if (voice.IsMain) voice.Channel.Main = null;
        }
        voice.Forget();
        (_voices[index], _voices[--_count]) = (_voices[_count], voice);
    }
}

/// <summary>Adds reverb to a mix. Both buffers have left and right samples interleaved.</summary>
interface IReverb
{
    void Answer(ReadOnlySpan<float> sent, Span<float> mix);
}

/// <summary>A clip that is being played.</summary>
sealed class Voice
{
    // Positions are counted in 2^-32 samples, so that they stay exact in long loops.
    const int Fraction = 32;
    const long One = 1L << Fraction;

    long _place, _length;
    float _gain, _pitch, _fade;
    Recording? _samples;

    public SoundChannel Channel { get; private set; } = null!;
    public AudioClip Clip { get; private set; } = null!;
    public float Volume { get; private set; }
    public bool IsMain { get; private set; }

    /// <summary>True after a stop: the voice fades out, by default within a block, and no longer counts as playing.</summary>
    public bool IsEnding { get; set; }

    public float Time => (float)((double)Volatile.Read(ref _place) / One / Clip.Rate);

    bool IsLooping => IsMain && Channel.Loop;
    long Pace => (long)((double)Channel.Pitch * _pitch * Clip.Rate / SoundMixer.Rate * One);
    float Loudness => Channel.IsPaused ? 0 : _fade * _fade * Volume * Channel.Volume * Channel.Group.Gain;

    public void Begin(SoundChannel channel, AudioClip clip, float volume, float pitch, float start, bool isMain)
    {
        (_pitch, _fade) = (pitch, 1);
        (Channel, Clip, Volume, IsMain, IsEnding) = (channel, clip, volume, isMain, false);
        _length = (long)clip.Frames << Fraction;
        _place = start > 0 ? Math.Min((long)((double)start * clip.Rate * One), _length) : 0;
        // Don't fade in at the start of a clip, or its attack would be lost. A loop has none: it starts in the middle of a wave.
        _gain = _place == 0 && !clip.IsLoop ? Loudness : 0;
    }

    public void Forget() => (Channel, Clip, _samples) = (null!, null!, null);

    /// <summary>Advances without producing samples. Returns false at the end.</summary>
    public bool Skip(long frames)
    {
        if (IsEnding) return false;
        _gain = Loudness;
        if (Channel.IsPaused) return true;

        var pace = Pace;
        var left = pace > 0 ? (_length - _place + pace - 1) / pace : long.MaxValue;
        if (frames < left) _place += pace * frames;
        else if (!IsLooping || _length == 0) return false;
        else _place = (long)((_place + (Int128)pace * frames) % _length);
        return true;
    }

    /// <summary>Adds the next samples to the mix. Returns false at the end.</summary>
    public bool Mix(Span<float> mix)
    {
        var frames = mix.Length / 2;
        if (IsEnding) _fade = Channel.FadeOut > 0 && _gain > 0 ? Math.Max(0, _fade - frames / (Channel.FadeOut * SoundMixer.Rate)) : 0;
        // A stopped sound keeps its samples for the fade-out, since its clip is often unloaded at the same time.
        else _samples = Clip.Recording;

        var target = Loudness;
        if (_gain == 0 && target == 0)
        {
            if (IsEnding) return false;
            if (Channel.IsPaused) return true;
        }

        var slope = (target - _gain) / frames;
        var pace = Pace;
        var recording = _gain == 0 && target == 0 ? null : _samples;

        while (frames > 0)
        {
            var left = pace > 0 ? (_length - _place + pace - 1) / pace : long.MaxValue;
            var count = (int)Math.Min(frames, left);
            if (recording is not null) Read(recording, mix[..(count * 2)], pace, slope);
            _place += pace * count;
            mix = mix[(count * 2)..];
            frames -= count;

            if (_place < _length) continue;
            if (!IsLooping || _length == 0) return false;
            _place %= _length;
        }

        // A clip whose samples are not ready yet fades in when they are.
        _gain = recording is null ? 0 : target;
        return _fade > 0;
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void Read(Recording recording, Span<float> mix, long pace, float slope)
    {
        var loudness = _gain;
        var channels = recording.Channels;
        var second = channels - 1;

        if (pace == One && (_place & (One - 1)) == 0)
        {
            var samples = recording.From((int)(_place >> Fraction) + 1);
            for (int i = 0, from = 0; i + 1 < mix.Length; i += 2, from += channels)
            {
                mix[i] += samples[from] * loudness;
                mix[i + 1] += samples[from + second] * loudness;
                loudness += slope;
            }
        }
        else
        {
            var at = _place;
            for (var i = 0; i + 1 < mix.Length; i += 2)
            {
                var samples = recording.From((int)(at >> Fraction));
                var share = (uint)at * (1f / One);
                var sample = Between(samples[0], samples[channels], samples[2 * channels], samples[3 * channels], share);
                mix[i] += sample * loudness;
                mix[i + 1] += loudness * (second == 0 ? sample : Between(samples[1], samples[3], samples[5], samples[7], share));
                loudness += slope;
                at += pace;
            }
        }
        _gain = loudness;
    }

    /// <summary>Interpolates between the middle two of four samples with a smooth curve.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static float Between(float a, float b, float c, float d, float share) =>
        b + 0.5f * share * (c - a + share * (2 * a - 5 * b + 4 * c - d + share * (3 * (b - c) + d - a)));
}

/// <summary>Prevents clipping. Many loud sounds at once are turned down together, and only their first moment is softly clipped.</summary>
sealed class Limiter
{
    const float Ceiling = 0.8f;
    const int Attack = 32;

    // Per block: returns to full volume within about a quarter of a second.
    const float Recovery = 0.04f;

    float _gain = 1;

    public float Gain => _gain;

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public void Run(Span<float> stereo)
    {
        var peak = 0f;
        foreach (var sample in stereo) peak = MathF.Max(peak, MathF.Abs(sample));

        var wanted = Math.Min(_gain + (1 - _gain) * Recovery, peak > Ceiling ? Ceiling / peak : 1);
        if (_gain > 0.9999f && wanted > 0.9999f)
        {
            _gain = 1;
            return;
        }

        var frames = stereo.Length / 2;
        var ramp = wanted < _gain ? Math.Min(Attack, frames) : frames;
        var slope = (wanted - _gain) / ramp;
        for (var i = 0; i < frames; i++)
        {
            if (i < ramp) _gain += slope;
            stereo[2 * i] = Round(stereo[2 * i] * _gain);
            stereo[2 * i + 1] = Round(stereo[2 * i + 1] * _gain);
        }
        _gain = wanted;
    }

    static float Round(float sample)
    {
        var over = MathF.Abs(sample) - Ceiling;
        return over <= 0 ? sample : MathF.CopySign(Ceiling + (1 - Ceiling) * over / (over + 1 - Ceiling), sample);
    }
}
