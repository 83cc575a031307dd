namespace Norvane;

/// <summary>Base class for states that perform an action at a moment of the actor's animation, the first time after each entry.</summary>
public abstract class BaseMomentActionState : InitializedMonoStateComponent
{
    [Authored] string _momentID = "";
    [Authored, Resolved] DSGetter<IAnimationMomentHolder> _momentHolder = new();
    bool _registeredToMoment;
    AnimPlayMoment? _moment;

    protected override void OnInitialize(ISOPool? pool) { }

    protected override void OnEnter()
    {
        base.OnEnter();
        _momentHolder.RegisterOnChange(Actor, OnMomentHolderChanged);
        UntilExit(() => _momentHolder.UnregisterOnChange(Actor, OnMomentHolderChanged));
        _registeredToMoment = true;
        Listen(_momentHolder.Data);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _registeredToMoment = false;
        Listen(null);
    }

    protected virtual void OnMomentAction() { }

    void OnMoment(AnimPlayMoment passed)
    {
        // Unsubscribe first, because the action may exit the state and enter it again.
        _registeredToMoment = false;
        Listen(null);
        OnMomentAction();
    }

    void OnMomentHolderChanged(DataChangeArgs<IAnimationMomentHolder> change)
    {
        _momentHolder.TryGetDataSet(Actor);
        if (_registeredToMoment) Listen(_momentHolder.Data);
    }

    void Listen(IAnimationMomentHolder? holder)
    {
        if (_moment is not null) _moment.onMomentPassed -= OnMoment;
        _moment = holder?.GetMoment(_momentID);
        if (_moment is not null) _moment.onMomentPassed += OnMoment;
    }
}

/// <summary>
/// Raises an event for each actor with matching tags within a radius, once for each of its colliders. For attacks that hit everything in
/// reach.
/// </summary>
[Toolkit]
public class MomentActionOverlapSphereEventState : BaseMomentActionState
{
    [Authored] ContextAddress _owner = new();
    /// <summary>The maximum number of colliders.</summary>
    [Authored] int _bufferAmount = 100;
    [Authored] float _overlapRadius;
    [Authored] LayerMask _overlapLayer;
    [Authored] EventField<InteractionArgs> _interactionEvent = new();
    [Authored] List<GenericKey> _mustNotExistOnTargetTag = [];
    [Authored] List<GenericKey> _mustExistTagsOnTarget = [];
    /// <summary>The target must have one of these. If the list is empty, there are no targets.</summary>
    [Authored] List<GenericKey> _anyExistTagsOnTarget = [];

    protected override void OnMomentAction()
    {
        var owner = _owner.GetAddressMain(Actor)!;
        var colliders = HArrayPool<Collider3D>.Get(_bufferAmount);
        var count = Physics3D.OverlapSphere(owner.MovementTransform.Position, _overlapRadius,
            new QueryFilter(_overlapLayer, WithTriggers: true), colliders);
        var effect = new PositionalEffectData { SourcePoint = transform.Position };
        for (var i = 0; i < count; i++)
            // A listener to the previous event may have destroyed this one.
            if (colliders[i].IsAlive() && colliders[i].GetFinalPointedColliderOwner(out var target, out _) && target != owner
                && Fits(target))
                _interactionEvent.Raise(Actor, new(Actor, owner, target, null, effect));
        Array.Clear(colliders, 0, count);
        HArrayPool<Collider3D>.Return(colliders);
    }

    bool Fits(IActor target)
    {
        foreach (var key in _mustNotExistOnTargetTag)
            if (target.ContainsTag(key.ID)) return false;
        foreach (var key in _mustExistTagsOnTarget)
            if (!target.ContainsTag(key.ID)) return false;
        foreach (var key in _anyExistTagsOnTarget)
            if (target.ContainsTag(key.ID)) return true;
        return false;
    }
}

[Toolkit]
public class MomentActionParticleEffectState : BaseMomentActionState
{
    [Authored] ParticleSystem _particleSystem;

    protected override void OnMomentAction() => _particleSystem.Play();
}

public class MomentActionPlayAudioState : BaseMomentActionState
{
    [Authored] AudioSource _audioSource;
    [Authored] AudioClip _clip;
    [Authored] float _volumeScale = 1;

    protected override void OnMomentAction() => _audioSource.PlayOneShot(_clip, _volumeScale);
}
