/*
 * After the frame's other movement, it casts rays in all directions, takes the normal of the
 * closest ground as up and eases the rotation towards it. The facing comes from the movement since
 * the last frame, measured along that surface, so it also works on walls and ceilings.
 */
namespace Blastrix;

/// <summary>
/// Rotates a figure that is drawn facing left so that it stands on the nearest ground, even a wall or a ceiling, and faces its direction of
/// movement.
/// </summary>
public class StandOnNearestGround : Component
{
    const int Feelers = 8;
    const float TurnRate = 12, MinSpeed = 0.2f;
    static readonly QueryFilter _ground =
        BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround, BrixLayersHelper.KnownLayers.Environment);

    [Authored] float _reach = 0.5f;
    Vector2 _lastPosition;
    float _angle;
    bool _facesRight;

    protected override void WhenEnabled() => (_lastPosition, _angle) = (transform.Position.XY(), 0);

    protected override void WhenLateTicked()
    {
        var position = transform.Position.XY();
        var step = position - _lastPosition;
        _lastPosition = position;

        var up = NormalOfNearestGround(position);
        var wanted = float.RadiansToDegrees(MathF.Atan2(-up.X, up.Y));
        // The remainder picks the shorter way round: from 170 to -170 degrees it turns by 20, not
        // by -340.
        _angle += MathF.IEEERemainder(wanted - _angle, 360) * (TurnRate * Clock.Delta).Clamp01();
        if (step.Length() > MinSpeed * Clock.Delta) _facesRight = Vector2.Dot(step, new(up.Y, -up.X)) > 0;
        transform.LocalScale = new(_facesRight ? -1 : 1, 1, 1);
        transform.LocalRotation = Rotations.AboutZ(_angle);
    }

    Vector2 NormalOfNearestGround(Vector2 position)
    {
        var (normal, nearest) = (Vector2.UnitY, _reach);
        for (var i = 0; i < Feelers; i++)
        {
            // Each hit shortens the rays that follow, so a later hit is a nearer one. With no hit
            // the figure stands upright.
            var hit = Physics.Raycast(position, (-Vector2.UnitY).Rotate(360f * i / Feelers), nearest, _ground);
            if (hit) (normal, nearest) = (hit.Normal, hit.Distance);
        }
        return normal;
    }
}
