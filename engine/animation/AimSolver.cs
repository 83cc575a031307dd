namespace Engine;

/// <summary>
/// Rotates a joint so that a part below it points at a world position. Runs after the late ticks and before drawing, on top of the clips'
/// pose; while disabled, the clips' pose is visible.
/// </summary>
public sealed class AimSolver : Component
{
    /// <summary>
    /// Rotating the joint also moves a part that is not at the joint itself, so the rotation is refined in several passes.
    /// </summary>
    const int Passes = 4;

    static readonly List<AimSolver> _running = [];

    /// <summary>The joint to rotate; the aim transform itself if left out.</summary>
    [Authored] Transform? _joint = null;
    [Authored] Transform _aimTransform = null!;
    /// <summary>The direction to point at the target, in the aim transform's local space.</summary>
    [Authored] Vector2 _axis = Vector2.UnitX;
    /// <summary>The largest rotation away from the clips' pose, in degrees.</summary>
    [Authored] float _maxTurn = 180;
    Quaternion? _clipPose;

    static AimSolver()
    {
        Statics.OnReset(_running.Clear);
        Loop.Add(Phase.Animation, static () =>
        {
            foreach (var solver in _running) solver.RestoreClipPose();
        }, order: -1);
        Loop.Add(Phase.Layout, static () =>
        {
            foreach (var solver in _running) solver.Solve();
        }, order: -1);
    }

    public Transform AimTransform => _aimTransform;

    /// <summary>The world position to point at. Nothing is rotated while it is null.</summary>
    public Vector3? AimPosition { get; set; }

    /// <summary>The world direction in which the aim transform points.</summary>
    public Vector3 Forward =>
        _aimTransform.TransformVector(_axis.XYZ()) is var way && way.LengthSquared() > 1e-10f ? Vector3.Normalize(way) : Vector3.Zero;

    Transform Joint => _joint ?? _aimTransform;

    protected internal override void WhenEnabled() => _running.Add(this);

    protected internal override void WhenDisabled()
    {
        _running.Remove(this);
        RestoreClipPose();
    }

    // A joint that no clip moves would otherwise keep its rotation.
    void RestoreClipPose()
    {
        if (_clipPose is { } pose && Joint.IsAlive()) Joint.LocalRotation = pose;
        _clipPose = null;
    }

    void Solve()
    {
        if (AimPosition is not { } position || !_aimTransform.IsAlive()) return;
        var pose = _clipPose ??= Joint.LocalRotation;
        var target = InJointSpace(position);
        var turn = 0f;
        for (var pass = 0; pass < Passes; pass++)
        {
            var origin = InJointSpace(_aimTransform.Position);
            var facing = InJointSpace(_aimTransform.TransformPoint(_axis.XYZ())) - origin;
            // Measure the angle at the joint, between the target and the point on the aiming line at the same distance.
            var pivot = Joint.LocalPosition.XY();
            var reach = Vector2.Distance(origin, target);
            if (facing.LengthSquared() < 1e-10f || reach < 1e-5f) return;
            var (from, to) = (origin + Vector2.Normalize(facing) * reach - pivot, target - pivot);
            var step = float.RadiansToDegrees(MathF.Atan2(from.X * to.Y - from.Y * to.X, Vector2.Dot(from, to)));
            turn = Math.Clamp(turn + step, -_maxTurn, _maxTurn);
            Joint.LocalRotation = Rotations.AboutZ(turn) * pose;
        }
    }

    /// <summary>Converts to the space of the joint's parent, where a mirrored or rotated figure looks like the original.</summary>
    Vector2 InJointSpace(Vector3 world) => (Joint.Parent?.InverseTransformPoint(world) ?? world).XY();
}
