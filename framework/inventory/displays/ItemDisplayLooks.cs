namespace Norvane;

/// <summary>The images on a display that show its item.</summary>
public class DS_ImagesArray : DataSet
{
    public Image[] Images = [];
}

public class MNF_ImageArray : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ImagesArray> _itemImageDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _itemImageDataset.InstallField(actor);
}

/// <summary>Images on a display that show a part of a texture, selected by <see cref="Image.Window"/>.</summary>
[Toolkit]
public class DS_RawImageArray : DataSet
{
    public Image[] RawImages = [];
}

/// <summary>The elements that all item displays have.</summary>
public class ItemDisplayBaseElementsDataset : DataSet
{
    public Label? CountText;
    public RectTransform? DisplayContainer;
}

public class ItemDisplayBaseElementsManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<ItemDisplayBaseElementsDataset> _bombDisplayBaseDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _bombDisplayBaseDataset.InstallField(actor);
}

/// <summary>Shows the count of the display's item.</summary>
public class ItemDisplaySetCountTextState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored, Resolved] DSGetter<ItemDisplayBaseElementsDataset> _baseDataSet = new();
    [Authored] string? _prefix;
    [Authored] string? _suffix;
    /// <summary>If true, shows 1.25K instead of 1250.</summary>
    [Authored] bool _format;
    [Authored] int _formatDigit = 2;
    string? _followed;

    protected override void OnExit()
    {
        base.OnExit();
        Follow(null);
    }

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        Follow(itemKey?.Key);
        if (itemKey is not null) Show(_inventory.Required.GetItemCount(itemKey));
    }

    void Follow(string? itemKey)
    {
        if (_followed is not null) _inventory.Required.UnregisterItemChange(_followed, OnCountChanged);
        _followed = itemKey;
        if (_followed is not null) _inventory.Required.RegisterItemChange(_followed, OnCountChanged);
    }

    void OnCountChanged(string itemKey, int oldCount, int newCount) => Show(newCount);

    /// <summary>Returns the number to show for a count.</summary>
    protected virtual int ToShownCount(int count) => count;

    void Show(int count) =>
        _baseDataSet.Required.CountText?.Text = _prefix + ToShownCount(count).FormatNumber(_format, _formatDigit) + _suffix;
}
