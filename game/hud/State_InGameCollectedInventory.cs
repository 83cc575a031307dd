namespace Blastrix;

/// <summary>Shows the unit's cargo: one display for each kind of item, followed by empty places.</summary>
public class State_InGameCollectedInventory : MonoStateComponentWithCancellationToken
{
    [Authored, Resolved] DSGetter<DS_ItemDisplays> _itemDisplays = new();
    [Authored, Resolved] DSGetter<IInventory> _inventoryData = new();
    /// <summary>All items that can be in the cargo.</summary>
    [Authored] ItemRepresentationListForLoadableReference _collected;
    [Authored] LoadableReferenceHandlerSceneObject _dummyDisplayBlueprint = new();
    /// <summary>The minimum number of places.</summary>
    [Authored] int _minSpawnCount = 10;
    readonly List<LoadableReferenceHandlerSceneObject> _requestedList = [];
    readonly List<SceneObject> _dummyDisplays = [];
    int _spawnCount;

    DS_ItemDisplays Displays => _itemDisplays.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        Spawn();
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        Displays.Clear(alsoStopActors: true, alsoDestroyActors: false);
        foreach (var blueprint in _requestedList) blueprint.RequestRelease(this, null);
        _requestedList.Clear();
        foreach (var dummy in _dummyDisplays) Objects.Destroy(dummy);
        _dummyDisplays.Clear();
        _dummyDisplayBlueprint.RequestRelease(this, OnDummyDisplayLoaded);
        StopAllRoutines();
    }

    void Spawn()
    {
        _spawnCount = 0;
        foreach (var item in _collected.KeyDictionary.Values)
        {
            if (_inventoryData.Required.GetItemCount(item) < 1) continue;
            if (!item.GetDefaultKeeperItemContext().TryGetDataSet<DS_BlastrixCollectedItemCommon>(out var common)) continue;
            SpawnSingle(item, common.InGameInventoryDisplayBlueprint, _runningTokenSource!.Token).Forget();
            _spawnCount++;
        }
        if (_spawnCount < _minSpawnCount) _dummyDisplayBlueprint.RequestAsset(this, OnDummyDisplayLoaded).Forget();
    }

    async Task SpawnSingle(ItemKeyProvider itemKey, LoadableReferenceHandlerSceneObject blueprintHandler, CancellationToken cancellation)
    {
        _requestedList.Add(blueprintHandler);
        var blueprint = await blueprintHandler.RequestAsset(this, null);
        if (cancellation.IsCancellationRequested) return;

        var display = DefaultPoolProvider.Retrieve(blueprint!)!.GetComponent<Actor>()!;
        Place(display.transform);
        display.InitializeIfNot();
        display.GetDataSet<IVar<ItemKeyProvider>>().Value = itemKey;
        Displays.AddActor(display);
        display.UserActor = Actor;
        display.BeginIfNot();
        foreach (var dummy in _dummyDisplays) dummy.transform.SetAsLastSibling();
    }

    void OnDummyDisplayLoaded(SceneObject? blueprint)
    {
        for (var i = _spawnCount; i < _minSpawnCount; i++)
        {
            var dummy = Objects.Clone(blueprint!);
            Place(dummy.transform);
            _dummyDisplays.Add(dummy);
        }
    }

    void Place(Transform display)
    {
        display.SetParent(Displays.Container);
        (display.LocalPosition, display.LocalRotation, display.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
    }
}
