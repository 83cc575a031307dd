namespace Blastrix;

public enum ItemValueType { Common = 0, Uncommon = 1, Rare = 2, Epic = 3, Legendary = 4 }

/// <summary>How precious an item is, which colours everything that shows it.</summary>
public class DS_ItemValue : DataSet
{
    public ItemValueType ItemValueType;
    /// <summary>The item's rank among those of its kind.</summary>
    public int SecondaryValue;

    public int GetQualityIndex() => (int)ItemValueType;
}
