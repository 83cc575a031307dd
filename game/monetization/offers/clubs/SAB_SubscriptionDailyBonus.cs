namespace Blastrix;

/// <summary>Opens the panel with a club's daily bonus: before the base's menu opens, and right after the purchase.</summary>
public class SAB_SubscriptionDailyBonus : AmbrelApplicationBehaviour
{
    const string DebugName = "SubscriptionDailyBonus";

    [Authored] GenericKey _dailyBonusPanelKey;
    [Authored] ItemKeyProvider _subscriptionKey;
    [Authored] AsyncEventField<ItemObtainShowRequest> _itemObtainShowRequestEvent = new();
    [Authored] AsyncEventField _menuFlow = new();
    readonly PanelHold _panel;

    public SAB_SubscriptionDailyBonus() => _panel = new(this);

    /// <summary>False until the purchase service has started.</summary>
    bool CanCollect => GlobalDataSets.TryGetDataSet<IAPControlService>(out var store)
        && store.CanCollectSubscriptionReward(_subscriptionKey.Key);

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _itemObtainShowRequestEvent.TryRegisterEvent(null, OnItemObtainShowRequest,
            ObtainedRequestPriorities.SubscriptionDailyBonus, DebugName);
        _menuFlow.TryRegisterEvent(null, OnMenuFlow, MenuFlowPriorities.SubscriptionsDailyBonusPanel, DebugName);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _panel.Release();
        _itemObtainShowRequestEvent.TryUnregisterEvent(null);
        _menuFlow.TryUnregisterEvent(null);
    }

    void OnMenuFlow(IEventContext? context)
    {
        if (CanCollect) OpenDailyBonusPanel();
        else
        {
            Log.Info("#IAP Subscription daily bonus cannot be collected.");
            _menuFlow.FinishOperation();
        }
    }

    void OnItemObtainShowRequest(IEventContext? context, ItemObtainShowRequest request)
    {
        if (request.ItemsProvider is { } provider && provider.Key == _subscriptionKey.Key && CanCollect) OpenDailyBonusPanel();
        else _itemObtainShowRequestEvent.FinishOperation();
    }

    void OpenDailyBonusPanel() => _panel.Show(_dailyBonusPanelKey, onDone: () =>
    {
        _itemObtainShowRequestEvent.FinishOperation();
        _menuFlow.FinishOperation();
    });
}
