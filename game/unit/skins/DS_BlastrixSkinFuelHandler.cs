namespace Blastrix;

/// <summary>The cells that a unit of this skin runs on: its own kind, and one that fits all.</summary>
public class DS_BlastrixSkinFuelHandler : DataSet
{
    [Authored] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    public ItemKeyProvider FuelCellKey = null!;
    public ItemKeyProvider JokerCell = null!;

    public int ShellFuelCellCount => _inventory.GetDataSet(Context)!.GetItemCount(FuelCellKey);
    public int JokerFuelCellCount => _inventory.GetDataSet(Context)!.GetItemCount(JokerCell);
}
