namespace Blastrix;

/// <summary>A barrier that becomes solid a moment after the last actor has left it, so that it never traps an actor.</summary>
public class InterLayerBoundCollider : Component
{
    const float GraceSeconds = 1;

    Collider _collider2D = null!;
    TriggerArea2D _triggerArea2D = null!;

    protected override void WhenCreated() => (_collider2D, _triggerArea2D) = (GetComponent<Collider>()!, GetComponent<TriggerArea2D>()!);
    protected override void WhenEnabled() => StartRoutine(Harden());

    IEnumerator Harden()
    {
        _collider2D.IsTrigger = true;
        yield return Wait.Step;
        while (_triggerArea2D.TriggeredActors.Count > 0) yield return Wait.Frame;
        yield return Wait.Seconds(GraceSeconds);
        _collider2D.IsTrigger = false;
    }
}
