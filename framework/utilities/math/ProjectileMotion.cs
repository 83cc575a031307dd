namespace Norvane;

/// <summary>Predicts the trajectory of a projectile, with gravity as a positive number, and draws it as a line.</summary>
[Toolkit]
public class ProjectileMotion : Component
{
    const int LinePoints = 11;

    /// <summary>The first instance that was created.</summary>
    public static ProjectileMotion? Instance { get; private set; }

    [Authored] SceneObject? _lineRenderer;
    Vector3[] _linePositions = [];

    static ProjectileMotion() => Statics.OnReset(() => Instance = null);

    protected override void WhenCreated()
    {
        if (!Instance.IsAlive()) Instance = this;
    }

    /// <summary>Returns the position with the height that the projectile has above or below the target.</summary>
    public Vector3 PredictHitPosition(Vector3 initialPosition, Vector3 velocity, float gravity, Vector3 targetPos)
    {
        var way = (targetPos - initialPosition).Absolute();
        var time = (way.X + way.Z) / (MathF.Abs(velocity.X) + MathF.Abs(velocity.Z));
        return new(initialPosition.X + velocity.X * time, initialPosition.Y + velocity.Y * time - 0.5f * gravity * time * time,
            targetPos.Z);
    }

    /// <summary>Returns where the projectile is back at its starting height.</summary>
    public Vector3 PredictDropPosition(Vector3 initialPosition, Vector3 velocity, float gravity) =>
        initialPosition + velocity.WithY(0) * (2 * velocity.Y / gravity);

    /// <summary>Returns where the projectile reaches height 0, with Y replaced by the given value.</summary>
    public Vector3 PredictDropPositionX(Vector3 initialPosition, Vector3 velocity, float gravity, float yPosition) =>
        (initialPosition + velocity * FallTime(velocity.Y, initialPosition.Y, gravity)).WithY(yPosition);

    public float PredictMaxHeight(Vector3 initialPosition, Vector3 velocity, float gravity) =>
        initialPosition.Y + velocity.Y * velocity.Y / (2 * gravity);

    public void DrawProjectileLine(Vector3 initialPosition, Vector3 velocity, float gravity)
    {
        _linePositions = new Vector3[LinePoints];
        var step = velocity.WithY(0) * (2 * velocity.Y / gravity / LinePoints);
        for (var i = 0; i < LinePoints; i++)
            _linePositions[i] = PredictHitPosition(initialPosition, velocity, gravity, initialPosition + step * i);
        _lineRenderer.OrNull()?.GetComponent<LineRenderer>()?.SetPoints(_linePositions);
    }

    /// <summary>Launches the object's body at the given angle and returns its velocity.</summary>
    public Vector3 LaunchToPositionWithDegree(SceneObject objectToLaunch, float Degree, Vector3 launchPos, Vector3 targetPos, float gravity)
    {
        var way = targetPos - launchPos;
        var (sin, cos) = MathF.SinCos(Degree * HMath.DegreesToRadians);
        var speed = MathF.Sqrt(MathF.Abs(way.X * way.X * gravity / (2 * cos * cos * (way.X * sin / cos - way.Y))));
        // Without depth, the horizontal direction is just the sign of X.
        var velocity = way.Z == 0
            ? new Vector3(cos * speed * MathF.Sign(way.X), sin * speed, 0)
            : new Vector3(cos * way.X * speed / way.Z, sin * speed, cos * speed);
        if (objectToLaunch.TryGetComponent<Body3D>(out var body)) body.Velocity = velocity;
        return velocity;
    }

    /// <summary>Returns the flat launch angle in degrees that hits the target, or 45 if the target is out of reach.</summary>
    public float CalcAngleOfElevation(Vector3 from, Vector3 to, float velocity, float gravity)
    {
        var isPossible = TryGetElevation(from, to, velocity, gravity, out var angle, out var root);
        Log.Info((isPossible ? "Possible! " : "NotPossible ") + root);
        return angle;
    }

    /// <summary>Also returns whether the projectile reaches height 0 within the given range of the target.</summary>
    public float CalcAngleOfElevation(Vector3 from, Vector3 to, float velocity, float gravity, float range, out bool dropsInRange)
    {
        dropsInRange = false;
        if (!TryGetElevation(from, to, velocity, gravity, out var angle, out var root))
        {
            Log.Info("NotPossible " + root);
            return angle;
        }
        var (sin, cos) = MathF.SinCos(angle * HMath.DegreesToRadians);
        var drop = new Vector3(from.X + cos * velocity * FallTime(sin * velocity, from.Y, gravity), 0, from.Z);
        dropsInRange = range > drop.DistanceTo(to);
        Log.Info($"{(dropsInRange ? "Possible! " : "NotPossible ")}{angle} drop pos: {drop}");
        return angle;
    }

    static bool TryGetElevation(Vector3 from, Vector3 to, float velocity, float gravity, out float angle, out float root)
    {
        var squared = velocity * velocity;
        var way = to - from;
        root = squared * squared - (way.X * way.X * gravity + squared * 2 * way.Y) * gravity;
        angle = root < 0 ? 45 : MathF.Atan((squared - MathF.Sqrt(root)) / (gravity * way.X)) * HMath.RadiansToDegrees;
        return root >= 0;
    }

    static float FallTime(float rise, float height, float gravity) => (rise + MathF.Sqrt(rise * rise + 2 * gravity * height)) / gravity;
}
