namespace Blastrix;

/// <summary>
/// While the unit is in an area, places an item in its way, just below the screen. The item is removed when the run ends. When it has been
/// broken, it is saved as collected and the owner stops.
/// </summary>
sealed class FindBelowPlayer(Component host, IActor owner, string id, ItemKeyProvider item, Wait overlapWait)
{
    /// <summary>For cases in which the camera has not caught up with the unit yet.</summary>
    const float MinDistance = 3;
    /// <summary>The time for the particles of the opened item to fade.</summary>
    static readonly Wait _afterglow = Wait.Seconds(1.5f);

    IActor? _spawnedActor;
    Routine? _routine;

    public Vector2 AreaSize { get; init; }
    /// <summary>Added to the height of the screen's lower edge.</summary>
    public float YOffset { get; init; }
    public Func<bool> IsBuried { get; init; } = () => false;

    static DS_UniqueTerrainSpawnedGlobalPersistent Records => GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobalPersistent>();

    /// <summary>Returns false and stops the owner if it has been collected before.</summary>
    public bool TryStart()
    {
        if (Records.CollectedTerrainSpawns.Contains(id)) owner.StopIfNot();
        else _routine = host.StartRoutine(Watch());
        return _routine is not null;
    }

    public void Stop()
    {
        host.StopRoutine(_routine);
        RemoveItem();
    }

    public void OnSpawnedHealthChanged(EventArgs _, int index, float health)
    {
        if (health > 0 || Records.CollectedTerrainSpawns.Contains(id)) return;
        // The item gives and saves its contents in the same frame.
        Records.AddCollectedTerrainSpawn(id);
        host.StartCleanRoutine(Finish(), ref _routine);
    }

    IEnumerator Watch()
    {
        var area = new Rect(owner.transform.Position.XY() - AreaSize / 2, AreaSize);
        while (true)
        {
            if (!BrixGameStateProvider.IsPlayerReleased) RemoveItem();
            else if (_spawnedActor is null && area.Contains(BRIXPlayerHelper_Blastrix.MovementTransform.Position.XY()))
            {
                var wakingTiles = GlobalDataSets.GetDataSet<SignalingListMainBehaviourDataset>().SignalingList;
                while (wakingTiles.Count > 0) yield return null;
                if (BrixGameStateProvider.IsPlayerReleased) Spawn();
            }
            yield return overlapWait;
        }
    }

    void Spawn()
    {
        var camera = GlobalDataSets.GetDataSet<EnCameraDataset>().GamePlayCamera!;
        var screenBottom = camera.ViewportToWorldPoint(new(0, 0, MathF.Abs(camera.transform.Position.Z))).Y;
        var unit = BRIXPlayerHelper_Blastrix.MovementTransform.Position;
        var place = unit with { Y = MathF.Min(screenBottom, unit.Y - MinDistance) + YOffset };
        var blueprint = item.GetDataSet<DS_TerrainSpawnedItem>().SpawnedSceneObject;
        var clone = blueprint.GetComponent<GOPoolMember>() is null
            ? Objects.Clone(blueprint, place, Quaternion.Identity)
            : owner.GOPool!.Retrieve(blueprint, place, Quaternion.Identity)!;
        clone.SetActive(true);

        var spawned = _spawnedActor = clone.GetComponent<IActor>()!;
        spawned.UserActor = owner;
        spawned.InitializeIfNot();
        var data = spawned.GetDataSet<DS_TerrainSpawned>();
        (data.ID, data.ItemKey, data.IsBuried) = (0, item, IsBuried());
        // A pooled item may have been broken when it was last used.
        spawned.GetDataSet<NumericAttributeDataSet>().SetCurrentMaximum();
        spawned.BeginIfNot();
    }

    IEnumerator Finish()
    {
        yield return _afterglow;
        RemoveItem();
        owner.StopIfNot();
    }

    void RemoveItem()
    {
        var spawned = _spawnedActor;
        _spawnedActor = null;
        if (spawned.IsAlive()) spawned.StopIfNot();
    }
}

/// <summary>An area with a unique item, which is placed below the unit so that it cannot be missed.</summary>
public class UniqueTerrainSpawned_SpawnItemBelowPlayer : Actor_UniqueTerrainSpawned
{
    static readonly Wait OverlapWait = Wait.Seconds(0.1f);

    [Authored] EventField<int, float> _spawnedHealthChanged = new();
    [Authored] ItemKeyProvider? _spawnedItemKey;
    [Authored] Vector2 _overlapSize;
    [Authored] float _spawnedItemYOffset;
    [Authored] StateField _runningState = new();

    FindBelowPlayer? _find;

    public override ItemKeyProviderCountPackArray GivenItems
    {
        get => [new(_spawnedItemKey!, 1)];
        set => _spawnedItemKey = value.FirstOrDefault()?.ItemKey;
    }

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _runningState.InitializeIfNeedsInitialize(SOPool);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _find = new(this, this, UniqueID!, _spawnedItemKey!, OverlapWait)
        {
            AreaSize = _overlapSize, YOffset = _spawnedItemYOffset, IsBuried = () => IsBuried,
        };
        if (!_find.TryStart()) return;
        _runningState.State.CheckoutIf(this, true);
        _spawnedHealthChanged.Register(this, _find.OnSpawnedHealthChanged);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _runningState.State.CheckoutIf(this, false);
        if (_find is null) return;
        // Stop this first, because an item may still report that it was opened while it stops.
        _find.Stop();
        _spawnedHealthChanged.Unregister(this, _find.OnSpawnedHealthChanged);
    }
}

/// <summary>Places the item of a tutorial below the unit. It is saved under the actor's ID.</summary>
public class State_Tutorial_TerrainSpawned : MonoStateComponent
{
    static readonly Wait OverlapWait = Wait.Seconds(1);

    [Authored] EventField<int, float> _spawnedHealthChanged = new();
    [Authored] ItemKeyProvider _spawnedItemKey;
    [Authored] Vector2 _overlapSize;

    protected override void OnEnter()
    {
        base.OnEnter();
        var find = new FindBelowPlayer(this, Actor, Actor.ActorID, _spawnedItemKey, OverlapWait) { AreaSize = _overlapSize, YOffset = -1 };
        if (!find.TryStart()) return;
        RegisterToEventField(_spawnedHealthChanged, find.OnSpawnedHealthChanged);
        UntilExit(find.Stop);
    }
}
