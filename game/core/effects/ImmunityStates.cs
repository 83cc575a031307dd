namespace Blastrix;

/// <summary>
/// Registers its actor, usually an effect, as a modifier of every request to an attribute. Ends with the attribute's owner.
/// </summary>
public class RegisterAModHandleState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IAttributeModificationHandler> _handle = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var (handler, actor) = (_handle.Required, Actor);
        handler.AttributeModifierActors.Add(actor);
        UntilExit(() => handler.AttributeModifierActors.Remove(actor));
        if (handler is not DataSet { Actor: { } owner } || owner == actor) return;
        owner.onActorStop += HandleActorStop;
        UntilExit(() => owner.onActorStop -= HandleActorStop);
    }

    void HandleActorStop(IActor owner) => Actor.StopIfNot();
}

/// <summary>Together with a <see cref="RegisterAModHandleState"/>, sets all damage to zero for some time, then stops its actor.</summary>
public class ImmunabilityForDurationState : MonoStateComponent
{
    public EventField<AttributeModificationArgs> HandleEvent = new();
    [Authored] float _duration = 1;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(HandleEvent, OnHandle);
        UntilExit(StopAllRoutines);
        StartRoutine(WearOff());
    }

    void OnHandle(EventArgs _, AttributeModificationArgs args)
    {
        if (args.Modification < 0) args.ModifyValue(0, Actor);
    }

    IEnumerator WearOff()
    {
        yield return Wait.Seconds(_duration);
        var actor = Actor;
        FinishIfNot();
        actor.StopIfNot();
    }
}

/// <summary>Base class for states that can refuse the effects offered to their actor.</summary>
public abstract class EffectGateState : MonoStateComponent, IEffectApplierHandler
{
    [Authored, Resolved] DSGetter<EffectApplyAbleDataset> _effectApplyAble = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var handlers = _effectApplyAble.Required.ActiveHandlers;
        handlers.Add(this);
        UntilExit(() => handlers.Remove(this));
    }

    public abstract bool HandleEffect(IActor effectActor);
}

/// <summary>Lets one damage effect through, then refuses others until the cooldown is over.</summary>
public class State_ImmuneForAWhileOnHit : EffectGateState
{
    [Authored] GenericKey _damageKey;
    [Authored] ParticleSystem? _blockedParticle;
    [Authored] float _cooldown = 5;
    float _lastHitTime;

    public override bool HandleEffect(IActor effectActor)
    {
        if (!effectActor.ContainsTag(_damageKey.ID)) return true;
        if (Clock.Now - _lastHitTime > _cooldown)
        {
            _lastHitTime = Clock.Now;
            return true;
        }
        _blockedParticle?.Play();
        return false;
    }
}
