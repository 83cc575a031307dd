namespace Blastrix;

/// <summary>
/// Makes a spawner's enemies fight as a group: one on each side of their common target attacks, and the others queue behind it.
/// </summary>
public class EnemyGroupFightController : MonoStateComponent
{
    const float TacticInterval = 1, AttackerDistance = 2, QueueSpacing = 1;

    [Authored, Resolved] DSGetter<DS_EnemySpawner> _enemySpawner = new();
    readonly List<EnemyGroupFighter> _allFighters = [], _leftFighters = [], _rightFighters = [];
    IActor? _groupTarget;
    float _tacticTimer;

    protected override void OnEnter()
    {
        base.OnEnter();
        var spawner = _enemySpawner.Required;
        spawner.onAliveEnemyCountChanged += OnAliveCountChanged;
        UntilExit(() => spawner.onAliveEnemyCountChanged -= OnAliveCountChanged);
        _tacticTimer = 0;
        RefreshFighters();
        RegisterUpdate(UpdateMode.Update, Tick);
    }

    protected override void OnExit()
    {
        base.OnExit();
        ReleaseFighters();
        _leftFighters.Clear();
        _rightFighters.Clear();
    }

    void OnAliveCountChanged(IActor? spawner, int old, int now) => RefreshFighters();

    void RefreshFighters()
    {
        ReleaseFighters();
        foreach (var enemy in _enemySpawner.Required.SpawnedActors)
        {
            if (!DS_EnemySpawner.IsFighting(enemy)
                || enemy.GetComponentInChildren<EnemyGroupFighter>() is not { OwnerActor: not null } fighter) continue;
            fighter.GroupIsManaged = true;
            _allFighters.Add(fighter);
        }
        _leftFighters.RemoveAll(static fighter => !fighter.GroupIsManaged);
        _rightFighters.RemoveAll(static fighter => !fighter.GroupIsManaged);
        ValidateGroupTarget();
    }

    void ReleaseFighters()
    {
        foreach (var fighter in _allFighters) fighter.GroupIsManaged = false;
        _allFighters.Clear();
    }

    void ValidateGroupTarget()
    {
        _groupTarget = null;
        foreach (var fighter in _allFighters) _groupTarget ??= ServiceOf(fighter)?.GetTarget();
        if (_groupTarget is null) return;
        foreach (var fighter in _allFighters) ServiceOf(fighter)?.SetTarget(_groupTarget);
    }

    static IAbilityControllerService? ServiceOf(EnemyGroupFighter fighter) =>
        fighter.OwnerActor is { } owner && owner.TryGetService<IAbilityControllerService>(out var service) ? service : null;

    void Tick()
    {
        if (!_groupTarget.IsAlive()) ValidateGroupTarget();
        if (!_groupTarget.IsAlive()) return;
        var isTacticDue = (_tacticTimer += Clock.Delta) >= TacticInterval;
        if (isTacticDue)
        {
            _tacticTimer = 0;
            Distribute(_groupTarget.MovementTransform.Position.X);
        }
        Arrange(_leftFighters, -1, isTacticDue);
        Arrange(_rightFighters, 1, isTacticDue);
    }

    void Distribute(float targetX)
    {
        _leftFighters.Clear();
        _rightFighters.Clear();
        foreach (var fighter in _allFighters)
            if (fighter.OwnerActor is { } owner) (owner.transform.Position.X < targetX ? _leftFighters : _rightFighters).Add(fighter);
    }

    void Arrange(List<EnemyGroupFighter> side, int sign, bool selectsAttacker)
    {
        if (side.Count == 0) return;
        SortNearestFirst(side);
        if (selectsAttacker) SelectAttacker(side);
        var queued = AttackerDistance;
        foreach (var fighter in side)
            fighter.TargetFollowDistance = sign * (fighter.AttackToTarget ? AttackerDistance : queued += QueueSpacing);
    }

    // Insertion sort, because it is stable and the list is nearly sorted already.
    void SortNearestFirst(List<EnemyGroupFighter> side)
    {
        for (var next = 1; next < side.Count; next++)
            for (var i = next; i > 0 && DistanceOf(side[i]) < DistanceOf(side[i - 1]); i--)
                (side[i], side[i - 1]) = (side[i - 1], side[i]);
    }

    float DistanceOf(EnemyGroupFighter fighter) =>
        fighter.OwnerActor is { } owner ? Vector3.Distance(owner.transform.Position, _groupTarget!.MovementTransform.Position)
            : float.MaxValue;

    /// <summary>Keeps the nearest of the attackers, or selects the nearest fighter if there is none.</summary>
    static void SelectAttacker(List<EnemyGroupFighter> side)
    {
        var attacker = side.Find(static fighter => fighter.AttackToTarget) ?? side[0];
        foreach (var fighter in side) fighter.AttackToTarget = fighter == attacker;
    }
}

/// <summary>The group's decisions for one enemy, read by the behaviour tree on the same object.</summary>
public class EnemyGroupFighter : Component
{
    IActor? _ownerActor;

    public bool GroupIsManaged { get; set; }
    public bool AttackToTarget { get; set; }
    /// <summary>Negative on the target's left side.</summary>
    public float TargetFollowDistance { get; set; }

    /// <summary>The enemy: the user of the actor on this object, or that actor itself if it has no user.</summary>
    public IActor? OwnerActor
    {
        get => (_ownerActor ??= GetComponent<IActor>() is { } actor ? actor.UserActor ?? actor : null).OrNull();
        set => _ownerActor = value;
    }

    // Enemies are pooled: reset everything.
    protected override void WhenDisabled() => (_ownerActor, GroupIsManaged, AttackToTarget, TargetFollowDistance) = (null, false, false, 0);
}
