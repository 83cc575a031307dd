namespace Engine;

/// <summary>
/// The convex hull of a few points, extended by a radius. Without a radius it is a point, a segment or a polygon; with one, a circle, a
/// capsule or a rounded polygon. All overlaps, distances and casts use two of these.
/// </summary>
readonly ref struct Convex(ReadOnlySpan<Vector2> points, float radius = 0)
{
    public const int MostPoints = 8;

    /// <summary>Shapes at a smaller distance touch.</summary>
    public const float Touching = 1e-4f;

    public readonly ReadOnlySpan<Vector2> Points = points;
    public readonly float Radius = radius;

    public Box Bounds
    {
        get
        {
            var box = Box.Around(Points);
            return box.Grown(Radius);
        }
    }

    /// <summary>
    /// Returns the distance between the surfaces, or 0 if they overlap, with the closest points and the direction from a to b.
    /// </summary>
    public static float Distance(in Convex a, in Convex b, out Vector2 onA, out Vector2 onB, out Vector2 normal)
    {
        var gap = CoreDistance(a.Points, b.Points, out onA, out onB);
        if (gap <= 0)
        {
            normal = default;
            return 0;
        }
        normal = (onB - onA) / gap;
        onA += normal * a.Radius;
        onB -= normal * b.Radius;
        return Math.Max(0, gap - a.Radius - b.Radius);
    }

    public static bool Overlap(in Convex a, in Convex b) =>
        CoreDistance(a.Points, b.Points, out _, out _) <= a.Radius + b.Radius;

    public bool Contains(Vector2 point) => CoreDistance([point], Points, out _, out _) <= Radius;

    /// <summary>
    /// Finds how far the mover can go in the unit direction before it touches the target. Each iteration moves it by the distance that is
    /// certainly free, which for straight edges takes two or three.
    /// </summary>
    public static bool Cast(in Convex mover, Vector2 direction, float length, in Convex target, out float way, out Vector2 point,
        out Vector2 normal)
    {
        way = 0;
        Span<Vector2> moved = stackalloc Vector2[mover.Points.Length];
        mover.Points.CopyTo(moved);
        var radii = mover.Radius + target.Radius;
        for (var round = 0; round < 40; round++)
        {
            var gap = CoreDistance(moved, target.Points, out var onMover, out var onTarget);
            var free = gap - radii;
            if (free <= Touching)
            {
                normal = way == 0 || gap <= 0 ? -direction : (onMover - onTarget) / gap;
                point = gap <= 0 ? onMover : onTarget + (onMover - onTarget) / gap * target.Radius;
                return true;
            }
            var approach = Vector2.Dot(onTarget - onMover, direction) / gap;
            if (approach <= 1e-6f) break;
            way += free / approach;
            if (way > length) break;
            for (var i = 0; i < moved.Length; i++) moved[i] = mover.Points[i] + direction * way;
        }
        point = normal = default;
        return false;
    }

    /// <summary>Returns the distance between the shapes without their radius, or 0 if they overlap.</summary>
    static float CoreDistance(ReadOnlySpan<Vector2> a, ReadOnlySpan<Vector2> b, out Vector2 onA, out Vector2 onB)
    {
        if (a.Length > 1 && b.Length > 1 && SidesCross(a, b, out onA)
            || b.Length > 2 && Inside(b, onA = a[0])
            || a.Length > 2 && Inside(a, onA = b[0]))
        {
            onB = onA;
            return 0;
        }
        var best = float.PositiveInfinity;
        onA = onB = default;
        foreach (var point in a) Nearer(point, b, ref best, ref onA, ref onB);
        if (b.Length > 0 && a.Length > 1)
            foreach (var point in b) Nearer(point, a, ref best, ref onB, ref onA);
        return MathF.Sqrt(best);
    }

    static void Nearer(Vector2 point, ReadOnlySpan<Vector2> sides, ref float best, ref Vector2 onPoint, ref Vector2 onSide)
    {
        // A segment has only one side.
        var from = sides.Length == 2 ? sides[0] : sides[^1];
        for (var i = sides.Length == 2 ? 1 : 0; i < sides.Length; i++)
        {
            var near = NearestOnSegment(point, from, sides[i]);
            var squared = Vector2.DistanceSquared(point, near);
            if (squared < best)
            {
                best = squared;
                onPoint = point;
                onSide = near;
            }
            from = sides[i];
        }
    }

    public static Vector2 NearestOnSegment(Vector2 point, Vector2 from, Vector2 to)
    {
        var along = to - from;
        var squared = along.LengthSquared();
        return squared == 0 ? from : from + along * Math.Clamp(Vector2.Dot(point - from, along) / squared, 0, 1);
    }

    static bool Inside(ReadOnlySpan<Vector2> polygon, Vector2 point)
    {
        var from = polygon[^1];
        bool left = false, right = false;
        foreach (var to in polygon)
        {
            var side = Cross(to - from, point - from);
            if (side > 0) left = true;
            else if (side < 0) right = true;
            from = to;
        }
        return !(left && right);
    }

    static bool SidesCross(ReadOnlySpan<Vector2> a, ReadOnlySpan<Vector2> b, out Vector2 at)
    {
        for (var i = a.Length == 2 ? 1 : 0; i < a.Length; i++)
        {
            var a0 = a[i == 0 ? a.Length - 1 : i - 1];
            for (var j = b.Length == 2 ? 1 : 0; j < b.Length; j++)
                if (SegmentsCross(a0, a[i], b[j == 0 ? b.Length - 1 : j - 1], b[j], out at)) return true;
        }
        at = default;
        return false;
    }

    public static bool SegmentsCross(Vector2 a0, Vector2 a1, Vector2 b0, Vector2 b1, out Vector2 at)
    {
        var a = a1 - a0;
        var b = b1 - b0;
        var across = Cross(a, b);
        at = default;
        if (across == 0) return false;
        var onA = Cross(b0 - a0, b) / across;
        var onB = Cross(b0 - a0, a) / across;
        if (onA < 0 || onA > 1 || onB < 0 || onB > 1) return false;
        at = a0 + a * onA;
        return true;
    }

    public static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;
}
