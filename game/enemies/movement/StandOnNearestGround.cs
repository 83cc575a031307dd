namespace Blastrix;

/// <summary>Turns a figure that is drawn facing left so that it stands on the nearest ground, be it a wall or a roof, and looks where it goes.</summary>
public class StandOnNearestGround : Component
{
    const int Feelers = 8;
    const float TurnRate = 12, LeastSpeed = 0.2f;
    static readonly QueryFilter ground = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround, BrixLayersHelper.KnownLayers.Environment);

    [Authored] float _reach = 0.5f;
    Vector2 lastPosition;
    float angle;
    bool facesRight;

    protected override void WhenEnabled() => (lastPosition, angle) = (transform.Position.XY(), 0);

    protected override void WhenLateTicked()
    {
        var position = transform.Position.XY();
        var step = position - lastPosition;
        lastPosition = position;

        var up = NormalOfNearestGround(position);
        var wanted = float.RadiansToDegrees(MathF.Atan2(-up.X, up.Y));
        angle += MathF.IEEERemainder(wanted - angle, 360) * (TurnRate * Clock.Delta).Clamp01();
        if (step.Length() > LeastSpeed * Clock.Delta) facesRight = Vector2.Dot(step, new(up.Y, -up.X)) > 0;
        transform.LocalScale = new(facesRight ? -1 : 1, 1, 1);
        transform.LocalRotation = Rotations.AboutZ(angle);
    }

    Vector2 NormalOfNearestGround(Vector2 position)
    {
        var (normal, nearest) = (Vector2.UnitY, _reach);
        for (var i = 0; i < Feelers; i++)
        {
            var hit = Physics.Raycast(position, (-Vector2.UnitY).Rotate(360f * i / Feelers), nearest, ground);
            if (hit) (normal, nearest) = (hit.Normal, hit.Distance);
        }
        return normal;
    }
}
