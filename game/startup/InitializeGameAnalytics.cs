namespace Blastrix;

/// <summary>
/// Opens the event journal and requests the remote values. If there is a listener, waits for the player's decision first.
/// </summary>
public class InitializeGameAnalytics : InitializeProcess
{
    [Authored] GameAnalyticsSOATTListener? _soAttListener;

    protected override void OnProcess()
    {
        if (_soAttListener is { } listener)
        {
            (listener.Process, listener.Context) = (this, DSContext);
            TrackingPrompt.Ask(listener);
            return;
        }
        Log.Info("Game Analytics WILL NOT request tracking authorization in ANDROID");
        Begin();
        TryNotifyFinished();
    }

    internal static void Begin()
    {
        if (GlobalServices.TryGetService<IAnalytics>(out var analytics)) analytics.Begin();
        Assets.Find<RemoteValues>("RemoteValues")?.Use();
    }
}
