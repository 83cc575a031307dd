namespace Engine;

/// <summary>
/// An asset whose data, such as pixels or samples, is only in memory while a load holds it. Both methods may run on any thread.
/// </summary>
public interface IBulkyAsset
{
    void BringBulk();
    void DropBulk();
}

/// <summary>
/// An asynchronous load of an asset. It always completes, but never inside the call that started it. A failed load has no
/// result, and awaiting its task throws.
/// </summary>
public sealed class AssetLoad<T> : AsyncWork where T : EngineObject
{
    TaskCompletionSource<T?>? _waiting;

    internal AssetLoad(string key) => Key = key;

    public string Key { get; }
    public T? Result { get; private set; }

    /// <summary>The error of a failed load.</summary>
    public Exception? Error { get; private set; }

    /// <summary>Completes on the main loop with the asset, or throws the error.</summary>
    public Task<T?> Task
    {
        get
        {
            _waiting ??= new();
            if (IsDone) Answer();
            return _waiting.Task;
        }
    }

    /// <summary>Releases this load's hold on the asset. May be called while it is still loading.</summary>
    public void Release() => Assets.Release(this);

    internal bool IsReleased { get; set; }

    internal void Finish(T? result, Exception? error)
    {
        (Result, Error) = (result, error);
        Complete();
        if (_waiting is not null) Answer();
    }

    void Answer()
    {
        if (Error is not null) _waiting!.TrySetException(Error);
        else _waiting!.TrySetResult(Result);
    }
}

/// <summary>
/// Names an asset that is loaded only when it is needed. Content files write its name or path, which must exist.
/// </summary>
public abstract class AssetReference
{
    [Authored] string _key = "";

    /// <summary>The asset's name or path; equal keys mean the same asset.</summary>
    public string RuntimeKey { get => _key; set => _key = value ?? ""; }

    /// <summary>Whether the reference names an asset.</summary>
    public bool RuntimeKeyIsValid() => _key.Length > 0 && Assets.Find(AssetType, _key) is not null;

    public abstract Type AssetType { get; }
}

public class AssetReference<T> : AssetReference where T : EngineObject
{
    AssetLoad<T>? _load;

    public AssetReference() { }
    public AssetReference(string key) => RuntimeKey = key;

    public override Type AssetType => typeof(T);

    /// <summary>The asset while it is loaded through this reference.</summary>
    public T? Asset => _load?.Result;

    /// <summary>Starts loading, or returns the load that was already started.</summary>
    public AssetLoad<T> LoadAsset() => _load ??= Assets.Load<T>(RuntimeKey);

    public void ReleaseAsset()
    {
        _load?.Release();
        _load = null;
    }
}

public static partial class Assets
{
    /// <summary>The state of an asset that is held by at least one load.</summary>
    sealed class Holding
    {
        public int Holders;
        public Task Bringing = Task.CompletedTask;
    }

    static readonly Dictionary<EngineObject, Holding> _held = [];
    static readonly List<(int Frame, Func<bool> Finish)> _loading = [];

    /// <summary>Raised when memory should be freed. Caches then remove unused entries.</summary>
    public static event Action? FreeingUnused;

    /// <summary>Loads an asset by name or path. All loads of one asset share it; the last release frees its bulk.</summary>
    public static AssetLoad<T> Load<T>(string key) where T : EngineObject
    {
        var load = new AssetLoad<T>(key);
        var asset = Find<T>(key);
        if (asset is null)
        {
            var error = new FileNotFoundException($"There is no {typeof(T).Name} {key} to load.");
            Log.Error(error.Message);
            _loading.Add((Clock.Frame, () => Finish(load, null, error)));
            return load;
        }

        if (!_held.TryGetValue(asset, out var holding))
        {
            _held[asset] = holding = new();
            if (asset is IBulkyAsset bulky) holding.Bringing = Task.Run(bulky.BringBulk);
        }
        holding.Holders++;
        _loading.Add(
            (Clock.Frame, () => Simulation.HasEnded(holding.Bringing) && Finish(load, asset, holding.Bringing.Exception?.InnerException)));
        return load;
    }

    static bool Finish<T>(AssetLoad<T> load, T? asset, Exception? error) where T : EngineObject
    {
        if (error is not null && asset is not null)
        {
            Log.Exception(error, asset);
            Release(load);
        }
        load.Finish(error is null && !load.IsReleased ? asset : null, error);
        return true;
    }

    internal static void Release<T>(AssetLoad<T> load) where T : EngineObject
    {
        if (load.IsReleased) return;
        load.IsReleased = true;
        if (Find<T>(load.Key) is not { } asset || !_held.TryGetValue(asset, out var holding) || --holding.Holders > 0) return;
        _held.Remove(asset);
        if (asset is IBulkyAsset bulky) holding.Bringing.ContinueWith(_ => bulky.DropBulk(), TaskScheduler.Default);
    }

    /// <summary>Returns how many loads currently hold the asset.</summary>
    public static int HoldersOf(EngineObject asset) => _held.TryGetValue(asset, out var holding) ? holding.Holders : 0;

    /// <summary>Makes caches remove unused entries, and completes when they have finished.</summary>
    /// <param name="compacts">Whether the heap is compacted too, which returns its gaps to the system but takes longer.</param>
    /// <param name="picturesKept">Pictures that were not visible for this many seconds are removed from the graphics card.</param>
    public static AsyncWork FreeUnused(bool compacts = false, float picturesKept = PicturePreloader.KeptUploaded)
    {
        var request = new FreeingRequest();
        _loading.Add((Clock.Frame, () =>
        {
            if (FreeingUnused is { } listeners)
                foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener);
            PicturePreloader.DropUndrawn(picturesKept);
            Shader.DropUnused();
            if (Loop.CollectsGarbage) ProcessMemory.GiveBack(compacts);
            request.Finish();
            return true;
        }
        ));
        return request;
    }

    sealed class FreeingRequest : AsyncWork
    {
        public void Finish() => Complete();
    }

    /// <summary>Completes the loads that are ready, in the order they were started.</summary>
    internal static void FinishLoads()
    {
        for (var i = 0; i < _loading.Count; i++)
        {
            var (frame, finish) = _loading[i];
            if (frame >= Clock.Frame || !finish()) continue;
            _loading.RemoveAt(i--);
        }
    }
}
