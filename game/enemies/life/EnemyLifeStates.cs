namespace Blastrix;

/// <summary>Resets a pooled enemy on entry, and clears its targets on exit.</summary>
public class State_ResetEnemy : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ILivingDataSet> _livingData = new();
    [Authored, Resolved] DSGetter<DS_ActorTargeting> _targetingData = new();
    /// <summary>Hidden by the death animation, so shown again here.</summary>
    [Authored] SceneObject _look;

    protected override void OnEnter()
    {
        base.OnEnter();
        var living = _livingData.Required;
        living.ShouldDieTrigger = living.ShouldReviveTrigger = living.IsDying = living.IsDead = living.IsReviving = false;
        _look.SetActive(true);
        _look.GetComponent<AnimationPlayer>()?.Stop();
        Actor.MovementTransform.GetComponent<Body>().ResetVelocities();
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _targetingData.Required.ManualFocusTarget = _targetingData.Required.ClosestTarget = null;
    }
}

/// <summary>Sets the actor to dying when its health reaches zero.</summary>
public class State_CheckIfLivingIsDead : MonoStateComponent
{
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _numericData = new();
    [Authored, Resolved] DSGetter<LivingDataSet> _livingData = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var health = _numericData.Required;
        health.onCurrentChanged += OnHealthChanged;
        UntilExit(() => health.onCurrentChanged -= OnHealthChanged);
    }

    void OnHealthChanged(IActor? actor, float old, float now)
    {
        if (now <= 0) _livingData.Required.ShouldDieTrigger = true;
    }
}

/// <summary>Shows an effect at the position of the enemy's death.</summary>
public class State_EnemyDead : MonoStateComponent
{
    [Authored] SceneObject? _deadParticle;
    [Authored] Vector3 _spawnOffset;
    /// <summary>Seconds of real time.</summary>
    [Authored] float _delay;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_deadParticle is null) return;
        // Not a routine, because a dead enemy usually returns to its pool at once.
        if (_delay > 0) Tweens.Call(_delay, () => Spawn(_deadParticle)).InRealTime().For(this);
        else Spawn(_deadParticle);
    }

    void Spawn(SceneObject blueprint)
    {
        var position = Actor.MovementTransform.Position + _spawnOffset;
        var effect = blueprint.HasComponent<GOPoolMember>()
            ? GOPool!.Retrieve(blueprint, position, Quaternion.Identity)
            : Objects.Clone(blueprint, position, Quaternion.Identity);
        effect?.SetActive(true);
    }
}

/// <summary>Hides the enemy's figure after its death, and can leave an effect in its place.</summary>
public class State_EnemyDyingAbility : MonoStateComponent
{
    [Authored] bool _playParticleOnExit;
    [Authored] SceneObject? _particleBlueprint;

    protected override void OnEnter()
    {
        base.OnEnter();
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_playParticleOnExit && _particleBlueprint is not null && !Actor.IsBeingDestroyed)
            Objects.Clone(_particleBlueprint, Actor.MovementTransform.Position, Quaternion.Identity).SetActive(true);
        Actor.FinalUser.sceneObject.GetComponentInChildren<Animator>()?.sceneObject.SetActive(false);
    }
}
