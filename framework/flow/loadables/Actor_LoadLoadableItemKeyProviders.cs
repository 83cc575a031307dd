namespace Norvane;

/// <summary>Loads a list of items and registers them. It finishes when they are registered.</summary>
[Toolkit]
public class Actor_LoadLoadableItemKeyProviders : StatelessActor
{
    [Authored] LoadableReferenceHandlerItemRepresentationList _loadableItemKeys = new();

    protected override void OnBegin()
    {
        base.OnBegin();
        _loadableItemKeys.RequestAsset(this, OnLoaded).Forget(this);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _loadableItemKeys.RequestRelease(this, OnLoaded);
    }

    void OnLoaded(ItemRepresentationList? list)
    {
        if (list is null) return;
        var keeper = InventoryRepresentationKeeper.GlobalSingle;
        foreach (var pair in list.GetRepresentationsWithSubLists())
            if (pair.IsComplete) keeper.AddItem(pair.KeyProvider!, pair.DataContext!, false);
        CheckoutFinished("Loaded");
    }
}

/// <summary>Signals that all initial items are registered, so that they can be initialized with their keys.</summary>
[Toolkit]
public class InitializeRepresentationKeeperItemKeys : Component
{
    protected override void WhenCreated() => InventoryRepresentationKeeper.GlobalSingle.InitializeContexts();
}
