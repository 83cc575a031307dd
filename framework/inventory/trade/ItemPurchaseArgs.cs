namespace Norvane;

/// <summary>Describes a purchase, after the inventory has changed.</summary>
public struct ItemPurchaseArgs(string? placement, ItemKeyProvider itemKeyProvider, IActor? actor, int itemGivenCount, bool isSpecialBuy,
    ItemKeyProviderCountPackArray? requiredItems, Button? button)
{
    public string? Placement = placement;
    public ItemKeyProvider ItemKeyProvider = itemKeyProvider;
    /// <summary>The display that made the purchase.</summary>
    public IActor? Actor = actor;
    public Button? Button = button;
    /// <summary>True if it was paid by watching a rewarded video.</summary>
    public bool IsSpecialBuy = isSpecialBuy;
    public int ItemGivenCount = itemGivenCount;
    /// <summary>The price that was paid, if any.</summary>
    public ItemKeyProviderCountPackArray? RequiredItems = requiredItems;

    public ItemPurchaseArgs(string? placement, ItemKeyProvider itemKeyProvider, IActor? actor, int itemGivenCount, Button? button,
        bool isSpecialBuy)
        : this(placement, itemKeyProvider, actor, itemGivenCount, isSpecialBuy, null, button) { }
}
