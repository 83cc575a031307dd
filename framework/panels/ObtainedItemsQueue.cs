namespace Norvane;

/// <summary>Queues requests to show items, because the event refuses a second start while it is running.</summary>
public static class ObtainedItemsQueue
{
    static readonly Queue<(AsyncEventField<ItemObtainShowRequest> Event, ItemObtainShowRequest Request, Action? OnShown)> _waiting = new();

    static ObtainedItemsQueue() => Statics.OnReset(_waiting.Clear);

    /// <summary>Saves the player's inventory, which must already contain the items, and shows the request after all earlier ones.</summary>
    /// <param name="onShown">Called when all listeners are done.</param>
    public static void Enqueue(this AsyncEventField<ItemObtainShowRequest> showEvent, ItemObtainShowRequest request, Action? onShown = null)
    {
        if (GlobalDataSets.TryGetDataSet<InventoryData>(out var inventory)) inventory.SaveData(null);
        // Listeners remove items from the list, which may belong to an asset, so pass a copy.
        request.ItemKeyProviderCountPackArray = [.. request.ItemKeyProviderCountPackArray];
        _waiting.Enqueue((showEvent, request, onShown));
        ShowNext();
    }

    static void ShowNext()
    {
        while (_waiting.TryPeek(out var next))
        {
            if (next.Event.GetOperation(null) is { IsOperating: true } running)
            {
                running.OnOperationEnded -= OnEnded;
                running.OnOperationEnded += OnEnded;
                return;
            }
            _waiting.Dequeue();
            var onShown = next.OnShown;
            next.Event.TryStartSequencedEvent(null, (_, _) => onShown.InvokeSafe(), next.Request);
        }
    }

    static void OnEnded(IEventContext? context, ItemObtainShowRequest request, bool wasStoppedEarly) => ShowNext();
}
