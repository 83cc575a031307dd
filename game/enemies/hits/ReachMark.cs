using System.Runtime.InteropServices;

namespace Blastrix;

/// <summary>
/// Marks the ground that an attack will hit. Attack clips stretch the object sideways; the mark follows the floor below it and ends at
/// walls and pits.
/// </summary>
public class ReachMark : Component
{
    const float Step = 0.2f, Climb = 0.6f, Drop = 1;

    static readonly int _ground = BrixLayersHelper.GetLayer(
        BrixLayersHelper.KnownLayers.ForeGround, BrixLayersHelper.KnownLayers.BoundWalls, BrixLayersHelper.KnownLayers.Environment);

    /// <summary>Each line's lower edge lies on the ground.</summary>
    [Authored] LineRenderer[] _lines = [];
    readonly List<Vector3> _floor = [];

    protected override void WhenLateTicked()
    {
        _floor.Clear();
        if (transform.LocalScale.X > 0) Trace();
        foreach (var line in _lines)
        {
            line.SetPoints(CollectionsMarshal.AsSpan(_floor));
            var rise = new Vector3(0, line.Style.StartWidth / 2, 0);
            for (var i = 0; i < line.PointCount; i++) line[i] += rise;
        }
    }

    // Start at the enemy, where there is certainly a floor.
    void Trace()
    {
        var (one, other) = (transform.TransformPoint(new(-0.5f, 0, 0)), transform.TransformPoint(new(0.5f, 0, 0)));
        var (left, right) = (Math.Min(one.X, other.X), Math.Max(one.X, other.X));
        var start = new Vector2(Math.Clamp(transform.Parent!.Position.X, left, right), one.Y);
        Follow(start, left);
        _floor.Reverse();
        Follow(start, right);
    }

    void Follow(Vector2 from, float end)
    {
        var direction = MathF.Sign(end - from.X);
        for (var x = from.X; direction != 0; x += Step * direction)
        {
            if ((end - x) * direction < 0) x = end;
            var hit = Physics.Raycast(new(x, from.Y + Climb), -Vector2.UnitY, Climb + Drop, _ground);
            if (!hit.IsHit || hit.Distance == 0) return;
            from.Y = hit.Point.Y;
            _floor.Add(hit.Point.XYZ());
            if (x == end) return;
        }
    }
}
