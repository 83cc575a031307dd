namespace Blastrix;

/// <summary>
/// Moves an actor on its feet through three dimensions, as its movement data asks: it walks over steps and ramps, slides along walls, jumps
/// and falls.
/// </summary>
public class State_MoveOnFoot : MonoStateComponent
{
    const float SkinWidth = 0.001f;

    [Authored] ConfiguredUpdateField _update = new();
    [Authored, Resolved] DSGetter<MovementDataSet> _movementData = new();
    [Authored] float _radius = 0.3f;
    [Authored] float _height = 2;
    /// <summary>The actor walks up anything that is not higher than this.</summary>
    [Authored] float _stepHeight = 0.35f;
    /// <summary>How fast the body follows the ground up a step.</summary>
    [Authored] float _climbSpeed = 3;
    [Authored] float _jumpSpeed = 6;
    /// <summary>Per second squared, on the ground and in the air.</summary>
    [Authored] Vector2 _acceleration = new(20, 8);
    /// <summary>In degrees; steeper ground cannot be walked on.</summary>
    [Authored] float _steepestGround = 45;
    [Authored] LayerMask _obstacles = Layers.Everything;
    /// <summary>The actor has this tag while it is in the air.</summary>
    [Authored] GenericKey _airborneTag;

    readonly Collider3D[] _near = new Collider3D[32];
    readonly CastHit3D[] _hits = new CastHit3D[16];
    Vector3 _velocity;

    protected override void OnEnter()
    {
        base.OnEnter();
        _velocity = Vector3.Zero;
        _update.RegisterUpdate(this, Move);
        UntilExit(() => _update.UnregisterUpdate(this, Move));
    }

    void Move()
    {
        if (!IsRunning || Clock.Delta <= 0) return;
        var movement = _movementData.Required;
        var body = Actor.GetFinalMoveTransform();
        Turn(movement, body);

        var wanted = movement.CanMove ? movement.DesiredMoveVelocity : Vector3.Zero;
        var step = (movement.IsGrounded ? _acceleration.X : _acceleration.Y) * Clock.Delta;
        var lateral = StepTowards(_velocity with { Y = 0 }, wanted with { Y = 0 }, step);
        var isJumping = movement.IsOnWalkableGround && wanted.Y > 0;
        var fall = isJumping ? _jumpSpeed : movement.IsGrounded ? 0 : _velocity.Y + movement.DesiredGravity.Y * Clock.Delta;

        var from = body.Position;
        if (fall > 0 && IsBelowCeiling(from)) fall = 0;
        var to = KeepOut(from + (lateral with { Y = fall }) * Clock.Delta);
        var isGrounded = fall <= 0 && FindGround(to, movement, movement.IsGrounded ? _stepHeight : 0);
        if (isGrounded)
        {
            var ground = movement.GroundHitPoint.Y;
            to.Y = movement.IsGrounded
                ? from.Y + Math.Clamp(ground - from.Y, -_climbSpeed * Clock.Delta, _climbSpeed * Clock.Delta) : ground;
            fall = 0;
        }
        body.Position = to;

        // Use the distance that the body has really moved, because walls stop it. But a push out of a wall must not make it faster.
        var way = ((to - from) / Clock.Delta).WithY(0);
        if (way.Length() is var speed && speed > lateral.Length()) way *= lateral.Length() / speed;
        _velocity = way with { Y = fall };
        movement.VelocityOutput = movement.CurrentPhysicsVelocity = StepTowards(Vector3.Zero, _velocity, float.PositiveInfinity);
        if (movement.IsGrounded != isGrounded) (Actor as ITagOwner)?.ModifyFlagTag(_airborneTag.ID, !isGrounded);
        movement.IsGrounded = isGrounded;
        movement.IsOnWalkableGround = isGrounded && movement.GroundNormal.Y >= MathF.Cos(_steepestGround * MathF.PI / 180);
    }

    static void Turn(MovementDataSet movement, Transform body)
    {
        var direction = movement.DesiredLookDirection with { Y = 0 };
        if (movement.CanRotate && direction != Vector3.Zero) body.Rotation = Rotations.Look(direction);
    }

    /// <summary>
    /// Returns the value after a step of at most this length. Tiny remainders become 0, so that a standing actor stands still.
    /// </summary>
    static Vector3 StepTowards(Vector3 value, Vector3 goal, float step)
    {
        var way = goal - value;
        var next = way.Length() <= step ? goal : value + Vector3.Normalize(way) * step;
        return next.LengthSquared() < 1e-4f ? Vector3.Zero : next;
    }

    /// <summary>Pushes a position out of walls. Whatever is below the height of a step does not count.</summary>
    Vector3 KeepOut(Vector3 place)
    {
        var (low, high) = (new Vector3(0, _stepHeight + _radius, 0), new Vector3(0, _height - _radius, 0));
        var count = Physics3D.OverlapCapsule(place + low, place + high, _radius, Solid, _near);
        for (var i = 0; i < count; i++)
        {
            if (IsOwn(_near[i])) continue;
            for (var share = 0f; share <= 1; share += 0.25f)
            {
                var point = place + Vector3.Lerp(low, high, share);
                var nearest = _near[i].ClosestPoint(point);
                var away = (point - nearest) with { Y = 0 };
                var distance = away.Length();
                if (distance < SkinWidth || Vector3.Distance(point, nearest) >= _radius) continue;
                place += away * ((_radius - distance) / distance);
            }
        }
        return place;
    }

    /// <summary>Returns true if something touches the head from above.</summary>
    bool IsBelowCeiling(Vector3 feet)
    {
        var count = Physics3D.Raycast(feet + new Vector3(0, _stepHeight, 0), Vector3.UnitY, _height - _stepHeight + SkinWidth,
            Solid, _hits);
        for (var i = 0; i < count; i++)
            if (!IsOwn(_hits[i].Collider!)) return true;
        return false;
    }

    /// <summary>Finds the ground from a step above the feet to this far below them.</summary>
    bool FindGround(Vector3 feet, MovementDataSet movement, float below)
    {
        var count = Physics3D.Raycast(feet + new Vector3(0, _stepHeight, 0), -Vector3.UnitY, _stepHeight + below + SkinWidth, Solid, _hits);
        for (var i = 0; i < count; i++)
        {
            var hit = _hits[i];
            // A collider that already contains the start of the ray is not ground.
            if (hit.Distance <= 0 || IsOwn(hit.Collider!)) continue;
            (movement.GroundHitPoint, movement.GroundNormal) = (hit.Point, hit.Normal);
            (movement.GroundCollider, movement.GroundRigidbody) = (hit.Collider, hit.Collider!.Body);
            return true;
        }
        return false;
    }

    QueryFilter Solid => new(_obstacles, WithTriggers: false);

    bool IsOwn(Collider3D collider) => collider.transform.IsChildOf(Actor.GetFinalMoveTransform());
}
