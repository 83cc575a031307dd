/*
 * Copies the upgrade level of the Power item to the radius item in the global inventory, once on
 * injection and then on each change of the Power item. The copy goes one way: a change to the
 * radius item alone triggers nothing here.
 */
namespace Blastrix;

/// <summary>Keeps the level of the blast radius equal to the Power level, so that each Power upgrade also enlarges the blasts.</summary>
public class SAB_SyncPowerAndRadiusMultiplierLevels : AmbrelApplicationBehaviour
{
    IInventory _inventory = null!;
    ItemKeyProvider? _powerKey, _radiusKey;

    public override void OnApplicationInjected(bool wasInjected)
    {
        base.OnApplicationInjected(wasInjected);
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        _powerKey = DS_BlastrixAttributes.GlobalSingle.GetAttribute(BlastrixAttributeType.Power)!;
        _radiusKey = DS_BlastrixAttributes.GlobalSingle.GetAttribute(BlastrixAttributeType.RadiusMultiplier);
        // The registration reports only later changes, so levels that differ already are made
        // equal here.
        CopyLevel();
        _inventory.RegisterItemChange(_powerKey.Key, OnPowerChanged);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        // Without an injection there is no key, and nothing was registered.
        if (_powerKey is not null) _inventory.UnregisterItemChange(_powerKey.Key, OnPowerChanged);
    }

    void OnPowerChanged(string key, int old, int now) => CopyLevel();

    void CopyLevel()
    {
        var level = _powerKey!.GetDataSet<UpgradeAbleItemDataset>().GetUpgradeLevel(_inventory);
        // Sets the level instead of adding to it, so repeated calls do no harm: Power 7 gives
        // radius 7, whatever it was before.
        _radiusKey!.GetDataSet<UpgradeAbleItemDataset>().SetUpgradeLevel(_inventory, level, saveInventory: true);
    }
}
