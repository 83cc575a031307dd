/*
 * Gathers the data sets that make up a bomb item and hands their installers over through
 * GetInstallers. The properties give direct access to some of them and expect the data set to
 * exist.
 */
namespace Blastrix;

/// <summary>The item of a bomb, which can be displayed, bought, upgraded and thrown.</summary>
public class SOContext_BombItem : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<StringVar> _itemName = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _obtainedItem = new();
    [Authored] DSInstaller<DS_BlastrixCollectedItemCommon> _collected = new();
    [Authored] DSInstaller<DS_LockedItem> _locked = new();
    public DSInstaller<BuyAbleItemDataset> BuyableItem = new();
    public DSInstaller<UpgradeAbleItemDataset> UpgradeableItem = new();
    [Authored] DSInstaller<DS_BlastrixUsableItem> _usableItem = new();
    [Authored] DSInstaller<DS_BombItem> _bombInfo = new();
    [Authored] DSInstaller<DS_BombAttributesItem> _bombAttributes = new();

    public string? ItemName => _itemName.DataSet!.Value;
    public DS_BrixObtainedItem ObtainedItem => _obtainedItem.DataSet!;
    public DS_BombItem BombItem => _bombInfo.DataSet!;
    public DS_BombAttributesItem BombAttributesItem => _bombAttributes.DataSet!;

    public override IDataSetInstaller[] GetInstallers()
    {
        // The ID follows the asset's name, so renaming the asset changes the ID that its data is
        // persisted under.
        PersistenceID = name;
        IDataSetInstaller[] installers =
            [_itemName, IconGetter, _usableItem, _bombInfo, _obtainedItem, _collected, _locked, BuyableItem, _bombAttributes];
        // Upgrade data is added only if an upgrade key is set. For a bomb without it, BombLevel
        // finds no upgrades and uses level 0.
        return UpgradeableItem.DataSet is { UpgradeKeyProvider: not null } ? [.. installers, UpgradeableItem] : installers;
    }
}
