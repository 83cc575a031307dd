namespace Blastrix;

/// <summary>A pooled piece of a saw that flies off, lies on the ground for a while and shrinks.</summary>
public class BrokenSawBlade : Component
{
    const float Speed = 5, Lifetime = 4;

    public float DeactivateDuration = 0.5f;
    Body _rigidbody = null!;
    Vector3 _originalScale;

    protected override void WhenCreated() => (_rigidbody, _originalScale) = (GetComponent<Body>()!, transform.LocalScale);

    public void Launch(Vector2 direction)
    {
        var way = HVectorMath.Normalize(direction, out _);
        if (way.Y < 0) way.Y *= 1 + way.Y; // otherwise it would only hit the floor
        transform.LocalScale = _originalScale;
        _rigidbody.Simulated = true;
        (_rigidbody.Velocity, _rigidbody.AngularVelocity) = (way * Speed, Chance.Range(230, 360));
        StartRoutine(Vanish());
    }

    IEnumerator Vanish()
    {
        yield return Wait.Seconds(Lifetime);
        for (var timer = new Timer(DeactivateDuration); timer.Tick();)
        {
            transform.LocalScale = _originalScale * timer.InversePercentage;
            yield return null;
        }
        _rigidbody.Simulated = false;
        GetComponent<IGOPoolMember>()!.ReturnToPool();
    }
}
