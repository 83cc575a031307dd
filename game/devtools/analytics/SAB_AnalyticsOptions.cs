/*
 * Keeps one AnalyticsOptions object on the debug page from the preparation of the application
 * until this behaviour is destroyed. The options object reads global data sets and creates its
 * listener on demand; the behaviour, as its owner, disposes of that listener.
 */
namespace Blastrix;

/// <summary>Adds the recorded runs and the conversions to the developer options.</summary>
public class SAB_AnalyticsOptions : AmbrelApplicationBehaviour
{
    readonly AnalyticsOptions _options = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        DebugPage.Add(_options);
    }

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        DebugPage.Remove(_options);
        // Closing the listener ends its receiving loop. There is none to close if
        // SendToThisComputer was not used.
        _options.Listener?.Dispose();
    }
}

public class AnalyticsOptions
{
    /// <summary>
    /// Null until SendToThisComputer runs. Only this class can set it, but the owner reads it for
    /// disposal.
    /// </summary>
    internal ConversionListener? Listener { get; private set; }

    [DebugGroup("Recorded runs")]
    public int RecordedRuns => DS_PlayerJourney.GlobalSingle.ReleaseStates.Count;
    public void ExportAsTable() => PlayerJourneyExporter_Release.ExportToCSV();
    public void ExportAndShowFolder() => PlayerJourneyExporter_Release.ShareCSV();

    [DebugGroup("Conversions")]
    public bool ConversionsEnabled => DS_DatahashGlobal.GlobalSingle.IsEnabled;
    public bool TestOffline { get => DS_DatahashGlobal.GlobalSingle.IsTestingOffline; set => DS_DatahashGlobal.GlobalSingle.IsTestingOffline = value; }
    public int WaitingMessages => DS_DatahashGlobalPersistent.GlobalSingle.CachedEvents.Count;
    /// <summary>
    /// Counts the messages of this listener only, and is 0 before it exists.
    /// </summary>
    public int ReceivedHere => Listener?.Messages.Count ?? 0;

    /// <summary>From now on, this program itself receives the conversions, and logs them.</summary>
    public void SendToThisComputer()
    {
        // One listener serves all later calls, so the count carries on instead of starting again.
        Listener ??= new()
        {
            Answer = message =>
            {
                Log.Info("Conversion received: " + message);
                return 200;
            },
        };
        Listener.Use();
    }

    public void SendTestConversion() => DatahashCAPI.Track("test");
}
