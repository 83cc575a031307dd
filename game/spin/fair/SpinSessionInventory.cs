/*
 * Keeps a second inventory of what was won during a visit to the fair. APS_SpinSessionInventory
 * follows additions to the spin inventory and removals from the player's inventory while the
 * player is on the spin map. Before the base is shown it opens the panel if anything is recorded.
 * State_SpinSessionCollectedPanel then builds one row per item and has the service clear the
 * record.
 */
namespace Blastrix;

public interface ISpinSessionInventoryService
{
    void ClearSessionInventory();
}

/// <summary>Records what the player wins at the fair, without what is used up there, and shows it after the next run elsewhere.</summary>
public class APS_SpinSessionInventory : ApplicationMonoService<ISpinSessionInventoryService>, ISpinSessionInventoryService
{
    [Authored] DSGetter<IInventory> _spinInventory = new(), _spinSessionInventory = new();
    [Authored] GenericKey _panelKey;
    [Authored] AsyncEventField _preBaseEvent = new();
    readonly PanelHold _panel;
    DS_SpinEventGlobal _spinData = null!;

    public APS_SpinSessionInventory() => _panel = new(this);

    protected override ISpinSessionInventoryService Service => this;

    public override void OnServiceBegin()
    {
        _spinData = DS_SpinEventGlobal.GlobalSingle;
        // The result is not needed here; the other methods read this inventory through Required.
        _spinSessionInventory.GetDataSet(null);
        _spinInventory.GetDataSet(null)!.onItemAdded += OnItemAddedToSpinInventory;
        DefaultPlayerInventory.onItemRemoved += OnItemRemovedFromPlayerInventory;
        _preBaseEvent.TryRegisterEvent(null, OnPreBase, PreBaseDelegationPriorities.CollectedPanel, "SpinCollectedPanelLoad");
    }

    public override void OnServiceStop()
    {
        _spinInventory.Required.onItemAdded -= OnItemAddedToSpinInventory;
        DefaultPlayerInventory.onItemRemoved -= OnItemRemovedFromPlayerInventory;
        _preBaseEvent.TryUnregisterEvent(null);
        _panel.Release();
    }

    public void ClearSessionInventory()
    {
        var session = _spinSessionInventory.Required;
        // The false holds back the save for each entry, so the call after the loop saves once for
        // all.
        foreach (var key in session.AvailableItemKeys) session.DeleteItemEntry(key, false);
        session.RemoveAll(true); // saves
    }

    void OnItemAddedToSpinInventory(string key, int addedCount)
    {
        // Additions made elsewhere are not winnings of the fair and are left out.
        if (_spinData.IsPlayerOnSpinMap) _spinSessionInventory.Required.AddItem(key, addedCount, false);
    }

    void OnItemRemovedFromPlayerInventory(string key, int removedCount)
    {
        var session = _spinSessionInventory.Required;
        if (!_spinData.IsPlayerOnSpinMap || !session.ContainsKey(key)) return;
        // With 5 recorded, using up 2 leaves 3, while using up 5 or 8 deletes the entry. The count
        // can't fall below zero, and no row with x0 is listed. Items that were not won in this
        // session are ignored above.
        if (removedCount >= session.GetItemCount(key)) session.DeleteItemEntry(key, false);
        else session.RemoveItem(key, removedCount, false);
    }

    void OnPreBase(IEventContext? context)
    {
        // The operation has to be finished on both paths, at once or when the panel is done, or
        // the steps waiting for it would not go on.
        if (_spinData.IsPlayerOnSpinMap || _spinSessionInventory.Required.ItemKeyCount == 0) _preBaseEvent.FinishOperation();
        else _panel.Show(_panelKey, onDone: _preBaseEvent.FinishOperation);
    }
}

/// <summary>Lists what the player has won at the fair.</summary>
public class State_SpinSessionCollectedPanel : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IInventory> _spinSessionInventory = new();
    [Authored] Transform _contentTransform;
    [Authored] SceneObject _spinCollectedItemElementBlueprint;
    readonly List<SceneObject> _spawnedElements = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        // Clears rows left from an earlier entry, so that none is listed twice.
        DestroyElements();
        foreach (var (key, count) in _spinSessionInventory.Required.Dictionary)
        {
            var row = Objects.Clone(_spinCollectedItemElementBlueprint, _contentTransform);
            row.GetComponent<SpinCollectedItemElement>()!.Configure(key, count);
            _spawnedElements.Add(row);
        }
        // Must come after the loop, which reads the same inventory. The rows already hold their
        // own texts, and the emptied record keeps these items from being shown again next time.
        GlobalServices.GetService<ISpinSessionInventoryService>().ClearSessionInventory();
    }

    protected override void OnExit()
    {
        base.OnExit();
        DestroyElements();
    }

    void DestroyElements()
    {
        foreach (var row in _spawnedElements) Objects.Destroy(row);
        _spawnedElements.Clear();
    }
}

/// <summary>A row of that list.</summary>
public class SpinCollectedItemElement : Component
{
    public Mono_ItemIcon? ItemIcon;
    public Mono_BlastrixItemNameText? ItemName;
    public Label? ItemCount;

    public void Configure(string itemKey, int count)
    {
        // For an unknown key the name and icon are left as they are and the plain count is shown.
        // For a known one ShownCount converts the count, as it does on the reels.
        if (HInventoryExtensions.TryGetItemKeyProviderFromItemKey(itemKey, out var item))
        {
            ItemName?.Configure(item);
            ItemIcon?.Configure(item, "Default");
            count = new ItemKeyProviderCountPack(item, count).ShownCount();
        }
        ItemCount?.Text = $"x{count}";
    }
}
