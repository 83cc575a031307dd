namespace Blastrix;

/// <summary>Base class for behaviours that convert items to global boosts and show them on the boost panel.</summary>
public abstract class InventoryBoostBehaviour : AmbrelApplicationBehaviour
{
    [Authored] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] protected AsyncEventField<ItemObtainShowRequest> _itemObtainShowRequestEvent = new();
    [Authored] GenericKey _boostShowPanel;
    protected DS_BlastrixBoostGlobal _boostGlobal = null!;

    public IInventory Inventory => _inventory.Required;
    PanelHold Hold => field ??= new(this);

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _inventory.GetDataSet(null);
        _boostGlobal = DS_BlastrixBoostGlobal.GlobalSingle;
        _itemObtainShowRequestEvent.TryRegisterEvent(null, OnItemObtainShowRequest, ObtainedRequestPriorities.BoostObtainedPanel,
            "Boost Obtained Panel");
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        Hold.Release();
        _itemObtainShowRequestEvent.TryUnregisterEvent(null);
    }

    protected abstract void OnItemObtainShowRequest(IEventContext? context, ItemObtainShowRequest request);

    protected void AddOwned(BoostInstanceData boost)
    {
        boost.IsOwned = true;
        _boostGlobal.AddBoostInstance(boost);
    }

    /// <summary>Calls back once: when the panel closes, if it cannot be shown, or when the game state changes.</summary>
    protected void ShowPanel(BoostInstanceData boost, Action onDone)
    {
        var gameState = GlobalDataSets.TryGetDataSet<DS_BlastrixGameState>();
        gameState?.onGameStateChanged += OnPanelCancelled;
        Hold.Show(_boostShowPanel, panel => panel.GetVariable<BoostInstanceData>().Value = boost, Finish);

        void OnPanelCancelled(BlastrixGameState old, BlastrixGameState state)
        {
            Hold.Release();
            Finish();
        }

        void Finish()
        {
            gameState?.onGameStateChanged -= OnPanelCancelled;
            onDone();
        }
    }
}

/// <summary>Keeps a boost active while the player owns an item. Its panel is shown once, for the first copy.</summary>
public class SAB_AddGlobalBoostIfInventoryContains : InventoryBoostBehaviour
{
    [Authored] ItemKeyProvider _requiredItem;
    [Authored] BoostInstanceData _boostInstance = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        OnItemChanged(_requiredItem.Key, 0, Inventory.GetItemCount(_requiredItem));
        Inventory.RegisterItemChange(_requiredItem.Key, OnItemChanged);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        if (_boostGlobal is null) return;
        Inventory.UnregisterItemChange(_requiredItem.Key, OnItemChanged);
        _boostGlobal.RemoveBoostInstance(_boostInstance);
    }

    void OnItemChanged(string itemKey, int oldCount, int newCount)
    {
        if (newCount > 0) AddOwned(_boostInstance);
        else _boostGlobal.RemoveBoostInstance(_boostInstance);
    }

    protected override void OnItemObtainShowRequest(IEventContext? context, ItemObtainShowRequest request)
    {
        var items = request.ItemKeyProviderCountPackArray;
        if (Inventory.GetItemCount(_requiredItem) > 1) StopPresenting();
        else if (items.FirstOrDefault(pack => pack.ItemKey == _requiredItem) is not { } entry)
            _itemObtainShowRequestEvent.FinishOperation();
        else
        {
            items.Remove(entry);
            ShowPanel(_boostInstance, StopPresenting);
        }
    }

    // This also passes the request to the next presenter.
    void StopPresenting() => _itemObtainShowRequestEvent.TryUnregisterEvent(null);
}
