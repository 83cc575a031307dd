using static Blastrix.BrixLayersHelper;

namespace Blastrix;

/// <summary>
/// Processes all blasts of the game in sequence, spread over frames: cuts the ground, damages enemies, notifies the requester, triggers
/// chain bombs, hits chests, activates fluids and breaks ore. An error in one step is logged, and the others still run.
/// </summary>
public class State_GlobalExplosionControl : MonoStateComponent
{
    /// <summary>The range in which a blast darkens the ground around its hole, in blast radii.</summary>
    const float ScorchedShare = 1.3f;
    /// <summary>
    /// The hole of a large blast is larger than the range in which it does damage. These extend it for ore, which would otherwise be left
    /// hanging in the air.
    /// </summary>
    const float HoleShare = 0.8f, OreRadius = 0.6f;
    /// <summary>
    /// However hard the rock is, a blast still breaks what the unit touches. Otherwise, it could not leave the maze with too little Power.
    /// </summary>
    const float TouchReach = 0.45f;

    static readonly QueryFilter
        _resourceFilter = GetLayer(KnownLayers.Resource),
        _foregroundFilter = new(GetLayer(KnownLayers.ForeGround), WithTriggers: true),
        ExplosionEffectedFilter = new(GetLayer(KnownLayers.ExplosionEffected, KnownLayers.Enemy, KnownLayers.Player), WithTriggers: true),
        InteractableFilter = new(GetLayer(KnownLayers.PlayerInteractable, KnownLayers.ExplosionEffected), WithTriggers: true),
        FluidFilter = GetLayer(KnownLayers.Fluid);

    [Authored] EventField<ExplosionSignalArgs> _explosionEventSignal = new();
    [Authored] EventField<ExplosionSignalArgs> _localExplosionEventSignal = new();
    [Authored] EventField _explodeBombsSignal = new();
    [Authored] DSGetter<GlobalConnectedBombsDataset> _connectedBombsDataset = DSGetter<GlobalConnectedBombsDataset>.SingleGlobal();
    /// <summary>Areas in which rock cannot be cut.</summary>
    [Authored] DSGetter<ListDataSet<Rect>> _destructionForbidden = DSGetter<ListDataSet<Rect>>.SingleGlobal();
    [Authored, Resolved(Optional = true)] DSVarGetter<bool> _isCalculatingForeGround = DSVarGetter<bool>.SingleGlobal();
    [Authored, Resolved(Optional = true)] DSVarGetter<bool> _isCalculatingResources = DSVarGetter<bool>.SingleGlobal();
    /// <summary>The damage to ore if the blast has no damage effect of its own.</summary>
    [Authored] SceneObject _damageBlueprint;
    /// <summary>The more blasts are waiting, the fewer frames each one takes.</summary>
    [Authored] int _maxQueueCount = 3;

    readonly Queue<ExplosionSignalArgs> _explosionSignalArgsQueue = [];
    readonly Collider[] _foreGroundColliders = new Collider[150];
    // A large blast can hit a whole brood of spiders, a dozen chests and hundreds of pieces of ore. Those without a place here would
    // survive it, or hang in the air.
    readonly Collider[] _enemyColliders = new Collider[100];
    readonly Collider[] _chestColliders = new Collider[30];
    readonly Collider[] _fluidColliders = new Collider[2];
    readonly Collider[] _resourceColliders = new Collider[1000];
    readonly HashSet<IActor> _destructibles = [];
    readonly HashSet<IActor> _interactedActors = [];
    readonly List<IActor> _cutForegroundList = [];
    readonly List<IActor> _explosionEffectedList = [];
    ExplosionSignalArgs _currentExplosion;
    int _runningResourceCollectingRoutinesCount;
    bool _isWorking;
    Routine? _routine, _pass;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_explosionEventSignal, OnExplosionRequested);
        Scenes.Entering += ForgetTargets;
        UntilExit(() => Scenes.Entering -= ForgetTargets);
        _routine = StartRoutine(WorkOff());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_routine);
    }

    void OnExplosionRequested(EventArgs eventArgs, ExplosionSignalArgs explosion) => _explosionSignalArgsQueue.Enqueue(explosion);

    /// <summary>References to the hit actors would keep their whole map in memory.</summary>
    void ForgetTargets(Scene next)
    {
        if (_isWorking) return;
        foreach (var buffer in new[] { _foreGroundColliders, _enemyColliders, _chestColliders, _fluidColliders, _resourceColliders })
            Array.Clear(buffer);
        foreach (var actors in new ICollection<IActor>[] { _destructibles, _interactedActors, _cutForegroundList, _explosionEffectedList })
            actors.Clear();
        _currentExplosion = default;
    }

    IEnumerator WorkOff()
    {
        // A pass that was started before the last exit still uses the shared lists, so wait for it.
        if (_pass is not null) yield return _pass;
        while (true)
        {
            var queued = _explosionSignalArgsQueue.Count;
            _isWorking = queued > 0;
            Set(_isCalculatingForeGround, _isWorking);
            if (queued == 0)
            {
                yield return null;
                continue;
            }

            _currentExplosion = _explosionSignalArgsQueue.Dequeue();
            yield return _pass = StartRoutine(CutGround(queued));
            HurtEnemies();
            _currentExplosion.OnExplosionCalculated.InvokeSafe(
                new() { CutForegrounds = _cutForegroundList, ExplosionEffected = _explosionEffectedList, Explosion = _currentExplosion });

            var cutsOnly = _currentExplosion.DeformTerrainOnly;
            if (!cutsOnly)
            {
                Set(_isCalculatingResources, true);
                if (_connectedBombsDataset.TryGetDataSet(Actor) && _connectedBombsDataset.Required.ConnectedBombs is { Count: > 0 } bombs)
                    yield return _pass = StartRoutine(SetOffChainBombs(bombs));
            }
            if (queued < _maxQueueCount) yield return null;
            if (cutsOnly) continue;
            HitInteractables();
            WakeFluid();
            StartRoutine(BreakResources(_currentExplosion));
        }
    }

    IEnumerator CutGround(int queued)
    {
        _destructibles.Clear();
        _cutForegroundList.Clear();
        var found = Find(_foregroundFilter, _foreGroundColliders, ScorchedShare);
        for (var i = 0; i < found; i++)
        {
            if (CellOf(_foreGroundColliders[i]) is not { } cell || !_destructibles.Add(cell) || !CanBeCut(cell, out var ground)) continue;
            if (!ground.IsActive)
            {
                Guard.Run(Wake, ground, this);
                if (!_currentExplosion.IsUrgent)
                {
                    if (queued < 2 * _maxQueueCount) yield return null;
                    if (queued <= 1) yield return null;
                    if (!cell.IsAlive()) continue;
                }
            }
            _localExplosionEventSignal.TryRaise(cell, _currentExplosion);
            _cutForegroundList.Add(cell);
            if (!_currentExplosion.IsUrgent && queued < _maxQueueCount) yield return null;
        }
    }

    static void Wake(DS_Destructible ground) => ground.IsActive = true;

    /// <summary>A cell's colliders are on the cell or on a child, or have a pointer to the cell.</summary>
    static IActor? CellOf(Collider collider)
    {
        if (!collider.IsAlive()) return null;
        var above = collider.transform.Parent?.sceneObject;
        return (above is null ? null : InteractionExtension.GetActorFrom(above))
            ?? collider.sceneObject.RecallComponent<IColliderOwnerPointer>()?.Owner;
    }

    bool CanBeCut(IActor cell, [NotNullWhen(true)] out DS_Destructible? ground)
    {
        ground = null;
        if (!cell.IsRunning) return false;
        if (_destructionForbidden.TryGetDataSet(Actor))
            foreach (var area in _destructionForbidden.Required.List)
                if (area.Contains(cell.MovementTransform.Position.XY())) return false;
        return cell.TryGetDataSet(out ground);
    }

    void HurtEnemies()
    {
        if (_currentExplosion is not { DeformTerrainOnly: false, Damage: > 0 } explosion
            || explosion is not { DamageBlueprint: { } blueprint, RequestingActor: { } requester }) return;
        _interactedActors.Clear();
        var reach = Math.Max(_currentExplosion.DamageShare * _currentExplosion.ExplosionRadius, TouchReach);
        var unit = requester.FinalUser;
        var found = Physics.OverlapCircle(_currentExplosion.Position.XY(), reach, ExplosionEffectedFilter, _enemyColliders);
        for (var i = 0; i < found; i++)
            try
            {
                if (!InteractionExtension.TryGetActorFrom(_enemyColliders[i], out var actor) || actor is null || actor == unit
                    || _interactedActors.Contains(actor)) continue;
                if (TryAddDamage(actor, unit, requester, blueprint) is not { } damage) continue;
                _interactedActors.Add(actor);
                Strike(damage, -_currentExplosion.Damage, _currentExplosion.Position);
            }
            catch (Exception error) { Log.Exception(error, this); }
    }

    /// <summary>Triggers each bomb only once, even if it waits a while before it explodes.</summary>
    IEnumerator SetOffChainBombs(IList<IActor> bombs)
    {
        _interactedActors.Clear();
        var reach = _currentExplosion.ExplosionRadius * _currentExplosion.ExplosionRadius;
        for (var i = 0; i < bombs.Count;)
        {
            var bomb = bombs[i];
            if (Vector3.DistanceSquared(bomb.MovementTransform.Position, _currentExplosion.Position) >= reach
                || !_interactedActors.Add(bomb))
            {
                i++;
                continue;
            }
            _explodeBombsSignal.TryRaise(bomb);
            // By then an exploded bomb has been removed from the list, and the next one has moved to its index.
            yield return null;
            yield return null;
        }
    }

    void HitInteractables()
    {
        if (_currentExplosion.RequestingActor is null) return;
        _interactedActors.Clear();
        var found = Find(InteractableFilter, _chestColliders, _currentExplosion.DamageShare);
        for (var i = 0; i < found; i++)
            if (_chestColliders[i].IsAlive() && InteractionExtension.GetActorFrom(_chestColliders[i].sceneObject) is { } actor
                && _interactedActors.Add(actor))
                _localExplosionEventSignal.TryRaise(actor, _currentExplosion);
    }

    void WakeFluid()
    {
        if (_currentExplosion.RequestingActor is null) return;
        var found = Find(FluidFilter, _fluidColliders, _currentExplosion.DamageShare);
        for (var i = 0; i < found; i++)
        {
            if (_fluidColliders[i].Body is not { IsStatic: true }
                || !InteractionExtension.TryGetActorFrom(_fluidColliders[i], out var drop)) continue;
            if (drop?.UserActor?.TryGetDataSet<DS_FluidGroupControl>() is not { IsActive: false } group) continue;
            Guard.Run(group.RequestActivation, drop, this);
            return;
        }
    }

    /// <summary>Damages each piece of ore by one point, one piece per frame. Can run for several blasts in parallel.</summary>
    IEnumerator BreakResources(ExplosionSignalArgs explosion)
    {
        _runningResourceCollectingRoutinesCount++;
        var colliders = HListPool<Collider>.Get();
        try
        {
            yield return null;
            var reach = Math.Max(explosion.DamageShare * explosion.ExplosionRadius, HoleShare * explosion.ExplosionRadius - OreRadius);
            var found = Physics.OverlapCircle(explosion.Position.XY(), reach, _resourceFilter, _resourceColliders);
            for (var i = 0; i < found; i++) colliders.Add(_resourceColliders[i]);
            foreach (var collider in colliders)
            {
                if (!collider.IsAlive()) continue;
                Break(collider, explosion);
                yield return null;
            }
        }
        finally
        {
            HListPool<Collider>.Return(colliders);
            if (--_runningResourceCollectingRoutinesCount == 0) Set(_isCalculatingResources, false);
        }
    }

    void Break(Collider collider, in ExplosionSignalArgs explosion)
    {
        try
        {
            var requester = explosion.RequestingActor ?? Actor;
            if (InteractionExtension.TryGetActorFrom(collider, out var resource) && resource is not null
                && TryAddDamage(resource, requester.FinalUser, requester, explosion.DamageBlueprint ?? _damageBlueprint) is { } damage)
                Strike(damage, -1, explosion.Position);
        }
        catch (Exception error) { Log.Exception(error, this); }
    }

    static IActor? TryAddDamage(IActor target, IActor finalUser, IActor requester, SceneObject blueprint) =>
        target.TryAddEffect(finalUser, requester, blueprint, beginEffect: false, setParentOnEnter: true, snapPosRotToParent: true);

    static void Strike(IActor damage, float change, Vector3 position)
    {
        damage.GetDataSet<DamageDataset>().Set(null, null, position);
        damage.GetDataSet<FloatEffectDataset>().Value = change;
        damage.MovementTransform.Position = position;
        damage.BeginIfNot();
    }

    int Find(QueryFilter filter, Collider[] buffer, float share) =>
        Physics.OverlapCircle(_currentExplosion.Position.XY(), share * _currentExplosion.ExplosionRadius, filter, buffer);

    void Set(DSVarGetter<bool> flag, bool value)
    {
        try { flag.TrySet(value); }
        catch (Exception error) { Log.Exception(error, this); }
    }
}
