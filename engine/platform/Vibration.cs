namespace Engine;

/// <summary>Short effects that are built into vibration devices.</summary>
public enum VibrationEffect { Click, DoubleClick, Tick, Thud, Pop, HeavyClick, TextureTick }

/// <summary>A vibration device.</summary>
public interface IVibrator
{
    /// <summary>Whether the strength can be controlled. Otherwise, it can only be switched on and off.</summary>
    bool HasAmplitudeControl { get; }

    /// <summary>
    /// Plays a sequence of durations in milliseconds, each with a strength from 0 to 255. Replaces the current vibration.
    /// </summary>
    void Play(ReadOnlySpan<long> milliseconds, ReadOnlySpan<int> strengths);

    /// <summary>Plays a sequence of durations that are alternately off and on, starting with off. Replaces the current vibration.</summary>
    void Play(ReadOnlySpan<long> milliseconds);

    void Play(VibrationEffect effect);

    void Cancel();
}

/// <summary>
/// The computer's vibration device. Most have none, and then the methods do nothing. They can be called on any thread and never throw.
/// </summary>
public static class Vibration
{
    static readonly Lock _gate = new();
    static IVibrator? _device;

    static Vibration() => Statics.OnReset(() => Device = null);

    /// <summary>The device, or null if there is none.</summary>
    public static IVibrator? Device
    {
        get => _device;
        set { lock (_gate) _device = value; }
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
        lock (_gate)
            if (_device is not null) Guard.Run(order, _device);
    }
}
