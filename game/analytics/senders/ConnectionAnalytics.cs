/*
 * Reports changes of the internet connection and signs of an ad blocker, and listens to the coin
 * count without sending anything. Both states subscribe in OnEnter and hand the matching removal
 * to UntilExit, so that their handlers last only as long as the state.
 */
namespace Blastrix;

public class State_InternetConnectionAnalytics : HandleAnalyticEventsBaseState
{
    [Authored, Resolved] DSGetter<DS_InternetConnection> _internetConnection = DSGetter<DS_InternetConnection>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        var connection = _internetConnection.Required;
        connection.onHasInternetConnectionChanged += OnHasInternetConnectionChanged;
        UntilExit(() => connection.onHasInternetConnectionChanged -= OnHasInternetConnectionChanged);
        connection.onAdServiceConnectionTestEnded += OnAdServiceConnectionTestEnded;
        UntilExit(() => connection.onAdServiceConnectionTestEnded -= OnAdServiceConnectionTestEnded);
    }

    /// <summary>
    /// Sends four parts, for example "Internet", "Off", "Attempt" and "007" for a rounded attempt
    /// count of 7.
    /// </summary>
    void OnHasInternetConnectionChanged(bool hasConnection) =>
        Send("Internet", hasConnection ? "On" : "Off", "Attempt", GetAttemptCountRawText());

    // Only reported once.
    void OnAdServiceConnectionTestEnded()
    {
        var connection = _internetConnection.Required;
        // Blocked ads can be told apart only while the internet works. When offline, the handler
        // stays subscribed and waits for the next test.
        if (connection is not { HasInternetConnection: true, CanReachAdServices: false }) return;
        Send("AdBlockDetected", "SessionCount", ClassifiedSessionCount().ToString("D3"));
        Send("AdBlockDetected", "PlayerLevel", GetPlayerLevelRawText());
        // Later tests are ignored until the state is entered again. The removal at exit then finds
        // nothing to remove, which is harmless.
        connection.onAdServiceConnectionTestEnded -= OnAdServiceConnectionTestEnded;
    }
}

/// <summary>Watches the player's coins. The flow of currencies is not recorded, so nothing is sent.</summary>
public class State_GameAnalyticsResource : HandleAnalyticEventsBaseState
{
    IInventory _inventory = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        // Has to be set before OnEnter, which registers on it.
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _inventory.RegisterItemChange(_coin.Key, OnCoinsChanged);
        UntilExit(() => _inventory.UnregisterItemChange(_coin.Key, OnCoinsChanged));
    }

    void OnCoinsChanged(string itemKey, int oldCount, int newCount) { }
}
