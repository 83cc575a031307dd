/*
 * Steers missiles that end by homing on the HitPoint of their dataset, at one pass per physics
 * step. Entering the state resets the homing timer and starts a single routine, which derived
 * states override to fly a straight, waving, circling or hovering phase first. Such an override
 * ends by yielding the base routine, which does the homing and finishes the state; without that
 * the state would not finish. Phases hand over through the body's velocity and the pose, so homing
 * starts from whatever motion the earlier phase left.
 */
namespace Blastrix;

/// <summary>Homes on the missile's target point, and finishes when it is close or its time is up.</summary>
public class TargetedMissileMovementState : MissileMovementState
{
    const float ArrivalDistance = 1;

    [Authored, Resolved] DSGetter<TargetedLaunchedEnemyDataset> _targetedMissileDataset = new();

    public Timer TargetingTimer => _targetedMissileDataset.Required.TargetingTimer;
    public Vector3 HitPoint { get => _targetedMissileDataset.Required.HitPoint; set => _targetedMissileDataset.Required.HitPoint = value; }

    /// <summary>
    /// Measured in 2D, so a difference in depth does not delay the arrival.
    /// </summary>
    protected virtual bool HasArrived => Vector2.Distance(HitPoint.XY(), Position) < ArrivalDistance;

    protected override void OnEnter()
    {
        base.OnEnter();
        // The timer ticks only in the homing loop, so an opening phase added by a derived class
        // uses up none of the homing time.
        TargetingTimer.Reset();
        StartRoutine(MoveThroughTargetRoutine());
    }

    /// <summary>The whole flight. Derived classes add a phase before it.</summary>
    protected virtual IEnumerator MoveThroughTargetRoutine()
    {
        while (true)
        {
            TargetingTimer.TickFixed();
            MovementFunction();
            // Checked after the movement, so even a missile that starts within the arrival
            // distance makes one homing step.
            if (TargetingTimer.IsFinished || HasArrived) break;
            yield return Wait.Step;
        }
        FinishIfNot();
    }

    /// <summary>One homing step. The direction is not normalized, so a missile slows down in a sharp turn.</summary>
    protected virtual void MovementFunction()
    {
        // With a strength of 0.5 and a target at a right angle, the blend is about 0.71 long, so
        // Thrust aims for 71% of full speed. A strength of 0 keeps the heading.
        var heading = MissileSteps.Blend(Heading, Pose.Position.DirectionTo(HitPoint).XY(),
            _targetedMissileDataset.Required.TargetingStrength);
        Rigidbody.MoveRotation(MissileSteps.Facing(heading, Pose.Rotation));
        Velocity = Thrust(heading);
    }
}

/// <summary>Flies straight ahead with a speed curve, then homes.</summary>
public class RedirectedMissileMovementState : TargetedMissileMovementState
{
    [Authored, Resolved] DSGetter<RedirectedMissileDataset> _redirectedMissileDataset = new();

    protected override IEnumerator MoveThroughTargetRoutine()
    {
        var straight = _redirectedMissileDataset.Required;
        straight.RedirectDelayTimer.Reset();
        while (!straight.RedirectDelayTimer.IsFinished)
        {
            straight.RedirectDelayTimer.TickFixed();
            if (straight.InitialAcceleration > 0)
                Velocity = straight.GetInitialVelocityAtTime(Heading, Velocity, MovementSpeedAttribute).XY();
            yield return Wait.Step;
        }
        yield return base.MoveThroughTargetRoutine();
    }
}

/// <summary>Flies in a wave to its stop point, then homes.</summary>
public class WavingMissileMovementState : TargetedMissileMovementState
{
    const float StopDistance = 0.05f;

    [Authored, Resolved] DSGetter<WavingMissileDataset> _wavingMissileDataset = new();

    protected override IEnumerator MoveThroughTargetRoutine()
    {
        var (wave, start) = (_wavingMissileDataset.Required, Position);
        var (direction, length) = (start.DirectionTo(wave.WavingStopPoint), Vector2.Distance(start, wave.WavingStopPoint));
        // An offset of 0.25 starts a quarter wave in, at full amplitude to the right of the line.
        var (progress, phase) = (0f, wave.InitialOffset * MathF.Tau);
        while (true)
        {
            progress += wave.VerticalSpeed * Clock.FixedStep;
            phase += wave.HorizontalSpeed * Clock.FixedStep;
            // The distance to the wave is used as the velocity, so the missile lags behind the wave.
            Velocity = (MissileSteps.WavePoint(start, direction, progress, phase, wave.WavingLength) - Position) * MovementSpeedAttribute;
            // Progress along the line ends the phase, not the missile's own position, which may
            // still be behind. VerticalSpeed must therefore be positive for a distant stop point.
            if (length - progress < StopDistance) break;
            yield return Wait.Step;
        }
        yield return base.MoveThroughTargetRoutine();
    }
}

/// <summary>Flies to its start point, circles there until it faces its target, then homes.</summary>
/// <remarks>This does not rotate the missile: run a <see cref="RotateThroughVelocityState"/> beside it.</remarks>
public class CirclingMissileMovementState : TargetedMissileMovementState
{
    const float StartDistance = 0.25f;

    [Authored, Resolved] DSGetter<CirclingMissileDataset> _circlingMissileDataset = new();

    protected override IEnumerator MoveThroughTargetRoutine()
    {
        var loop = _circlingMissileDataset.Required;
        while (Vector2.Distance(Position, loop.CirclingStartPoint) >= StartDistance)
        {
            // The setter only rotates the pose, so reading Heading in the next line gives a unit
            // vector, not this difference. The loop condition keeps the difference from being
            // zero.
            Heading = loop.CirclingStartPoint - Position;
            Velocity = MovementSpeedAttribute * loop.GetInitialVelocityAtTime(Heading, Velocity);
            yield return Wait.Step;
        }

        var side = Pose.Right.XY();
        // The center goes to whichever side does not point down: with a right axis of (0.6, -0.8)
        // and a radius of 2 it is offset by (-1.2, 1.6). It stays fixed for the whole circle.
        var center = Position + loop.CircleRadius * (side.Y < 0 ? -side : side);
        // The missile is never above the center here, so counter-clockwise carries it on to the
        // right and clockwise to the left, keeping its horizontal direction.
        var turn = Velocity.X > 0 ? 1 : -1;
        // A radius of 0 skips the circle.
        while (loop.CircleRadius > 0 && MissileSteps.AngleBetween(HitPoint - Pose.Position, Pose.Up) >= loop.BreakLoopAngle)
        {
            // At speed 6 with a circling speed of 10 and an acceleration of 0.25, the next speed
            // is 7.
            var speed = float.Lerp(Velocity.Length(), loop.CircilingSpeed, Math.Clamp(loop.CircilingAcceleration, 0, 1));
            Velocity = MissileSteps.Circle(Position, center, loop.CircleRadius, speed, turn * MovementSpeedAttribute,
                loop.VerticalVelocityMultiplier, Clock.FixedStep);
            yield return Wait.Step;
        }
        yield return base.MoveThroughTargetRoutine();
    }
}

/// <summary>Slows to a hover, then chases the locked or nearest enemy until its time is up.</summary>
public class LockableMissileMovementState : TargetedMissileMovementState
{
    const string SlowingFactor = "InitialSpeed";
    const float LookAhead = 1.1f;

    [Authored, Resolved] DSGetter<LockableLaunchedEnemyDataset> _lockableMissileDataset = new();

    public Transform? LockedPoint { get => Lock.LockedTarget; set => Lock.LockedTarget = value; }

    /// <summary>
    /// Coming close to an enemy does not end the chase; only the timer does.
    /// </summary>
    protected override bool HasArrived => false;

    LockableLaunchedEnemyDataset Lock => _lockableMissileDataset.Required;
    Vector3 PointAhead => (Position + LookAhead * Heading).XYZ();

    protected override void OnExit()
    {
        base.OnExit();
        // An exit during the delay skips the reset in the routine, and the slowdown would
        // otherwise stay on the attribute.
        SpeedAttribute.SetFactor(SlowingFactor, 0);
        LockedPoint = null;
    }

    protected override IEnumerator MoveThroughTargetRoutine()
    {
        Lock.LockDelayTimer.Reset();
        Lock.TrustVFX.SetActive(false);
        while (true)
        {
            // Set before Thrust, which reads the attribute in the same step.
            SpeedAttribute.SetFactor(SlowingFactor, -Lock.LockDelayTimer.Percentage);
            Lock.LockDelayTimer.TickFixed();
            HitPoint = PointAhead;
            Velocity = Thrust(Heading);
            if (Lock.LockDelayTimer.IsFinished) break;
            yield return Wait.Step;
        }
        Lock.TrustVFX.SetActive(true);
        SpeedAttribute.SetFactor(SlowingFactor, 0);
        // A zero launch direction leaves the rotation as it is.
        Heading = Lock.LaunchDirection.XY();
        yield return base.MoveThroughTargetRoutine();
    }

    protected override void MovementFunction()
    {
        // A valid target is kept even when another enemy comes nearer. With no enemy in the list,
        // the missile flies straight on and searches again at the next step.
        if (!LockedPoint.IsAlive() || !LockedPoint.sceneObject.IsActive) FindNewEnemy();
        HitPoint = LockedPoint?.Position ?? PointAhead;
        base.MovementFunction();
    }

    void FindNewEnemy()
    {
        LockedPoint = null;
        var least = float.MaxValue;
        foreach (var enemy in Lock.Enemies.MainList)
        {
            var distance = Vector3.DistanceSquared(enemy.MovementTransform.Position, Pose.Position);
            // Squared distances give the same order as real ones; on a tie the earlier enemy in
            // the list stays.
            if (distance < least) (LockedPoint, least) = (enemy.MovementTransform, distance);
        }
    }
}
