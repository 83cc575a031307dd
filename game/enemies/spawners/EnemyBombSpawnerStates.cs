/*
 * Launches missiles for spawners that work through a list of spawn and target points. MainRoutine
 * marks the actor busy and runs SpawnRoutine, which raises the launch event for each pack and
 * passes OnMissileSpawned as the callback. The callback reads the current pack and index from
 * fields, so these are set before each launch. Subclasses call the base callback first, which sets
 * the hit point, and then add data for circling, waving or a ballistic throw. A separate state
 * works out the total count.
 */
namespace Blastrix;

/// <summary>Launches missiles from each spawn point at its target point, in loops, with the launcher on the same actor.</summary>
public class TargetedEnemyBombSpawnerState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<EnemySpawnerDataset> _spawnerDataset = new();
    [Authored, Resolved] DSGetter<TargetedBombSpawnerDataset> _targetedBombSpawner = new();
    [Authored, Resolved] DSGetter<LauncherDataset> _launcherDataset = new();
    [Authored] EventField<LauncherSpawnArgs> _launchEvent = new();

    /// <summary>The pack that is being launched, and its index.</summary>
    protected TargetedBombSpawnerDataset.TransformPack _transformPack;
    protected int _spawnedInnerIndex;
    Routine? _routine;

    public float Bias => _targetedBombSpawner.Required.Bias;
    public List<TargetedBombSpawnerDataset.TransformPack> TransformPacks => _targetedBombSpawner.Required.TransformPacks;
    public int LoopCount => Spawner.LoopCount;
    public float LoopDelay => Spawner.SpawnLoopDelay;
    public float InitialDelay => Spawner.InitialDelay;
    EnemySpawnerDataset Spawner => _spawnerDataset.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _routine = StartRoutine(MainRoutine());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_routine);
        // Also clears the tag after an early exit; a combined spawner or a battery that polls it
        // would otherwise keep waiting.
        Spawner.SetBusy(Actor, false);
    }

    protected virtual IEnumerator MainRoutine()
    {
        Spawner.SetBusy(Actor, true);
        // Steps the inner routine by hand, so that its waits belong to this one and StopRoutine in
        // OnExit ends both.
        for (var spawning = SpawnRoutine(); spawning.MoveNext();) yield return spawning.Current;
        Spawner.SetBusy(Actor, false);
        FinishIfNot();
    }

    protected virtual IEnumerator SpawnRoutine()
    {
        // One missile per pack and loop: 2 loops over 3 packs need 6.
        _launcherDataset.Required.AmmoCount = LoopCount * TransformPacks.Count;
        yield return Wait.Seconds(InitialDelay);
        for (var loop = 0; loop < LoopCount; loop++)
        {
            for (var i = 0; i < TransformPacks.Count; i++)
            {
                (_spawnedInnerIndex, _transformPack) = (i, TransformPacks[i]);
                _launchEvent.Raise(Actor,
                    new(OnMissileSpawned, Actor, _transformPack.SpawnPoint.Position, _transformPack.SpawnPoint.Rotation, true));
                // With a delay of 0 there is no wait at all, so the packs of a loop launch in the
                // same frame.
                if (Spawner.SpawnPointDelay > 0 && i < TransformPacks.Count - 1) yield return Wait.Seconds(Spawner.SpawnPointDelay);
            }
            if (loop < LoopCount - 1) yield return Wait.Seconds(LoopDelay);
        }
    }

    /// <summary>Called when the launcher has placed the missile, before it begins.</summary>
    protected virtual void OnMissileSpawned(IActor missile)
    {
        // Each axis is drawn separately, so the hits fill a square: a bias of 2 allows up to 2 on
        // x and on y, about 2.8 diagonally.
        var miss = new Vector3(Chance.Range(-Bias, Bias), Chance.Range(-Bias, Bias), 0);
        var body = missile.GetDataSet<BasePhysicsDataSet>().Rigidbody!;
        body.Type = BodyType.Dynamic;
        body.Velocity = missile.MovementTransform.Up.XY() * Clock.FixedStep;
        missile.GetDataSet<TargetedLaunchedEnemyDataset>().HitPoint = _transformPack.TargetPoint.Position + miss;
        // Raised before a subclass has added its own data, so a listener can rely only on what is
        // set above.
        Spawner.onSpawned?.Invoke(missile);
    }
}

/// <summary>Its missiles circle around their pack's third point before they dive.</summary>
public class CirclingEnemyBombSpawnerState : TargetedEnemyBombSpawnerState
{
    [Authored, Resolved] DSGetter<DoubleTargetBombSpawnerDataset> _circilingSpawnerDataset = new();
    public float CirclingRadius = 1;

    protected override void OnMissileSpawned(IActor missile)
    {
        base.OnMissileSpawned(missile);
        var circling = missile.GetDataSet<CirclingMissileDataset>();
        // Uses the pack's index, so MidPoints needs an entry for every pack, in the same order.
        circling.CirclingStartPoint = _circilingSpawnerDataset.Required.MidPoints[_spawnedInnerIndex].Position.XY();
        circling.CircleRadius = CirclingRadius;
    }
}

/// <summary>Its missiles fly in a wave to their pack's third point before they dive.</summary>
public class WavingEnemyBombSpawnerState : TargetedEnemyBombSpawnerState
{
    [Authored, Resolved] DSGetter<DoubleTargetBombSpawnerDataset> _doubleTarget = new();
    /// <summary>The difference in phase from one pack to the next, in waves.</summary>
    [Authored] float _wavingOffsetPerSpawn;

    protected override void OnMissileSpawned(IActor missile)
    {
        base.OnMissileSpawned(missile);
        var waving = missile.GetDataSet<WavingMissileDataset>();
        // Restarts in every loop: an offset of 0.25 gives 0, 0.25 and 0.5 for the first three
        // packs.
        waving.InitialOffset = _wavingOffsetPerSpawn * _spawnedInnerIndex;
        waving.WavingStopPoint = _doubleTarget.Required.MidPoints[_spawnedInnerIndex].Position.XY();
    }
}

/// <summary>Throws its missiles on a ballistic arc.</summary>
public class ProjectileEnemyBombSpawnerState : TargetedEnemyBombSpawnerState
{
    /// <summary>If true, keeps the spawn point's direction and calculates the speed; otherwise the other way round.</summary>
    [Authored] bool _autoCalculateLaunchSpeed = true;
    [Authored] float _launchSpeed;

    protected override void OnMissileSpawned(IActor missile)
    {
        base.OnMissileSpawned(missile);
        var body = missile.GetDataSet<BasePhysicsDataSet>().Rigidbody!;
        var (start, up) = (_transformPack.SpawnPoint.Position, _transformPack.SpawnPoint.Up);
        // The hit point comes from the base call and already includes the random miss.
        var (target, gravity) = (missile.GetDataSet<TargetedLaunchedEnemyDataset>().HitPoint, Physics.Gravity.Y * body.GravityScale);
        var direction = up;
        if (_autoCalculateLaunchSpeed)
        {
            var elevation = MathF.Atan2(up.Y, up.X);
            // Mirrors a leftward direction to the right, so that only its steepness counts: 120
            // degrees becomes 60.
            if (elevation > MathF.PI / 2) elevation = MathF.PI - elevation;
            ProjectileHelper.ComputeSpeedToReachTargetWithElevation(start, target, elevation, gravity, out _launchSpeed);
        }
        else
        {
            ProjectileHelper.ComputeDirectionToHitTargetWithSpeed(start, target, gravity, _launchSpeed, out var steep, out var flat);
            // Takes the solution closer to the spawn point's up direction. With up at 80 degrees,
            // steep at 70 and flat at 20, the dot products are about 0.98 and 0.5, so steep wins.
            direction = Vector3.Dot(steep, up) > Vector3.Dot(flat, up) ? steep : flat;
        }
        body.Velocity = direction.XY() * _launchSpeed;
    }
}

/// <summary>Counts the missiles that a targeted spawner will launch.</summary>
public class InitializeTargetedBombSpawnerDataState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<TargetedBombSpawnerDataset> _targetedSpawner = new();
    [Authored, Resolved] DSGetter<EnemySpawnerDataset> _bombSpawner = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        // A combined spawner adds up this total from its children, so it has to be set before that
        // one counts.
        _bombSpawner.Required.TotalSpawnCount = _bombSpawner.Required.LoopCount * _targetedSpawner.Required.TransformPacks.Count;
        FinishIfNot();
    }
}
