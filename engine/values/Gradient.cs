/*
 * Gives a colour for a time from two separate key lists, one for colour and one for opacity, which
 * may differ in times and length. Evaluate walks each list on its own and joins the results, so
 * the alpha inside a colour key has no effect there. It relies on keys sorted by time, which the
 * property setters ensure.
 */
namespace Engine;

public record struct GradientColorKey(Color Color, float Time)
{
    public Color Color = Color;
    public float Time = Time;
}

public record struct GradientAlphaKey(float Alpha, float Time)
{
    public float Alpha = Alpha, Time = Time;
}

/// <summary>
/// Colours over the time from 0 to 1. Content files write <c>["#ffcc00", "#ff330000"]</c> for evenly spaced colours, or each colour with
/// its time: <c>[[0, "#ffcc00"], [0.2, "#ff3300"], [1, "#ff330000"]]</c>.
/// </summary>
public sealed class Gradient : IContentValue<Gradient>
{
    [Authored] GradientColorKey[] _colors = [new(Color.White, 0), new(Color.White, 1)];
    [Authored] GradientAlphaKey[] _alphas = [new(1, 0), new(1, 1)];

    /// <summary>Whether each colour stays until the next key, without blending.</summary>
    public bool IsStepped;

    /// <summary>
    /// Both directions copy, so changing an element of the returned array leaves the gradient as it
    /// is. The sort is stable: of two keys at the same time, the one given later wins from that
    /// time on, which makes a hard jump.
    /// </summary>
    public GradientColorKey[] ColorKeys { get => [.. _colors]; set => _colors = [.. value.OrderBy(key => key.Time)]; }
    public GradientAlphaKey[] AlphaKeys { get => [.. _alphas]; set => _alphas = [.. value.OrderBy(key => key.Time)]; }

    /// <summary>
    /// Views the current array without copying. Setting the keys replaces the array, so a span
    /// taken earlier goes on showing the old ones.
    /// </summary>
    internal ReadOnlySpan<GradientColorKey> Colors => _colors;
    internal ReadOnlySpan<GradientAlphaKey> Alphas => _alphas;

    public void SetKeys(GradientColorKey[] colors, GradientAlphaKey[] alphas)
    {
        ColorKeys = colors;
        AlphaKeys = alphas;
    }

    /// <summary>Replaces a key without allocating. The keys must stay sorted by time.</summary>
    public void SetAlphaKey(int index, GradientAlphaKey key) => _alphas[index] = key;

    public Color Evaluate(float time)
    {
        // Stays white if there are no colour keys.
        var color = Color.White;
        for (var i = 0; i < _colors.Length; i++)
        {
            var key = _colors[i];
            // With white at 0 and black at 1, time 0.25 passes the first key and stops here, a
            // quarter of the way to black. If stepped, it stays white.
            if (i > 0 && time < key.Time)
            {
                var last = _colors[i - 1];
                if (!IsStepped) color = Color.Lerp(last.Color, key.Color, Share(time, last.Time, key.Time));
                break;
            }
            color = key.Color;
            // Only the first key can get here with a later time, so times before it take its
            // colour.
            if (time < key.Time) break;
        }

        var alpha = 1f;
        for (var i = 0; i < _alphas.Length; i++)
        {
            var key = _alphas[i];
            if (i > 0 && time < key.Time)
            {
                var last = _alphas[i - 1];
                if (!IsStepped) alpha = last.Alpha + (key.Alpha - last.Alpha) * Share(time, last.Time, key.Time);
                break;
            }
            alpha = key.Alpha;
            if (time < key.Time) break;
        }
        return color.WithAlpha(alpha);
    }

    /// <summary>
    /// A span without length counts as finished, which avoids dividing by zero.
    /// </summary>
    static float Share(float time, float from, float to) => to <= from ? 1 : Math.Clamp((time - from) / (to - from), 0, 1);

    static Gradient IContentValue<Gradient>.Read(ContentNode node)
    {
        var points = node.AsList();
        if (points.Count == 0) throw node.Wrong("A gradient needs a colour.");
        var colors = new List<(Color Color, float Time)>();
        // The count before adding is the point's index, so three plain colours get 0, 0.5 and 1. A
        // single one gets 0, as its divisor would be zero.
        foreach (var point in points)
            if (point.Kind == NodeKind.Text) colors.Add((point.AsColor(), points.Count == 1 ? 0 : colors.Count / (points.Count - 1f)));
            else if (point.AsList() is [var time, var color]) colors.Add((color.AsColor(), time.AsFloat()));
            else throw point.Wrong("A point of a gradient is a colour or [time, colour].");

        var gradient = new Gradient();
        // Splits each colour into an opaque colour key and an alpha key at the same time.
        gradient.SetKeys(
            [.. colors.Select(point => new GradientColorKey(point.Color.WithAlpha(1), point.Time))],
            [.. colors.Select(point => new GradientAlphaKey(point.Color.A, point.Time))]);
        return gradient;
    }
}
