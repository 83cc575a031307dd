/*
 * Moves the bug through one escape run and drops coins on the way. State_TreasureBug_MovingAway
 * builds a spline on entry, and its routine carries the bug along it frame by frame, then lowers
 * RunCount and raises _stoppedRunning. State_TreasureBug_PlaceCoinsWhileRunning only watches the
 * bug's position and its up direction, which the first state keeps turning against the movement.
 * Both work on the data that TreasureBug holds.
 */
namespace Blastrix;

/// <summary>Runs along a curved path away from the unit, which turns back at the edge of the map.</summary>
public class State_TreasureBug_MovingAway : TreasureBugState
{
    const float ShortestStep = 0.1f, Acceleration = 2, TurnRate = 5;

    [Authored, Resolved] DSVarGetter<Bounds> _bounds = new();
    [Authored, Resolved] DSVarGetter<bool> _stoppedRunning = new();

    public Spline Spline => TreasureBug.MovementSpline!;
    float AngleStrength => TreasureBug.SplineCurveStrength;

    protected override void OnEnter()
    {
        base.OnEnter();
        // DestroySpline is called on exit, so a new run usually needs a new object.
        if (!TreasureBug.MovementSpline.IsAlive()) TreasureBug.MovementSpline = new SceneObject("EscapePath").AddComponent<Spline>();
        TreasureBug.Animator.SetFloat("Speed", TreasureBug.AnimatorSpeed);
        GenerateSplinePoints();
        StartRoutine(MovementRoutine());
    }

    protected override void OnExit()
    {
        base.OnExit();
        TreasureBug.DestroySpline();
        TreasureBug.Animator.SetFloat("Speed", 0);
        StopAllRoutines();
    }

    /// <summary>Places the points beside a straight line, all but the first on the same side of it.</summary>
    public void GenerateSplinePoints()
    {
        var (bug, bounds) = (TreasureBug, _bounds.Value);
        // Makes the area symmetric around x = 0. A centre of 3 with extents of 10 gives -13 to 13.
        var halfWidth = MathF.Abs(bounds.Center.X) + bounds.Extents.X;
        var area = new Rect(-halfWidth, bounds.Center.Y - bounds.Extents.Y, 2 * halfWidth, 2 * bounds.Extents.Y);
        var (direction, basePoint, angle) = (bug.DirectionBetweenPlayer, Position, Chance.Range(-AngleStrength, AngleStrength));
        List<Vector3> points = [basePoint.XYZ()];
        // The last step is cut to what is left of the range: a range of 10 with steps of 4 gives
        // 4, 4 and 2. A rest below 0.1 ends the loop, so a step distance of 0 can't make it
        // endless.
        for (float used = 0, step; (step = MathF.Min(bug.SplineAddDistance, bug.RunRange - used)) >= ShortestStep; used += step)
        {
            if (!CheckIsInBounds(area, basePoint + direction.Rotate(angle) * step))
                direction = Vector2.Reflect(direction, GetReflectVectorOfBorderHit(area, basePoint, direction));
            points.Add((basePoint + direction.Rotate(angle) * step).XYZ());
            // The base moves along the straight direction, not to the point just added, so the
            // sideways offsets don't add up.
            basePoint += direction * step;
            angle = -MathF.Abs(AngleStrength) * Chance.Range(0.5f, 1f);
        }
        Spline.SetPositions(points);
    }

    public static bool CheckIsInBounds(Rect rect, Vector2 point) => rect.Contains(point);

    /// <summary>
    /// Returns the normal of a side wall within one unit ahead. Otherwise returns the direction itself, which reverses it.
    /// </summary>
    public static Vector2 GetReflectVectorOfBorderHit(Rect rect, Vector2 point, Vector2 direction)
    {
        return Crosses(rect.Max.X) ? -Vector2.UnitX : Crosses(rect.Min.X) ? Vector2.UnitX : direction;

        // Gives how many lengths of the direction lie between the point and the wall: from 12.5 to
        // a wall at 13 with X = 0.8 it is 0.625, a hit. A vertical direction divides by zero, and
        // the infinity or NaN fails the test.
        bool Crosses(float x) => (x - point.X) / direction.X is >= 0 and <= 1;
    }

    IEnumerator MovementRoutine()
    {
        var (bug, body, path) = (TreasureBug, Actor.MovementTransform, Spline);
        // Each finished run makes the next one slower. With an initial speed of 10, a decrement of
        // 2 and 2 of 3 runs left, it is 8.
        var topSpeed = bug.InitialRunSpeed - bug.SpeedDecrementPerRun * (bug.InitialRunCount - bug.RunCount);
        for (float speed = 0, travelled = 0, length = path.Length; travelled < length;)
        {
            // Approaches the top speed from 0. The clamp keeps a long frame from overshooting it.
            speed = float.Lerp(speed, topSpeed, (Acceleration * Clock.Delta).Clamp01());
            travelled += speed * Clock.Delta;
            body.Position = path.PointAtDistance(travelled);
            // Up turns towards the reverse of the path's direction, so it points behind the bug.
            // The coin trail relies on this.
            body.Up = Vector3.Lerp(body.Up, -path.TangentAtDistance(travelled), (TurnRate * Clock.Delta).Clamp01()).WithZ(0);
            yield return Wait.Frame;
        }
        bug.RunCount--;
        // Set after RunCount is lowered, so whoever reacts to the flag sees the new count.
        _stoppedRunning.Value = true;
    }
}

/// <summary>Leaves a trail of coins one unit behind the running bug.</summary>
public class State_TreasureBug_PlaceCoinsWhileRunning : TreasureBugState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(SpawnRoutine());
    }

    protected override void OnExit()
    {
        base.OnExit();
        TreasureBug.DestroySpline();
        StopAllRoutines();
    }

    IEnumerator SpawnRoutine()
    {
        for (var last = Position; ;)
        {
            var behind = Position + Actor.MovementTransform.Up.XY();
            // Measured in a straight line from the last drop, which the argument updates in the
            // same step. At most one coin falls per frame, however far the bug has moved.
            if (Vector2.Distance(behind, last) > TreasureBug.CoinDropInterval) Drop(last = behind);
            yield return Wait.Frame;
        }
    }

    void Drop(Vector2 position)
    {
        var coin = Objects.Clone(TreasureBug.DroppedCoinBlueprint, position.XYZ(), Quaternion.Identity).GetComponent<IActor>()!;
        coin.InitializeIfNot();
        coin.transform.LocalScale = new(TreasureBug.CoinDropSize);
        coin.BeginIfNot();
    }
}
