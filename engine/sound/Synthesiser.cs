/*
 * Turns a patch into finished samples. Render plays the patch's own layers and then the notes of
 * its lines. Play splits each of them into grains, and Grain adds these to the shared left and
 * right buffers, step by step. The mix then loses its lowest frequencies, gets its room, and is
 * folded, interleaved and scaled by Finish. One random generator runs through all of this by
 * reference, so an added, removed or reordered draw changes the random values of whatever is
 * rendered after it.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;

namespace Engine;

/// <summary>Computes the samples of a patch. The same patch always gives the same result, including its random variation.</summary>
static class Synthesiser
{
    // Values that change over time are updated once per step, about every 0.7 milliseconds. The volume is interpolated in between.
    const int Step = 32;

    // If a sound cannot reach its level without exceeding this peak, it stays quieter.
    const float Ceiling = 0.8f;

    /// <summary>Returns the samples: mono, or interleaved stereo if the patch uses panning.</summary>
    public static float[] Render(SoundPatch patch)
    {
        var end = (int)MathF.Ceiling((patch.LastEnd + patch.RoomTail) * patch.Rate);
        // Grain writes whole steps, so its last one can run up to 31 frames past the end of the
        // grain. The padding takes that overrun.
        var left = new float[Math.Max(end, patch.Frames) + 2 * Step];
        var right = patch.IsStereo ? new float[left.Length] : null;
        var chance = new Chance(0x9E3779B9);

        foreach (var layer in patch.Layers) Play(layer, 0, 1, 1, layer.Length);
        foreach (var line in patch.Lines)
            for (var round = 0; round < patch.RoundsOf(line); round++)
                foreach (var note in line.Score.Notes)
                {
                    // Sway only delays a note, never advances it. This draw happens even without
                    // sway, while the one for the touch does not.
                    var late = line.Sway * MathF.Abs(chance.Next());
                    var touch = line.Volume * note.Volume * (line.Sway > 0 ? 1 + 0.15f * chance.Next() : 1);
                    var at = patch.Seconds(round * line.Score.Beats + note.Beat) + late;
                    foreach (var layer in line.Voice) Play(layer, at, note.Pitch, touch, patch.Seconds(note.Beats));
                }

        // Runs before the room and the scaling, so that an inaudible offset neither feeds the
        // reverb nor counts towards the peak.
        WithoutRumbleBelowHearing(left, patch.Rate);
        if (right is not null) WithoutRumbleBelowHearing(right, patch.Rate);
        if (patch.Room > 0) new Room(patch.Rate, patch.RoomTime).Answer(left, right!, patch.Room);
        return Finish(patch, left, right);

        // Grain n starts n times Every after the first. Scatter delays the later ones by a share
        // of Every without adding up, and the first stays exact. The volume shrinks after each
        // grain: with a Fade of 0.5, they get 1, 0.5, 0.25.
        void Play(SoundLayer layer, float at, float pitch, float volume, float held)
        {
            at += layer.At;
            for (var grain = 0; grain < layer.Times; grain++)
            {
                var start = at + (grain + (grain > 0 ? layer.Scatter * MathF.Abs(chance.Next()) : 0)) * layer.Every;
                // Detune is in octaves, so 1/12 allows up to a semitone either way. The shift goes
                // to Grain twice: within the pitch, and alone as the colour that moves the
                // filters. The filters thus ignore the pitch of the note.
                var shift = layer.Detune > 0 ? MathF.Pow(2, layer.Detune * chance.Next()) : 1;
                var pan = layer.Pan + layer.Spread * chance.Next();
                Grain(layer, (int)(start * patch.Rate), patch.Rate, pitch * shift, shift, volume, pan, held, ref chance, left, right);
                volume *= layer.Fade;
            }
        }
    }

    /// <summary>
    /// Phases, filter memory and the last loudness live across the steps, which makes the step
    /// borders seamless. Pitch and filter frequencies are read at the start of a step, the volume
    /// at its end.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static void Grain(
        SoundLayer layer, int start, int rate, float pitch, float colour, float volume, float pan, float held,
        ref Chance chance, float[] left, float[]? right)
    {
        // A centred sound has full volume on both sides, and panning only lowers the far side: 0.5
        // gives 0.5 left and 1 right.
        var leftShare = Math.Clamp(1 - pan, 0, 1);
        var rightShare = Math.Clamp(1 + pan, 0, 1);
        var loudness = Loudness(layer.VolumeRoots, 0) * volume;
        var drive = layer.Drive;
        double phase = 0, bendPhase = 0;
        float rumble = 0;
        Filter low = default, high = default, band = default;
        Span<float> samples = stackalloc float[Step];

        for (int done = 0, frames = (int)(layer.LengthIfHeld(held) * rate); done < frames; done += Step)
        {
            var time = (float)done / rate;
            var hertz = Glide(layer.Pitch, time) * pitch;
            // Vibrato holds its frequency in hertz, then its depth in semitones.
            if (layer.Vibrato.Length > 0) hertz *= MathF.Pow(2, layer.Vibrato[1] / 12 * MathF.Sin(MathF.Tau * layer.Vibrato[0] * time));
            // Cycles per frame, kept below 0.5, the highest frequency that samples can represent.
            var turn = Math.Min(hertz / rate, 0.45f);

            switch (layer.Wave)
            {
                case Wave.Noise:
                    foreach (ref var sample in samples) sample = chance.Next();
                    break;
                case Wave.Rumble:
                    // Each value keeps 98.5% of the previous one, which favours low frequencies.
                    // The factor 0.17 compensates for the build-up: 0.17² / (1 - 0.985²) is about
                    // 0.97, so the power stays close to that of plain noise.
                    foreach (ref var sample in samples) sample = rumble = rumble * 0.985f + chance.Next() * 0.17f;
                    break;
                default:
                    var bendTurn = turn * layer.BendRatio;
                    Swing(layer.Wave, samples, phase, turn, bendPhase, bendTurn, Straight(layer.Bend, time));
                    // Use double precision across steps to keep long notes in tune.
                    phase += (double)turn * Step;
                    // Only the fraction matters to the wave. Keeping the phase below 1 preserves
                    // its precision when Swing converts it to float.
                    phase -= Math.Floor(phase);
                    bendPhase += (double)bendTurn * Step;
                    bendPhase -= Math.Floor(bendPhase);
                    break;
            }

            // Lifts quiet samples while 1 stays 1: with a drive of 1, 0.5 becomes 1 / 1.5 = 0.67.
            // As the filters come later, they also shape the overtones that this adds.
            if (drive > 0)
                foreach (ref var sample in samples)
                    sample *= (1 + drive) / (1 + drive * MathF.Abs(sample));

            if (layer.LowPass.Length > 0) low.Run(samples, FilterKind.Low, Glide(layer.LowPass, time) * colour / rate, layer.Resonance);
            if (layer.BandPass.Length > 0) band.Run(samples, FilterKind.Band, Glide(layer.BandPass, time) * colour / rate, layer.Resonance);
            if (layer.HighPass.Length > 0) high.Run(samples, FilterKind.High, Glide(layer.HighPass, time) * colour / rate, 0.7f);

            var end = (float)(done + Step) / rate;
            var next = Loudness(layer.VolumeRoots, end) * volume;
            // Fades by the square of the remaining share, reaching 0 at held + Release. Halfway
            // through, a quarter of the volume is left.
            if (layer.Release > 0 && end > held)
            {
                var rest = Math.Max(0, 1 - (end - held) / layer.Release);
                next *= rest * rest;
            }
            // The factor is 1 at time 0 and dips to 1 minus the depth, so it agrees with the
            // initial loudness, which is computed without tremolo.
            if (layer.Tremolo.Length > 0) next *= 1 - layer.Tremolo[1] * (0.5f - 0.5f * MathF.Cos(MathF.Tau * layer.Tremolo[0] * end));

            var slope = (next - loudness) / Step;
            Add(samples, left.AsSpan(start + done, Step), loudness * leftShare, slope * leftShare);
            if (right is not null) Add(samples, right.AsSpan(start + done, Step), loudness * rightShare, slope * rightShare);
            loudness = next;
        }
    }

    /// <summary>
    /// Works on groups of eight and ignores a remainder, so Step must be a multiple of 8. The last
    /// of 32 samples gets loudness + 31 * slope, and the next step continues with exactly one slope
    /// more.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static void Add(Span<float> step, Span<float> mix, float loudness, float slope)
    {
        var from = MemoryMarshal.Cast<float, Vector256<float>>(step);
        var to = MemoryMarshal.Cast<float, Vector256<float>>(mix);
        var ramp = Vector256.Create(loudness) + Vector256<float>.Indices * slope;
        for (var i = 0; i < from.Length && i < to.Length; i++, ramp += Vector256.Create(8 * slope)) to[i] += from[i] * ramp;
    }

    /// <summary>Computes the wave for a whole step.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static void Swing(Wave wave, Span<float> step, double phase, float turn, double bendPhase, float bendTurn, float bend)
    {
        var eight = MemoryMarshal.Cast<float, Vector256<float>>(step);
        var count = Vector256<float>.Indices;
        for (var i = 0; i < eight.Length; i++, count += Vector256.Create(8f))
        {
            var place = Vector256.Create((float)phase) + count * turn;
            // The bend shifts the position within the wave, in turns. The result may leave the
            // range from 0 to 1, so each wave below wraps it itself.
            if (bend > 0) place += Sine(Vector256.Create((float)bendPhase) + count * bendTurn) * bend;
            eight[i] = wave switch
            {
                Wave.Sine => Sine(place),
                Wave.Triangle => Triangle(place),
                _ => place - Vector256.Floor(place),
            };
        }

        // For these two waves, the step so far holds only positions from 0 to 1. The saw jumps at
        // 0. The square jumps up at 0 and down at 0.5, hence a second corner, looked up half a
        // turn away.
        if (wave == Wave.Saw)
            foreach (ref var sample in step)
                sample = 2 * sample - 1 - Corner(sample, turn);
        else if (wave == Wave.Square)
            foreach (ref var sample in step)
                sample = (sample < 0.5f ? 1 : -1) + Corner(sample, turn) - Corner(sample < 0.5f ? sample + 0.5f : sample - 0.5f, turn);
    }

    /// <summary>Returns the sine of an angle given in full turns, with an error below 0.00001.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static Vector256<float> Sine(Vector256<float> turns)
    {
        // Reduce the angle to the quarter around 0, where a short polynomial is sufficient.
        var half = turns - Vector256.Floor(turns) - Vector256.Create(0.5f);
        // Mirrors the angle at the peaks: 0.4 turns gives a half of -0.1 and a quarter of 0.1,
        // which has the same sine. The sign is positive in the first half of the turn.
        var quarter = Vector256.Create(0.25f) - Vector256.Abs(Vector256.Abs(half) - Vector256.Create(0.25f));
        var x = Vector256.CopySign(quarter, -half) * MathF.Tau;
        var square = x * x;
        return x * (Vector256<float>.One
            + square * (Vector256.Create(-0.16666657f) + square * (Vector256.Create(0.00833302f) - square * 0.00019515f)));
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static Vector256<float> Triangle(Vector256<float> turns)
    {
        // The quarter turn makes it start like a sine: 0 at 0, 1 at 0.25 and -1 at 0.75.
        turns += Vector256.Create(0.25f);
        return Vector256<float>.One - 4 * Vector256.Abs(turns - Vector256.Floor(turns) - Vector256.Create(0.5f));
    }

    /// <summary>Smooths a jump of the waveform, which would otherwise add frequencies that don't belong there.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static float Corner(float place, float turn)
    {
        // Only the frame on either side of a jump is changed. The correction runs from 0 to 1
        // before it and from -1 to 0 after it, so both sides of a saw meet at 0. If turn is 0,
        // neither division is reached.
        if (place < turn)
        {
            var x = place / turn;
            return x + x - x * x - 1;
        }
        if (place > 1 - turn)
        {
            var x = (place - 1) / turn;
            return x * x + x + x + 1;
        }
        return 0;
    }

    // Interpolate the perceived loudness, which is the cube root of the amplitude.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static float Loudness(float[] roots, float time)
    {
        var root = Straight(roots, time);
        return root * root * root;
    }

    /// <summary>
    /// Interpolates by ratio, as pitch is heard: halfway from 200 to 800 lies 400. Equal ends skip
    /// the division, so a constant 0 works, but a changing path needs values above 0.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static float Glide(float[] path, float time)
    {
        var (from, to, share) = Around(path, time);
        return from == to ? from : from * MathF.Pow(to / from, share);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static float Straight(float[] path, float time)
    {
        var (from, to, share) = Around(path, time);
        return from + (to - from) * share;
    }

    /// <summary>
    /// A path alternates values and times, beginning and ending with a value. For [1, 0.5, 0], time
    /// 0.25 gives 1, 0 and a share of 0.5, and from 0.5 on the last value holds. Two equal times
    /// make a jump, as the empty stretch between them is never chosen.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static (float From, float To, float Share) Around(float[] path, float time)
    {
        var start = 0f;
        for (var i = 1; i < path.Length; i += 2)
        {
            if (time < path[i]) return (path[i - 1], path[i + 1], (time - start) / (path[i] - start));
            start = path[i];
        }
        return (path[^1], path[^1], 0);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static void WithoutRumbleBelowHearing(float[] samples, int rate)
    {
        // The share of the output kept per frame, for a limit near 16 Hz. A constant input has no
        // differences, so its output decays to 0.
        var keep = 1 - MathF.Tau * 16 / rate;
        float last = 0, result = 0;
        for (var i = 0; i < samples.Length; i++)
        {
            var sample = samples[i];
            samples[i] = result = sample - last + keep * result;
            last = sample;
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static float[] Finish(SoundPatch patch, float[] left, float[]? right)
    {
        var frames = patch.Frames;
        var channels = right is null ? 1 : 2;
        var sound = new float[frames * channels];

        for (var channel = 0; channel < channels; channel++)
        {
            var source = channel == 0 ? left : right!;
            // In a loop, whatever sounds beyond the end wraps round to the start, so the
            // repetition is seamless. Otherwise it is cut off.
            var length = patch.Loop > 0 ? source.Length : frames;
            for (int i = 0, to = channel; i < length; i++)
            {
                sound[to] += source[i];
                to += channels;
                if (to >= sound.Length) to = channel;
            }
        }

        var peak = 0f;
        foreach (var sample in sound) peak = MathF.Max(peak, MathF.Abs(sample));
        // Silence gets 0 rather than a division by zero. Without a level, the patch's own peak is
        // met exactly.
        var gain = peak == 0 ? 0
            : patch.Level == SoundLevel.None ? patch.Peak / peak
            : Math.Min(Ceiling / peak, LoudnessMeter.GainFor(patch.Level, sound, channels, patch.Rate));
        for (var i = 0; i < sound.Length; i++) sound[i] *= gain;

        // Fade out the last 5 ms, in case the room or a filter is not silent yet.
        if (patch.Loop == 0)
        {
            var fade = Math.Min(sound.Length, patch.Rate / 200 * channels);
            for (var i = 1; i <= fade; i++) sound[^i] *= (i - 1f) / fade;
        }
        return sound;
    }

    /// <summary>Reproducible random numbers between -1 and 1.</summary>
    struct Chance(uint state)
    {
        /// <summary>
        /// Changes its own state, so it must be passed by reference: a copy would repeat the same
        /// values. The state must not start at 0, which the shifts would never leave.
        /// </summary>
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        public float Next()
        {
            state ^= state << 13;
            state ^= state >> 17;
            state ^= state << 5;
            return (int)state * (1f / int.MaxValue);
        }
    }

    enum FilterKind { Low, Band, High }

    /// <summary>A filter that stays stable while its frequency changes.</summary>
    struct Filter
    {
        /// <summary>
        /// The first two are the filter's memory, and zeros mean silence. The others are cached for
        /// the last frequency only, so the resonance must stay the same throughout the life of a
        /// filter.
        /// </summary>
        float _first, _second, _g, _a, _lastTurn;

        [MethodImpl(MethodImplOptions.AggressiveOptimization)]
        public void Run(Span<float> samples, FilterKind kind, float turn, float resonance)
        {
            var damping = 1 / resonance;
            if (turn != _lastTurn)
            {
                _lastTurn = turn;
                // The tangent grows without limit towards 0.5, hence the cap.
                _g = MathF.Tan(MathF.PI * Math.Min(turn, 0.45f));
                _a = 1 / (1 + _g * (_g + damping));
            }
            // High is the input minus the low and damped band parts. The damping also gives the
            // band a gain of 1 at its centre.
            var (fromInput, fromLow, fromBand) = kind switch
            {
                FilterKind.Low => (0f, 1f, 0f),
                FilterKind.Band => (0f, 0f, damping),
                _ => (1f, -1f, -damping),
            };

            var (one, two, fromDifference, fromFirst) = (_first, _second, _a * _g, _a);
            for (var i = 0; i < samples.Length; i++)
            {
                var input = samples[i];
                var band = fromFirst * one + fromDifference * (input - two);
                var low = two + _g * band;
                one = 2 * band - one;
                two = 2 * low - two;
                samples[i] = fromInput * input + fromLow * low + fromBand * band;
            }
            (_first, _second) = (one, two);
        }
    }
}
