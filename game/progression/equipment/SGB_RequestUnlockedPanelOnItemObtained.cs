namespace Blastrix;

/// <summary>Removes unlockable items from a reward and shows their own panels in sequence, before the rest is shown.</summary>
public class SGB_RequestUnlockedPanelOnItemObtained : AmbrelGameModeBehaviour
{
    [Authored] AsyncEventField<ItemObtainShowRequest> _itemObtainShowRequestEvent = new();
    [Authored] AsyncEventField<ItemKeyProvider> _unlockPanelShowRequest = new();
    [Authored] ItemRepresentationList[] _acceptedItemRepresentationLists = [];
    [Authored] ItemKeyProvider[] _acceptedKeys = [];
    HashSet<ItemKeyProvider> _acceptAllItems = [];

    public override void OnGameModeStart(bool wasRunning)
    {
        base.OnGameModeStart(wasRunning);
        _acceptAllItems = [.. _acceptedItemRepresentationLists.SelectMany(list => list.KeyDictionary.Values), .. _acceptedKeys];
        _itemObtainShowRequestEvent.TryRegisterEvent(null, OnItemsObtained, ObtainedRequestPriorities.UnlockableItemObtainedPanel,
            "Unlockable Item Obtained Panel");
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _itemObtainShowRequestEvent.TryUnregisterEvent(null);
    }

    void OnItemsObtained(IEventContext? context, ItemObtainShowRequest request) => Show(request.ItemKeyProviderCountPackArray).Forget(this);

    async Task Show(ItemKeyProviderCountPackArray packs)
    {
        try
        {
            foreach (var pack in packs.Where(pack => _acceptAllItems.Contains(pack.ItemKey)).ToArray())
            {
                packs.Remove(pack);
                // A request during another one would be ignored.
                await Wait.Until(() => !_unlockPanelShowRequest.IsOperating(null));
                _unlockPanelShowRequest.TryStartSequencedEvent(null, null, pack.ItemKey);
                await Wait.Until(() => !_unlockPanelShowRequest.IsOperating(null));
                await Wait.Frame;
            }
        }
        catch (Exception error) when (error is not OperationCanceledException) { Log.Error($"Exception: {error}", this); }
        _itemObtainShowRequestEvent.FinishOperation();
    }
}
