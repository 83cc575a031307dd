namespace Blastrix;

/// <summary>
/// Flies icons of collected items from the ground to their counters. The callback is called once for each: when the icon lands, or at once
/// if none flies.
/// </summary>
public class State_TerrainSpawnedItemCollectUIControl : MonoStateComponent
{
    /// <summary>A class, because a pooled object can be collected again with equal arguments.</summary>
    sealed class Flight(EventArgs args, TerrainSpawnedItemCollectArgs collect)
    {
        public readonly EventArgs Args = args;
        public readonly TerrainSpawnedItemCollectArgs Collect = collect;
        /// <summary>The position of the object, which may be reused elsewhere soon.</summary>
        public readonly Vector3 From = collect.Position;
    }

    [Authored, Resolved] DSGetter<DS_Canvas> _canvasDataset = DSGetter<DS_Canvas>.SingleGlobal();
    [Authored, Resolved] DSGetter<EnCameraDataset> _cameraDataset = DSGetter<EnCameraDataset>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_ItemFlyTransforms> _flyingTransforms = DSGetter<DS_ItemFlyTransforms>.SingleGlobal();
    [Authored, Resolved]
    DSGetter<InventoryRepresentationKeeper> _representationKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] DSGetter<DS_BlastrixCollectedItemCommon> _collectedCommon = new();
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _mineResourceEvent = new();
    /// <summary>Items whose icon has not started yet, and those whose icon is flying.</summary>
    readonly List<Flight> _waiting = [], _flying = [];
    Camera _camera = null!;

    /// <summary>Called when the icon has reached its counter.</summary>
    [RunTime] public Action<EventArgs, TerrainSpawnedItemCollectArgs>? _onReachedToDisplay;

    protected override void OnEnter()
    {
        base.OnEnter();
        _camera = _cameraDataset.Required.GamePlayCamera!;
        RegisterToEventField(_mineResourceEvent, OnMineResourceEvent);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        Flight[] open = [.. _waiting, .. _flying];
        _waiting.Clear();
        _flying.Clear();
        foreach (var flight in open) _onReachedToDisplay?.Invoke(flight.Args, flight.Collect);
    }

    protected virtual void OnMineResourceEvent(EventArgs args, TerrainSpawnedItemCollectArgs collectArgs)
    {
        if (collectArgs.CollectingActor != BRIXPlayerHelper_Blastrix.BlastrixActor)
        {
            _onReachedToDisplay?.Invoke(args, collectArgs);
            return;
        }
        var flight = new Flight(args, collectArgs);
        _waiting.Add(flight);
        StartRoutine(Launch(flight, HandleUIDisplay(collectArgs)));
    }

    IEnumerator Launch(Flight flight, Transform target)
    {
        yield return null;
        yield return null;
        _waiting.Remove(flight);
        if (_representationKeeper.Required.Dictionary.TryGetValue(flight.Collect.CollectedItemKey.Key, out var kind)
            && _collectedCommon.TryGetDataSet(kind, out var display) && display.InGameCollectedCargoFlyingBlueprint is { } blueprint)
            HandleInGameIcon(flight, target, blueprint);
        else _onReachedToDisplay?.Invoke(flight.Args, flight.Collect);
    }

    Transform HandleUIDisplay(TerrainSpawnedItemCollectArgs collectArgs) =>
        _flyingTransforms.Required.GetFlyTransformForItemKey(collectArgs.CollectedItemKey);

    void HandleInGameIcon(Flight flight, Transform target, SceneObject blueprint)
    {
        _flying.Add(flight);
        var start = _canvasDataset.Required.GetWorldToCanvasOrientatedWorldPosition(flight.From, _camera);
        ItemFlight.Launch(blueprint, flight.Collect.CollectedItemKey, start, target.Position, () => Land(flight));
    }

    void Land(Flight flight)
    {
        // The callback was already called when the state ended.
        if (!_flying.Remove(flight)) return;
        _onReachedToDisplay?.Invoke(flight.Args, flight.Collect);
        if (HandleUIDisplay(flight.Collect).GetComponent<Animator>() is { } counter) counter.SetTrigger("Punch");
    }
}

/// <summary>Gives the flying icon its path across the screen.</summary>
public class MineResourceInGameDisplayManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<UICurvedMovingDataset> _curvedMovement = new();

    public override void OnInstallManifestData(IActor? actor) => _curvedMovement.InstallField(actor);
}
