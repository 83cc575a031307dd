namespace Blastrix;

/// <summary>A possible item for the contents of a box.</summary>
public record struct GivenItemInfo
{
    /// <summary>The giver that offers the item.</summary>
    public ItemKeyProvider? ItemGiver;
    public ItemKeyProvider GivenItem;
    public int Count;
    /// <summary>The weight in the random selection.</summary>
    public int Frequency;

    public GivenItemInfo(ItemKeyProvider givenItem, int count, int frequency) =>
        (GivenItem, Count, Frequency) = (givenItem, count, frequency);
}

/// <summary>Decides whether an item is currently available, how many of it, and with which probability.</summary>
public interface IItemBoxGivenItem
{
    void Initialize();
    bool CanGive(float chestValueMultiplier);
    GivenItemInfo GetGivenItem(float chestValueMultiplier);
    int GetBaseFrequency(float chestValueMultiplier);
}

/// <summary>Makes an item a giver, which represents another item in boxes and in the spin machine.</summary>
public class DS_ItemBoxGivenItem : DataSet, IInitializedNorvaneObject<string>, IGivenItem
{
    [Authored] IItemBoxGivenItem _itemBoxGivenItem;

    public virtual bool IsInitialized { get; set; }
    public virtual IInventory GivenInventory => GlobalDataSets.GetDataSet<IInventory>();
    public IItemBoxGivenItem ItemBoxGivenItem => _itemBoxGivenItem;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _itemBoxGivenItem.Initialize();
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IGivenItem>(context);
    }

    public virtual void Initialize(string initializeParameter) => IsInitialized = true;

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        IsInitialized = false;
    }

    public void SetItemBoxGivenItem(IItemBoxGivenItem rule)
    {
        _itemBoxGivenItem = rule;
        if (IsInitialized) rule.Initialize();
    }

    public bool CanGiveItem(float multiplier) => _itemBoxGivenItem.CanGive(multiplier);
    public GivenItemInfo GetGivenItemInfo(float multiplier) => _itemBoxGivenItem.GetGivenItem(multiplier);
    public int GetBaseFrequency(float multiplier) => _itemBoxGivenItem.GetBaseFrequency(multiplier);

    public virtual ItemKeyProviderCountPack GetGivenItem(float itemValueMultiplier)
    {
        var offer = GetGivenItemInfo(itemValueMultiplier);
        return new(offer.GivenItem, offer.Count);
    }
}

public class SOContext_ItemBoxGivenItem : ItemKeyProviderDataSetContext
{
    public DSInstaller<DS_ItemBoxGivenItem> ItemBoxGivenItem = new();
    public DSInstaller<DS_SpinItem> SpinItem = new();

    public override IDataSetInstaller[] GetInstallers() => [ItemBoxGivenItem, SpinItem];
}
