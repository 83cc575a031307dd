namespace Blastrix;

/// <summary>Calculates the values of the player's attributes from their items, without a unit.</summary>
public static class NumericAttributeGetter
{
    public static float GetAttributeValue(ItemKeyProvider upgradeKey) =>
        upgradeKey.GetDataSet<DS_NumericAttributeItem>().GetAttributeValue(GetAttributeLevel(upgradeKey));
    public static int GetAttributeLevel(ItemKeyProvider upgradeKey) =>
        GetUpgradeDataset(upgradeKey).GetUpgradeLevel(DefaultPlayerInventory.Data);
    public static UpgradeAbleItemDataset GetUpgradeDataset(ItemKeyProvider upgradeKey) => upgradeKey.GetDataSet<UpgradeAbleItemDataset>();
}
