/*
 * Adapts item displays to the default bomb: one state adds the bombs that the item's count
 * converts into, the other replaces the icon with that of the current bomb.
 */
namespace Blastrix;

/// <summary>Shows the player's count of the display's item, plus the default bombs that it can pay for.</summary>
[Toolkit]
public class State_SetDefaultBombCurrencyCountText : ItemDisplaySetCountTextState
{
    protected override int ToShownCount(int count)
    {
        var selected = GlobalDataSets.GetDataSet<DS_PlayerDefaultBombGlobalPersistent>().SelectedDefaultBomb;
        // The rate belongs to the selected bomb, so the same count can show differently after
        // another selection. If 20 pieces convert into 4 bombs, the display shows 24.
        return InventoryRepresentationKeeper.GlobalSingle[selected].GetDataSet<DS_DefaultBombProvider>()
            .GetDefaultBombCurrencyConversion(count) + count;
    }
}

/// <summary>Shows the unit's current default bomb on any item display.</summary>
[Toolkit]
public class State_SetDefaultBombCurrencyIcon : State_ItemDisplayIconRequesterBase
{
    [Authored, Resolved] DSGetter<DS_ImagesArray> _imageIconDataset = new();
    [Authored] DSGetter<DS_ItemIconGetter> _iconGetter = new();
    [Authored, Resolved] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();

    protected override IInventory Inventory => _inventory.Required;

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        // The key only decides whether anything is shown, not which icon. Without a key or a bomb,
        // the images are disabled and no icon is requested.
        var (images, bomb) =
            (_imageIconDataset.Required.Images, itemKey is null ? null : BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb);
        foreach (var image in images) image.enabled = bomb is not null;
        if (bomb is not null) RequestItemIcon(bomb, _iconGetter.GetDataSet(InventoryRepresentationKeeper.GlobalSingle[bomb.Key]), images);
    }
}
