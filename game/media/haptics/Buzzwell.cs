using System.Text.Json;
using System.Text.Json.Serialization;

namespace Blastrix;

/// <summary>An authored vibration pattern: intensity and sharpness over time.</summary>
public class Buzzwell(HapticData? d)
{
    public HapticData? data = d;

    /// <summary>Missing keys keep their defaults and unknown ones are ignored. Throws if the text is not valid.</summary>
    public static Buzzwell FromJson(string json) => new(JsonSerializer.Deserialize(json, HapticJson.Default.HapticData));

    public string ToJson() => JsonSerializer.Serialize(data!, HapticJson.Default.HapticData);
}

// Generated at build time. Otherwise, the first use would take 30 ms, in the frame of a blast.
[JsonSourceGenerationOptions(IncludeFields = true)]
[JsonSerializable(typeof(HapticData))]
partial class HapticJson : JsonSerializerContext;

public class HapticData
{
    /// <summary>In order of time.</summary>
    public List<CurvePoint>? curve = [];
    public HapticEditorSettings? settings = new();
}

public class CurvePoint
{
    /// <summary>In seconds from the start of the pattern.</summary>
    public float time;
    /// <summary>From 0 to 1.</summary>
    public float intensity, sharpness;
}

/// <summary>
/// Only the threshold and the constant sharpness are used here. The other values belong to the tool that has created the pattern.
/// </summary>
public class HapticEditorSettings
{
    public const int ConstantSharpness = 1;

    public string? clipPath;
    public float waveformDetail;
    public bool showAudioWaveform;
    public float minPointCount, maxPointCount, curveResolution, intensityMax;
    /// <summary>The threshold between on and off for a vibrator without amplitude control.</summary>
    public float noAmplitudeControlAndroidThreshold;
    public bool forceSmoothIOS;
    public float sharpnessBaseline, sharpnessMax;
    /// <summary>With <see cref="ConstantSharpness"/>, every point takes <see cref="constantSharpnessValue"/>.</summary>
    public int sharpnessMode;
    public float constantSharpnessValue;
}

/// <summary>A pattern that is playing. Pass it to <see cref="BuzzwellsPlayer.StopHaptic"/> to end it early.</summary>
public class HapticInfo(
    List<float> t, List<float> intens, List<float> sharp, float playbackTime, float noAmplitudeControlAndroidThreshold,
    bool invertThreshold)
{
    public List<float> T => t;
    public List<float> Intens => intens;
    public List<float> Sharp => sharp;
    /// <summary>The player's clock when the pattern began.</summary>
    public float AddedTime => playbackTime;
    public float Duration => t[^1];
    public float EndTime => AddedTime + Duration;
    public float NoAmplitudeAndroidThreshold => noAmplitudeControlAndroidThreshold;
    public bool InvertThreshold => invertThreshold;

    /// <summary>Whether a vibrator without amplitude control runs at this intensity.</summary>
    public bool IsOnAt(float intensity) =>
        InvertThreshold ? intensity <= NoAmplitudeAndroidThreshold + 0.0001f : intensity >= NoAmplitudeAndroidThreshold - 0.2;
}
