namespace Norvane;

/// <summary>
/// Items that the player has received and that still have to be shown. Several listeners show them in turn, and each removes what it has
/// shown from the list.
/// </summary>
public class ItemObtainShowRequest(
    ItemKeyProviderCountPackArray items, IActor? requestingActor, Button? button, ItemKeyProvider? itemsProvider, string header)
{
    public const string RewardHeader = "REWARD";

    public ItemObtainShowRequest(ItemKeyProviderCountPackArray items, IActor? requestingActor, Button? button, string header)
        : this(items, requestingActor, button, null, header) { }

    public ItemObtainShowRequest(ItemKeyProviderCountPackArray items, IActor? requestingActor, ItemKeyProvider? itemsProvider,
        string header)
        : this(items, requestingActor, null, itemsProvider, header) { }

    public ItemObtainShowRequest(ItemKeyProviderCountPackArray items, IActor? requestingActor, string header)
        : this(items, requestingActor, null, null, header) { }

    public ItemObtainShowRequest(ItemKeyProviderCountPackArray items, string header) : this(items, null, header) { }

    public ItemObtainShowRequest(IReadOnlyDictionary<ItemKeyProvider, int> counts, string header)
        : this(new ItemKeyProviderCountPackArray(counts), header) { }

    public ItemKeyProviderCountPackArray ItemKeyProviderCountPackArray { get; set; } = items;
    public IActor? RequestingActor { get; set; } = requestingActor;
    /// <summary>The item that contained these, such as a chest.</summary>
    public ItemKeyProvider? ItemsProvider { get; set; } = itemsProvider;
    /// <summary>The button that the player pressed to get the items; flights start there.</summary>
    public Button? Button { get; set; } = button;
    public string RequestHeader { get; set; } = header;

    public static implicit operator ItemObtainShowRequest(ItemKeyProviderCountPackArray items) => new(items, RewardHeader);
}

/// <summary>The order of listeners for this request. Higher values run earlier.</summary>
public static class ObtainedRequestPriorities
{
    public const int Tutorials = 100;
    public const int BoostObtainedPanel = 6;
    public const int UnlockableItemObtainedPanel = 5;
    public const int SubscriptionDailyBonus = 4;
    public const int InGameChestObtainedPanel = 3;
    public const int ItemFlow = 3;
    public const int InGameObtainedPanel = 2;
    public const int MenuChestPanel = 1;
    public const int MenuObtainedPanel = 0;
}
