namespace Norvane;

/// <summary>Describes a sale and its proceeds. The list of proceeds is reused, so do not keep it.</summary>
public record struct ItemSoldArgs(
    string Placement, ItemKeyProvider ItemKeyProvider, IActor SellingActor, int SoldItemCount, bool IsSpecialSell,
    ItemKeyProviderCountPackArray? GivenItems = null);
