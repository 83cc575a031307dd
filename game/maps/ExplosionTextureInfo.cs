namespace Blastrix;

/// <summary>
/// A blast's shape as a map offers it, in one or two sizes. It is loaded for the first who needs it and let go some time
/// after the last.
/// </summary>
public class ExplosionTextureInfo
{
    const float UnloadDelay = 5;

    /// <summary>The number by which cuts name the shape.</summary>
    public int TextureIndex;
    public ExplosionTextureAsset? SmallSizeAsset;
    public ExplosionTextureAsset? MediumSizeAsset;
    readonly HashSet<EngineObject> _requesters = [];
    Action<ExplosionTextureInfo>? _onTexturesPrepared;
    bool _isRequested;

    public string LogName { get; set; } = "";
    public bool HasSmallTexture => SmallSizeAsset.IsAlive();
    public bool Show => MediumSizeAsset.IsAlive();
    public float ScaleMultiplier => MediumSizeAsset.OrNull()?.ScaleMultiplier ?? 1;

    bool IsLoaded => MediumSizeAsset!.Texture2D.LoadedAsset is not null && (!HasSmallTexture || SmallSizeAsset!.Texture2D.LoadedAsset is not null);

    /// <summary>Calls back when the pixels can be read, at once if they can already.</summary>
    public void PrepareTexture(EngineObject requesting, Action<ExplosionTextureInfo>? onTexturePrepared)
    {
        _requesters.Add(requesting);
        if (_isRequested && IsLoaded)
        {
            onTexturePrepared?.Invoke(this);
            return;
        }
        _onTexturesPrepared += onTexturePrepared;
        if (!_isRequested) LoadTexturesAsync(requesting).Forget();
    }

    /// <summary>To be called with what <see cref="PrepareTexture"/> was given.</summary>
    public void ReleaseTexture(EngineObject requesting, Action<ExplosionTextureInfo>? onTexturePrepared)
    {
        if (!_requesters.Remove(requesting)) return;
        _onTexturesPrepared -= onTexturePrepared;
        if (_requesters.Count > 0) return;
        _isRequested = false;
        Release(MediumSizeAsset!);
        if (HasSmallTexture) Release(SmallSizeAsset!);
    }

    // The shape itself holds its pictures, so that it doesn't matter who asks first and who leaves last.
    async Task LoadTexturesAsync(EngineObject requesting)
    {
        _isRequested = true;
        try
        {
            var medium = MediumSizeAsset!.Texture2D.RequestAsset(this, null);
            if (HasSmallTexture) await SmallSizeAsset!.Texture2D.RequestAsset(this, null);
            await medium;
            OnLoaded();
        }
        catch (Exception error)
        {
            // Those who wait are served by the next try.
            _isRequested = false;
            Log.Error($"[ExplosionTextureInfo] Failed to load explosion texture - LogName={LogName}, TextureIndex={TextureIndex}, Requester={requesting}");
            Log.Exception(error);
        }
    }

    void OnLoaded()
    {
        if (_requesters.Count == 0 || !IsLoaded) return;
        MediumSizeAsset!.SetColorCache();
        if (HasSmallTexture) SmallSizeAsset!.SetColorCache();
        var waiting = _onTexturesPrepared;
        _onTexturesPrepared = null;
        waiting.InvokeSafe(this);
    }

    void Release(ExplosionTextureAsset asset)
    {
        asset.Texture2D.RequestRelease(this, null, UnloadDelay);
        asset.ClearColorCache();
    }
}
