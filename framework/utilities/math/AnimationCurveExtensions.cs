namespace Norvane;

/// <summary>Derivatives and integrals of curves.</summary>
public static class AnimationCurveExtensions
{
    // With a smaller distance, the rounding errors of the values would be larger than their difference.
    const float Nearby = 1e-3f;

    public static float Differentiate(this AnimationCurve curve, float x) => curve.Differentiate(x, curve[0].Time, curve[^1].Time);

    /// <summary>Returns the slope at a point; at the limits, that of the inner side.</summary>
    public static float Differentiate(this AnimationCurve curve, float x, float xMin, float xMax)
    {
        float before = MathF.Max(x - Nearby, xMin), after = MathF.Min(x + Nearby, xMax);
        return (curve.Evaluate(after) - curve.Evaluate(before)) / (after - before);
    }

    /// <summary>Returns the slopes at regular intervals from 0 towards 1.</summary>
    public static IEnumerable<float> GetPointSlopes(this AnimationCurve curve, int resolution)
    {
        for (var i = 0; i < resolution; i++) yield return curve.Differentiate(i / (float)resolution);
    }

    /// <summary>
    /// Returns the derivative as a curve. Points that are closer to the line through the others than <paramref name="smoothing"/> are
    /// removed.
    /// </summary>
    public static AnimationCurve Derivative(this AnimationCurve curve, int resolution, float smoothing)
    {
        var points = curve.GetPointSlopes(resolution).Select((slope, i) => new Vector2(i / (float)resolution, slope)).ToList();
        if (smoothing > 0) Simplify(points, 0, points.Count - 1, smoothing);
        var derivative = new AnimationCurve([.. points.Select(point => new Keyframe(point.X, point.Y))]);
        for (var i = 0; i < derivative.Length; i++) derivative.SmoothTangents(i, 0);
        return derivative;
    }

    // Keeps the point with the greatest distance from the straight line, and repeats this on both sides of it. If all points are close to
    // the line, they are removed.
    static void Simplify(List<Vector2> points, int first, int last, float tolerance)
    {
        if (last - first < 2) return;
        var along = Vector2.Normalize(points[last] - points[first]);
        var (furthest, distance) = (first, 0f);
        for (var i = first + 1; i < last; i++)
        {
            var way = points[i] - points[first];
            var off = MathF.Abs(along.X * way.Y - along.Y * way.X);
            if (off > distance) (furthest, distance) = (i, off);
        }
        if (distance < tolerance)
        {
            points.RemoveRange(first + 1, last - first - 1);
            return;
        }
        Simplify(points, furthest, last, tolerance);
        Simplify(points, first, furthest, tolerance);
    }

    /// <summary>Returns the area between two points, as the sum of the given number of slices.</summary>
    public static float Integrate(this AnimationCurve curve, float xStart, float xEnd, int sliceCount)
    {
        var width = (xEnd - xStart) / sliceCount;
        var sum = (curve.Evaluate(xStart) + curve.Evaluate(xEnd)) * 0.5f;
        for (var i = 1; i < sliceCount; i++) sum += curve.Evaluate(xStart + width * i);
        return width * sum;
    }

    public static float IntegrateNew(this AnimationCurve curve, float xStart, float xEnd, int sliceCount) =>
        curve.Integrate(xStart, xEnd, sliceCount);

    /// <summary>Returns the exact area below the curve, scaled to a width and height.</summary>
    public static float AreaUnderCurve(this AnimationCurve curve, float w, float h)
    {
        var area = 0f;
        for (var i = 1; i < curve.Length; i++)
        {
            var (from, to) = (curve[i - 1], curve[i]);
            var length = to.Time - from.Time;
            // The mean of a cubic segment is the mean of its four control points.
            area += length * w * h * (2 * from.Value + 2 * to.Value + (from.OutTangent - to.InTangent) * length / 3) / 4;
        }
        return area;
    }

    /// <summary>Makes the curve linear between its keys.</summary>
    public static void MakeLinear(this AnimationCurve curve)
    {
        var keys = curve.Keys;
        for (var i = 0; i < keys.Length; i++)
        {
            keys[i].InTangent = i == 0 ? 0 : keys[i - 1].OutTangent;
            keys[i].OutTangent = i == keys.Length - 1 ? 0 : (keys[i + 1].Value - keys[i].Value) / (keys[i + 1].Time - keys[i].Time);
        }
        curve.Keys = keys;
    }
}
