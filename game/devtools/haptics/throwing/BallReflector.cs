/*
 * Reflects the velocity of a body at the moment it enters the box. WhenTriggerEntered asks
 * NormalOnPath or ClosestNormal for the face that was hit, and NormalOnPath falls back to
 * ClosestNormal when the path meets no face. Both work in the space of the box, with its centre at
 * zero, and return a unit normal in world space.
 */
namespace Blastrix;

/// <summary>A trigger box that throws bodies back like a mirror.</summary>
public class BallReflector : Component, ITriggerListener
{
    const float MinSpeedSquared = 0.01f, MinDot = 0.001f;

    static readonly Vector2[] _faces = [Vector2.UnitY, -Vector2.UnitY, Vector2.UnitX, -Vector2.UnitX];

    [Authored] float _speedMultiplier = 1;
    /// <summary>Whether the path of the body decides which face it has hit. Otherwise, it is the closest one.</summary>
    [Authored] bool _useVelocityBasedDetection = true;
    BoxCollider _boxCollider = null!;

    protected override void WhenCreated()
    {
        _boxCollider = GetComponent<BoxCollider>()!;
        _boxCollider.IsTrigger = true;
    }

    void ITriggerListener.WhenTriggerEntered(Collider other)
    {
        // Slower bodies than 0.1 units per second are left alone. This also keeps a zero velocity
        // out of NormalOnPath, where it has no direction to normalize.
        if (other.Body is not { } body || body.Velocity.LengthSquared() < MinSpeedSquared) return;
        var normal = _useVelocityBasedDetection ? NormalOnPath(body.Position, body.Velocity) : ClosestNormal(body.Position);
        body.Velocity = _speedMultiplier * Vector2.Reflect(body.Velocity, normal);
    }

    Vector2 ClosestNormal(Vector2 place)
    {
        var (local, half) = (ToLocal(place), _boxCollider.Size / 2);
        // Compares the distances to the four face lines. With a half size of (2, 1) and a body at
        // (1.5, 0), they are 1 for up and down, 0.5 for right and 3.5 for left, so right wins.
        return ToWorld(_faces.MinBy(face => MathF.Abs(Vector2.Dot(half, Vector2.Abs(face)) - Vector2.Dot(local, face))));
    }

    Vector2 NormalOnPath(Vector2 place, Vector2 velocity)
    {
        // Starts one physics step back, since the body may already be inside the box when the
        // event comes.
        var from = ToLocal(place - velocity * Clock.FixedStep);
        var way = Vector2.Normalize(ToLocal(place) - from);
        var half = _boxCollider.Size / 2;
        var (best, nearest) = (Vector2.Zero, float.PositiveInfinity);
        foreach (var face in _faces)
        {
            // A path along a face never crosses its line, and the division below would explode.
            if (MathF.Abs(Vector2.Dot(way, face)) < MinDot) continue;
            // With a half size of (1, 1), a start at (3, 0) and a way of (-1, 0), the right face
            // is 2 away and the left one 4, so the right one is hit first.
            var distance = (Vector2.Dot(half, Vector2.Abs(face)) - Vector2.Dot(from, face)) / Vector2.Dot(way, face);
            var hit = Vector2.Abs(from + way * distance);
            // The line of a face goes on beyond its corners, so the crossing must also lie within
            // the other half size.
            var isOnFace = face.X == 0 ? hit.X <= half.X : hit.Y <= half.Y;
            if (distance >= 0 && distance < nearest && isOnFace) (best, nearest) = (face, distance);
        }
        return nearest < float.PositiveInfinity ? ToWorld(best) : ClosestNormal(place);
    }

    Vector2 ToLocal(Vector2 place) => transform.InverseTransformPoint(place.XYZ()).XY() - _boxCollider.Offset;
    /// <summary>
    /// Vector2.Reflect needs a normal of length 1, which a scaled box would otherwise change.
    /// </summary>
    Vector2 ToWorld(Vector2 normal) => Vector2.Normalize(transform.TransformVector(normal.XYZ()).XY());
}
