namespace Norvane;

/// <summary>
/// Loads big assets once for all who need them, and unloads each when the last one has let go, if wanted after a while in
/// which it can be asked for again.
/// </summary>
public static class LoadableRegistry<TObject> where TObject : EngineObject
{
    static readonly Dictionary<string, LoadableHandle> _handles = [];
    static readonly Dictionary<string, Action?> _onReleaseCallbacks = [];

    static LoadableRegistry() => Statics.OnReset(() =>
    {
        _handles.Clear();
        _onReleaseCallbacks.Clear();
    });

    /// <summary>
    /// Holds the asset for the requester until it releases it; asking twice counts once. The callback comes at once if the
    /// asset is there, and without one if it can't be loaded; in that case the task throws.
    /// </summary>
    public static async Task<TObject?> RequestAsset(object requesting, string loadableRuntimeKey, Action<TObject?>? onLoaded)
    {
        if (!_handles.TryGetValue(loadableRuntimeKey, out var handle)) _handles[loadableRuntimeKey] = handle = new(loadableRuntimeKey);
        handle.RequestingLists.Add(requesting);
        handle.CancelUnload();
        if (handle.Asset is { } asset)
        {
            onLoaded.InvokeSafe(asset);
            return asset;
        }
        handle.OnLoaded += onLoaded;
        if (!handle.IsLoading) handle.BeginLoading();
        await handle.LoadTask!;
        return handle.Asset;
    }

    /// <summary>
    /// Lets go. The callback is the one that was given with the request: it won't come any more. The delay, in game seconds,
    /// and the last callback matter to the last requester only.
    /// </summary>
    public static void ReleaseAsset(object requesting, string loadableRuntimeKey, Action<TObject?>? onLoaded, float unloadDelay = 0, Action? onUnloaded = null)
    {
        if (!_handles.TryGetValue(loadableRuntimeKey, out var handle) || !handle.RequestingLists.Remove(requesting)) return;
        handle.OnLoaded -= onLoaded;
        if (handle.RequestingLists.Count > 0 || handle.IsLoading) return;

        handle.CancelUnload();
        if (unloadDelay > 0)
        {
            handle.UnloadToken = new();
            handle.UnloadTask = UnloadRoutine(unloadDelay, handle, onUnloaded);
            handle.UnloadTask.Forget();
        }
        else Unload(handle, onUnloaded);
    }

    /// <summary>Takes the asset from everybody, without a word to them.</summary>
    public static void ForceRelease(string loadableRuntimeKey)
    {
        if (!_handles.TryGetValue(loadableRuntimeKey, out var handle)) return;
        handle.RequestingLists.Clear();
        handle.OnLoaded = null;
        if (!handle.IsLoading) handle.ReleaseAsset();
    }

    /// <summary>The asset if it is loaded.</summary>
    public static TObject? GetAsset(string loadableRuntimeKey) => _handles.TryGetValue(loadableRuntimeKey, out var handle) ? handle.Asset : null;

    /// <summary>The callback comes each time the asset is about to be unloaded: whoever shows it puts something else in its place.</summary>
    public static void RegisterToRelease(string loadableRuntimeKey, Action onRelease) =>
        _onReleaseCallbacks[loadableRuntimeKey] = _onReleaseCallbacks.GetValueOrDefault(loadableRuntimeKey) + onRelease;

    public static void UnRegisterToRelease(string loadableRuntimeKey, Action onRelease)
    {
        if (_onReleaseCallbacks.TryGetValue(loadableRuntimeKey, out var callbacks)) _onReleaseCallbacks[loadableRuntimeKey] = callbacks - onRelease;
    }

    static async Task UnloadRoutine(float unloadDelay, LoadableHandle handle, Action? onUnloaded)
    {
        await Wait.Seconds(unloadDelay).For(handle.UnloadToken!.Token);
        Unload(handle, onUnloaded);
    }

    static void Unload(LoadableHandle handle, Action? onUnloaded)
    {
        handle.CancelUnload();
        handle.ReleaseAsset();
        onUnloaded.InvokeSafe();
    }

    /// <summary>All that is known of one asset.</summary>
    public sealed class LoadableHandle(string key) : ILoadableHandle
    {
        AssetLoad<TObject>? _load;

        public TObject? Asset { get; private set; }
        /// <summary>Those who wait for the running load.</summary>
        public Action<TObject?>? OnLoaded;
        public HashSet<object> RequestingLists { get; } = new(ReferenceEqualityComparer.Instance);
        public Task? LoadTask { get; set; }
        public Task? UnloadTask { get; set; }
        public CancellationTokenSource? UnloadToken { get; set; }
        public bool IsUnloadTaskWorking => UnloadToken is not null;

        public bool IsLoading
        {
            get;
            set
            {
                if (field == value) return;
                field = value;
                LoadableRegistryCommon.LoadingCount += value ? 1 : -1;
            }
        }

        internal void BeginLoading()
        {
            IsLoading = true;
            _load = Assets.Load<TObject>(key);
            LoadTask = _load.Task;
            _load.Completed += FinishLoading;
        }

        // The handle is ready for the next request before anybody hears of this one.
        void FinishLoading()
        {
            IsLoading = false;
            var waiting = OnLoaded;
            OnLoaded = null;
            if (RequestingLists.Count == 0)
            {
                _load!.Release();
                return;
            }
            Asset = _load!.Result;
            waiting.InvokeSafe(Asset);
        }

        internal void CancelUnload() => UnloadToken = UnloadToken.CancelAndDispose();

        internal void ReleaseAsset()
        {
            if (Asset is null) return;
            Asset = null;
            _onReleaseCallbacks.GetValueOrDefault(key).InvokeSafe();
            _load!.Release();
        }
    }
}

/// <summary>A loadable asset of any type, for whoever watches loading.</summary>
public interface ILoadableHandle
{
    bool IsLoading { get; set; }
    Task? LoadTask { get; set; }
    Task? UnloadTask { get; set; }
    CancellationTokenSource? UnloadToken { get; set; }
    bool IsUnloadTaskWorking { get; }
}

public static class LoadableRegistryCommon
{
    static LoadableRegistryCommon() => Statics.OnReset(Initialize);

    /// <summary>How many assets are being loaded, whatever their type.</summary>
    public static int LoadingCount { get; internal set; }

    public static void Initialize() => LoadingCount = 0;
}

/// <summary>The start-up's step for loadable assets. They are catalogued with the content, so there is nothing to wait for.</summary>
public class InitProc_InitializeLoadables : InitializeProcess
{
    protected override void OnProcess() => TryNotifyFinished();
}
