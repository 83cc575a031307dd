using System.Text.Json;

namespace Blastrix;

/// <summary>Effects that a phone's vibrator knows by itself.</summary>
public enum AndroidPredefinedEffect { Click = 0, DoubleClick = 1, Tick = 2, Thud = 3, Pop = 4, HeavyClick = 5, TextureTick = 6 }

/// <summary>The same for the other kind of phone.</summary>
public enum iOSPredefinedEffect
{
    NotificationError = 0, NotificationSuccess = 1, NotificationWarning = 2, ImpactLight = 3, ImpactMedium = 4, ImpactHeavy = 5,
    ImpactSoft = 6, ImpactRigid = 7, SelectionFeedback = 8,
}

/// <summary>Plays on the machine's vibrator. Without one every call returns quietly.</summary>
public static class BuzzwellsPlayer
{
    /// <summary>For so many milliseconds the strength stays the same.</summary>
    const int Stretch = 10;

    static readonly JsonSerializerOptions format = new() { IncludeFields = true };

    static BuzzwellsPlayer() => Statics.OnReset(() => IsHapticEnabled = true);

    /// <summary>Patterns that already play go on.</summary>
    public static bool IsHapticEnabled { get; set; } = true;

    public static void PlayPredefinedHaptic(iOSPredefinedEffect iOSHaptic, AndroidPredefinedEffect androidHaptic)
    {
        if (IsHapticEnabled) Vibration.Play((VibrationEffect)androidHaptic);
    }

    /// <summary>Plays a pattern that is written as a curve of strengths from 0 to 1 over seconds.</summary>
    public static void PlayBuzzwell(TextAsset? buzzwellText)
    {
        if (!IsHapticEnabled || string.IsNullOrWhiteSpace(buzzwellText?.Text)) return;
        try
        {
            if (JsonSerializer.Deserialize<HapticData>(buzzwellText.Text, format)?.curve is { Count: > 0 } points) Play(points);
        }
        catch (JsonException error) { Log.Error("[PlayBuzzwell] Failed to parse Buzzwell JSON: " + error.Message, buzzwellText); }
    }

    static void Play(List<CurvePoint> points)
    {
        var count = (int)MathF.Ceiling(points[^1].time * 1000 / Stretch);
        var (lengths, strengths) = (new long[count], new int[count]);
        for (var i = 0; i < count; i++) (lengths[i], strengths[i]) = (Stretch, (int)MathF.Round(255 * StrengthAt(points, i * Stretch / 1000f)));
        Vibration.Play(lengths, strengths);
    }

    static float StrengthAt(List<CurvePoint> points, float time)
    {
        for (var i = 1; i < points.Count; i++)
        {
            var (from, to) = (points[i - 1], points[i]);
            if (time >= from.time && time < to.time)
                return float.Lerp(from.intensity.Clamp01(), to.intensity.Clamp01(), (time - from.time) / (to.time - from.time));
        }
        return 0;
    }
}

/// <summary>An authored vibration.</summary>
public class HapticData
{
    public List<CurvePoint> curve = [];
}

public class CurvePoint
{
    public float time, intensity, sharpness;
}
