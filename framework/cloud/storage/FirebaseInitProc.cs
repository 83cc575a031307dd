namespace Norvane;

/// <summary>Opens the backend and passes data about this installation to the analytics. If that fails, the game still starts.</summary>
public class FirebaseInitProc : InitializeProcess
{
    protected override void OnProcess()
    {
        if (GlobalServices.TryGetService<IAnalytics>(out var analytics)) ConfigureAnalytics(analytics);
        if (GlobalServices.TryGetService<BackendChoice>(out var backends)) Open(backends).Forget(this);
        else TryNotifyFinished();
    }

    static void ConfigureAnalytics(IAnalytics analytics)
    {
        var isDeveloper = Preferences.GetNumber("IsDeveloper") == 1;
        if (isDeveloper) Log.Info("Enabling debug mode.");
        analytics.SetProperty("IsDeveloper", isDeveloper ? "True" : "False");
        var version = Device.Facts.ApplicationVersion;
        Log.Info("#FIREBASE App version: " + version);
        analytics.SetProperty("AppVersion", version);
        Log.Info("#FIREBASE Set user properties.");
        analytics.SessionTimeout = TimeSpan.FromMinutes(30);
    }

    async Task Open(BackendChoice backends)
    {
        var firebase = GlobalDataSets.GetDataSet<DS_Firebase>();
        firebase.IsFirebaseInitializeRequested = true;
        try
        {
            await backends.Open();
            firebase.IsFirebaseInitialized = true;
        }
        catch (Exception error) { Log.Error("#FIREBASE Could not resolve all Firebase dependencies: " + error.Message); }
        TryNotifyFinished();
    }
}

/// <summary>Downloads the backend's remote values. The start-up does not wait for them.</summary>
public class FirebaseRemoteConfigProc : InitializeProcess
{
    protected override void OnProcess()
    {
        if (GlobalServices.TryGetService<BackendChoice>(out var backends)) Fetch(backends).Forget(this);
        TryNotifyFinished();
    }

    static async Task Fetch(BackendChoice backends)
    {
        if (!await backends.TryOpen()) return;
        try { GlobalDataSets.GetDataSet<DS_Firebase>().Receive(await backends.Current.RemoteValues.Fetch()); }
        catch (Exception error) { CloudException.Report("#FIREBASE The remote values could not be fetched", error); }
    }
}
