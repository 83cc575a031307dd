using System.Numerics;
using Engine;

namespace Listen;

/// <summary>The level of each third of an octave, every 20 ms. If two effects differ only slightly here, they also sound alike.</summary>
sealed class Spectrogram
{
    const int Rate = SoundRecorder.Rate, Window = 2048, Hop = Rate / 50, Bands = 25;
    const float LowestBand = 50, Floor = -60;
    /// <summary>The bands at 3.2, 4 and 5 kHz.</summary>
    const int TrebleOctave = 6;

    /// <summary>
    /// In decibels relative to the strongest band of the whole sound: all bands at one time, followed by those at the next.
    /// </summary>
    readonly float[] levels;

    public Spectrogram(float[] stereo)
    {
        var moments = Math.Max(1, stereo.Length / 2 / Hop);
        levels = new float[moments * Bands];
        var wave = new Complex[Window];
        for (var moment = 0; moment < moments; moment++)
        {
            for (var i = 0; i < Window; i++)
            {
                var at = 2 * (moment * Hop + i - Window / 4);
                var sample = at < 0 || at + 1 >= stereo.Length ? 0 : stereo[at] + stereo[at + 1];
                wave[i] = sample * (0.5 - 0.5 * Math.Cos(Math.Tau * i / Window));
            }
            Transform(wave);
            for (var band = 0; band < Bands; band++)
            {
                var centre = LowestBand * Math.Pow(2, band / 3.0) * Window / Rate;
                var (from, to) = ((int)Math.Round(centre * 0.891), (int)Math.Round(centre * 1.122));
                var energy = 1e-12;
                for (var i = from; i <= to; i++) energy += wave[i].Magnitude * wave[i].Magnitude;
                levels[moment * Bands + band] = 10 * (float)Math.Log10(energy);
            }
        }

        var strongest = levels.Max();
        for (var i = 0; i < levels.Length; i++) levels[i] = Math.Max(Floor, levels[i] - strongest);
        var audible = Array.FindLastIndex(levels, level => level > Floor) / Bands + 1;
        Array.Resize(ref levels, audible * Bands);
    }

    /// <summary>Returns the average difference in decibels, where at least one of the effects is audible.</summary>
    public float DifferenceTo(Spectrogram other)
    {
        var (longer, shorter) = levels.Length > other.levels.Length ? (levels, other.levels) : (other.levels, levels);
        var (sum, count) = (0f, 0);
        for (var i = 0; i < longer.Length; i++)
        {
            var (a, b) = (longer[i], i < shorter.Length ? shorter[i] : Floor);
            if (Math.Max(a, b) <= Floor) continue;
            sum += Math.Abs(a - b);
            count++;
        }
        return sum / count;
    }

    /// <summary>Returns the average level of the octave around 4 kHz relative to the strongest octave.</summary>
    public float Treble
    {
        get
        {
            var octaves = new double[Bands / 3];
            for (var i = 0; i < levels.Length; i++)
                if (i % Bands / 3 < octaves.Length) octaves[i % Bands / 3] += Math.Pow(10, levels[i] / 10);
            return 10 * (float)Math.Log10(octaves[TrebleOctave] / octaves.Max());
        }
    }

    /// <summary>The fast Fourier transform, in place.</summary>
    static void Transform(Complex[] wave)
    {
        for (int i = 1, mirrored = 0; i < wave.Length; i++)
        {
            var bit = wave.Length >> 1;
            for (; (mirrored & bit) != 0; bit >>= 1) mirrored ^= bit;
            mirrored ^= bit;
            if (i < mirrored) (wave[i], wave[mirrored]) = (wave[mirrored], wave[i]);
        }
        for (var size = 2; size <= wave.Length; size *= 2)
        {
            var step = Complex.FromPolarCoordinates(1, -Math.Tau / size);
            for (var start = 0; start < wave.Length; start += size)
            {
                var turn = Complex.One;
                for (var i = start; i < start + size / 2; i++, turn *= step)
                {
                    var odd = wave[i + size / 2] * turn;
                    (wave[i], wave[i + size / 2]) = (wave[i] + odd, wave[i] - odd);
                }
            }
        }
    }
}
