namespace Blastrix;

/// <summary>
/// Spawns the waves, the bosses and their reward while the unit is in the spawner's area, and then finishes the spawner. Leaving the area
/// removes the enemies, and the next entry restarts with the first wave. Needs a <see cref="State_HandleAliveEnemyCount"/> beside it.
/// </summary>
public class State_SpawnActivationDecider : MonoStateComponent
{
    const float SpawnInterval = 0.5f, RewardToss = 2.5f, StrayCheckInterval = 2;

    [Authored, Resolved] DSGetter<DS_EnemySpawner> _spawnerData = new();
    [Authored] DSGetter<INumericAttribute> _healthGetter = new();
    /// <summary>Shown where an enemy appears. It must remove itself.</summary>
    [Authored] SceneObject? _spawnEffect;
    /// <summary>An enemy that stays inside these layers is moved back to the path.</summary>
    [Authored] LayerMask _buryingLayers;
    Actor? _playerActor;
    ICollectableItem? _reward;

    public DS_EnemySpawner SpawnerData => _spawnerData.Required;
    Vector3 PlayerPosition => (_playerActor.OrNull() ?? Actor).MovementTransform.Position;

    protected override void OnEnter()
    {
        base.OnEnter();
        _playerActor = null;
        var detector = SpawnerData.Detector2D;
        // Reactivate the area: one that is already active would not report the actors inside it.
        detector.sceneObject.SetActive(false);
        detector.onActorEnter += OnActorEnter;
        detector.onActorExit += OnActorExit;
        detector.sceneObject.SetActive(true);
    }

    protected override void OnExit()
    {
        base.OnExit();
        var detector = SpawnerData.Detector2D;
        detector.onActorEnter -= OnActorEnter;
        detector.onActorExit -= OnActorExit;
        if (detector.IsAlive()) detector.sceneObject.SetActive(false);
        Clear();
        WithdrawReward();
    }

    public IActor Spawn(Vector3 position, SceneObject blueprint)
    {
        var enemy = Objects.Clone(blueprint, position, Quaternion.Identity).GetComponent<Actor>()!;
        enemy.InitializeIfNot();
        if (_healthGetter.TryGetDataSet(enemy, out var health))
        {
            health.CurrentMax = health.BaseMax * SpawnerData.SpawnedEnemyHealthMultiplier;
            health.SetCurrentMaximum();
        }
        enemy.BeginIfNot();
        enemy.GetDataSet<DS_ActorTargeting>().ManualFocusTarget = _playerActor;
        SpawnerData.SpawnedActors.Add(enemy);
        SpawnerData.AliveEnemyCount++;
        ShowSpawnEffect(position);
        return enemy;
    }

    public Vector3 GetSpawnPositionOnPath(Spline path, Vector3 targetPosition)
    {
        var side = Chance.Range(0, 2) == 1 ? 1 : -1;
        var distance = Chance.Range(SpawnerData.SpawnDistanceRange.X, SpawnerData.SpawnDistanceRange.Y);
        return SpawnerData.SpawnPath.NearestPoint(targetPosition + Vector3.UnitX * side * distance);
    }

    public void Clear()
    {
        StopAllRoutines();
        foreach (var enemy in SpawnerData.SpawnedActors)
        {
            if (!enemy.IsAlive()) continue;
            enemy.StopIfNot();
            Objects.Destroy(enemy.sceneObject);
        }
        SpawnerData.SpawnedActors.Clear();
    }

    void OnActorEnter(IActor actor, Collider? collider)
    {
        _playerActor = actor as Actor;
        StartRoutine(FetchStrays());
        StartRoutine(SpawnRoutine());
    }

    void OnActorExit(IActor actor, Collider? collider) => Clear();

    IEnumerator SpawnRoutine()
    {
        var data = SpawnerData;
        foreach (var wave in data.SpawnWaves)
        {
            yield return Announce(wave);
            for (var i = 0; i < wave.SpawnCount; i++)
            {
                yield return Wait.Seconds(SpawnInterval);
                SpawnOneOf(wave);
            }
            while (data.AliveEnemyCount != 0) yield return Wait.Frame;
        }
        if (data.BossWave.SpawnCount > 0) yield return FightBosses();
        // The end removes all enemies, so show the last death first. But do not wait after a reward, which could be collected again if the
        // unit left in the meantime.
        while (_reward is null && data.SpawnedActors.Exists(IsStillDying)) yield return Wait.Frame;
        Actor.CheckoutFinished("EnemySpawner");
    }

    static bool IsStillDying(Actor enemy) =>
        enemy.IsAlive() && enemy.IsRunning && enemy.TryGetDataSet<LivingDataSet>() is { IsDying: true } or { ShouldDieTrigger: true };

    IEnumerator Announce(EnemySpawnWave wave)
    {
        wave.OnWaveStart?.Invoke(wave);
        yield return Wait.Seconds(SpawnerData.DelayBetweenEachWave);
    }

    IActor SpawnOneOf(EnemySpawnWave wave) =>
        Spawn(GetSpawnPositionOnPath(SpawnerData.SpawnPath, PlayerPosition),
            wave.EnemyActorBlueprints[Chance.Range(0, wave.EnemyActorBlueprints.Length)]);

    IEnumerator FightBosses()
    {
        var data = SpawnerData;
        yield return Announce(data.BossWave);
        var lastBossPosition = Vector2.Zero;
        for (var i = 0; i < data.BossWave.SpawnCount; i++)
        {
            var boss = SpawnOneOf(data.BossWave);
            do
            {
                if (boss.IsAlive()) lastBossPosition = boss.MovementTransform.Position.XY();
                yield return Wait.Frame;
            } while (data.AliveEnemyCount != 0);
        }
        // The reward of an earlier attempt may have been collected in the meantime.
        if (data.BossRewardBlueprint is null || _reward is { IsCollected: true }) yield break;
        var dropped = DropReward(data.BossRewardBlueprint, lastBossPosition);
        while (!dropped.IsCollected) yield return Wait.Frame;
    }

    ICollectableItem DropReward(SceneObject blueprint, Vector2 position)
    {
        WithdrawReward();
        var instance = Objects.Clone(blueprint, position.XYZ(), Quaternion.Identity);
        var actor = instance.GetComponent<IActor>()!;
        actor.InitializeIfNot();
        _reward = actor.GetDataSet<ICollectableItem>();
        actor.BeginIfNot();
        instance.GetComponent<Body>()?.SetVelocity(new(0, RewardToss));
        return _reward;
    }

    /// <summary>Removes a reward that was not collected, so that it cannot be collected in addition to the next one.</summary>
    void WithdrawReward()
    {
        if (_reward is { IsCollected: false } && _reward.Actor.IsAlive()) Objects.Destroy(_reward.Actor.sceneObject);
        _reward = null;
    }

    /// <summary>
    /// Moves back enemies that are buried or outside the area on two checks in a row. Otherwise their wave would never end.
    /// </summary>
    IEnumerator FetchStrays()
    {
        HashSet<Actor> lost = [];
        while (true)
        {
            yield return Wait.Seconds(StrayCheckInterval);
            foreach (var enemy in SpawnerData.SpawnedActors)
            {
                if (!DS_EnemySpawner.IsFighting(enemy) || !IsStray(enemy.MovementTransform.Position.XY())) lost.Remove(enemy);
                else if (!lost.Add(enemy))
                {
                    lost.Remove(enemy);
                    enemy.MovementTransform.Position = GetSpawnPositionOnPath(SpawnerData.SpawnPath, PlayerPosition);
                    enemy.MovementTransform.GetComponent<Body>().ResetVelocities();
                    ShowSpawnEffect(enemy.MovementTransform.Position);
                }
            }
        }
    }

    bool IsStray(Vector2 position) => !SpawnerData.Detector2D.Contains(position)
        || Physics.OverlapPoint(position, _buryingLayers) is not null;

    void ShowSpawnEffect(Vector3 position)
    {
        if (_spawnEffect is not null) Objects.Clone(_spawnEffect, position, Quaternion.Identity);
    }
}

/// <summary>Recounts a spawner's living enemies on every frame.</summary>
public class State_HandleAliveEnemyCount : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_EnemySpawner> _spawnerData = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, Recount);
    }

    void Recount()
    {
        var count = 0;
        foreach (var enemy in _spawnerData.Required.SpawnedActors)
            if (DS_EnemySpawner.IsFighting(enemy)) count++;
        _spawnerData.Required.AliveEnemyCount = count;
    }
}
