namespace Blastrix;

/// <summary>Shows the player's count of the display's item, plus the default bombs that this count pays for.</summary>
public class State_SetDefaultBombCurrencyCountText : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored, Resolved] DSGetter<ItemDisplayBaseElementsDataset> _baseDataSet = new();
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

    void Show(int count)
    {
        if (_baseDataSet.Required.CountText is not { } label) return;
        var selected = GlobalDataSets.GetDataSet<DS_PlayerDefaultBombGlobalPersistent>().SelectedDefaultBomb;
        var provider = InventoryRepresentationKeeper.GlobalSingle[selected].GetDataSet<DS_DefaultBombProvider>();
        label.Text = (provider.GetDefaultBombCurrencyConversion(count) + count).FormatNumber(_format, _formatDigit);
    }
}

/// <summary>Shows the unit's current default bomb on any display that has an item.</summary>
public class State_SetDefaultBombCurrencyIcon : State_ItemDisplayIconRequesterBase
{
    [Authored, Resolved] DSGetter<DS_ImagesArray> _imageIconDataset = new();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _inventoryKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] DSGetter<DS_ItemIconGetter> _iconGetter = new();
    [Authored, Resolved] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();

    protected override IInventory Inventory => _inventory.Required;

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        var (images, bomb) = (_imageIconDataset.Required.Images, itemKey is null ? null : BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb);
        foreach (var image in images) image.enabled = bomb is not null;
        if (bomb is not null) RequestItemIcon(bomb, _iconGetter.GetDataSet(_inventoryKeeper.Required[bomb.Key]), images);
    }
}
