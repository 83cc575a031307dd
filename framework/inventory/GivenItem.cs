namespace Norvane;

/// <summary>The item that an object gives to the player, and the inventory it is added to.</summary>
public interface IGivenItem : IBindableData
{
    /// <summary>Returns the item with its count. A random item is picked again on each call.</summary>
    ItemKeyProviderCountPack GetGivenItem(float itemValueMultiplier);
    IInventory GivenInventory { get; }
}

public class DS_GivenItem : DataSet, IGivenItem
{
    public ItemKeyProviderCountPack CountPack = new() { UseCountProvider = true, ItemCountProvider = new RandomRangeCountProvider() };
    [Authored] DSGetter<IInventory> _givenInventory = DSGetter<IInventory>.SingleGlobal();

    public IInventory GivenInventory => _givenInventory.Data ?? _givenInventory.GetDataSet(Context)!;

    public ItemKeyProviderCountPack GetGivenItem(float itemValueMultiplier) =>
        new(CountPack.ItemKey, (CountPack.Count * itemValueMultiplier).RoundToInt());

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IGivenItem>(context);
    }
}

/// <summary>The data of objects that give an item, such as a chest or a find.</summary>
[Toolkit]
public class SOContext_GivenItem : SODataSetContext
{
    [Authored] DSInstaller<DS_GivenItem> _givenItem = new();

    protected override IEnumerable<IDataSetInstaller> GetInstallers() => [_givenItem];
}
