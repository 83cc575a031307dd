namespace Blastrix;

/// <summary>Base class for states that react when an effect is added to their actor.</summary>
public abstract class HitReactionState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<EffectApplyAbleDataset> _applyableData = new();

    protected float _lastEffectTime = float.NegativeInfinity;

    protected override void OnEnter()
    {
        base.OnEnter();
        var receiver = _applyableData.Required;
        receiver.onEffectAdded += OnEffectAdded;
        UntilExit(() => receiver.onEffectAdded -= OnEffectAdded);
    }

    protected abstract void OnEffectAdded(IActor effect);
}

/// <summary>A reaction to the effects that pass a filter, at most once per cooldown.</summary>
public abstract class FilteredHitReactionState(float cooldown) : HitReactionState
{
    [Authored] InteractionFilter _filter = new();
    [Authored] float _effectCooldown = cooldown;
    /// <summary>Resolved on the effect.</summary>
    [Authored] DSGetter<DamageDataset> _damageData = new();

    protected sealed override void OnEffectAdded(IActor effect)
    {
        if (Clock.Now - _lastEffectTime < _effectCooldown || !_filter.CheckForTags(effect)) return;
        _lastEffectTime = Clock.Now;
        React(effect);
    }

    protected abstract void React(IActor effect);

    protected Vector3? DamagePositionOf(IActor effect) => _damageData.TryGetDataSet(effect, out var damage) ? damage.DamagePosition : null;
}

/// <summary>Flashes and squashes the enemy when a blast hits it, or plays the enemy's own feedback instead.</summary>
public class State_HitEffectOnExplosion : HitReactionState
{
    const float Cooldown = 0.5f;

    [Authored] GenericKey _explosionEffectGK;
    [Authored] FeedbackPlayer? _feedBacks;

    protected override void OnEffectAdded(IActor effect)
    {
        if (Clock.Now - _lastEffectTime < Cooldown) return;
        _lastEffectTime = Clock.Now;
        if (!effect.HasTag(_explosionEffectGK)) return;
        if (_feedBacks is not null) _feedBacks.Play();
        else BrixEnemyFeedbackHelper.Instance?.PlayHitFeedback(Actor, 0, false);
    }
}

/// <summary>Throws the enemy up and away from a hit.</summary>
public class State_KnockbackOnExplosion() : FilteredHitReactionState(0.5f)
{
    const float Tilt = 60, FlightTime = 0.3f;

    [Authored] float _explosionForce = 15;

    protected override void React(IActor effect)
    {
        var blow = DamagePositionOf(effect) ?? effect.MovementTransform.Position;
        var direction = Vector2.UnitY.Rotate(blow.X > transform.Position.X ? Tilt : -Tilt);
        var body = Actor.MovementTransform.GetComponent<Body>()!;
        body.AddForce(direction * _explosionForce, ForceMode.Impulse);
        body.GetComponent<PlatformerMotor>()?.Coast(FlightTime);
    }
}

/// <summary>Plays a sound when the enemy is hit.</summary>
public class State_PlaySfxOnGetHit() : FilteredHitReactionState(0.1f)
{
    [Authored] AudioClip _soundEffect;
    [Authored] float _volume = 0.5f;

    protected override void React(IActor effect) => PlaySoundExtension.Play(_soundEffect, Actor.MovementTransform.Position, _volume);
}

/// <summary>Shows a pooled effect at the point of the hit.</summary>
public class State_PlayVfxOnGetHit() : FilteredHitReactionState(0.1f)
{
    const float RayMargin = 0.5f;

    [Authored, Resolved(Optional = true)] DSGetter<BasePhysicsDataSet> _physicsData = new();
    [Authored] SceneObject? _vfxBlueprint;
    /// <summary>If true, rotates the effect so that its x axis points in the direction of the hit.</summary>
    [Authored] bool _faceFxToDamage;
    [Authored] float _fxScale = 1;

    protected override void React(IActor effect)
    {
        if (_vfxBlueprint is null || DamagePositionOf(effect)?.XY() is not { } blow) return;
        var collider = _physicsData.Data?.Collider;
        var point = collider?.ClosestPoint(blow) ?? Actor.MovementTransform.Position.XY();
        var normal = NormalAt(point, blow, collider);
        var rotation = _faceFxToDamage ? Rotations.AboutZ(float.RadiansToDegrees(MathF.Atan2(normal.Y, normal.X)) + 180)
            : Quaternion.Identity;
        GOPool!.Retrieve(_vfxBlueprint, point.XYZ(), rotation)!.transform.LocalScale = new(_fxScale);
    }

    static Vector2 NormalAt(Vector2 point, Vector2 blow, Collider? collider)
    {
        var direction = blow.DirectionTo(point);
        if (direction == default) return Vector2.UnitY;
        if (collider is null) return -direction;
        var hit = Physics.Raycast(blow, direction, Vector2.Distance(blow, point) + RayMargin, 1 << collider.sceneObject.Layer);
        return hit.Collider == collider ? hit.Normal : -direction;
    }
}

/// <summary>Begins a dormant actor when it is first damaged.</summary>
public class StartActorOnGetDamage : Component
{
    [Authored] DSGetter<EffectApplyAbleDataset> _effectApplyAble = new();
    [Authored] GenericKey _effectApplierDamageKey;

    Actor _actor = null!;

    protected override void WhenStarted()
    {
        _actor = GetComponent<Actor>()!;
        _actor.InitializeIfNot();
        _effectApplyAble.GetDataSet(_actor)!.onEffectAdded += OnEffectAdded;
    }

    protected override void WhenDestroyed() => _effectApplyAble.Data?.onEffectAdded -= OnEffectAdded;

    void OnEffectAdded(IActor effect)
    {
        if (effect.HasTag(_effectApplierDamageKey)) _actor.BeginIfNot();
    }
}

/// <summary>Marks an object as a damaging area. It has no behaviour.</summary>
[Toolkit]
public class State_AreaDamage : MonoStateComponent;
