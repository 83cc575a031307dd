using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Engine;

/// <summary>
/// The answer of a small room, laid into a sound as it is made: eight echoes that feed each other and lose their treble on the way.
/// </summary>
sealed class Room
{
    const int Echoes = 8;

    // Seconds, without a common measure: no tone rings out of the room.
    static readonly float[] Lengths = [0.0113f, 0.0149f, 0.0191f, 0.0229f, 0.0277f, 0.0331f, 0.0389f, 0.0437f];

    // One moment of all echoes lies together, so that they are heard and fed as one.
    readonly float[] past;
    readonly int[] delays = new int[Echoes];
    readonly Vector256<float> keep;
    readonly float treble, bass;

    /// <param name="rate">samples a second</param>
    /// <param name="seconds">until the room has fallen silent</param>
    public Room(int rate, float seconds)
    {
        for (var i = 0; i < Echoes; i++)
        {
            delays[i] = (int)(Lengths[i] * rate);
            keep = keep.WithElement(i, MathF.Pow(0.001f, Lengths[i] / seconds));
        }
        past = new float[BitOperations.RoundUpToPowerOf2((uint)delays[^1] + 1) * Echoes];
        treble = 1 - MathF.Exp(-MathF.Tau * 4_500 / rate);
        bass = 1 - MathF.Exp(-MathF.Tau * 180 / rate);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public void Answer(float[] left, float[] right, float share)
    {
        var toLeft = Vector256.Create(share, 0, -share, 0, share, 0, -share, 0);
        var toRight = Vector256.Create(0, share, 0, -share, 0, share, 0, -share);
        var dull = Vector256<float>.Zero;
        var around = past.Length - 1;
        var deep = 0f;

        for (var i = 0; i < left.Length; i++)
        {
            var now = i * Echoes;
            var heard = Vector256.Create(
                Past(now, 0), Past(now, 1), Past(now, 2), Past(now, 3), Past(now, 4), Past(now, 5), Past(now, 6), Past(now, 7));

            // Bass stays out of the room, where it would boom on single notes.
            var sound = (left[i] + right[i]) * 0.5f;
            deep += (sound - deep) * bass;

            dull += (heard - dull) * treble;
            var shared = Vector256.Create(sound - deep) - keep * Vector256.Sum(dull) * (2f / Echoes);
            (shared + keep * dull).CopyTo(past, now & around);

            left[i] += Vector256.Sum(heard * toLeft);
            right[i] += Vector256.Sum(heard * toRight);
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    float Past(int now, int echo) => past[((now - delays[echo] * Echoes) & (past.Length - 1)) + echo];
}
