namespace Norvane;

/// <summary>Tells what has been sold, where, and what it brought. The list of what it brought is only lent.</summary>
public record struct ItemSoldArgs(
    string Placement, ItemKeyProvider ItemKeyProvider, IActor SellingActor, int SoldItemCount, bool IsSpecialSell, ItemKeyProviderCountPackArray? GivenItems = null);
