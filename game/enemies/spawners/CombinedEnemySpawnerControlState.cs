/*
 * Drives several spawner actors as if they were one. SpawnRoutine begins the children loop by
 * loop, and a WaitForSpawned routine per child polls its busy tag and releases the child when the
 * tag is gone. ActiveSpawners holds the children that have begun but are not yet released; the end
 * of the run and the clean-up in OnExit both depend on it. A second state sums the children's
 * missile counts into this spawner's total.
 */
namespace Blastrix;

/// <summary>Runs child spawners in loops, in sequence or in parallel, and stops its actor when the last one is done.</summary>
public class CombinedEnemySpawnerControlState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<CombinedEnemySpawnerDataset> _combinedSpawner = new();
    [Authored, Resolved] DSGetter<EnemySpawnerDataset> _spawnerDataset = new();
    [Authored] bool _isSimultaneous;
    /// <summary>If true, each loop waits until all its children are done.</summary>
    [Authored] bool _waitCombinationPerLoop;

    EnemySpawnerDataset Spawner => _spawnerDataset.Required;
    List<Actor> ActiveSpawners => _combinedSpawner.Required.ActiveSpawners;

    protected override void OnEnter()
    {
        StartRoutine(SpawnRoutine());
        base.OnEnter();
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Stopped before the release, so that no routine begins another child meanwhile.
        StopAllRoutines();
        while (ActiveSpawners is [.., var child]) Release(child);
        Spawner.SetBusy(Actor, false);
    }

    IEnumerator SpawnRoutine()
    {
        var children = _combinedSpawner.Required.EnemySpawners;
        Spawner.SetBusy(Actor, true);
        yield return Wait.Seconds(Spawner.InitialDelay);
        for (var loop = 0; loop < Spawner.LoopCount; loop++)
        {
            for (var i = 0; i < children.Length; i++)
            {
                Begin(children[i]);
                // Gives the child a frame to set its busy tag; without the tag WaitForSpawned
                // would release it at once.
                yield return Wait.Frame;
                var spawning = StartRoutine(WaitForSpawned(children[i]));
                if (!_isSimultaneous) yield return spawning;
                // Waits only between children: 3 children have 2 delays per loop.
                if (i < children.Length - 1) yield return Wait.Seconds(Spawner.SpawnPointDelay);
            }
            while (_waitCombinationPerLoop && ActiveSpawners.Count > 0) yield return Wait.Frame;
            if (loop < Spawner.LoopCount - 1) yield return Wait.Seconds(Spawner.SpawnLoopDelay);
        }
        while (ActiveSpawners.Count > 0) yield return Wait.Frame;
        Spawner.SetBusy(Actor, false);
        FinishIfNot();
        Actor.StopIfNot();
    }

    void Begin(Actor child)
    {
        child.InitializeIfNot();
        // Subscribed before the child begins, so that a missile launched immediately is forwarded
        // too.
        child.GetDataSet<EnemySpawnerDataset>().onSpawned += Forward;
        child.BeginIfNot();
        ActiveSpawners.Add(child);
    }

    IEnumerator WaitForSpawned(Actor child)
    {
        var busyTag = child.GetDataSet<EnemySpawnerDataset>().BusyTag;
        while (child.HasTag(busyTag)) yield return Wait.Frame;
        Release(child);
    }

    void Release(Actor child)
    {
        // Begin subscribes again in each loop, so a handler left here would forward later missiles
        // twice.
        child.TryGetDataSet<EnemySpawnerDataset>()?.onSpawned -= Forward;
        child.StopIfNot();
        ActiveSpawners.Remove(child);
    }

    void Forward(IActor missile) => Spawner.onSpawned?.Invoke(missile);
}

/// <summary>Counts the missiles of all children and loops, after the children have counted their own.</summary>
public class InitializeCombinedBombSpawnerDataState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<CombinedEnemySpawnerDataset> _combinedSpawner = new();
    [Authored, Resolved] DSGetter<EnemySpawnerDataset> _bombSpawner = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var spawner = _bombSpawner.Required;
        spawner.TotalSpawnCount = 0;
        foreach (var child in _combinedSpawner.Required.EnemySpawners)
        {
            child.InitializeIfNot();
            // A child's total already includes its own loops. Children with 4 and 6 missiles and a
            // loop count of 2 here give 20.
            spawner.TotalSpawnCount += child.GetDataSet<EnemySpawnerDataset>().TotalSpawnCount * spawner.LoopCount;
        }
        FinishIfNot();
    }
}
