/*
 * Gives items and plays their interface effects from a script. Reward parses its text through
 * ParsePack, adds each pack to the default inventory and then queues them all for the obtained
 * item panel. The show commands only request an animation or raise an event.
 */
namespace Blastrix;

/// <summary>Play script commands that give rewards and show them.</summary>
static class RewardPlayCommands
{
    static IBlastrixOverlayUIItemAnimation Overlays => GlobalServices.GetService<IBlastrixOverlayUIItemAnimation>();

    /// <summary>Takes the items as <c>Coin:250,Gold:3</c>.</summary>
    [PlayCommand("reward")]
    static void Reward(string items)
    {
        var packs = new ItemKeyProviderCountPackArray(items.Split(',').Select(ParsePack));
        foreach (var pack in packs) pack.ItemKey.AddToDefaultInventory(pack.Count);
        // Single needs exactly one trigger and throws if there are none or several.
        Objects.FindAll<State_BlastrixObtainedItemPanelTrigger>().Single().ShowEvent.Enqueue(packs);
    }

    [PlayCommand("show-spent")]
    static void ShowSpent(ItemKeyProvider item) => Overlays.PlayItemConsumeAnimation(item, null);

    [PlayCommand("show-needed")]
    static void ShowNeeded(ItemKeyProvider item) => Overlays.PlayItemRequiredAnimation(item, null);

    [PlayCommand("show-gained")]
    static void ShowGained(ItemKeyProvider item, int count = 1) => Overlays.PlayItemGainedAnimation(item, count, null);

    [PlayCommand("show-counter")]
    static void ShowCounter(ItemKeyProvider currency) => EventRegistry<ItemKeyProvider>.Raise("ShowCurrency", currency);

    /// <summary>
    /// "Coin:250" needs two parts and a known item. "Coin" and "Coin:1:2" reach the exception
    /// below, while a count that is no number fails in int.Parse.
    /// </summary>
    static ItemKeyProviderCountPack ParsePack(string text) =>
        text.Split(':') is [var name, var count] && Assets.Find<ItemKeyProvider>(name) is { } item
            ? new(item, int.Parse(count))
            : throw new FormatException($"{text} is not an item with a count, such as Coin:250.");
}
