using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Engine;

/// <summary>
/// Adds the reverb of a small room to a sound when it is created, with eight echoes that feed into each other and gradually lose their
/// treble.
/// </summary>
sealed class Room
{
    const int Echoes = 8;

    // In seconds, without a common divisor, so that the room does not resonate at any pitch.
    static readonly float[] Lengths = [0.0113f, 0.0149f, 0.0191f, 0.0229f, 0.0277f, 0.0331f, 0.0389f, 0.0437f];

    // The samples of all echoes at the same time are adjacent, so that they can be processed together.
    readonly float[] _past;
    readonly int[] _delays = new int[Echoes];
    readonly Vector256<float> _keep;
    readonly float _treble, _bass;

    /// <param name="rate">samples per second</param>
    /// <param name="seconds">the time until the room is silent</param>
    public Room(int rate, float seconds)
    {
        for (var i = 0; i < Echoes; i++)
        {
            _delays[i] = (int)(Lengths[i] * rate);
            _keep = _keep.WithElement(i, MathF.Pow(0.001f, Lengths[i] / seconds));
        }
        _past = new float[BitOperations.RoundUpToPowerOf2((uint)_delays[^1] + 1) * Echoes];
        _treble = 1 - MathF.Exp(-MathF.Tau * 4_500 / rate);
        _bass = 1 - MathF.Exp(-MathF.Tau * 180 / rate);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public void Answer(float[] left, float[] right, float share)
    {
        var toLeft = Vector256.Create(share, 0, -share, 0, share, 0, -share, 0);
        var toRight = Vector256.Create(0, share, 0, -share, 0, share, 0, -share);
        var dull = Vector256<float>.Zero;
        var around = _past.Length - 1;
        var deep = 0f;

        for (var i = 0; i < left.Length; i++)
        {
            var now = i * Echoes;
            var heard = Vector256.Create(
                Past(now, 0), Past(now, 1), Past(now, 2), Past(now, 3), Past(now, 4), Past(now, 5), Past(now, 6), Past(now, 7));

            // Keep the bass out of the room, where single notes would boom.
            var sound = (left[i] + right[i]) * 0.5f;
            deep += (sound - deep) * _bass;

            dull += (heard - dull) * _treble;
            var shared = Vector256.Create(sound - deep) - _keep * Vector256.Sum(dull) * (2f / Echoes);
            (shared + _keep * dull).CopyTo(_past, now & around);

            left[i] += Vector256.Sum(heard * toLeft);
            right[i] += Vector256.Sum(heard * toRight);
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    float Past(int now, int echo) => _past[((now - _delays[echo] * Echoes) & (_past.Length - 1)) + echo];
}
