/*
 * Offers the run export and the conversion settings as debug operations, which pass straight
 * through to global data sets and exporters. Its only own state is the listener:
 * SendToThisComputer creates it, ReceivedHere counts its messages, and it is disposed of with the
 * component.
 */
namespace Blastrix;

/// <summary>Shows the recorded runs and the conversions in the developer options.</summary>
public class AnalyticsOptions : Component
{
    ConversionListener? _listener;

    protected override void WhenDestroyed() => _listener?.Dispose();

    [DebugOperation, DebugGroup("Recorded runs")] public int RecordedRuns => DS_PlayerJourney.GlobalSingle.ReleaseStates.Count;
    [DebugOperation] public void ExportAsTable() => PlayerJourneyExporter_Release.ExportToCSV();
    [DebugOperation] public void ExportAndShowFolder() => PlayerJourneyExporter_Release.ShareCSV();

    [DebugOperation, DebugGroup("Conversions")] public bool ConversionsEnabled => DS_DatahashGlobal.GlobalSingle.IsEnabled;
    [DebugOperation]
    public bool TestOffline
    {
        get => DS_DatahashGlobal.GlobalSingle.IsTestingOffline;
        set => DS_DatahashGlobal.GlobalSingle.IsTestingOffline = value;
    }

    [DebugOperation] public int WaitingMessages => DS_DatahashGlobalPersistent.GlobalSingle.CachedEvents.Count;
    [DebugOperation] public int ReceivedHere => _listener?.Messages.Count ?? 0;

    /// <summary>From now on, this program itself receives the conversions, and logs them.</summary>
    [DebugOperation]
    public void SendToThisComputer()
    {
        // Pressing again keeps the same listener, with its address and messages.
        _listener ??= new()
        {
            Answer = message =>
            {
                Log.Info("Conversion received: " + message);
                // The listener sends this back as the HTTP status code.
                return 200;
            },
        };
        // Runs on each press, pointing the endpoint and the IP service at the listener again and
        // enabling conversions.
        _listener.Use();
    }

    [DebugOperation] public void SendTestConversion() => DatahashCAPI.Track("test");
}
