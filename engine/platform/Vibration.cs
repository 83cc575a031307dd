namespace Engine;

/// <summary>Short effects that a vibrator knows by itself.</summary>
public enum VibrationEffect { Click, DoubleClick, Tick, Thud, Pop, HeavyClick, TextureTick }

/// <summary>Something that can shake in the player's hand.</summary>
public interface IVibrator
{
    /// <summary>Whether it can vibrate softly, or only on and off.</summary>
    bool HasAmplitudeControl { get; }

    /// <summary>Plays stretches of so many milliseconds, each with a strength from 0 to 255. Replaces what plays.</summary>
    void Play(ReadOnlySpan<long> milliseconds, ReadOnlySpan<int> strengths);

    /// <summary>Plays stretches that are off and on in turn, beginning with off. Replaces what plays.</summary>
    void Play(ReadOnlySpan<long> milliseconds);

    void Play(VibrationEffect effect);

    void Cancel();
}

/// <summary>
/// The machine's vibrator. Most have none; then every call returns quietly. Calls may come from any thread and never throw.
/// </summary>
public static class Vibration
{
    static readonly Lock gate = new();
    static IVibrator? device;

    static Vibration() => Statics.OnReset(() => Device = null);

    /// <summary>The device, if there is one.</summary>
    public static IVibrator? Device
    {
        get => device;
        set { lock (gate) device = value; }
    }

    public static bool HasAmplitudeControl
    {
        get
        {
            var can = false;
            Tell(vibrator => can = vibrator.HasAmplitudeControl);
            return can;
        }
    }

    public static void Play(long[] milliseconds, int[] strengths) => Tell(vibrator => vibrator.Play(milliseconds, strengths));
    public static void Play(long[] milliseconds) => Tell(vibrator => vibrator.Play(milliseconds));
    public static void Play(VibrationEffect effect) => Tell(vibrator => vibrator.Play(effect));
    public static void Cancel() => Tell(vibrator => vibrator.Cancel());

    static void Tell(Action<IVibrator> order)
    {
        lock (gate)
            if (device is not null) Guard.Run(order, device);
    }
}
