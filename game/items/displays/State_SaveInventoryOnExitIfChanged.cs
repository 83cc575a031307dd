/*
 * Listens to the inventory between entry and exit and remembers only that something changed, so
 * that many changes cost a single save.
 */
namespace Blastrix;

/// <summary>Saves the player's inventory on exit if any count changed while the state ran.</summary>
[Toolkit]
public class State_SaveInventoryOnExitIfChanged : MonoStateComponent
{
    IInventory _inventory = null!;
    bool _shouldSaveOnExit;

    protected override void OnGetData() => _inventory = GlobalDataSets.GetDataSet<IInventory>();

    protected override void OnEnter()
    {
        // The state can be entered again; without this reset, a visit without changes would save
        // because of an earlier one.
        _shouldSaveOnExit = false;
        _inventory.onItemChanged += OnItemChanged;
        UntilExit(() => _inventory.onItemChanged -= OnItemChanged);
    }

    protected override void OnExit()
    {
        if (_shouldSaveOnExit) _inventory.SaveData(null);
    }

    void OnItemChanged(string key, int count)
    {
        _shouldSaveOnExit = true;
        Log.Info("Inventory changed, will save on exit., changedKey: " + key, this);
    }
}
