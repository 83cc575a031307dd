using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Engine;

/// <summary>
/// The live reverb: tone filters, a pre-delay with early reflections, four all-pass diffusers and a feedback network of eight delay
/// lines. Levels and delays move to new settings within a block, so that changing them does not click.
/// </summary>
sealed class ZoneReverb : IReverb
{
    const int Rate = SoundMixer.Rate, Lines = 8, Diffusers = 4;
    const int InputMask = (1 << 15) - 1, LineMask = (1 << 13) - 1, DiffuserMask = (1 << 10) - 1;

    // Keeps the fading tail above denormal numbers, which are very slow to process.
    const float Bias = 1e-15f;

    // In samples. All are prime numbers, so that no pitch resonates.
    static readonly int[] LineLengths = [1_657, 2_719, 2_011, 3_299, 2_357, 3_907, 3_023, 4_513];
    static readonly int[] DiffuserLengths = [179, 293, 467, 719];

    readonly Lock _gate = new();
    readonly float[] _input = new float[InputMask + 1];
    readonly float[] _diffused = new float[(DiffuserMask + 1) * Diffusers];
    readonly float[] _lines = new float[(LineMask + 1) * Lines];

    ReverbSettings? _wanted;
    ReverbSettings _last;
    Vector256<float> _lineLows;
    float _belowTreble, _bass;
    int _now, _tailFrames;

    /// <summary>Set from the game's thread. With null, there is no further input, and the tail fades out.</summary>
    public ReverbSettings? Settings
    {
        set
        {
            lock (_gate) _wanted = value;
        }
    }

    public void Answer(ReadOnlySpan<float> sent, Span<float> mix)
    {
        ReverbSettings? settings;
        lock (_gate) settings = _wanted;

        if (settings is { } on) _tailFrames = (int)((1 + 2 * on.DecayTime * Math.Max(1, on.TrebleDecay)) * Rate);
        else if (_tailFrames > 0) _tailFrames -= sent.Length / 2;
        else return;

        var next = settings ?? _last with { Room = 0 };
        Run(sent, mix, _last, next);
        _last = next;
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void Run(ReadOnlySpan<float> sent, Span<float> mix, in ReverbSettings from, in ReverbSettings to)
    {
        var (trebleShare, bassShare) = (FilterShare(to.TrebleFrom), FilterShare(to.BassUpTo));
        var (keepLows, keepHighs) = (Feedback(to.DecayTime), Feedback(to.DecayTime * to.TrebleDecay));
        var (earlyFrom, earlyTo) = ((int)(from.EarlyDelay * Rate), (int)(to.EarlyDelay * Rate));
        var (lateFrom, lateTo) = (earlyFrom + (int)(from.LateDelay * Rate), earlyTo + (int)(to.LateDelay * Rate));
        var diffusion = 0.7f * to.Diffusion;

        // Scaled so that the tail has the energy of the sound itself, regardless of its length.
        var feed = MathF.Sqrt(1 - Vector256.Dot(keepLows, keepLows) / Lines) * Vector256.Create(1f, 1, -1, 1, -1, -1, 1, -1);
        var dense = to.Density;
        var norm = 1 / MathF.Sqrt(2 + 2 * dense * dense);
        var toLeft = Vector256.Create(1, 0, -dense, 0, dense, 0, -1, 0) * norm;
        var toRight = Vector256.Create(0, 1, 0, -dense, 0, -1, 0, dense) * norm;

        var lows = _lineLows;
        var frames = sent.Length / 2;
        for (var i = 0; i < frames; i++, _now = (_now + 1) & InputMask)
        {
            var t = (i + 1f) / frames;
            var sound = (sent[2 * i] + sent[2 * i + 1]) * 0.5f * float.Lerp(from.Room, to.Room, t) + Bias;
            _belowTreble += (sound - _belowTreble) * trebleShare;
            sound = float.Lerp(_belowTreble, sound, to.Treble);
            _bass += (sound - _bass) * bassShare;
            _input[_now] = sound - _bass * (1 - to.Bass);

            var early =
                Vector128.Lerp(Reflections(earlyFrom), Reflections(earlyTo), Vector128.Create(t)) * float.Lerp(from.Early, to.Early, t);
            var late = Diffuse(float.Lerp(Input(lateFrom), Input(lateTo), t), diffusion);

            var heard = Vector256.Create(Line(0), Line(1), Line(2), Line(3), Line(4), Line(5), Line(6), Line(7));
            lows += (heard - lows) * trebleShare;
            var kept = lows * keepLows + (heard - lows) * keepHighs;
            (kept - Vector256.Create(Vector256.Sum(kept) * (2f / Lines)) + feed * late).CopyTo(_lines, (_now & LineMask) * Lines);

            var tail = float.Lerp(from.Late, to.Late, t);
            mix[2 * i] += early[0] + early[2] + Vector256.Dot(heard, toLeft) * tail;
            mix[2 * i + 1] += early[1] + early[3] + Vector256.Dot(heard, toRight) * tail;
        }
        _lineLows = lows;
    }

    static float FilterShare(float hertz) => 1 - MathF.Exp(-MathF.Tau * hertz / Rate);

    /// <summary>Returns the factor per round for each line with which a sound decays by 60 dB in the given time.</summary>
    static Vector256<float> Feedback(float seconds) =>
        Vector256.Exp(Vector256.ConvertToSingle(Vector256.Create(LineLengths)) * (MathF.Log(0.001f) / (seconds * Rate)));

    /// <summary>Returns two reflections per ear, in the order left, right, left, right.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    Vector128<float> Reflections(int delay) =>
        Vector128.Create(Input(delay), Input(delay + 311), Input(delay + 1_123), Input(delay + 1_601)) * Vector128.Create(0.8f, 0.8f,
            -0.6f, 0.6f);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    float Diffuse(float sound, float amount)
    {
        for (var i = 0; i < Diffusers; i++)
        {
            var delayed = _diffused[((_now - DiffuserLengths[i]) & DiffuserMask) * Diffusers + i];
            var stored = _diffused[(_now & DiffuserMask) * Diffusers + i] = sound + delayed * amount;
            sound = delayed - stored * amount;
        }
        return sound;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    float Input(int delay) => _input[(_now - delay) & InputMask];

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    float Line(int line) => _lines[((_now - LineLengths[line]) & LineMask) * Lines + line];
}
