namespace Blastrix;

/// <summary>A set of givers, which provides the items that are currently available.</summary>
public class GivenItemInfoProviderFromItemBoxGivenItems
{
    public List<ItemKeyProvider> IncludedKeys = [];
    public List<ItemRepresentationList> IncludedRepresentationLists = [];
    HashSet<ItemKeyProvider>? _includedItemsHashSet;

    /// <summary>This set only grows; set it to null to collect the givers again.</summary>
    [AllowNull]
    public HashSet<ItemKeyProvider> IncludedItemsHashSet
    {
        get
        {
            var givers = _includedItemsHashSet ??= [];
            givers.UnionWith(IncludedKeys);
            foreach (var list in IncludedRepresentationLists) givers.UnionWith(list.KeyDictionary.Values);
            return givers;
        }
        set => _includedItemsHashSet = value;
    }

    public bool ShouldDiscard(ItemKeyProvider givenItemKey, float countMultiplier) =>
        !givenItemKey.GetDataSet<DS_ItemBoxGivenItem>().CanGiveItem(countMultiplier);

    public List<GivenItemInfo> GetGivenItemInfos(float countMultiplier)
    {
        var infos = new List<GivenItemInfo>();
        foreach (var giver in IncludedItemsHashSet)
            if (!ShouldDiscard(giver, countMultiplier))
                infos.Add(giver.GetDataSet<DS_ItemBoxGivenItem>().GetGivenItemInfo(countMultiplier) with { ItemGiver = giver });
        return infos;
    }
}
