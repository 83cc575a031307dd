namespace Norvane;

/// <summary>A start-up step that registers itself as a global service at once, and reports finished when the backend has been opened.</summary>
public abstract class BackendServiceProcess<TService> : InitializeProcess where TService : class
{
    public bool IsReady => GlobalDataSets.TryGetDataSet<DS_Firebase>() is { IsFirebaseInitialized: true };

    protected static IBackend Backend => GlobalServices.GetService<BackendChoice>().Current;
    /// <summary>The ID of the signed-in player; null if nobody is.</summary>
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
