/*
 * Bundles the data sets that describe one skin item, from its name and icon to its fuel and lock.
 */
namespace Blastrix;

/// <summary>A skin as an item.</summary>
public class SOContext_BlastrixSkinItem : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<StringVar> _itemName = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _obtainedItem = new();
    [Authored] DSInstaller<DS_BlastrixSkinItem> _shellInfo = new();
    [Authored] DSInstaller<DS_BlastrixSkinFuelHandler> _fuelHandler = new();
    [Authored] DSInstaller<DS_ItemValue> _itemValue = new();
    [Authored] DSInstaller<DS_LockedItem> _locked = new();

    /// <summary>
    /// A further installer field has to be listed here too, as this array is what callers get.
    /// </summary>
    public override IDataSetInstaller[] GetInstallers() =>
        [_itemName, IconGetter, _shellInfo, _fuelHandler, _itemValue, _obtainedItem, _locked];
}
