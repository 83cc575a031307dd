namespace Blastrix;

/// <summary>
/// Smoothly moves an enemy's aim towards its target, or straight ahead if the target is too close or too far to the side.
/// </summary>
public class AimControl : Component
{
    public AimSolver? Ik;
    public Transform? Target;
    public float LerpSpeed = 5;
    /// <summary>The largest angle between the enemy's facing and the target, in degrees.</summary>
    public float MaxAngle = 80;
    public float MinDistance = 1;
    Vector3 _currentIKPosition;

    public float AngleDebug { get; private set; }
    public float DistanceDebug { get; private set; }

    protected override void WhenCreated() => Ik ??= GetComponent<AimSolver>();

    // Reset on every enable: otherwise a pooled enemy would first aim at its last position.
    protected override void WhenEnabled()
    {
        if (Ik.IsAlive()) _currentIKPosition = Ahead(Ik);
    }

    protected override void WhenLateTicked()
    {
        if (!Ik.IsAlive()) return;
        var wanted = Target.IsAlive() && IsEligible(Target) ? Target.Position : Ahead(Ik);
        _currentIKPosition = Vector3.Lerp(_currentIKPosition, wanted, Math.Clamp(Clock.Delta * LerpSpeed, 0, 1));
        Ik.AimPosition = _currentIKPosition;
    }

    public void SetTarget(Transform? target) => Target = target;

    static Vector3 Ahead(AimSolver solver) => solver.AimTransform.Position + solver.Forward;

    bool IsEligible(Transform target)
    {
        var way = target.Position - transform.Position;
        DistanceDebug = way.Length();
        if (DistanceDebug < MinDistance) return false;
        // Unlike Transform.Right, this is also correct for an enemy that turns by mirroring its scale.
        AngleDebug = MissileSteps.AngleBetween(transform.TransformVector(Vector3.UnitX), way);
        return AngleDebug <= MaxAngle;
    }
}
