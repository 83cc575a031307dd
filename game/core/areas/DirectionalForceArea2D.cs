namespace Blastrix;

/// <summary>
/// Pushes bodies that enter its trigger: once, or at every physics step until they leave. A body with two colliders is pushed twice.
/// </summary>
[Toolkit]
public class DirectionalForceArea2D : Component, ITriggerListener
{
    [Authored] bool _continuousForce;
    [Authored] Vector2 _force;
    /// <summary>If true, the force rotates with the area.</summary>
    [Authored] bool _localSpace;
    [Authored] ForceMode _forceMode2D;
    [Authored] InteractionFilter _filter = new();
    readonly List<(Collider Collider, Body Body)> _rigidbodies = [];

    Vector2 Force => _localSpace ? transform.TransformDirection(_force.XYZ()).XY() : _force;

    void ITriggerListener.WhenTriggerEntered(Collider other)
    {
        if (!IsActiveAndEnabled || !_filter.ApplyFilter(other.sceneObject, out _) || other.Body is not { } body) return;
        if (_continuousForce) _rigidbodies.Add((other, body));
        else body.AddForce(Force, _forceMode2D);
    }

    // No filter here: a body that lost its tags inside must still be removed when it leaves.
    void ITriggerListener.WhenTriggerExited(Collider other) => _rigidbodies.RemoveAll(entry => entry.Collider == other);

    protected override void WhenFixedTicked()
    {
        if (_rigidbodies.Count == 0) return;
        var force = Force;
        foreach (var (_, body) in _rigidbodies)
            if (body.IsAlive()) body.AddForce(force, _forceMode2D);
    }

    protected override void WhenDisabled() => _rigidbodies.Clear();
}
