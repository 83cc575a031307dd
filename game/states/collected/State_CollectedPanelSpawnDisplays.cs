namespace Blastrix;

/// <summary>
/// Creates the cards of a haul: one for each kind of item that is sold, most valuable first, and one for each find that is kept, each
/// followed by empty places.
/// </summary>
[ListedBefore(typeof(State_CollectedPanelSellableSell), typeof(State_CollectedPanelNonSellable))] // which wait for the cards
public class State_CollectedPanelSpawnDisplays : MonoStateComponentWithCancellationToken
{
    const int MinSellablePlaces = 5, MinNonSellablePlaces = 6;
    /// <summary>The scale of a card before it is counted.</summary>
    static readonly Vector3 Flat = new(1, 0, 1);

    [Authored, Resolved] DSGetter<DS_CollectedPanel> _collectPanel = new();
    [Authored, Resolved] DSGetter<IInventory> _temporaryInventory = new();
    [Authored, Resolved] DSGetter<DS_ItemDisplays> _sellableDisplays = new();
    [Authored, Resolved] DSGetter<DS_ItemDisplays> _nonSellableDisplays = new();
    readonly List<LoadableReferenceHandlerSceneObject> _requestedList = [];

    DS_CollectedPanel Panel => _collectPanel.Required;
    DS_ItemDisplays Sellable => _sellableDisplays.Required;
    DS_ItemDisplays NonSellable => _nonSellableDisplays.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        Panel.IsSpawningDisplays = true;
        Panel.LastCollectedItems.Clear();
        Spawn(_runningTokenSource!.Token).Forget(this);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Clear(Sellable, Panel.DummySellableDisplays);
        Clear(NonSellable, Panel.DummyNonSellableDisplays);
        foreach (var blueprint in _requestedList) blueprint.RequestRelease(this, null);
        _requestedList.Clear();
        Panel.IsSpawningDisplays = false;
    }

    async Task Spawn(CancellationToken cancellation)
    {
        try
        {
            Panel.NonSellableContainer.SetActive(true);
            foreach (var item in Panel.RepresentationList.KeyDictionary.Values)
            {
                if (_temporaryInventory.Required.GetItemCount(item) < 1) continue;
                var context = item.GetDefaultKeeperItemContext();
                if (!context.TryGetDataSet<DS_BlastrixCollectedItemCommon>(out var common)) continue;
                var isSellable = context.TryGetDataSet<SellAbleItemDataset>(out var price) && price.GivenItems.Length > 0;
                if (!isSellable) Panel.LastCollectedItems.Add(item);
                if (await Load(common.EndGamePanelDisplayBlueprint, cancellation) is { } blueprint)
                    SpawnItem(isSellable ? Sellable : NonSellable, item, blueprint);
                if (cancellation.IsCancellationRequested) return;
            }
            Sellable.DisplayOrder = [.. Sellable.DisplayOrder.OrderByDescending(GetSellValue)];
            BeginInOrder(Sellable);
            BeginInOrder(NonSellable);
            await Fill(Sellable, MinSellablePlaces, Panel.SellableDummy, Panel.DummySellableDisplays, cancellation);
            await Fill(NonSellable, MinNonSellablePlaces, Panel.NonSellableDummy, Panel.DummyNonSellableDisplays, cancellation);
        }
        finally
        {
            // Continue even if a card is missing: the player cannot leave the panel before its buttons appear.
            if (!cancellation.IsCancellationRequested) Panel.IsSpawningDisplays = false;
        }
        if (!cancellation.IsCancellationRequested) FinishIfNot();
    }

    /// <summary>Returns null if loading fails or the panel has closed in the meantime.</summary>
    async Task<SceneObject?> Load(LoadableReferenceHandlerSceneObject handler, CancellationToken cancellation)
    {
        if (cancellation.IsCancellationRequested) return null;
        _requestedList.Add(handler);
        var blueprint = await handler.RequestAsset(this, null);
        return cancellation.IsCancellationRequested ? null : blueprint;
    }

    void SpawnItem(DS_ItemDisplays displays, ItemKeyProvider item, SceneObject blueprint)
    {
        var display = Place(displays, blueprint).GetComponent<Actor>()!;
        display.InitializeIfNot();
        display.GetDataSet<IVar<ItemKeyProvider>>().Value = item;
        displays.AddActor(display);
        display.UserActor = Actor;
    }

    int GetSellValue(Actor display)
    {
        var item = Sellable.ActorItemKeyDictionary[display];
        return item.GetDefaultKeeperItemContext().GetDataSet<SellAbleItemDataset>()
            .GetPrice(_temporaryInventory.Required.GetItemCount(item), 1);
    }

    static void BeginInOrder(DS_ItemDisplays displays)
    {
        foreach (var display in displays.DisplayOrder)
        {
            display.transform.SetAsLastSibling();
            display.BeginIfNot();
        }
        displays.onDisplayOrderChangedExternal?.Invoke();
    }

    async Task Fill(DS_ItemDisplays displays, int places, LoadableReferenceHandlerSceneObject dummy, List<SceneObject> dummies,
        CancellationToken cancellation)
    {
        if (displays.DisplayOrder.Count >= places || await Load(dummy, cancellation) is not { } blueprint) return;
        for (var i = displays.DisplayOrder.Count; i < places; i++) dummies.Add(Place(displays, blueprint));
    }

    SceneObject Place(DS_ItemDisplays displays, SceneObject blueprint)
    {
        var placed = Objects.Clone(blueprint).transform;
        placed.SetParent(displays.Container);
        (placed.LocalPosition, placed.LocalRotation, placed.LocalScale) =
            (Vector3.Zero, Quaternion.Identity, displays == Sellable ? Flat : Vector3.One);
        return placed.sceneObject;
    }

    static void Clear(DS_ItemDisplays displays, List<SceneObject> dummies)
    {
        displays.Clear(alsoStopActors: true, alsoDestroyActors: true);
        foreach (var dummy in dummies) Objects.Destroy(dummy);
        dummies.Clear();
    }
}
