/*
 * Carries an effect over to the actor it works on while the state is active. One state starts a
 * routine on entry that moves the effect's own actor along with its target, and stops it on exit.
 * The other lends tags and global groups on entry and takes them back on exit, consulting a static
 * list of running lenders so that overlapping effects don't undo each other.
 */
namespace Blastrix;

/// <summary>Keeps the effect's particles on its target.</summary>
public class ParticleEffectApplierState : MonoStateComponent
{
    [Authored] DSGetter<ParticleEffectDataset> _applier = new();
    Routine? _coroutine;

    protected override void OnEnter()
    {
        base.OnEnter();
        _coroutine = StartRoutine(Follow(_applier.GetDataSet(Actor)!, Actor.UserActor!.MovementTransform));
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_coroutine);
    }

    IEnumerator Follow(ParticleEffectDataset particles, Transform target)
    {
        // Once the target is destroyed the routine ends, and the particles stay where they were
        // last placed.
        while (target.IsAlive())
        {
            Actor.MovementTransform.SetPositionAndRotation(target.Position,
                particles.LockRotation ? particles.LockedRotation.ToQuaternion() : target.Rotation);
            // Use the interpolated rotation, or the particles would jitter on a rolling target.
            if (particles.LockRotation) Actor.MovementTransform.DrawnRotation = particles.LockedRotation.ToQuaternion();
            yield return null;
        }
    }
}

/// <summary>Gives an actor tags and global groups while the effect runs: stunned, burning, untouchable.</summary>
public class State_TagEffectApplier : MonoStateComponent
{
    static readonly List<State_TagEffectApplier> _lenders = [];

    [Authored] DSGetter<DS_TagEffectApplier> _applier = new();
    [Authored] DSContextAddress _appliedContext = new();
    IActor? _actor;

    static State_TagEffectApplier() => Statics.OnReset(_lenders.Clear);

    protected override void OnEnter()
    {
        base.OnEnter();
        _actor = _appliedContext.GetAddressMain(Actor) as IActor;
        // OnExit tests the same field, so a state that found no actor takes nothing back.
        if (_actor is null) return;
        var lent = _applier.GetDataSet(Actor)!;
        _lenders.Add(this);
        foreach (var tag in lent.AppliedTags) _actor.AddTag(tag.ID);
        foreach (var group in lent.AppliedGlobalTags) ActorUtility.AddToGroup(group.ID, _actor);
    }

    // Keep a tag or group that another effect of this kind still needs.
    protected override void OnExit()
    {
        base.OnExit();
        if (_actor is null) return;
        // Leave the list before the searches below, or this state would find itself there and
        // remove nothing.
        _lenders.Remove(this);
        var lent = _applier.Required;
        // With two stuns on one actor, the first to end finds the other in the list and leaves the
        // tag; the last finds none and removes it.
        foreach (var tag in lent.AppliedTags)
            if (!_lenders.Exists(other => other._actor == _actor && other._applier.Required.AppliedTags.Contains(tag)))
                _actor.RemoveTag(tag.ID);
        foreach (var group in lent.AppliedGlobalTags)
            if (!_lenders.Exists(other => other._actor == _actor && other._applier.Required.AppliedGlobalTags.Contains(group)))
                ActorUtility.RemoveFromGroup(group.ID, _actor);
        _actor = null;
    }
}
