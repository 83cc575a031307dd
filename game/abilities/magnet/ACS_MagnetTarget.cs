/*
 * Lets a magnet shake an object and pull it in, and holds the maths shared with the magnet and its
 * feedback. A target switches between Idle and Vibrating on request, then goes through Pulling to
 * Pulled, which only OnServiceBegin resets. Each request checks IsTaken, stores the magnet and
 * changes the status through SetStatus, whose event drives the feedback behaviours. Shaking and
 * pulling are routines that move the same transform, so one must end before the other starts.
 */
namespace Blastrix;

public enum VibrationTargetStatus { Idle = 0, Vibrating = 1, Pulling = 2, Pulled = 3 }

/// <summary>An object that a magnet can shake and pull in. While it is being pulled, it ignores all requests.</summary>
public interface IMagnetTarget
{
    void StartVibration(IActor magnetActor, Vector2 vibrationStrengthRange);
    void StopVibration();
    void GetPulled(IActor magnetActor);
    event Action<VibrationTargetStatus> onStatusChanged;
    VibrationTargetStatus CurrentStatus { get; }
    IActor? InteractedMagnet { get; }
    IActor Actor { get; }
    /// <summary>The object that shakes and flies.</summary>
    SceneObject MagnetTargetObject { get; }
}

public class ACS_MagnetTarget : ActorMonoService<IMagnetTarget>, IMagnetTarget
{
    const float ArrivalDistance = 0.1f;

    [Authored] SceneObject _magnetTargetObject;
    [Authored] List<SceneObject> _magnetTargetInPlace = [];
    [Authored] List<SceneObject> _magnetTargetUnPlugged = [];
    [Authored] Collider _collider;
    [Authored] float _maxVibrationStrength = 0.05f;
    [Authored] float _pullSpeed = 5;
    Routine? _vibration;
    /// <summary>
    /// The local rest position, read once. Each shake offset is added to it and not to the current
    /// position, so the object can't drift away.
    /// </summary>
    Vector3 _home;

    public event Action<VibrationTargetStatus>? onStatusChanged;

    public VibrationTargetStatus CurrentStatus { get; private set; }
    public IActor? InteractedMagnet { get; private set; }
    public SceneObject MagnetTargetObject => _magnetTargetObject;

    protected override IMagnetTarget Service => this;
    // Must begin before the actor's states, which may hide the object again.
    protected override bool BeginOnActorPreBegin => true;

    Transform Moved => _magnetTargetObject.transform;

    protected override void OnAfterInitialize() => _home = Moved.LocalPosition;

    /// <summary>
    /// Undoes what an earlier pull left behind. The status is assigned directly, so onStatusChanged
    /// isn't raised here.
    /// </summary>
    public override void OnServiceBegin()
    {
        Moved.LocalPosition = _home;
        _magnetTargetObject.SetActive(true);
        SetPluggedIn(true);
        (CurrentStatus, InteractedMagnet, _vibration) = (VibrationTargetStatus.Idle, null, null);
    }

    public override void OnServiceStop() => StopAllRoutines();

    public void StartVibration(IActor magnetActor, Vector2 vibrationStrengthRange)
    {
        if (this.IsTaken()) return;
        // Set before the status, because listeners read the magnet while the event runs.
        InteractedMagnet = magnetActor;
        SetStatus(VibrationTargetStatus.Vibrating);
        _vibration ??= StartRoutine(VibrationRoutine(magnetActor.MovementTransform, vibrationStrengthRange));
    }

    public void StopVibration()
    {
        if (this.IsTaken()) return;
        InteractedMagnet = null;
        SetStatus(VibrationTargetStatus.Idle);
        EndVibration();
        Moved.LocalPosition = _home;
    }

    public void GetPulled(IActor magnetActor)
    {
        if (this.IsTaken()) return;
        InteractedMagnet = magnetActor;
        SetStatus(VibrationTargetStatus.Pulling);
        // A shake still running would put the object back near its rest position every frame.
        EndVibration();
        SetPluggedIn(false);
        StartRoutine(PullRoutine(magnetActor.MovementTransform));
    }

    IEnumerator VibrationRoutine(Transform magnet, Vector2 range)
    {
        while (magnet.IsAlive())
        {
            // With a range of (2, 3) and a distance of 2.5 the closeness is 0.5, so a maximum of
            // 0.05 gives offsets of up to 0.025.
            var strength = _maxVibrationStrength * Magnetism.Closeness(range, transform, magnet);
            Moved.LocalPosition = _home + (Chance.InsideUnitCircle * strength).XYZ();
            yield return null;
        }
    }

    IEnumerator PullRoutine(Transform magnet)
    {
        // Ends on arrival or when the magnet is destroyed, and the target counts as pulled in both
        // cases. A speed of 5, a frame of 0.02 and a distance of 1 cover a tenth of the gap; the
        // minimum of 1 prevents an overshoot.
        while (magnet.IsAlive() && (magnet.Position - Moved.Position).XY() is var gap && gap.Length() is > ArrivalDistance and var distance)
        {
            Moved.Position = (Moved.Position.XY() + gap * MathF.Min(1, _pullSpeed * Clock.Delta / distance)).XYZ();
            yield return null;
        }
        SetStatus(VibrationTargetStatus.Pulled);
        // Comes after the status event, so its listeners still find the object active.
        sceneObject.SetActive(false);
    }

    void EndVibration()
    {
        StopRoutine(_vibration);
        // StartVibration starts a new routine only if this is null.
        _vibration = null;
    }

    void SetPluggedIn(bool isPluggedIn)
    {
        _collider.enabled = isPluggedIn;
        _magnetTargetInPlace.SetActiveAll(isPluggedIn);
        _magnetTargetUnPlugged.SetActiveAll(!isPluggedIn);
    }

    void SetStatus(VibrationTargetStatus status)
    {
        if (CurrentStatus == status) return;
        CurrentStatus = status;
        onStatusChanged?.Invoke(status);
    }
}

static class Magnetism
{
    public static bool IsTaken(this IMagnetTarget target) =>
        target.CurrentStatus is VibrationTargetStatus.Pulling or VibrationTargetStatus.Pulled;

    /// <summary>Returns 1 up to the first distance of the range, decreasing to 0 at the second.</summary>
    public static float Closeness(Vector2 range, Transform target, Transform magnet) =>
        1 - ((Vector2.Distance(target.Position.XY(), magnet.Position.XY()) - range.X) / MathF.Max(range.Y - range.X, 0.01f)).Clamp01();

    /// <summary>
    /// The range (1, 1.5) gives 1 at the outer distance, 1.25 halfway and 1.5 close by.
    /// </summary>
    public static float At(this Vector2 range, float closeness) => float.Lerp(range.X, range.Y, closeness);

    public static void SetIntensity(this ParticleSystem particles, float alpha, float speed)
    {
        particles.Color = new(particles.Color.From with { A = alpha }, particles.Color.To with { A = alpha });
        particles.SimulationSpeed = speed;
    }

    public static void PointUpAt(this Transform turned, Transform goal) =>
        turned.Rotation = GunShots.Facing((goal.Position - turned.Position).XY().XYZ());
}
