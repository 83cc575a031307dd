namespace Norvane;

/// <summary>
/// Loads large assets once for all requesters, and unloads each when the last requester has released it, optionally after a delay during
/// which it can be requested again.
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
    /// Keeps the asset loaded until the requester releases it. A second request by the same requester does not count. The callback comes at
    /// once if the asset is loaded, and gets null if it cannot be loaded; in that case the task throws.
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
    /// Releases the asset, and removes the callback that was passed with the request. The delay, in seconds of game time, and the last
    /// callback are only used for the last requester.
    /// </summary>
    public static void ReleaseAsset(object requesting, string loadableRuntimeKey, Action<TObject?>? onLoaded, float unloadDelay = 0,
        Action? onUnloaded = null)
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

    /// <summary>Removes all requesters without notifying them, and unloads the asset.</summary>
    public static void ForceRelease(string loadableRuntimeKey)
    {
        if (!_handles.TryGetValue(loadableRuntimeKey, out var handle)) return;
        handle.RequestingLists.Clear();
        handle.OnLoaded = null;
        if (!handle.IsLoading) handle.ReleaseAsset();
    }

    /// <summary>Returns the asset if it is loaded, otherwise null.</summary>
    public static TObject? GetAsset(string loadableRuntimeKey) =>
        _handles.TryGetValue(loadableRuntimeKey, out var handle) ? handle.Asset : null;

    /// <summary>The callback is called each time before the asset is unloaded, so that displays can replace it.</summary>
    public static void RegisterToRelease(string loadableRuntimeKey, Action onRelease) =>
        _onReleaseCallbacks[loadableRuntimeKey] = _onReleaseCallbacks.GetValueOrDefault(loadableRuntimeKey) + onRelease;

    public static void UnRegisterToRelease(string loadableRuntimeKey, Action onRelease)
    {
        if (_onReleaseCallbacks.TryGetValue(loadableRuntimeKey, out var callbacks))
            _onReleaseCallbacks[loadableRuntimeKey] = callbacks - onRelease;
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

    /// <summary>The status of one asset.</summary>
    public sealed class LoadableHandle(string key) : ILoadableHandle
    {
        AssetLoad<TObject>? _load;

        public TObject? Asset { get; private set; }
        /// <summary>Callbacks that wait for the current load.</summary>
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

        // Update the status before the callbacks, because they may make a new request.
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

/// <summary>A loadable asset of any type, for code that monitors loading.</summary>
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

    /// <summary>The number of assets of all types that are being loaded.</summary>
    public static int LoadingCount { get; internal set; }

    public static void Initialize() => LoadingCount = 0;
}

/// <summary>The start-up step for loadable assets. It finishes at once, because they are listed with the content.</summary>
[Toolkit]
public class InitProc_InitializeLoadables : InitializeProcess
{
    protected override void OnProcess() => TryNotifyFinished();
}
