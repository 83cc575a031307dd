using System.Globalization;
using System.Text;

namespace Blastrix;

/// <summary>The thresholds above which a point of a pattern is an isolated spike.</summary>
public class IOSTransientFilter(float peakI, float valleyI, float sharpHi)
{
    /// <summary>A point this intense is a spike.</summary>
    public float PEAK_I { get; set; } = peakI;
    /// <summary>Both its neighbours must lie below this.</summary>
    public float VALLEY_I { get; set; } = valleyI;
    /// <summary>A point that is sharper than this is a spike at any intensity.</summary>
    public float SHARP_HI { get; set; } = sharpHi;
}

/// <summary>
/// Writes a pattern, given as times, intensities and sharpnesses, as two AHAP documents: one with its spikes as taps, and one with the
/// rest as a continuous event. A document with nothing to play is the empty string.
/// </summary>
public static class AhapGenerator
{
    const string Head = """{"Version":1.0,"Pattern":[""", Tail = "]}";

    static readonly IOSTransientFilter _defaultFilter = new(0.35f, 0.25f, 0.8f);

    /// <summary>Returns the indices of the spikes. The first and the last point never are.</summary>
    public static List<int> ClassifyPeaks(List<float> t, List<float> i, List<float> sh, IOSTransientFilter? filter = null)
    {
        filter ??= _defaultFilter;
        List<int> peaks = [];
        for (var k = 1; k < t.Count - 1; k++)
            if (i[k - 1] < filter.VALLEY_I && i[k + 1] < filter.VALLEY_I && (i[k] >= filter.PEAK_I || sh[k] >= filter.SHARP_HI))
                peaks.Add(k);
        return peaks;
    }

    public static string BuildContinuousAHAP(List<float> t, List<float> i, List<float> sh, List<int> transientIdx)
    {
        var kept = Enumerable.Range(0, t.Count).Except(transientIdx).ToList();
        if (kept.Count == 0) return "";

        var times = kept.ConvertAll(k => t[k]);
        var text = new StringBuilder(Head, 2048);
        // The event plays at full intensity, and the first curve scales it.
        text.Append(Event("HapticContinuous", $"\"Time\":0,\"EventDuration\":{Number(times[^1])}", "1.0", Number(sh[kept[0]])));
        AppendCurve(text.Append(','), "HapticIntensityControl", times, kept.ConvertAll(k => i[k]));
        AppendCurve(text.Append(','), "HapticSharpnessControl", times, kept.ConvertAll(k => sh[k]));
        return text.Append(Tail).ToString();
    }

    public static string BuildTransientAHAP(List<float> t, List<float> i, List<float> sh, List<int> transientIdx)
    {
        if (transientIdx.Count == 0) return "";
        var taps = transientIdx.Select(k => Event("HapticTransient", $"\"Time\":{Number(t[k])}", Number(i[k]), Number(sh[k])));
        return new StringBuilder(Head, 1024).AppendJoin(',', taps).Append(Tail).ToString();
    }

    public static void AppendCurve(StringBuilder sb, string pid, List<float> tm, List<float> val) => sb
        .Append($$"""{"ParameterCurve":{"ParameterID":"{{pid}}","Time":0,"ParameterCurveControlPoints":[""")
        .AppendJoin(',', tm.Zip(val, (time, value) => $$"""{"Time":{{Number(time)}},"ParameterValue":{{Number(value)}}}"""))
        .Append("]}}");

    static string Event(string type, string timing, string intensity, string sharpness) =>
        $$"""{"Event":{"EventType":"{{type}}",{{timing}},"EventParameters":["""
        + Parameter("HapticIntensity", intensity) + "," + Parameter("HapticSharpness", sharpness) + "]}}";

    static string Parameter(string id, string value) => $$"""{"ParameterID":"{{id}}","ParameterValue":{{value}}}""";

    static string Number(float value) => value.ToString(CultureInfo.InvariantCulture);
}
