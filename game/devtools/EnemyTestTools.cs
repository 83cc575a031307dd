namespace Blastrix;

/// <summary>Walks a body along slopes by the keyboard, for trying out ground.</summary>
public class CustomMovementController : Component
{
    const float RayLength = 0.5f;

    [Authored] float moveSpeed = 5;
    [Authored] float customGravityScale = 1;
    [Authored] LayerMask groundLayer;

    Body rb = null!;
    Collider col = null!;
    Vector2 movement, slopeNormalPerp;
    bool isLaunched;

    protected override void WhenCreated() => (rb, col) = (GetComponent<Body>()!, GetComponent<Collider>()!);

    protected override void WhenTicked() => movement.X = InputAxes.GetRaw("Horizontal");

    protected override void WhenFixedTicked()
    {
        rb.Velocity += new Vector2(0, -Physics.Gravity.Y * (customGravityScale - 1) * Clock.Delta);
        if (isLaunched) return;
        CheckSlope();
        if (slopeNormalPerp == default) rb.Velocity = rb.Velocity.WithX(movement.X * moveSpeed);
        else if (movement.X != 0) rb.Velocity = movement.X * moveSpeed * slopeNormalPerp;
    }

    /// <summary>Launches the body; it does not walk again.</summary>
    public void AddForce(Vector2 force)
    {
        rb.AddForce(force, ForceMode.Impulse);
        isLaunched = true;
    }

    void CheckSlope()
    {
        var (foot, right) = (transform.Position.XY() - new Vector2(0, col.Bounds.Extents.Y), transform.Right.XY());
        if (Physics.Raycast(foot, right, RayLength, groundLayer) is { IsHit: true } front)
            slopeNormalPerp = Perpendicular(front.Normal) * (front.Normal.X < 0 ? 1 : -1);
        else if (Physics.Raycast(foot, -right, RayLength, groundLayer) is { IsHit: true } back)
            slopeNormalPerp = Perpendicular(back.Normal) * (back.Normal.X < 0 ? -1 : 1);
    }

    static Vector2 Perpendicular(Vector2 normal) => new(-normal.Y, normal.X);
}

/// <summary>Walks a body by the keyboard, slower on slopes, for trying out ground.</summary>
public class SlopeMovementController : Component
{
    const float RayLength = 2, PushStrength = 5;

    [Authored] float moveSpeed = 5;
    [Authored] float maxSlopeAngle = 45;
    [Authored] LayerMask groundLayer;

    Body rb = null!;
    Collider col = null!;
    Vector2 movement;
    float slopeDownAngle;
    bool isOnSlope;

    protected override void WhenCreated() => (rb, col) = (GetComponent<Body>()!, GetComponent<Collider>()!);

    protected override void WhenTicked()
    {
        movement.X = InputAxes.GetRaw("Horizontal");
        var hit = Physics.Raycast(transform.Position.XY() - new Vector2(0, col.Bounds.Extents.Y), -Vector2.UnitY, RayLength, groundLayer);
        slopeDownAngle = hit ? float.RadiansToDegrees(MathF.Atan2(MathF.Abs(hit.Normal.X), hit.Normal.Y)) : 0;
        isOnSlope = slopeDownAngle > 0 && slopeDownAngle <= maxSlopeAngle;
    }

    protected override void WhenFixedTicked()
    {
        var input = movement.X * (isOnSlope ? MathF.Cos(float.DegreesToRadians(slopeDownAngle)) : 1);
        rb.AddForce(new(moveSpeed * input - rb.Velocity.X, 0), ForceMode.Impulse);
    }

    public void Force(Vector2 direction) => rb.AddForce(direction * PushStrength, ForceMode.Impulse);
}

/// <summary>Plays a clip on the figure below it, for looking at the clip.</summary>
public class AnimTest : Component
{
    [Authored] ClipTransition _clip = new();

    public void Play() => GetComponentInChildren<AnimationPlayer>()!.Play(_clip);
}
