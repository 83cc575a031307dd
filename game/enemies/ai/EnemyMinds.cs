namespace Blastrix;

/// <summary>The base class of state machines that choose an enemy's behaviour by its target, its tags and its distance.</summary>
public abstract class EnemyMind : MoldedStateMachineComponent
{
    [Authored] protected StateField _idleState = new();
    [Authored] protected StateField _chaseState = new();
    [Authored] protected StateField _attackState = new();
    [Authored, Resolved] DSGetter<DS_ActorTargeting> _targetingData = new();
    /// <summary>The weight of each axis in distances.</summary>
    [Authored] Vector2 _distanceEvaluationMultiplier = new(1, 0);
    [Authored] GenericKey _attackingTag;

    protected override StateField InitialState => _idleState;
    protected DS_ActorTargeting Targeting => _targetingData.Required;
    protected bool IsAttacking => Has(_attackingTag);

    protected bool Has(GenericKey? tag) => this.Owner().HasTag(tag);

    /// <summary>The body of the manual focus target if there is one, else of the closest target.</summary>
    protected Transform? FindTargetBody() => (Targeting.ManualFocusTarget ?? Targeting.ClosestTarget) is { } target
        ? target.TryGetDataSet<BasePhysicsDataSet>()?.Rigidbody?.transform ?? target.MovementTransform
        : null;

    protected float DistanceTo(Transform target) =>
        ((target.Position - this.Owner().MovementTransform.Position).XY() * _distanceEvaluationMultiplier).Length();
}

/// <summary>Waits for a target, runs up to it, and attacks while it is close.</summary>
public class SM_ChaserEnemyMind : EnemyMind
{
    Transform? _attackTarget;
    float _chaseStopDistance = 1.2f;

    // Infinite without a target. That leads back to the chase state, which does not move until there is a new one.
    float Distance
    {
        get
        {
            if (!_attackTarget.IsAlive()) _attackTarget = FindTargetBody();
            return Targeting.HasTarget && _attackTarget is not null ? DistanceTo(_attackTarget) : float.PositiveInfinity;
        }
    }

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_idleState, _chaseState, () => Targeting.HasTarget);
        AddCallbackTransition(_chaseState, _attackState, () => Distance < _chaseStopDistance);
        AddCallbackTransition(_attackState, _chaseState, () => !IsAttacking && Distance > _chaseStopDistance);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        // Random, so that a group does not stop on one spot.
        _chaseStopDistance = Chance.Range(1.2f, 1.4f);
    }
}

/// <summary>
/// The base class of minds with several attacks. They strafe while the melee attack cools down. When their target dies, they celebrate and
/// walk back to their post.
/// </summary>
public abstract class GuardianEnemyMind : EnemyMind
{
    const string AliveTag = "Alive";

    [Authored] protected StateField _slamState = new();
    [Authored] protected StateField _stalkingState = new();
    [Authored] StateField _enemyVictoryState = new();
    [Authored] StateField _goRestPositionState = new();
    [Authored] protected GenericKey _meleeCooldownTag;
    [Authored] GenericKey _slamCooldownTag;
    /// <summary>Range of the distance, exclusive.</summary>
    public Vector2 MeleeAttackRange, GroundSlamRange;

    ITagOwner? _watched;

    protected bool CanMelee => CanUse(MeleeAttackRange, _meleeCooldownTag);
    protected bool CanSlam => CanUse(GroundSlamRange, _slamCooldownTag);
    protected bool IsStateFinished => CurrentState is { IsFinished: true };

    protected sealed override void OnRequireAddTransitions()
    {
        AddAnyCallbackTransition(_idleState, () => !Targeting.HasTarget && CurrentState == _chaseState.State);
        AddFightTransitions();
        AddCallbackTransition(_enemyVictoryState, _goRestPositionState, () => IsStateFinished);
        AddCallbackTransition(_goRestPositionState, _idleState, () => IsStateFinished);
    }

    protected abstract void AddFightTransitions();

    protected override void OnEnter()
    {
        base.OnEnter();
        var targeting = Targeting;
        Watch(targeting.ClosestTarget);
        targeting.OnClosestTargetChanged += Watch;
        UntilExit(() =>
        {
            targeting.OnClosestTargetChanged -= Watch;
            Watch(null);
        });
    }

    protected bool CanUse(Vector2 range, GenericKey cooldownTag) => TargetDistanceCondition(range.X, range.Y) && !Has(cooldownTag);

    protected bool TargetDistanceCondition(float min, float max) =>
        Targeting.ClosestTarget is not null && DistanceTo(FindTargetBody()!) is var distance && min < distance && distance < max;

    protected void AddReturnToChase(StateField attack) =>
        AddCallbackTransition(attack, _chaseState, () => !IsAttacking && Targeting.HasTarget && IsStateFinished);

    void Watch(IActor? target)
    {
        _watched?.onTagRemoved -= OnTargetTagRemoved;
        _watched = target as ITagOwner;
        _watched?.onTagRemoved += OnTargetTagRemoved;
    }

    void OnTargetTagRemoved(ITagOwner target, string tag)
    {
        if (tag == AliveTag && CurrentState != _enemyVictoryState.State) SetState(_enemyVictoryState.State);
    }
}

/// <summary>Prefers a ground slam, and also has a melee attack.</summary>
public class SM_GolemEnemyMind : GuardianEnemyMind
{
    protected override void AddFightTransitions()
    {
        AddCallbackTransition(_idleState, _chaseState, () => Targeting.HasTarget);
        AddCallbackTransition(_chaseState, _attackState, () => CanMelee && !CanSlam);
        AddCallbackTransition(_chaseState, _slamState, () => CanSlam);
        AddCallbackTransition(_chaseState, _stalkingState, () => Has(_meleeCooldownTag));
        AddCallbackTransition(_stalkingState, _chaseState, () => IsStateFinished);
        AddReturnToChase(_attackState);
        AddReturnToChase(_slamState);
    }
}

/// <summary>Five attacks in order of preference: melee, ranged, whip (after ten seconds), laser (below half health) and slam.</summary>
public class SM_RazivodEnemyMind : GuardianEnemyMind
{
    const float WhipDelay = 10, LaserHealthShare = 0.5f;

    [Authored] StateField _attackRangedState = new();
    [Authored] StateField _whipAttackState = new();
    [Authored] StateField _laserAttackState = new();
    [Authored] GenericKey _rangedCooldownTag;
    [Authored] GenericKey _whipCooldownTag;
    [Authored] GenericKey _laserCooldownTag;
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _healthData = new();
    public Vector2 RangedAttackRange, WhipAttackRange, LaserAttackRange;

    float _firstChaseStartTime;

    bool CanShoot => CanUse(RangedAttackRange, _rangedCooldownTag);
    bool CanWhip => CanUse(WhipAttackRange, _whipCooldownTag) && Clock.Now > _firstChaseStartTime + WhipDelay;
    bool CanLaser => CanUse(LaserAttackRange, _laserCooldownTag)
        && _healthData.Required.Current < LaserHealthShare * _healthData.Required.CurrentMax;

    protected override void AddFightTransitions()
    {
        AddCallbackTransition(_idleState, _chaseState, StartsChase);
        AddCallbackTransition(_chaseState, _attackState, () => CanMelee);
        AddCallbackTransition(_chaseState, _attackRangedState, () => CanShoot);
        AddCallbackTransition(_chaseState, _whipAttackState, () => CanWhip);
        AddCallbackTransition(_chaseState, _laserAttackState, () => CanLaser);
        AddCallbackTransition(_chaseState, _slamState, () => CanSlam);
        AddCallbackTransition(_chaseState, _stalkingState,
            () => Has(_meleeCooldownTag) && !TargetDistanceCondition(RangedAttackRange.X, RangedAttackRange.Y));
        AddCallbackTransition(_stalkingState, _chaseState, () => IsStateFinished || CanShoot);
        foreach (var attack in (StateField[])[_attackState, _attackRangedState, _laserAttackState, _slamState, _whipAttackState])
            AddReturnToChase(attack);
    }

    bool StartsChase()
    {
        if (Targeting.ClosestTarget is not null && _firstChaseStartTime == 0) _firstChaseStartTime = Clock.Now;
        return Targeting.HasTarget;
    }
}
