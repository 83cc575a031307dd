namespace Blastrix;

/// <summary>
/// The shape of a blast on a map, in one or two sizes. It is loaded on the first request and released some time after the last one.
/// </summary>
public class ExplosionTextureInfo
{
    const float UnloadDelay = 5;

    /// <summary>The index that saved cuts use for this shape.</summary>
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

    bool IsLoaded => MediumSizeAsset!.Texture2D.LoadedAsset is not null
        && (!HasSmallTexture || SmallSizeAsset!.Texture2D.LoadedAsset is not null);

    /// <summary>Calls back when the pixels are loaded, which may be at once.</summary>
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

    /// <summary>Pass the same arguments as to <see cref="PrepareTexture"/>.</summary>
    public void ReleaseTexture(EngineObject requesting, Action<ExplosionTextureInfo>? onTexturePrepared)
    {
        if (!_requesters.Remove(requesting)) return;
        _onTexturesPrepared -= onTexturePrepared;
        if (_requesters.Count > 0) return;
        _isRequested = false;
        Release(MediumSizeAsset!);
        if (HasSmallTexture) Release(SmallSizeAsset!);
    }

    // The shape itself requests its textures, so the order of its users does not matter.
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
            // Waiting callers are notified by the next attempt.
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
