using System.Text.Json;

namespace Blastrix;

/// <summary>Effects that are built into a phone's vibrator.</summary>
public enum AndroidPredefinedEffect { Click = 0, DoubleClick = 1, Tick = 2, Thud = 3, Pop = 4, HeavyClick = 5, TextureTick = 6 }

/// <summary>The same for the other kind of phone.</summary>
public enum iOSPredefinedEffect
{
    NotificationError = 0, NotificationSuccess = 1, NotificationWarning = 2, ImpactLight = 3, ImpactMedium = 4, ImpactHeavy = 5,
    ImpactSoft = 6, ImpactRigid = 7, SelectionFeedback = 8,
}

/// <summary>
/// Plays patterns on the device's vibrator; without one it does nothing. Patterns can overlap: whenever one starts or ends, the vibrator
/// gets a new waveform of everything that is left to play. A timer thread ends them.
/// </summary>
public static class BuzzwellsPlayer
{
    const float TickSeconds = 0.01f, TapSeconds = 0.05f;

    static readonly TimeSpan _tick = TimeSpan.FromMilliseconds(10);
    /// <summary>Guards the list, the clock and the timer. Never held during a callback or a call to the vibrator.</summary>
    static readonly Lock _hapticsLock = new();
    /// <summary>Prevents a waveform from being sent after a newer one from the other thread.</summary>
    static readonly Lock _sendLock = new();
    static readonly List<HapticInfo> _hapticInfos = [];
    static ITimer? _timer;
    static float _playbackTime;

    static BuzzwellsPlayer() => Statics.OnReset(() =>
    {
        (OnHapticStarted, OnHapticEnded, IsHapticEnabled) = (null, null, true);
        lock (_hapticsLock)
        {
            _hapticInfos.Clear();
            _timer?.Dispose();
            (_timer, _playbackTime, Time) = (null, 0, TimeProvider.System);
        }
    });

    public static event Action<HapticInfo>? OnHapticStarted;
    /// <summary>Raised once for each pattern. Runs on the timer's thread, unless the pattern was stopped.</summary>
    public static event Action<HapticInfo>? OnHapticEnded;

    /// <summary>Setting it to false does not stop patterns that are already playing.</summary>
    public static bool IsHapticEnabled { get; set; } = true;

    /// <summary>The clock that all patterns share, in seconds; 0 while nothing plays.</summary>
    public static float PlaybackTime
    {
        get { lock (_hapticsLock) return _playbackTime; }
        set { lock (_hapticsLock) _playbackTime = value; }
    }

    internal static TimeProvider Time { get; set; } = TimeProvider.System;

    public static bool HasAmplitudeControl() => Vibration.HasAmplitudeControl;

    public static void PlayPredefinedHaptic(iOSPredefinedEffect iOSHaptic, AndroidPredefinedEffect androidHaptic)
    {
        if (IsHapticEnabled) Vibration.Play((VibrationEffect)androidHaptic);
    }

    /// <summary>Plays a constant vibration. Like all play methods, returns null if nothing was started.</summary>
    public static HapticInfo? PlayFlat(float duration, float intensity, float sharpness)
    {
        if (!IsHapticEnabled) return null;
        (intensity, sharpness) = (intensity.Clamp01(), sharpness.Clamp01());
        // With this threshold, a vibrator without amplitude control is on at any intensity.
        return Play([0, Math.Max(duration, TickSeconds)], [intensity, intensity], [sharpness, sharpness], threshold: 1,
            invertThreshold: true);
    }

    public static HapticInfo? PlaySimpleTap(float intensity, float sharpness) => PlayFlat(TapSeconds, intensity, sharpness);

    public static HapticInfo? PlayBuzzwell(TextAsset? buzzwellText, IOSTransientFilter? iosTransientFilter = null) =>
        PlayBuzzwell(buzzwellText?.Text, iosTransientFilter);

    public static HapticInfo? PlayBuzzwell(string? buzzwellJson, IOSTransientFilter? iosTransientFilter = null) =>
        IsHapticEnabled ? PlayBuzzwell(Parse(buzzwellJson), iosTransientFilter) : null;

    /// <summary>Returns null for an empty text, and also for one that is not valid, which is logged.</summary>
    public static Buzzwell? Parse(string? buzzwellJson)
    {
        if (string.IsNullOrWhiteSpace(buzzwellJson)) return null;
        try { return Buzzwell.FromJson(buzzwellJson); }
        catch (Exception error) when (error is JsonException or ArgumentException)
        {
            Log.Error("[PlayBuzzwell] Failed to parse Buzzwell JSON: " + error.Message);
            return null;
        }
    }

    public static HapticInfo? PlayBuzzwell(Buzzwell? buzzwell, IOSTransientFilter? iosTransientFilter = null)
    {
        if (!IsHapticEnabled || buzzwell?.data is not { curve: { Count: > 0 } curve, settings: var settings }) return null;
        float? constantSharpness = settings is { sharpnessMode: HapticEditorSettings.ConstantSharpness }
            ? settings.constantSharpnessValue : null;
        return Play(
            curve.ConvertAll(point => point.time),
            curve.ConvertAll(point => point.intensity.Clamp01()),
            curve.ConvertAll(point => (constantSharpness ?? point.sharpness).Clamp01()),
            settings?.noAmplitudeControlAndroidThreshold.Clamp01() ?? 0.5f, invertThreshold: false);
    }

    /// <summary>Does nothing for null or for a pattern that has already ended.</summary>
    public static void StopHaptic(HapticInfo? info)
    {
        if (info is null) return;
        ITimer? idleTimer = null;
        lock (_hapticsLock)
        {
            if (!_hapticInfos.Remove(info)) return;
            if (_hapticInfos.Count == 0) (idleTimer, _timer, _playbackTime) = (_timer, null, 0);
        }
        idleTimer?.Dispose();
        try { OnHapticEnded?.Invoke(info); }
        finally { RegenerateAndroidWaveform(); }
    }

    static HapticInfo Play(List<float> t, List<float> intens, List<float> sharp, float threshold, bool invertThreshold)
    {
        HapticInfo info;
        ITimer? newTimer = null;
        lock (_hapticsLock)
        {
            if (_timer is null)
            {
                _timer = newTimer = Time.CreateTimer(OnTimerElapsed, null, Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
            }
            _hapticInfos.Add(info = new(t, intens, sharp, _playbackTime, threshold, invertThreshold));
        }
        newTimer?.Change(_tick, _tick);
        OnHapticStarted?.Invoke(info);
        RegenerateAndroidWaveform();
        return info;
    }

    static void OnTimerElapsed(object? state)
    {
        List<HapticInfo> ended;
        lock (_hapticsLock)
        {
            if (_hapticInfos.Count == 0) return;
            _playbackTime += TickSeconds;
            ended = _hapticInfos.FindAll(static info => info.EndTime <= _playbackTime);
        }
        // An exception that escapes a timer callback ends the process.
        foreach (var info in ended) Guard.Run(StopHaptic, info);
    }

    static void RegenerateAndroidWaveform()
    {
        if (Vibration.Device is null) return;
        lock (_sendLock)
        {
            HapticInfo[] playing;
            float now;
            lock (_hapticsLock) (playing, now) = ([.. _hapticInfos], _playbackTime);
            if (playing.Length == 0) Vibration.Cancel();
            else Send(playing, now);
        }
    }

    static void Send(HapticInfo[] playing, float now)
    {
        var hasAmplitudeControl = HasAmplitudeControl();
        var envelope = HapticWaveform.Envelope(playing, now, hasAmplitudeControl);
        if (envelope.Length == 0) return;

        Vibration.Cancel();
        if (hasAmplitudeControl)
        {
            var (timings, amplitudes) = HapticWaveform.AmplitudeRuns(envelope);
            Vibration.Play(timings, amplitudes);
        }
        else if (HapticWaveform.OnOffRuns(envelope) is { Length: > 0 } timings) Vibration.Play(timings);
    }
}
