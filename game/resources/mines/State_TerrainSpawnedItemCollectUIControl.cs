namespace Blastrix;

/// <summary>
/// Lets a picture of whatever the player's unit collects fly from the ground to where it is counted on the screen. Those who
/// wait for the picture hear of each collect once: when it lands, or at once if nothing flies.
/// </summary>
public class State_TerrainSpawnedItemCollectUIControl : MonoStateComponent
{
    /// <summary>A mine that is reused can be collected again in the very same way, so each flight is itself.</summary>
    sealed class Flight(EventArgs args, TerrainSpawnedItemCollectArgs collect)
    {
        public readonly EventArgs Args = args;
        public readonly TerrainSpawnedItemCollectArgs Collect = collect;
        /// <summary>Where the mine was; it may be elsewhere soon.</summary>
        public readonly Vector3 From = collect.Position;
    }

    [Authored, Resolved] DSGetter<DS_Canvas> _canvasDataset = DSGetter<DS_Canvas>.SingleGlobal();
    [Authored, Resolved] DSGetter<EnCameraDataset> _cameraDataset = DSGetter<EnCameraDataset>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_ItemFlyTransforms> _flyingTransforms = DSGetter<DS_ItemFlyTransforms>.SingleGlobal();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _representationKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] DSGetter<DS_BlastrixCollectedItemCommon> _collectedCommon = new();
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _mineResourceEvent = new();
    /// <summary>Collects whose picture is about to start, and those whose picture is on its way.</summary>
    readonly List<Flight> _waiting = [], _flying = [];
    Camera _camera = null!;

    /// <summary>The picture of a collect has reached its counter.</summary>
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
        if (_collectedCommon.GetDataSet(_representationKeeper.Required[flight.Collect.CollectedItemKey.Key])?.InGameCollectedCargoFlyingBlueprint is { } blueprint)
            HandleInGameIcon(flight, target, blueprint);
        else _onReachedToDisplay?.Invoke(flight.Args, flight.Collect);
    }

    Transform HandleUIDisplay(TerrainSpawnedItemCollectArgs collectArgs) => _flyingTransforms.Required.GetFlyTransformForItemKey(collectArgs.CollectedItemKey);

    void HandleInGameIcon(Flight flight, Transform target, SceneObject blueprint)
    {
        _flying.Add(flight);
        var start = _canvasDataset.Required.GetWorldToCanvasOrientatedWorldPosition(flight.From, _camera);
        ItemFlight.Launch(blueprint, flight.Collect.CollectedItemKey, start, target.Position, () => Land(flight));
    }

    void Land(Flight flight)
    {
        // Handed on already, when the state ended.
        if (!_flying.Remove(flight)) return;
        _onReachedToDisplay?.Invoke(flight.Args, flight.Collect);
        if (HandleUIDisplay(flight.Collect).GetComponent<Animator>() is { } counter) counter.SetTrigger("Punch");
    }
}

/// <summary>Gives the picture of something collected its way over the screen.</summary>
public class MineResourceInGameDisplayManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<UICurvedMovingDataset> _curvedMovement = new();

    public override void OnInstallManifestData(IActor? actor) => _curvedMovement.InstallField(actor);
}
