namespace Norvane;

/// <summary>What somebody gets out of a thing, and where it goes.</summary>
public interface IGivenItem : IBindableData
{
    /// <summary>The item with its count for this time; a random one is drawn anew.</summary>
    ItemKeyProviderCountPack GetGivenItem(float itemValueMultiplier);
    IInventory GivenInventory { get; }
}

public class DS_GivenItem : DataSet, IGivenItem
{
    public ItemKeyProviderCountPack CountPack = new() { UseCountProvider = true, ItemCountProvider = new RandomRangeCountProvider() };
    [Authored] DSGetter<IInventory> _givenInventory = DSGetter<IInventory>.SingleGlobal();

    public IInventory GivenInventory => _givenInventory.Data ?? _givenInventory.GetDataSet(Context)!;

    public ItemKeyProviderCountPack GetGivenItem(float itemValueMultiplier) => new(CountPack.ItemKey, (CountPack.Count * itemValueMultiplier).RoundToInt());

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IGivenItem>(context);
    }
}

/// <summary>The data of an item that things give: a chest, a find.</summary>
public class SOContext_GivenItem : SODataSetContext
{
    [Authored] DSInstaller<DS_GivenItem> _givenItem = new();

    protected override IEnumerable<IDataSetInstaller> GetInstallers() => [_givenItem];
}
