namespace Blastrix;

/// <summary>Spawns a pack of worms around the unit once a skin is unlocked. Killing the pack unlocks the bombs that it guards.</summary>
public class Actor_WormSpawn : Actor
{
    static readonly Vector2 ActiveDistance = new(30, 5);
    static readonly Wait _betweenChecks = Wait.Seconds(1);

    /// <summary>Resolved on each worm.</summary>
    [Authored] DSGetter<INumericAttribute> _healthGetter = new();
    [Authored] ItemKeyProvider _spawnWaitedBlastrixSkin;
    [Authored] ItemKeyProvider[] _unlockedBombs = [];
    /// <summary>Their local positions are the worms' offsets from the unit.</summary>
    [Authored] Transform[] _spawnPoints = [];
    [Authored] SceneObject _spawnedWormBlueprint;

    readonly Dictionary<IActor, INumericAttribute> _spawnedWorms = [];
    DS_LockedItem _skinLockedItem = null!;
    Routine? _waiting;

    protected override void OnBegin()
    {
        base.OnBegin();
        _skinLockedItem = _spawnWaitedBlastrixSkin.GetDataSet<DS_LockedItem>();
        if (_skinLockedItem.IsUnlocked) OnSkinUnlocked(_spawnWaitedBlastrixSkin.Key);
        else _skinLockedItem.Lock!.OnCompletedFirstTime += OnSkinUnlocked;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _skinLockedItem.Lock?.OnCompletedFirstTime -= OnSkinUnlocked;
        BrixGameStateProvider.onPlayerReleasedChanged -= OnPlayerReleasedChanged;
        OnPlayerReleasedChanged(false);
    }

    void OnSkinUnlocked(string skin)
    {
        _skinLockedItem.Lock?.OnCompletedFirstTime -= OnSkinUnlocked;
        if (_unlockedBombs.All(bomb => bomb.GetDataSet<DS_LockedItem>().IsUnlocked))
        {
            StopIfNot();
            return;
        }
        BrixGameStateProvider.onPlayerReleasedChanged += OnPlayerReleasedChanged;
        OnPlayerReleasedChanged(BrixGameStateProvider.IsPlayerReleased);
    }

    void OnPlayerReleasedChanged(bool isReleased)
    {
        StopRoutine(_waiting);
        foreach (var worm in _spawnedWorms.Keys.ToArray()) Drop(worm);
        if (isReleased) _waiting = StartRoutine(WaitForUnit(BRIXPlayerHelper_Blastrix.BlastrixActor!));
    }

    IEnumerator WaitForUnit(IActor unit)
    {
        while (!IsNear(unit)) yield return _betweenChecks;
        SpawnWorms(unit);
    }

    bool IsNear(IActor unit)
    {
        var way = Vector3.Abs(unit.MovementTransform.Position - transform.Position);
        var isInPipe = unit.GetDataSet<BasePhysicsDataSet>().ActorDetectingAreaInvisibleRequesters.Count > 0;
        return way.X <= ActiveDistance.X && way.Y <= ActiveDistance.Y && !isInPipe;
    }

    void SpawnWorms(IActor target)
    {
        foreach (var point in _spawnPoints)
        {
            var position = (target.MovementTransform.Position + point.LocalPosition).WithZ(0);
            var worm = Objects.Clone(_spawnedWormBlueprint, position, Quaternion.Identity).GetComponent<IActor>()!;
            worm.transform.SetParent(transform);
            worm.InitializeIfNot();
            worm.GetDataSet<DS_ActorTargeting>().ManualFocusTarget = target;
            worm.BeginIfNot();
            // Subscribe after the worm has begun, so that its own death animation comes before it is stopped here.
            var health = _spawnedWorms[worm] = _healthGetter.GetDataSet(worm)!;
            health.onCurrentChanged += OnWormHealthChanged;
        }
    }

    void OnWormHealthChanged(IActor? worm, float old, float now)
    {
        if (old <= 0 || now > 0) return;
        Drop(worm!);
        if (_spawnedWorms.Count > 0) return;
        foreach (var bomb in _unlockedBombs)
        {
            var item = bomb.GetDataSet<DS_LockedItem>();
            // The unit may have dug the bomb up while the worms followed it.
            if (item.IsUnlocked) continue;
            item.Lock!.Unlock();
            if (GlobalServices.TryGetService<IBlastrixOverlayUIItemAnimation>(out var overlay))
                overlay.PlayItemGainedAnimation(bomb, 1, null);
        }
        StopIfNot();
    }

    void Drop(IActor worm)
    {
        if (_spawnedWorms.Remove(worm, out var health)) health.onCurrentChanged -= OnWormHealthChanged;
        worm.StopIfNot();
    }
}
