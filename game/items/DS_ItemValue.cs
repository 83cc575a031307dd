namespace Blastrix;

public enum ItemValueType { Common = 0, Uncommon = 1, Rare = 2, Epic = 3, Legendary = 4 }

/// <summary>The rarity of an item, which sets the colour of its displays.</summary>
public class DS_ItemValue : DataSet
{
    public ItemValueType ItemValueType;
    /// <summary>The item's rank among items of the same kind.</summary>
    public int SecondaryValue;

    public int GetQualityIndex() => (int)ItemValueType;
}
