namespace Blastrix;

/// <summary>Steers a figure through its move input: around obstacles to a place, or to look at something.</summary>
public class Steering(MoveInputDataSet input, Transform body)
{
    /// <summary>In degrees.</summary>
    const int SmallestTurn = 20, LargestTurn = 140;
    /// <summary>The space that the figure needs above a step, and how far ahead it looks for obstacles.</summary>
    const float Radius = 0.32f, Lowest = 0.4f, Highest = 1.9f, Foresight = 1;
    /// <summary>How far it turns when it looks around, in degrees, and the seconds for there and back.</summary>
    const float Sweep = 32, SweepTime = 9;

    static readonly QueryFilter obstacles = new(Layers.Mask("Default", "Player"), WithTriggers: false);

    readonly Collider3D[] _near = new Collider3D[16];
    /// <summary>The side on which it passes an obstacle: 1, -1, or 0 if the way is clear.</summary>
    int _side;

    /// <summary>Continues towards a place. Returns true if it is within reach.</summary>
    /// <param name="pace">The share of the full speed.</param>
    public bool WalkTo(Vector3 place, float reach, float pace)
    {
        var way = (place - body.Position).WithY(0);
        if (way.Length() <= reach)
        {
            Stop();
            return true;
        }
        var direction = FindWay(Vector3.Normalize(way), way.Length() - reach);
        LookTo(direction == default ? way : direction);
        // It turns first, and then walks.
        input.MoveInputPercentage = direction * (pace * Math.Max(0, Vector3.Dot(direction, body.Forward)));
        return false;
    }

    public void Stop() => input.MoveInputPercentage = Vector3.Zero;

    public void LookTo(Vector3 direction) => input.LookInputDirection = direction.WithY(0);

    /// <summary>Looks to the left and to the right of a heading in degrees.</summary>
    public void LookAround(float heading, float time)
    {
        var (x, z) = MathF.SinCos(float.DegreesToRadians(heading + Sweep * MathF.Sin(time * MathF.Tau / SweepTime)));
        LookTo(new(x, 0, z));
    }

    /// <summary>
    /// Returns the free direction next to the wanted one, or zero if there is none: it must not push anybody. It stays on one side of an
    /// obstacle until it has passed it.
    /// </summary>
    Vector3 FindWay(Vector3 wanted, float distance)
    {
        if (IsFree(wanted, distance))
        {
            _side = 0;
            return wanted;
        }
        for (var turn = SmallestTurn; turn <= LargestTurn; turn += SmallestTurn)
            for (var side = 1; side >= -1; side -= 2)
            {
                if (_side == -side) continue;
                var direction = Vector3.Transform(wanted,
                    Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(turn * side)));
                if (!IsFree(direction, Foresight)) continue;
                _side = side;
                return direction;
            }
        _side = 0;
        return default;
    }

    bool IsFree(Vector3 direction, float distance)
    {
        var end = Math.Min(distance, Foresight);
        for (var ahead = Math.Min(Radius, end); ahead <= end; ahead += Radius)
        {
            var place = body.Position + direction * ahead;
            var (low, high) = (place + new Vector3(0, Lowest + Radius, 0), place + new Vector3(0, Highest - Radius, 0));
            if (Physics3D.OverlapCapsule(low, high, Radius, obstacles, _near) > 0) return false;
        }
        return true;
    }
}
