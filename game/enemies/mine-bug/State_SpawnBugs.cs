/*
 * While entered, checks every frame whether a bug is due, the unit's attribute is above zero and
 * the spawn box is out of view. The list _spawnedActors holds the bugs that have not stopped yet;
 * OnBugStopped takes each one out and ends its subscription. On exit the remaining bugs get a
 * damage effect, or are just stopped if the nest is being destroyed. If there is no player actor
 * on entry, nothing spawns until the state is entered again.
 */
namespace Blastrix;

/// <summary>Keeps sending pooled bugs from a nest while it is off screen, and removes the remaining ones on exit.</summary>
public class State_SpawnBugs : MonoStateComponent
{
    const float ShortestDelay = 0.1f;

    [Authored] GenericKey _playerGroupTag;
    [Authored] SceneObject _bugBlueprint;
    [Authored] float _defaultSpawnDelay;
    /// <summary>Seconds between two bugs while the unit is below the nest.</summary>
    [Authored] float _downSideSpawnDelay;
    /// <summary>The relative spread of the delay.</summary>
    [Authored] float _spawnTimeRandomness;
    /// <summary>Defaults to the box on this object.</summary>
    [Authored] BoxCollider? _spawnBounds;
    /// <summary>Resolved on the unit. Nothing spawns while it is 0.</summary>
    [Authored] DSGetter<NumericAttributeDataSet> _attributeData = new();
    [Authored] SceneObject _executeDamageEffect;

    readonly List<IActor> _spawnedActors = [];
    IActor? _playerActor;
    Routine? _spawnRoutine;

    protected override void OnEnter()
    {
        base.OnEnter();
        _playerActor = ActorUtility.GetOrCreateActorGroupList(_playerGroupTag.ID).MainList.FirstOrDefault();
        if (_playerActor is null) return;
        // Resolves the getter on the unit, so that SpawnRoutine can read it through Required.
        _attributeData.GetDataSet(_playerActor);
        _spawnBounds ??= GetComponent<BoxCollider>();
        _spawnRoutine = StartRoutine(SpawnRoutine());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_spawnRoutine);
        // Each bug is unsubscribed before it is stopped, and the loop runs over a copy, so a bug
        // that stops as a consequence cannot disturb the enumeration.
        foreach (var bug in _spawnedActors.ToArray())
        {
            bug.onActorStop -= OnBugStopped;
            if (Actor.IsBeingDestroyed) bug.StopIfNot();
            else Execute(bug);
        }
        _spawnedActors.Clear();
    }

    IEnumerator SpawnRoutine()
    {
        // The first bug is due at once. Later delays count from the actual spawn, so missed bugs
        // are not made up: one due at 10 but in view until 14 appears at 14, and with a delay of 3
        // the next is due at 17.
        for (var nextSpawnTime = Clock.Now; ;)
        {
            if (Clock.Now >= nextSpawnTime && _attributeData.Required.Current > 0 && !CheckVisibility())
            {
                SpawnBug();
                nextSpawnTime = Clock.Now + ApplyRandomnessToSpawnTime(CalculateSpawnFrequency());
            }
            yield return Wait.Frame;
        }
    }

    bool CheckVisibility()
    {
        // Without a box or a main camera the nest counts as out of view, so spawning goes on.
        if (!_spawnBounds.IsAlive() || Camera.Main is not { } camera) return false;
        var box = _spawnBounds.Bounds;
        var (first, second) =
            (camera.WorldToViewportPoint(box.Center - box.Extents), camera.WorldToViewportPoint(box.Center + box.Extents));
        // The view spans 0 to 1 on both axes. A box from 0.9 to 1.3 overlaps it, one from 1.1 to
        // 1.3 does not. At least one of the two corners must also lie in front of the camera.
        return Vector3.Min(first, second) is { X: <= 1, Y: <= 1 } && Vector3.Max(first, second) is { X: >= 0, Y: >= 0, Z: > 0 };
    }

    float CalculateSpawnFrequency() =>
        _playerActor!.MovementTransform.Position.Y < transform.Position.Y ? _downSideSpawnDelay : _defaultSpawnDelay;

    float ApplyRandomnessToSpawnTime(float baseFrequency)
    {
        // Half the spread goes to each side: a base of 2 with randomness 0.5 gives 1.5 to 2.5. The
        // shortest delay limits only the lower end, and a spread of 0 returns the base unchanged.
        var spread = _spawnTimeRandomness * baseFrequency / 2;
        return spread == 0 ? baseFrequency : Chance.Range(MathF.Max(baseFrequency - spread, ShortestDelay), baseFrequency + spread);
    }

    void SpawnBug()
    {
        var bug = GOPool!.Retrieve(_bugBlueprint, transform.Position, Quaternion.Identity)!.GetComponent<IActor>()!;
        // Listed and subscribed before it begins, so a bug that stops while beginning is still
        // taken out.
        _spawnedActors.Add(bug);
        bug.onActorStop += OnBugStopped;
        bug.InitializeIfNot();
        bug.BeginIfNot();
    }

    // The bug is pooled and may soon belong to another nest.
    void OnBugStopped(IActor bug)
    {
        bug.onActorStop -= OnBugStopped;
        _spawnedActors.Remove(bug);
    }

    void Execute(IActor bug)
    {
        // The effect is added without beginning, because its damage data and position must be set
        // first. If none can be added, the bug is simply stopped.
        if (bug.TryAddEffect(Actor, Actor, _executeDamageEffect, beginEffect: false, setParentOnEnter: true, true) is not { } effect)
        {
            bug.StopIfNot();
            return;
        }
        effect.GetDataSet<DamageDataset>().Set(null, null, bug.MovementTransform.Position);
        effect.MovementTransform.Position = bug.MovementTransform.Position;
        effect.BeginIfNot();
    }
}
