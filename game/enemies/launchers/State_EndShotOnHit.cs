namespace Blastrix;

/// <summary>Stops a shot at the first object it touches on the given layers, and shows its impact there.</summary>
public class State_EndShotOnHit : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ParticleDataset> _impact = new();
    [Authored] Trigger2DCollector _collector;
    [Authored] LayerMask _layers;
    bool _hasHit;

    protected override void OnEnter()
    {
        base.OnEnter();
        _hasHit = false;
        _collector.Register(OnTouched);
        UntilExit(() => _collector.Unregister(OnTouched));
        RegisterUpdate(UpdateMode.Update, EndIfHit);
    }

    // Only remember the hit, because the states that deal the damage may get this event later. Triggers are ignored: a ground cell's
    // trigger also covers its holes.
    void OnTouched(Collider other) => _hasHit |= !other.IsTrigger && (_layers.Bits & 1 << other.sceneObject.Layer) != 0;

    void EndIfHit()
    {
        if (!_hasHit) return;
        _impact.Required.PlayRandom(1);
        Actor.StopIfNot();
    }
}
