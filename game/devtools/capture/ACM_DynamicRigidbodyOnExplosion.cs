/*
 * Waits for an explosion event while the behaviour runs. OnExplosion filters by the final user,
 * works out the direction away from the blast and starts ReleaseRoutine, which makes the body
 * dynamic and pushes it after the delay. Each start of the behaviour allows one release.
 */
namespace Blastrix.VideoAd;

/// <summary>A prop that comes loose and flies off when the right unit's explosion happens.</summary>
public class ACM_DynamicRigidbodyOnExplosion : ActorBehaviour
{
    const float SamePlaceWithin = 1e-5f;

    [Authored] DSGetter<IRigidbodyDataset2D> _rigidbodyDataset = new();
    [Authored] EventField<ExplosionSignalArgs> _explosionEvent = new();
    /// <summary>In real seconds.</summary>
    [Authored] float _releaseDelay;
    [Authored] Vector2 _forceMultiplier = new(1, 1);
    /// <summary>Checks who caused the explosion.</summary>
    [Authored] InteractionFilter _filter = new();

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _rigidbodyDataset.GetDataSet(Actor);
        _explosionEvent.Register(Actor, OnExplosion);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _explosionEvent.Unregister(Actor, OnExplosion);
        StopAllRoutines();
    }

    void OnExplosion(EventArgs _, ExplosionSignalArgs explosion)
    {
        Log.Info("User: " + explosion.RequestingActor);
        if (explosion.RequestingActor?.FinalUser is not { } user) return;
        Log.Info("Final User: " + user);
        if (!_filter.CheckForTags(user)) return;
        var way = _rigidbodyDataset.Required.Rigidbody!.Position - explosion.Position.XY();
        // Unregistering before the delay keeps a second explosion from starting another push.
        _explosionEvent.Unregister(Actor, OnExplosion);
        // Normalizing a zero vector would give NaN, so a prop at the centre of the blast gets no
        // direction and comes loose without a push.
        StartRoutine(ReleaseRoutine(way.Length() > SamePlaceWithin ? Vector2.Normalize(way) : default));
    }

    IEnumerator ReleaseRoutine(Vector2 direction)
    {
        yield return Wait.RealSeconds(_releaseDelay);
        var body = _rigidbodyDataset.Required.Rigidbody!;
        // The body must be dynamic before the impulse can move it.
        body.Type = BodyType.Dynamic;
        // The multiplier works per axis: direction (0.6, 0.8) with (2, 1) gives (1.2, 0.8).
        body.AddForce(direction * _forceMultiplier, ForceMode.Impulse);
    }
}
