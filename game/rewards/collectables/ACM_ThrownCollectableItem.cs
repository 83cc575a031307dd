/*
 * Runs the time between the throw of an item and its collection. On start, AutoCollect grows the
 * item from zero size with its colliders off, then lets it be touched and counts down until it
 * calls Collect. If something else collects the item first, OnCollected ends that countdown and
 * halts the body.
 */
namespace Blastrix;

/// <summary>
/// Controls a thrown collectable: it appears, rolls with its model upright, and collects itself after a while. At the end of the run it
/// does so at once, because it would be lost with the map.
/// </summary>
public class ACM_ThrownCollectableItem : ActorBehaviour
{
    const float PopSeconds = 0.3f;
    static readonly Wait _untouchable = Wait.Seconds(0.4f);

    [Authored] float _autoCollectDelay = 20;

    ICollectableItem _collectableItem = null!;
    Collider[] _colliders = [];
    Body _rigidbody2D = null!;
    Routine? _autoCollect;

    protected override void OnRegisterActor()
    {
        base.OnRegisterActor();
        _colliders = GetComponentsInChildren<Collider>();
        _rigidbody2D = GetComponent<Body>()!;
        _rigidbody2D.Type = BodyType.Dynamic;
    }

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _collectableItem = Actor.GetDataSet<ICollectableItem>();
        _collectableItem.OnCollected += OnCollected;
        _autoCollect = StartRoutine(AutoCollect());
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        StopRoutine(_autoCollect);
        _collectableItem.OnCollected -= OnCollected;
    }

    protected override void WhenQuitting()
    {
        // The item is looked up only when the behaviour starts, so an actor that is not running is
        // skipped.
        if (Actor is { IsRunning: true }) _collectableItem.Collect(null);
    }

    IEnumerator AutoCollect()
    {
        foreach (var collider in _colliders) collider.enabled = false;
        transform.LocalScale = Vector3.Zero;
        transform.ScaleTo(1, PopSeconds);
        yield return _untouchable;
        foreach (var collider in _colliders) collider.enabled = true;
        // The untouchable time is not counted: with the default of 20, the item collects itself
        // after about 20.4 seconds, or earlier once the player is no longer released.
        for (var left = _autoCollectDelay; left > 0 && BrixGameStateProvider.IsPlayerReleased; left -= Clock.Delta)
        {
            Actor.MovementTransform.Rotation = Quaternion.Identity;
            yield return Wait.Frame;
        }
        _collectableItem.Collect(null);
    }

    void OnCollected(ICollectableItem item)
    {
        StopRoutine(_autoCollect);
        // Keeps the item in place while it is still running, for example until its icons have
        // flown off.
        _rigidbody2D.Type = BodyType.Kinematic;
        _rigidbody2D.ResetVelocities();
    }
}
