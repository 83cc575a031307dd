namespace Blastrix;

/// <summary>Lays out what the run has brought home: a card for each kind, the most valuable first, and empty places after them.</summary>
public class State_CollectedPanelSpawnDisplays : MonoStateComponentWithCancellationToken
{
    const int FewestPlaces = 5;

    [Authored, Resolved] DSGetter<DS_CollectedPanel> _collectPanel = new();
    [Authored, Resolved] DSGetter<IInventory> _temporaryInventory = new();
    [Authored, Resolved] DSGetter<DS_ItemDisplays> _sellableDisplays = new();
    readonly List<LoadableReferenceHandlerSceneObject> _requestedList = [];

    DS_CollectedPanel Panel => _collectPanel.Required;
    DS_ItemDisplays Displays => _sellableDisplays.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        Panel.IsSpawningDisplays = true;
        Spawn(_runningTokenSource!.Token).Forget(this);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Panel.IsSpawningDisplays = false;
        Displays.Clear(alsoStopActors: true, alsoDestroyActors: true);
        foreach (var blueprint in _requestedList) blueprint.RequestRelease(this, null);
        _requestedList.Clear();
        foreach (var dummy in Panel.DummySellableDisplays) Objects.Destroy(dummy);
        Panel.DummySellableDisplays.Clear();
    }

    async Task Spawn(CancellationToken cancellation)
    {
        try
        {
            foreach (var item in Panel.RepresentationList.KeyDictionary.Values)
            {
                if (_temporaryInventory.Required.GetItemCount(item) < 1) continue;
                var context = item.GetDefaultKeeperItemContext();
                if (!context.TryGetDataSet<SellAbleItemDataset>(out _) || !context.TryGetDataSet<DS_BlastrixCollectedItemCommon>(out var common)) continue;
                if (await Load(common.EndGamePanelDisplayBlueprint, cancellation) is not { } blueprint) return;
                SpawnItem(item, blueprint);
            }
            BeginInOrder();
            if (Displays.DisplayOrder.Count < FewestPlaces && await Load(Panel.SellableDummy, cancellation) is { } dummy) Fill(dummy);
        }
        finally
        {
            // Also with a card missing: nobody can leave the panel before it has a button.
            if (!cancellation.IsCancellationRequested) Panel.IsSpawningDisplays = false;
        }
        if (!cancellation.IsCancellationRequested) FinishIfNot();
    }

    /// <summary>Nothing if the panel has closed meanwhile.</summary>
    async Task<SceneObject?> Load(LoadableReferenceHandlerSceneObject handler, CancellationToken cancellation)
    {
        _requestedList.Add(handler);
        var blueprint = await handler.RequestAsset(this, null);
        return cancellation.IsCancellationRequested ? null : blueprint;
    }

    void SpawnItem(ItemKeyProvider item, SceneObject blueprint)
    {
        var display = Place(blueprint).GetComponent<Actor>()!;
        display.InitializeIfNot();
        display.GetDataSet<IVar<ItemKeyProvider>>().Value = item;
        Displays.AddActor(display);
        display.UserActor = Actor;
    }

    void BeginInOrder()
    {
        Displays.DisplayOrder = [.. Displays.DisplayOrder.OrderByDescending(GetSellValue)];
        foreach (var display in Displays.DisplayOrder)
        {
            display.transform.SetAsLastSibling();
            display.BeginIfNot();
        }
        Displays.onDisplayOrderChangedExternal?.Invoke();
    }

    int GetSellValue(Actor display)
    {
        var item = Displays.ActorItemKeyDictionary[display];
        return item.GetDefaultKeeperItemContext().GetDataSet<SellAbleItemDataset>().GetPrice(_temporaryInventory.Required.GetItemCount(item), 1);
    }

    void Fill(SceneObject dummy)
    {
        for (var i = Displays.DisplayOrder.Count; i < FewestPlaces; i++) Panel.DummySellableDisplays.Add(Place(dummy));
    }

    // Flat, and so out of sight, until its turn comes in the counting.
    SceneObject Place(SceneObject blueprint)
    {
        var placed = Objects.Clone(blueprint);
        placed.transform.SetParent(Displays.Container);
        (placed.transform.LocalPosition, placed.transform.LocalRotation, placed.transform.LocalScale) = (Vector3.Zero, Quaternion.Identity, new(1, 0, 1));
        return placed;
    }
}
