/*
 * Runs one guard routine for each release of the player, unless this area's id is already among
 * the saved completed ones. Guard waits for the unit, spawns the bugs one by one around it, then
 * compares the number of living bugs every frame until none is left or the unit leaves. Spawn
 * fills the actor list and the health list together, and ClearInstances empties them together.
 * Once a ring is killed, Complete saves that and stops listening for releases.
 */
namespace Blastrix;

/// <summary>An area where a ring of mine bugs appears around the unit, in every run until the player has killed a whole ring.</summary>
public class Actor_MineBugSpawn : StatelessActor
{
    static readonly Wait _betweenBugs = Wait.Seconds(1.5f), _remainsLifetime = Wait.Seconds(6);

    /// <summary>Resolved on each bug.</summary>
    [Authored] DSGetter<INumericAttribute> _healthAttribute = new();
    [Authored] float _spawnDistance;
    [Authored] int _spawnCount;
    /// <summary>The ores that the bugs drop.</summary>
    [Authored] ItemKeyProvider[] _mineList = [];
    [Authored] SceneObject[] _spawnedBugBlueprints = [];
    /// <summary>Entering it spawns the ring. It must lie inside the despawn bounds.</summary>
    [Authored] Rect _spawnBounds;
    /// <summary>Leaving it removes the bugs.</summary>
    [Authored] Rect _deSpawnBounds;

    readonly List<IActor> _spawnedActors = [];
    readonly List<INumericAttribute> _healths = [];
    readonly ListDataSet<ItemKeyProvider> _mineListDataset = new();
    DS_TerrainBugSpawnPersistent _persistent = null!;
    DS_TreasureBugStatPersistent _statPersistent = null!;
    DS_TerrainSectionsControl _sections = null!;
    string _uniqueId = "";
    Routine? _routine;

    static Vector2 UnitPosition => BRIXPlayerHelper_Blastrix.MovementTransform.Position.XY();

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _mineListDataset.List.AddRange(_mineList);
        SetDataSet(_mineListDataset);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _persistent = DS_TerrainBugSpawnPersistent.GlobalSingle;
        _statPersistent = GlobalDataSets.GetDataSet<DS_TreasureBugStatPersistent>();
        _sections = GlobalDataSets.GetDataSet<DS_TerrainSectionsControl>();
        // Completion is saved under this key, so changing either ID makes a completed area spawn
        // again.
        _uniqueId = string.IsNullOrEmpty(CategoryID) ? ActorID : CategoryID + "_" + ActorID;
        BrixGameStateProvider.onPlayerReleasedChanged += OnPlayerReleased;
        // A place usually becomes active during a run, so the event for the start has already been raised.
        OnPlayerReleased(BrixGameStateProvider.IsPlayerReleased);
    }

    protected override void OnStop()
    {
        base.OnStop();
        BrixGameStateProvider.onPlayerReleasedChanged -= OnPlayerReleased;
        OnPlayerReleased(false);
    }

    void OnPlayerReleased(bool isReleased)
    {
        // The previous guard must end before its bugs are cleared, or it would go on spawning into
        // the emptied lists beside the new one.
        StopRoutine(_routine);
        ClearInstances();
        if (!isReleased) return;
        if (_persistent.CompletedMineBugs.ContainsKey(_uniqueId)) BrixGameStateProvider.onPlayerReleasedChanged -= OnPlayerReleased;
        else _routine = StartRoutine(Guard());
    }

    IEnumerator Guard()
    {
        while (true)
        {
            while (!HasUnit(_spawnBounds) || !HasUnit(_deSpawnBounds)) yield return Wait.Frame;
            // Draws one blueprint per bug and drops the repeats, so a ring may use fewer kinds
            // than are authored. Draws of A, B, A, A leave A and B, from which each bug then
            // picks.
            SceneObject[] kinds = [.. Enumerable.Range(0, _spawnCount).Select(_ => _spawnedBugBlueprints.GetRandom()!).Distinct()];
            // The unit's position is read anew for each bug, so the ring follows a moving unit.
            // With a count of 4 the angles are 0, 90, 180 and 270 degrees.
            for (var i = 0; i < _spawnCount && HasUnit(_deSpawnBounds); i++)
            {
                Spawn(kinds.GetRandom()!, UnitPosition + Vector2.UnitX.Rotate(360f * i / _spawnCount) * _spawnDistance);
                yield return _betweenBugs;
            }
            // Starts from the number spawned, not the number alive, so kills made while the ring
            // was still appearing are counted in the first pass: 5 spawned and 3 living adds 2.
            for (var living = _spawnedActors.Count; HasUnit(_deSpawnBounds);)
            {
                var stillLiving = CountLiving();
                _statPersistent.KilledMineBugCount += living - stillLiving;
                if ((living = stillLiving) == 0)
                {
                    Complete();
                    // The result is already saved, so leaving the area now loses nothing. Complete
                    // has also unsubscribed from releases, so this routine removes the remains
                    // itself, unless OnStop comes first.
                    yield return _remainsLifetime;
                    ClearInstances();
                    yield break;
                }
                yield return Wait.Frame;
            }
            // The unit left before the ring was dead. The next visit starts a whole new ring.
            ClearInstances();
            yield return Wait.Frame;
        }
    }

    /// <summary>Returns false while the unit only rides past in a pipe.</summary>
    bool HasUnit(Rect bounds) => !_sections.IsTraveling && bounds.Contains(transform.InverseTransformPoint(UnitPosition.XYZ()).XY());

    void Spawn(SceneObject blueprint, Vector2 position)
    {
        var bug = Objects.Clone(blueprint, position.XYZ(), Quaternion.Identity).GetComponent<IActor>()!;
        _spawnedActors.Add(bug);
        bug.InitializeIfNot();
        // Must come before the bug begins, because State_MineBug looks for the shared ores on
        // entry and otherwise uses its own.
        bug.ShareDataSet(_mineListDataset);
        _healths.Add(_healthAttribute.GetDataSet(bug)!);
        bug.BeginIfNot();
    }

    /// <summary>
    /// Goes by health and not by whether the actor still exists, so a bug counts as killed while
    /// its burst is still playing.
    /// </summary>
    int CountLiving()
    {
        var count = 0;
        foreach (var health in _healths)
            if (health.Current > 0) count++;
        return count;
    }

    void Complete()
    {
        // OnPlayerReleased looks only for the key; the value records the play time at completion.
        _persistent.CompletedMineBugs[_uniqueId] = GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().ApplicationPlayDuration;
        _persistent.SaveData(null);
        _statPersistent.AddCompletedMineSpawnArea(_uniqueId);
        BrixGameStateProvider.onPlayerReleasedChanged -= OnPlayerReleased;
    }

    void ClearInstances()
    {
        // Bugs that are already gone are skipped, but their entries are still dropped from both
        // lists below.
        foreach (var bug in _spawnedActors.Where(bug => bug.IsAlive() && !bug.IsBeingDestroyed))
        {
            bug.StopIfNot();
            bug.UnShareDataSet(_mineListDataset);
            Objects.Destroy(bug.sceneObject);
        }
        _spawnedActors.Clear();
        _healths.Clear();
    }
}
