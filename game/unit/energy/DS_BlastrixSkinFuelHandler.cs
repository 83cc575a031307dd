namespace Blastrix;

/// <summary>
/// The energy cells for a unit with this skin: its own kind, which refills over time, and the joker cell, which fits all skins.
/// </summary>
public class DS_BlastrixSkinFuelHandler : DataSet
{
    /// <summary>A cell with no more than this counts as empty.</summary>
    const float Dregs = 1;

    [Authored] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    public ItemKeyProvider FuelCellKey;
    public ItemKeyProvider JokerCell;

    public DS_CellItem FuelCellItem => FuelCellKey.GetDataSet<DS_CellItem>();
    public DS_CellItemPersistent FuelCellPersistent => FuelCellKey.GetDataSet<DS_CellItemPersistent>();
    public DS_CellItem JokerCellItem => JokerCell.GetDataSet<DS_CellItem>();
    public DS_CellItemPersistent JokerCellPersistent => JokerCell.GetDataSet<DS_CellItemPersistent>();
    public int ShellFuelCellCount => Inventory.GetItemCount(FuelCellKey);
    public int JokerFuelCellCount => Inventory.GetItemCount(JokerCell);

    /// <summary>The energy in all cells of both kinds.</summary>
    public float TotalEnergy =>
        EnergyOf(ShellFuelCellCount, FuelCellItem, FuelCellPersistent) + EnergyOf(JokerFuelCellCount, JokerCellItem, JokerCellPersistent);
    public bool IsLowCharge => TotalEnergy <= FuelCellItem.TotalEnergy / 10;
    /// <summary>The charge of the skin's own current cell, from 0 to 1.</summary>
    public float Percentage => FuelCellPersistent.RemainingEnergy / FuelCellItem.TotalEnergy;

    IInventory Inventory => _inventory.GetDataSet(Context)!;

    /// <summary>Adds the energy for the time since the last refill. New cells are always saved, together with that time.</summary>
    public void RefillEnergy(bool save)
    {
        var (cell, charge) = (FuelCellItem, FuelCellPersistent);
        var room = cell.MaxContainedCount - ShellFuelCellCount;
        if (room <= 0) charge.RefillEnergyClamped(cell);
        else if (charge.RefillEnergyAndGetAddedCellCount(cell) is > 0 and var added)
        {
            if (added > room) charge.RemainingEnergy = cell.TotalEnergy;
            Inventory.AddItem(FuelCellKey, Math.Min(added, room), saveImmediately: true);
            save = true;
        }
        if (save) charge.SaveData(null);
    }

    /// <summary>Removes the current cell of each kind if it is empty, and starts the next one.</summary>
    public void RemoveEmptyCells()
    {
        RemoveIfEmpty(JokerCell, JokerCellItem, JokerCellPersistent);
        RemoveIfEmpty(FuelCellKey, FuelCellItem, FuelCellPersistent);
    }

    static float EnergyOf(int count, DS_CellItem cell, DS_CellItemPersistent charge) =>
        count > 0 ? charge.RemainingEnergy + cell.TotalEnergy * (count - 1) : 0;

    void RemoveIfEmpty(ItemKeyProvider kind, DS_CellItem cell, DS_CellItemPersistent charge)
    {
        if (charge.RemainingEnergy > Dregs || Inventory.GetItemCount(kind) <= 0) return;
        charge.RemainingEnergy = cell.TotalEnergy;
        Inventory.RemoveItem(kind, 1, saveImmediately: false);
    }
}
