namespace Norvane;

/// <summary>
/// The base class of states that show item icons on a display. An icon stays loaded until the item changes or the state exits.
/// </summary>
public abstract class State_ItemDisplayIconRequesterBase : ItemKeyOwnerBaseState
{
    readonly List<IconRequester_Images> _requestedIconGetters = [];

    protected virtual IInventory Inventory => DefaultPlayerInventory.Data;
    protected virtual string? RequestID => null;

    protected override void OnExit()
    {
        base.OnExit();
        ReleaseIcons();
    }

    protected override void OnItemKeyChanged(IDataSetContext? context, ItemKeyProvider? oldValue, ItemKeyProvider? newKey)
    {
        ReleaseIcons();
        base.OnItemKeyChanged(context, oldValue, newKey);
    }

    /// <summary>Call this before requesting new icons, or an old one that is still loading may replace them.</summary>
    protected void ReleaseIcons()
    {
        foreach (var request in _requestedIconGetters) request.Release();
        _requestedIconGetters.Clear();
    }

    /// <param name="count">Some items have different icons for larger amounts.</param>
    protected void RequestItemIcon(int count, DS_ItemIconGetter? iconGetter, IEnumerable<Image>? images)
    {
        if (iconGetter is not null && images is not null) Hold(new(RequestID ?? "", count, images), iconGetter);
    }

    /// <param name="countProvidingKey">The icon depends on this item's count in <see cref="Inventory"/>.</param>
    protected void RequestItemIcon(ItemKeyProvider countProvidingKey, DS_ItemIconGetter? iconGetter, IEnumerable<Image>? images)
    {
        if (iconGetter is not null && images is not null) Hold(new(RequestID ?? "", countProvidingKey, images, Inventory), iconGetter);
    }

    protected void RequestItemIcon(int count, DS_ItemIconGetter? iconGetter, Image? image) =>
        RequestItemIcon(count, iconGetter, image is null ? null : new[] { image });

    protected void RequestItemIcon(ItemKeyProvider countProvidingKey, DS_ItemIconGetter? iconGetter, Image? image) =>
        RequestItemIcon(countProvidingKey, iconGetter, image is null ? null : new[] { image });

    void Hold(IconRequester_Images request, DS_ItemIconGetter iconGetter)
    {
        request.Request(iconGetter);
        _requestedIconGetters.Add(request);
    }
}

/// <summary>An icon state that takes its icons either from an item's icon getter or from its sprite variable.</summary>
public abstract class ItemIconDisplayState(string iconRequestID = "Default") : State_ItemDisplayIconRequesterBase
{
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _inventoryKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored, Resolved] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] DSVarGetter<Sprite> _itemIcon = new();
    [Authored] bool _useIconGetter = true;
    [Authored] DSGetter<DS_ItemIconGetter> _iconGetter = new();
    [Authored] string _iconRequestID = iconRequestID;

    protected override IInventory Inventory => _inventory.Required;
    protected override string? RequestID => _iconRequestID;

    protected IDataSetContext ContextOf(ItemKeyProvider item) => _inventoryKeeper.Required[item.Key];

    /// <param name="count">The amount that determines the icon; null for the item's count in the inventory.</param>
    protected void ShowIcon(ItemKeyProvider item, int? count, Image[] images)
    {
        var context = ContextOf(item);
        if (!_useIconGetter)
        {
            foreach (var image in images) image.Sprite = _itemIcon.Get(context)!.Value;
            return;
        }
        _iconGetter.TryGetDataSet(context, out var iconGetter);
        if (count is { } amount) RequestItemIcon(amount, iconGetter, images);
        else RequestItemIcon(item, iconGetter, images);
    }

    /// <summary>Gives each line the icon of its entry, and hides the icons of lines without one.</summary>
    protected void ShowLines(RequiredItemDisplayArray[] lines, (ItemKeyProvider Item, int Count)[] entries, bool hideZeroCosts = false)
    {
        for (var i = 0; i < lines.Length; i++)
        {
            var isShown = i < entries.Length && (!hideZeroCosts || RequiredItemDisplayArray.IsShownCost(entries[i].Count, entries.Length));
            if (isShown) ShowIcon(entries[i].Item, entries[i].Count, lines[i].Images);
            lines[i].ShowImages(isShown);
        }
    }
}

/// <summary>Shows the icon of the display's item.</summary>
public class ItemDisplaySetIconState : ItemIconDisplayState
{
    [Authored, Resolved] DSGetter<DS_ImagesArray> _imageIconDataset = new();

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        var images = _imageIconDataset.Required.Images;
        foreach (var image in images) image.enabled = itemKey is not null;
        if (itemKey is not null) ShowIcon(itemKey, null, images);
    }
}

/// <summary>Shows the icons of what the display's item costs.</summary>
[Toolkit]
public class ItemDisplaySetCostIconsState : ItemIconDisplayState
{
    [Authored, Resolved] DSGetter<DS_ItemDisplayBuyAble> _buyAbleDisplayDataSet = new();
    [Authored] DSGetter<BuyAbleItemDataset> _buyAbleItemData = new();
    [Authored] int _consideredCostPackIndex;

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        if (itemKey is null) return;
        var price = _buyAbleItemData.GetDataSet(ContextOf(itemKey))!.GetBuyCostPack(_consideredCostPackIndex);
        ShowLines(_buyAbleDisplayDataSet.Required.DisplayFields, [.. price.Counts], hideZeroCosts: true);
    }
}

/// <summary>Shows the icons of the items that the player gets for selling the display's item.</summary>
[Toolkit]
public class ItemDisplaySetSellIconsState : ItemIconDisplayState
{
    [Authored, Resolved] DSGetter<DS_ItemDisplaySellAble> _sellableDisplayDataset = new();
    [Authored] DSGetter<SellAbleItemDataset> _sellableDataset = new();

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        if (itemKey is null) return;
        var payout = _sellableDataset.GetDataSet(ContextOf(itemKey))!.GivenItems;
        ShowLines(_sellableDisplayDataset.Required.DisplayFields, [.. payout.Select(pack => (pack.ItemKey, pack.Count))]);
    }
}

/// <summary>Shows the icons of what the next upgrade of the display's item costs.</summary>
public class ItemDisplayUpgradeSetCostImagesState() : ItemIconDisplayState("Upgrade")
{
    [Authored, Resolved] DSGetter<DS_ItemDisplayUpgradeAble> _upgradeAbleDisplay = new();
    [Authored] DSGetter<UpgradeAbleItemDataset> _upgradeAbleData = new();
    [Authored] int _consideredIndex;
    /// <summary>Hides the icons whose cost texts are hidden. Lines that have a container do not need this.</summary>
    [Authored] bool _hideZeroCosts;

    protected override void OnEnter()
    {
        base.OnEnter();
        var (inventory, display) = (Inventory, _upgradeAbleDisplay.Required);
        inventory.onItemChanged += OnItemChanged;
        display.onUpgradeCountChanged += OnUpgradeCountChanged;
        UntilExit(() => inventory.onItemChanged -= OnItemChanged);
        UntilExit(() => display.onUpgradeCountChanged -= OnUpgradeCountChanged);
    }

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        if (itemKey is null) return;
        var upgrades = _upgradeAbleData.GetDataSet(ContextOf(itemKey))!;
        var level = upgrades.GetUpgradeLevel(Inventory);
        var costs = upgrades.GetUpgradeCostPacksOfGivenAlternative(_consideredIndex);
        var display = _upgradeAbleDisplay.Required;
        var steps = _hideZeroCosts ? display.UpgradeCount : 1;
        ShowLines(display.UpgradeCostTexts, [.. costs.Select(pack => (pack.RequiredItemKey, pack.UpgradeCost(level, steps)))],
            _hideZeroCosts);
    }

    void OnItemChanged(string key, int count)
    {
        if (IsRunning && key == _upgradeAbleData.Data?.UpgradeKey) Refresh();
    }

    void OnUpgradeCountChanged(int oldCount, int newCount) => Refresh();

    void Refresh()
    {
        ReleaseIcons();
        Evaluate(_itemKeyDataset.Value);
    }
}
