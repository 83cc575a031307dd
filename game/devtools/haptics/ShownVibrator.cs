/*
 * Shows the vibration that was played last as a shaking picture and a bar. While it is enabled, it
 * serves as Vibration.Device if no other device has taken that place. The Play overloads all end
 * in the one that stores a new Waveform with its start time, and each tick reads the strength of
 * that moment from it.
 */
namespace Blastrix;

/// <summary>Stands in for a vibrator, which few computers have: shakes its picture as strongly as the device would vibrate.</summary>
public class ShownVibrator : Component, IVibrator
{
    const float LargestShake = 40;

    /// <summary>Grows with the strength.</summary>
    [Authored] RectTransform _bar;
    // Set on any thread.
    volatile Waveform? _waveform;

    sealed record Waveform(long[] Milliseconds, int[] Strengths, long Start)
    {
        /// <summary>Returns 0 after the end.</summary>
        public float StrengthAt(long time)
        {
            // Takes the length of each part off the time until it falls below 0. With parts of 30,
            // 60 and 30 ms, a time of 50 leaves 20 and then -40, so the second strength counts.
            time -= Start;
            for (var i = 0; i < Milliseconds.Length; i++)
                if ((time -= Milliseconds[i]) < 0) return Strengths[i] / 255f;
            return 0;
        }
    }

    public bool HasAmplitudeControl => true;

    protected override void WhenEnabled() => Vibration.Device ??= this;

    protected override void WhenDisabled()
    {
        // Another device may hold the place, and must keep it.
        if (Vibration.Device == this) Vibration.Device = null;
    }

    protected override void WhenTicked()
    {
        var strength = _waveform?.StrengthAt(Environment.TickCount64) ?? 0;
        var angle = Chance.Cosmetic.NextSingle() * MathF.Tau;
        ((RectTransform)transform).AnchoredPosition = new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * (strength * LargestShake);
        _bar.SetAnchors(Vector2.Zero, new(Math.Max(0.03f, strength), 1));
    }

    /// <summary>
    /// The spans are copied because the waveform outlives the call. One assignment replaces the
    /// whole record, so a tick sees the old pattern or the new one, not a mixture.
    /// </summary>
    public void Play(ReadOnlySpan<long> milliseconds, ReadOnlySpan<int> strengths) =>
        _waveform = new([.. milliseconds], [.. strengths], Environment.TickCount64);

    public void Play(ReadOnlySpan<long> milliseconds)
    {
        var strengths = new int[milliseconds.Length];
        // Without strengths, a pattern starts with a pause: [0, 100] becomes strengths [0, 255],
        // which is 100 ms at full strength.
        for (var i = 1; i < strengths.Length; i += 2) strengths[i] = 255;
        Play(milliseconds, strengths);
    }

    public void Play(VibrationEffect effect)
    {
        if (effect == VibrationEffect.DoubleClick) Play([30, 60, 30], [200, 0, 200]);
        else Play([effect is VibrationEffect.Thud or VibrationEffect.HeavyClick ? 60 : 30],
        [effect is VibrationEffect.Tick or VibrationEffect.TextureTick ? 90 : 200]);
    }

    public void Cancel() => _waveform = null;
}
