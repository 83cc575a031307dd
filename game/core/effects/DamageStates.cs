namespace Blastrix;

/// <summary>Deals damage. All damage is an effect that lowers an attribute of its target.</summary>
public static class DamageExtensions
{
    /// <summary>Does nothing if the target cannot have effects.</summary>
    public static void Damage(this IActor target, IActor? requesterFinalUser, IActor requester, SceneObject damageBlueprint,
        float damage) =>
            target.PrepareDamage(requesterFinalUser, requester, damageBlueprint, damage)?.BeginIfNot();

    /// <summary>Returns the effect before it begins, so that the caller can add data; null if the target cannot have effects.</summary>
    public static IActor? PrepareDamage(this IActor target, IActor? requesterFinalUser, IActor requester, SceneObject damageBlueprint,
        float damage, bool snapPosRotToParent = true)
    {
        var effect = target.TryAddEffect(requesterFinalUser, requester, damageBlueprint, beginEffect: false, setParentOnEnter: true,
            snapPosRotToParent);
        if (effect is null) return null;
        effect.GetDataSet<DamageDataset>().Set(null, null, null);
        effect.GetDataSet<FloatEffectDataset>().Value = -damage;
        return effect;
    }
}

/// <summary>
/// Damages everything in an area on an event, at once or after a delay. An actor with two colliders in the area is hit twice.
/// </summary>
public class GlobalDamageControlState : MonoStateComponent
{
    [Authored] EventField<GlobalDamageArgs> _damageEvent = new();
    [Authored("layers")] LayerMask _contactFilter2D = Layers.Everything;
    readonly Collider[] _bombColliders = new Collider[20];

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_damageEvent, OnDamage);
    }

    void OnDamage(EventArgs eventArgs, GlobalDamageArgs args)
    {
        var targets = HListPool<IActor>.Get();
        FindTargets(args, targets);
        if (args.DamageDelay > float.Epsilon) StartRoutine(DamageLater(args, [.. targets]));
        else
            foreach (var target in targets)
            {
                // An earlier hit of this loop may have killed it.
                if (!target.IsRunning) continue;
                Log.Info("damage given to " + target);
                Damage(target, args);
            }
        HListPool<IActor>.Return(targets);
    }

    void FindTargets(in GlobalDamageArgs args, List<IActor> targets)
    {
        var filter = new QueryFilter(_contactFilter2D, WithTriggers: true);
        var count = args.UseCollider
            ? Physics.OverlapCollider(args.OverlapCollider!, filter, _bombColliders)
            : Physics.OverlapCircle(args.DamagePosition.XY(), args.DamageRadius, filter, _bombColliders);
        for (var i = 0; i < count; i++)
            if (InteractionExtension.GetActorFrom(_bombColliders[i].sceneObject) is { } target) targets.Add(target);
        Array.Clear(_bombColliders, 0, count);
    }

    /// <summary>An actor that stops during the delay is not hit, even if the pool has reused it by then.</summary>
    IEnumerator DamageLater(GlobalDamageArgs args, List<IActor> targets)
    {
        foreach (var target in targets) target.onActorStop += Spare;
        yield return Wait.Seconds(args.DamageDelay);
        while (targets.Count > 0)
        {
            var target = targets[0];
            targets.RemoveAt(0);
            target.onActorStop -= Spare;
            Damage(target, args);
        }

        void Spare(IActor stopped)
        {
            stopped.onActorStop -= Spare;
            targets.Remove(stopped);
        }
    }

    static void Damage(IActor target, in GlobalDamageArgs args) =>
        target.Damage(args.DamagerFinalActor, args.DamagerActor, args.DamageBlueprint, args.DamageAmount);
}

/// <summary>Damages actors on collision.</summary>
[Toolkit]
public class DamageOnCollisionState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DamagerDataset> _damagerDataset = new();
    [Authored] Collision2DFilter _collisionCollector;

    protected override void OnEnter()
    {
        base.OnEnter();
        _collisionCollector.Register(OnCollision);
        UntilExit(() => _collisionCollector.Unregister(OnCollision));
    }

    void OnCollision(Contact contact, IActor? target)
    {
        var damager = _damagerDataset.Required;
        target?.Damage(Actor.FinalUser, Actor, damager.DamageBlueprint!, damager.Damage);
    }
}

/// <summary>
/// Damages actors that enter the trigger, each at most once per cooldown, and shows the hit effect at the configured place.
/// </summary>
public class State_DamageOnTrigger : MonoStateComponent
{
    public enum EffectPositioning { SnapToTarget = 0, SnapToTargetCollider = 1, SnapToSource = 2, SnapToClosestPoint = 3 }

    [Authored, Resolved] DSGetter<DamagerDataset> _damagerDataset = new();
    [Authored] EffectPositioning _effectPositioning;
    [Authored] Trigger2DFilter? _triggerCollector;
    [Authored] TriggerFilter? _triggerCollector3D;
    [Authored] float _cooldown = 0.5f;
    readonly Dictionary<IActor, float> _lastTriggerTime = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_triggerCollector3D.IsAlive()) _triggerCollector3D.Register(OnTrigger3D);
        else if (_triggerCollector.IsAlive()) _triggerCollector.Register(OnTrigger);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_triggerCollector3D.IsAlive()) _triggerCollector3D.Unregister(OnTrigger3D);
        else if (_triggerCollector.IsAlive()) _triggerCollector.Unregister(OnTrigger);
    }

    Vector3 Source => Actor.MovementTransform.Position;

    void OnTrigger(Collider other, IActor? target) => Hit(other.Bounds.Center, other.ClosestPoint(Source.XY()).XYZ(), target);
    void OnTrigger3D(Collider3D other, IActor? target) => Hit(other.Bounds.Center, other.ClosestPoint(Source), target);

    void Hit(Vector3 center, Vector3 closest, IActor? target)
    {
        if (target is null || _lastTriggerTime.TryGetValue(target, out var last) && Clock.Now - last < _cooldown) return;
        _lastTriggerTime[target] = Clock.Now;

        var damager = _damagerDataset.Required;
        var effect = target.PrepareDamage(Actor.FinalUser, Actor, damager.DamageBlueprint!, damager.Damage, snapPosRotToParent: false);
        if (effect is null) return;
        var position = _effectPositioning switch
        {
            EffectPositioning.SnapToTarget => target.MovementTransform.Position,
            EffectPositioning.SnapToTargetCollider => center,
            EffectPositioning.SnapToSource => Source,
            EffectPositioning.SnapToClosestPoint => closest,
            _ => throw new ArgumentOutOfRangeException(nameof(_effectPositioning), _effectPositioning, null),
        };
        effect.MovementTransform.Up = position.DirectionTo(center);
        effect.MovementTransform.Position = position;
        effect.BeginIfNot();
    }
}
