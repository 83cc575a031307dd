namespace Norvane;

/// <summary>
/// Base class for start-up steps that register themselves as a global service at once, and finish when the backend is open.
/// </summary>
public abstract class BackendServiceProcess<TService> : InitializeProcess where TService : class
{
    public bool IsReady => GlobalDataSets.TryGetDataSet<DS_Firebase>() is { IsFirebaseInitialized: true };

    protected static IBackend Backend => GlobalServices.GetService<BackendChoice>().Current;
    /// <summary>The ID of the signed-in player; null if there is none.</summary>
    protected static string? PlayerId => GlobalServices.GetService<IAuthenticationService>().AuthenticationID;

    protected override void OnProcess()
    {
        DataSetRegistry<TService>.SetData((TService)(object)this);
        FinishWhenOpened().Forget(this);
    }

    async Task FinishWhenOpened()
    {
        if (GlobalServices.TryGetService<BackendChoice>(out var backends)) await backends.TryOpen();
        TryNotifyFinished();
    }
}
