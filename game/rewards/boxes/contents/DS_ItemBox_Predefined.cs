namespace Blastrix;

/// <summary>A box that always has the same contents.</summary>
public class DS_ItemBox_Predefined : DS_ItemBox
{
    [Authored] ItemKeyProviderCountPackArray _predefinedGivenItems = new();

    public override bool CanGiveAnyItem() => _predefinedGivenItems.Count > 0;

    /// <summary>The list is new, but it contains the authored packs, so don't change them.</summary>
    public override List<ItemKeyProviderCountPack> GetGivenItemPack() => [.. _predefinedGivenItems];
}

public class SOContext_ItemBox_Predefined : SOContext_ItemBox<DS_ItemBox_Predefined>;
