namespace Blastrix;

/// <summary>Distributes objects over a range of depths with a density curve. The higher the curve, the smaller the distances.</summary>
public class MineResourcePlacementCurve : MineResourcePlacement
{
    const int SliceCount = 100, HighestCount = 1001;
    /// <summary>Added to the curve's maximum, where two objects would otherwise have the same depth.</summary>
    const float PeakMargin = 0.1f;

    [Authored] float _range;
    public float Density;
    public TerrainSpawnedPlacementCurve AnimationCurve;
    /// <summary>If true, the objects are grouped in pockets instead of distributed evenly.</summary>
    [RunTime] public bool IsInPockets;

    public override float Range { get => _range; set => _range = value; }
    public TerrainSpawnedPlacementCurves PlacementCurves => TerrainSpawnedPlacementCurves.SingleInstance;

    public override List<Vector2> CalculatePositions()
    {
        var curve = PlacementCurves.GetCurve(AnimationCurve);
        var area = Integrate(curve, out var peak, 0, 1, SliceCount);
        var inverseDensity = 1 / Density;
        // Ignore both ends when searching for the maximum. With a maximum there, positions would be above the range.
        var smallestGap = inverseDensity * (area * PeakMargin);

        var positions = new List<Vector2>();
        var (top, depth, lastX) = (Top, Top, 0f);
        while (depth > top - _range)
        {
            if (positions.Count == HighestCount)
            {
                Log.Info("Safety count reached for placement " + ItemKeyProvider);
                break;
            }
            var density = curve.Evaluate(-(depth - top) / _range);
            var gap = MathF.Max(smallestGap, inverseDensity * (area * (peak + PeakMargin - density)));
            var x = GetHorizontalRandom(-1, 1) * HorizontalBoundWidth;
            if (gap < 1 && MathF.Abs(lastX - x) < 1) x += x > 0 ? -2 : 2;
            positions.Add(new(x, depth));
            lastX = x;
            depth -= gap;
        }
        if (IsInPockets) OrePockets.Gather(positions, HorizontalBoundWidth, top, _range);
        return positions;
    }

    /// <summary>Returns the area below the curve, and its maximum between the two ends.</summary>
    public static float Integrate(AnimationCurve curve, out float maxValue, float xStart, float xEnd, int sliceCount)
    {
        var slice = (xEnd - xStart) / sliceCount;
        var sum = (curve.Evaluate(xStart) + curve.Evaluate(xEnd)) * 0.5f;
        maxValue = 0;
        for (var i = 1; i < sliceCount; i++)
        {
            var value = curve.Evaluate(xStart + i * slice);
            maxValue = MathF.Max(maxValue, value);
            sum += value;
        }
        return slice * sum;
    }

    public float GetHorizontalRandom(float min, float max) => PlacementCurves.HorizontalDensity.Evaluate(Chance.Range(min, max));
}
