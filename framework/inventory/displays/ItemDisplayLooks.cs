namespace Norvane;

/// <summary>The pictures on a display that show its item.</summary>
public class DS_ImagesArray : DataSet
{
    public Image[] Images = [];
}

public class MNF_ImageArray : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ImagesArray> _itemImageDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _itemImageDataset.InstallField(actor);
}

/// <summary>What every display of an item has.</summary>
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

/// <summary>The base of states that put items' pictures on a display. The pictures are held until the state exits.</summary>
public abstract class State_ItemDisplayIconRequesterBase : ItemKeyOwnerBaseState
{
    readonly List<IconRequester_Images> _requestedIconGetters = [];

    protected virtual IInventory Inventory => DefaultPlayerInventory.Data;
    protected virtual string? RequestID => null;

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var request in _requestedIconGetters) request.Release();
        _requestedIconGetters.Clear();
    }

    /// <summary>Some items look different in numbers: the count is that of the given item.</summary>
    protected void RequestItemIcon(ItemKeyProvider countProvidingKey, DS_ItemIconGetter? iconGetter, IEnumerable<Image>? images)
    {
        if (iconGetter is null || images is null) return;
        var request = new IconRequester_Images(RequestID ?? "", countProvidingKey, images, Inventory);
        request.Request(iconGetter);
        _requestedIconGetters.Add(request);
    }
}

/// <summary>Shows the display's item as a picture.</summary>
public class ItemDisplaySetIconState : State_ItemDisplayIconRequesterBase
{
    [Authored, Resolved] DSGetter<DS_ImagesArray> _imageIconDataset = new();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _inventoryKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] DSVarGetter<Sprite> _itemIcon = new();
    [Authored] bool _useIconGetter = true;
    [Authored] DSGetter<DS_ItemIconGetter> _iconGetter = new();
    [Authored] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] string _iconRequestID = "Default";

    protected override IInventory Inventory => _inventory.Required;
    protected override string? RequestID => _iconRequestID;

    protected override void OnGetData()
    {
        base.OnGetData();
        if (_useIconGetter) _inventory.GetDataSet(Actor);
    }

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        var images = _imageIconDataset.Required.Images;
        foreach (var image in images) image.enabled = itemKey is not null;
        if (itemKey is null) return;
        var item = _inventoryKeeper.Required[itemKey.Key];
        if (_useIconGetter) RequestItemIcon(itemKey, _iconGetter.GetDataSet(item), images);
        else foreach (var image in images) image.Sprite = _itemIcon.Get(item)!.Value;
    }
}

/// <summary>Shows how many of the display's item there are.</summary>
public class ItemDisplaySetCountTextState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored, Resolved] DSGetter<ItemDisplayBaseElementsDataset> _baseDataSet = new();
    [Authored] string? _prefix;
    [Authored] string? _suffix;
    /// <summary>1.25K in place of 1250.</summary>
    [Authored] bool _format;
    [Authored] int _formatDigit = 2;
    string? followed;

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
        if (followed is not null) _inventory.Required.UnregisterItemChange(followed, OnCountChanged);
        followed = itemKey;
        if (followed is not null) _inventory.Required.RegisterItemChange(followed, OnCountChanged);
    }

    void OnCountChanged(string itemKey, int oldCount, int newCount) => Show(newCount);

    void Show(int count) => _baseDataSet.Required.CountText!.Text = _prefix + count.FormatNumber(_format, _formatDigit) + _suffix;
}
