/*
 * Gives reward states a shared life cycle for displays. A subclass first runs
 * PrepareAllBlueprints, which asks for the blueprints through the abstract Request and waits for
 * the callbacks, then calls StartDisplay for its packs and RemoveDisplay when one is done with.
 * _obtainedRequests maps items to blueprints, and _displays tracks the running actors. Leaving the
 * state stops the routines, removes the displays and then releases the blueprints.
 */
namespace Blastrix;

/// <summary>Base class for states that show rewards. Loads and starts the items' displays, and removes and releases them on exit.</summary>
public abstract class ObtainedItemDisplaysState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ObtainedItemPanel> _obtainedItem = new();
    [Authored, Resolved] DSGetter<ActorUserDataSet> _actorUserDataset = new();
    readonly Dictionary<IObtainedItem, SceneObject?> _obtainedRequests = [];
    readonly List<IActor> _displays = [];
    /// <summary>
    /// Counts callbacks, not usable blueprints, so an item that reports null also lets the wait in
    /// PrepareAllBlueprints end.
    /// </summary>
    int _preparedBlueprintsCount;

    public string PanelRequestID => Panel.PanelRequestID;
    protected IReadOnlyList<IActor> Displays => _displays;
    protected DS_ObtainedItemPanel Panel => _obtainedItem.Required;
    protected virtual SceneObject DefaultDisplay => Panel.DefaultDisplay;

    protected override void OnExit()
    {
        base.OnExit();
        RemoveAllDisplays();
    }

    protected void RemoveAllDisplays()
    {
        StopAllRoutines();
        while (_displays.Count > 0) RemoveDisplay(_displays[^1]);
        // Comes last because the displays removed above were started from these blueprints.
        ReleaseBlueprints();
    }

    protected abstract void Request(IObtainedItem item);
    protected abstract void Release(IObtainedItem item);

    protected IEnumerator PrepareAllBlueprints(IEnumerable<ItemKeyProviderCountPack> packs)
    {
        ReleaseBlueprints();
        foreach (var pack in packs)
        {
            // TryAdd makes packs with the same item share one request: three packs with two
            // different items wait for two callbacks. A pack without an IObtainedItem is logged
            // and not waited for, and StartDisplay later uses the default display for it.
            if (DisplaysOf(pack) is not { } item) Log.Error("Obtained item dataset not found for key: " + pack.ItemKey, this);
            else if (_obtainedRequests.TryAdd(item, null)) Request(item);
        }
        while (_preparedBlueprintsCount < _obtainedRequests.Count) yield return Wait.Frame;
    }

    protected void OnBlueprintPrepared(IObtainedItem item, SceneObject? blueprint)
    {
        _preparedBlueprintsCount++;
        _obtainedRequests[item] = blueprint;
    }

    /// <summary>Returns null if the panel is stopping or the blueprint is not an actor.</summary>
    protected IActor? StartDisplay(ItemKeyProviderCountPack pack, string requestID, Action<ItemKeyProviderCountPack, IActor> onSpawned)
    {
        var blueprint = (DisplaysOf(pack) is { } item ? _obtainedRequests.GetValueOrDefault(item) : null) ?? DefaultDisplay;
        return StartDisplay(blueprint, requestID, instance => onSpawned(pack, instance));
    }

    protected IActor? StartDisplay(SceneObject blueprint, string requestID, Action<IActor> onSpawned)
    {
        // A pooled blueprint is passed on as it is, while any other is cloned under this state.
        // RemoveDisplay mirrors this and destroys only displays that are not pooled.
        var source = IsPooled(blueprint) ? blueprint : Objects.Clone(blueprint, transform);
        _actorUserDataset.Required.RequestStartAnActor(source, out var display, requestID, onSpawned, doNotParentToUser: true);
        if (display is not null) _displays.Add(display);
        return display;
    }

    protected static void Fill(IActor display, ItemKeyProviderCountPack pack, Transform parent)
    {
        // The parent is set first because the position and scale that follow are relative to it.
        display.transform.SetParent(parent);
        (display.transform.LocalPosition, display.transform.LocalScale) = (Vector3.Zero, Vector3.One);
        display.GetDataSet<IVar<ItemKeyProvider>>().Value = pack.ItemKey;
        var data = display.GetDataSet<DS_ObtainedItemDisplay>();
        data.GivenItemCount = pack.Count;
    }

    protected void RemoveDisplay(IActor display)
    {
        // Taken off the list before the alive check, so that the loop in RemoveAllDisplays also
        // ends when a display has already been destroyed.
        _displays.Remove(display);
        if (!display.IsAlive()) return;
        _actorUserDataset.Required.RequestCancelAnActor(display, "Stop");
        if (!IsPooled(display.sceneObject)) display.sceneObject.Destroy();
    }

    static IObtainedItem? DisplaysOf(ItemKeyProviderCountPack pack) =>
        pack.ItemKey.TryGetDataSet<IObtainedItem>(out var item) ? item : null;

    static bool IsPooled(SceneObject display) => display.GetComponent<GOPoolMember>() is not null;

    protected void ReleaseBlueprints()
    {
        foreach (var item in _obtainedRequests.Keys) Release(item);
        _obtainedRequests.Clear();
        _preparedBlueprintsCount = 0;
    }
}
