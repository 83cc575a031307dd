namespace Blastrix;

/// <summary>Opens the journal of events and asks for the remote values; where a listener is named, after the player's decision.</summary>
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
