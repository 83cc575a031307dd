/*
 * Sets a launcher's ammunition, either to a fixed number on entry or by mirroring one item of the
 * player's inventory while the state lasts. The mirror copies the inventory's count to the
 * launcher before it subscribes to either side, so on entry the inventory wins. Each subscription
 * is undone on exit.
 */
namespace Blastrix;

public class LauncherAmmoCountSetState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<LauncherDataset> _launcherDataset = new();
    [Authored] int _ammoCount = 10;

    protected override void OnEnter()
    {
        base.OnEnter();
        _launcherDataset.Required.AmmoCount = _ammoCount;
    }
}

/// <summary>Keeps a launcher's ammunition equal to the player's count of an item, in both directions.</summary>
public class LauncherSyncAmmoCountState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<LauncherDataset> _launcherDataset = new();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _itemKey = new();

    static IInventory Inventory => DefaultPlayerInventory.Data;

    protected override void OnEnter()
    {
        base.OnEnter();
        var (launcher, inventory) = (_launcherDataset.Required, Inventory);
        ReadCount();
        inventory.onItemChanged += OnItemChanged;
        UntilExit(() => inventory.onItemChanged -= OnItemChanged);
        inventory.onRemoveAll += ReadCount;
        UntilExit(() => inventory.onRemoveAll -= ReadCount);
        launcher.onAmmoCountChanged += WriteCount;
        UntilExit(() => launcher.onAmmoCountChanged -= WriteCount);
    }

    void OnItemChanged(string item, int count) => ReadCount();

    void ReadCount() => _launcherDataset.Required.AmmoCount = Inventory.GetItemCount(_itemKey.Value);

    void WriteCount(IActor launcher, int old, int count)
    {
        // The comparison ends the echo: a launch takes 10 to 9, this writes 9 to the inventory,
        // and a change event that comes back finds both counts equal.
        if (Inventory.GetItemCount(_itemKey.Value) != count) Inventory.SetItemCount(_itemKey.Value, count, saveImmediately: false);
    }
}
