namespace Blastrix;

/// <summary>Refills and saves the cells of a skin on entry, unless the skin is locked.</summary>
public class State_CellCountControl : ItemKeyOwnerBaseState
{
    public DS_BlastrixSkinFuelHandler FuelHandler => _itemKeyDataset.Value.GetDataSet<DS_BlastrixSkinFuelHandler>();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_itemKeyDataset.Value.GetDataSet<DS_LockedItem>().IsUnlocked) FuelHandler.RefillEnergy(save: true);
        FinishIfNot();
    }
}
