/*
 * Spawns a fan of missiles over several frames, then retargets them from a separate routine.
 * MainRoutine spawns the missiles, plays one sound and hands the list to LockRoutine, which calls
 * AssignTargets each frame until no missile of the salvo is running. MissileCloseness holds one
 * missile's ranking of the enemies, from which AssignTargets picks targets. Its two working
 * collections are fields that all salvos share, so it clears them first and must not yield.
 */
namespace Blastrix;

/// <summary>Launches a salvo of lock-on missiles, and keeps distributing them over the enemies while they fly.</summary>
public class DroneLauncherState : RadialLauncherBaseState
{
    const int MissilesPerFrame = 5;
    const float BarrelHalfWidth = 0.2f;

    [Authored, Resolved] DSGetter<LauncherModelInstanceDataset> _modelInstanceDataset = new();
    [Authored, Resolved] DSGetter<BrixSoundDataSet> _soundDataset = new();
    /// <summary>The actor group of the targets.</summary>
    [Authored] GenericKey _enemyTag;
    readonly List<MissileCloseness> _byCloseness = [];
    readonly HashSet<IActor> _takenEnemies = [];

    protected override Vector3 Origin => Barrel.Position;

    Transform Barrel => _modelInstanceDataset.Required.CurrentBarrel(Launcher).SpawnPosition;
    UniqueActorListDataSet Enemies => ActorUtility.GetOrCreateActorGroupList(_enemyTag.ID);

    protected override IEnumerator MainRoutine(LauncherSpawnArgs args, List<IActor> instances)
    {
        var firstEdge = CalculateInitialDirection();
        for (var i = 0; i < Fan.SpawnCount; i++)
        {
            var barrel = Barrel;
            args.Position = barrel.Position + barrel.Right * Chance.Range(-BarrelHalfWidth, BarrelHalfWidth);
            args.Rotation = GunShots.Facing(barrel.Up);
            SpawnSingle(args, instances, DirectionInFan(firstEdge, i));
            // True for i = 0 as well: 12 missiles come in groups of 1, 5, 5 and 1, with a frame's
            // wait after each of the first three.
            if (i % MissilesPerFrame == 0) yield return Wait.Frame;
        }
        _soundDataset.Required.PlayRandom(1, isVolumeDependOnDistance: false);
        StartRoutine(LockRoutine(instances));
    }

    void SpawnSingle(LauncherSpawnArgs args, List<IActor> instances, Vector3 launchDirection)
    {
        SpawnSingle(args, instances);
        // Relies on the call above adding the new missile at the end of the list. The target is
        // cleared because a pooled missile may still hold an old one.
        var drone = instances[^1].GetDataSet<LockableLaunchedEnemyDataset>();
        (drone.LockedTarget, drone.LaunchDirection, drone.Enemies, drone.EnemiesGK) = (null, launchDirection, Enemies, _enemyTag);
    }

    protected virtual IEnumerator LockRoutine(List<IActor> instances)
    {
        var salvo = instances.ConvertAll(static missile => new MissileCloseness(missile));
        var enemies = Enemies.MainList;
        while (true)
        {
            // A spent missile returns to its pool and may already be part of another salvo.
            salvo.RemoveAll(static entry => !entry.Missile.IsRunning);
            if (salvo.Count == 0) yield break;
            // Without enemies the missiles keep the targets they had. AssignTargets needs at least
            // one enemy, since it reads Closeness[0].
            if (enemies.Count > 0) AssignTargets(salvo, enemies);
            yield return Wait.Frame;
        }
    }

    /// <summary>Each missile takes the closest enemy that has no missile yet, or shares the closest one if all have.</summary>
    void AssignTargets(List<MissileCloseness> salvo, List<IActor> enemies)
    {
        _byCloseness.Clear();
        foreach (var entry in salvo)
        {
            entry.Measure(enemies);
            var place = _byCloseness.Count;
            while (place > 0 && _byCloseness[place - 1].ClosestDist > entry.ClosestDist) place--;
            _byCloseness.Insert(place, entry);
        }

        _takenEnemies.Clear();
        foreach (var entry in _byCloseness)
        {
            // Stands when the loop finds every enemy taken: with 3 missiles and 2 enemies, the
            // third missile shares the first enemy of its own list.
            var target = entry.Closeness[0].Enemy;
            foreach (var (enemy, _) in entry.Closeness)
                if (_takenEnemies.Add(enemy))
                {
                    target = enemy;
                    break;
                }
            entry.Missile.GetDataSet<LockableLaunchedEnemyDataset>().LockedTarget = target.MovementTransform;
        }
    }

    /// <summary>A missile's enemies, sorted by their signed sideways offset from its course.</summary>
    sealed class MissileCloseness(IActor missile)
    {
        public IActor Missile => missile;
        public List<(IActor Enemy, float Offset)> Closeness { get; } = [];
        /// <summary>
        /// The lowest signed offset, not the shortest distance: for offsets of -3 and 1 it is -3.
        /// </summary>
        public float ClosestDist => Closeness.Count == 0 ? 0 : Closeness[0].Offset;

        public void Measure(List<IActor> enemies)
        {
            Closeness.Clear();
            var pose = missile.MovementTransform;
            // Flips the local x axis so that a positive offset lies above the course, whether the
            // missile heads left or right. Heading right, an enemy 2 units below has a local x of
            // 2 and an offset of -2, so it sorts before those above.
            var side = pose.Up.X > 0 ? -1 : 1;
            foreach (var enemy in enemies)
            {
                var offset = side * pose.InverseTransformPoint(enemy.MovementTransform.Position).X;
                var place = Closeness.Count;
                while (place > 0 && Closeness[place - 1].Offset > offset) place--;
                Closeness.Insert(place, (enemy, offset));
            }
        }
    }
}
