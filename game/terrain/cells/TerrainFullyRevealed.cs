/*
 * Finds out whether ground still covers an object and makes other behaviours of the actor depend
 * on the answer. The provider tests a set of points, first against colliders and then against the
 * terrain tiles, and remembers once all were free together. One behaviour polls it to switch scene
 * objects, the other asks it about each damage effect. Both resolve their getters at the start,
 * because they later read them through Required.
 */
namespace Blastrix;

/// <summary>Reports whether an object in the ground has been dug free completely.</summary>
public interface ITerrainFullyRevealedProvider
{
    bool IsRevealed();
}

/// <summary>Checks for ground at its test points. A point that was free once counts as free until the actor stops.</summary>
[Toolkit]
public class ACS_TerrainFullyRevealedProvider : ActorMonoService<ITerrainFullyRevealedProvider>, ITerrainFullyRevealedProvider
{
    const float OverlapRadius = 0.025f;
    static readonly QueryFilter _ground = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    [Authored] Transform _testPointsParent;
    [Authored] DSGetter<SignalingListMainBehaviourDataset> _activatingTerrains = DSGetter<SignalingListMainBehaviourDataset>.SingleGlobal();
    bool _isRevealed;

    protected override ITerrainFullyRevealedProvider Service => this;

    /// <summary>
    /// The result is dropped on purpose: the call sets _isRevealed if the object is already free at
    /// the start.
    /// </summary>
    public override void OnServiceBegin() => IsRevealed();
    public override void OnServiceStop() => _isRevealed = false;

    public bool IsRevealed()
    {
        if (_isRevealed) return true;
        // One covered point is enough for false. Only the combined result is kept: if two of three
        // points are free, the next call tests all three again. A parent without children gives
        // true.
        foreach (var point in _testPointsParent.Children)
            if (IsCovered(point.Position.XY())) return false;
        return _isRevealed = true;
    }

    /// <summary>Inactive ground, or ground that is being activated, has no colliders, but still counts.</summary>
    bool IsCovered(Vector2 point)
    {
        if (Physics.OverlapCircle(point, OverlapRadius, _ground) is not null) return true;
        // Reached only if no collider was hit. A tile that is active and not waking has its
        // colliders, so for such a tile the miss above already means that the point is free.
        foreach (var tile in TerrainTilesHelper.GetBelongingTerrainTilesAtPoint(point))
            if (!tile.GetDataSet<DS_TerrainTile>().IsActive || IsWaking(tile)) return true;
        return false;
    }

    /// <summary>
    /// Without the global list, no tile counts as waking.
    /// </summary>
    bool IsWaking(IActor tile) => _activatingTerrains.TryGetDataSet(Actor) && _activatingTerrains.Required.SignalingList.Contains(tile);
}

/// <summary>Activates objects when they have been dug free, and deactivates them before that.</summary>
[Toolkit]
public class ACM_TerrainFullyRevealedSceneObjectActivator : ActorBehaviour
{
    [Authored] DSGetter<ITerrainFullyRevealedProvider> _terrainRevealedProvider = new();
    [Authored] SceneObject[] _sceneObjectsToActivate = [];
    [Authored] float _checkInterval = 1;
    [Authored] bool _stopCheckingOnRevealed = true;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _terrainRevealedProvider.GetDataSet(Actor);
        StartRoutine(CheckRoutine());
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        StopAllRoutines();
    }

    IEnumerator CheckRoutine()
    {
        var untilNextCheck = Wait.Seconds(_checkInterval);
        while (true)
        {
            // The check comes before the wait, so the objects get their first state without a
            // delay of _checkInterval.
            var isRevealed = _terrainRevealedProvider.Required.IsRevealed();
            foreach (var shown in _sceneObjectsToActivate) shown.SetActive(isRevealed);
            // Ends only after the loop above has switched the objects on. Without the flag,
            // polling goes on, and the objects are switched off again if the provider returns to
            // false.
            if (isRevealed && _stopCheckingOnRevealed) yield break;
            yield return untilNextCheck;
        }
    }
}

/// <summary>Prevents damage to an actor while it is covered by ground.</summary>
[Toolkit]
public class ACM_TerrainFullyRevealedDamageBlocker : ActorBehaviour, IEffectApplierHandler
{
    [Authored] DSGetter<ITerrainFullyRevealedProvider> _terrainRevealedProvider = new();
    [Authored] DSGetter<EffectApplyAbleDataset> _effectApplyAble = new();
    [Authored] GenericKey _damageKey;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _terrainRevealedProvider.GetDataSet(Actor);
        _effectApplyAble.GetDataSet(Actor)!.ActiveHandlers.Add(this);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _effectApplyAble.Required.ActiveHandlers.Remove(this);
    }

    /// <summary>
    /// False blocks the effect. One without the damage tag passes without any test of the ground; a
    /// tagged one passes only when the provider reports the actor as revealed.
    /// </summary>
    public bool HandleEffect(IActor effectActor) => !effectActor.ContainsTag(_damageKey.ID)
        || _terrainRevealedProvider.Required.IsRevealed();
}
