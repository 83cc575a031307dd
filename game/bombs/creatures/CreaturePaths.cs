namespace Blastrix;

/// <summary>Creates the paths along which creatures dig.</summary>
public static class CreaturePaths
{
    static readonly Vector3 _inFrontOfRock = new(0, 0, -0.05f);

    /// <summary>Each step turns by a random angle. A step that would rise above the surface is turned downwards.</summary>
    public static List<Vector3> RandomWalk(Vector3 start, Vector2 direction, float length, float stepLength, float maxTurnDegree)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(stepLength);
        List<Vector3> points = [start];
        for (var walked = 0f; walked < length; walked += stepLength)
        {
            direction = direction.Rotate(Chance.Range(-maxTurnDegree, maxTurnDegree));
            if (points[^1].Y + direction.Y > 0) direction.Y = -MathF.Abs(direction.Y);
            points.Add(points[^1] + direction.XYZ() * stepLength);
        }
        return points;
    }

    /// <summary>Visits the targets in order, alternating between the left and the right side within each step.</summary>
    public static List<Vector3> Zigzag(Vector3 start, List<Vector3> targets, float stepLength, float deviation)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(stepLength);
        List<Vector3> points = [];
        foreach (var target in targets)
        {
            var (direction, distance) = (start.DirectionTo(target), Vector3.Distance(start, target));
            var side = Vector2.Zero.DirectionTo(new Vector2(-direction.Y, direction.X)).XYZ();
            var point = start + _inFrontOfRock;
            points.Add(point);
            for (var walked = stepLength; walked < distance; walked += stepLength, side = -side)
            {
                points.Add(point + direction * stepLength * Chance.Range(0.4f, 0.6f) + side * Chance.Range(0.8f, 1.2f) * deviation);
                points.Add(point += direction * stepLength);
            }
            start = target;
        }
        points.Add(start);
        return points;
    }
}
