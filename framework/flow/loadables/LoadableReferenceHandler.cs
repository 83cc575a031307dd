/*
 * Ties an asset reference to the shared LoadableRegistry: the calls pass on the reference's
 * runtime key, and the handler itself keeps no loading state. Handlers with the same key and asset
 * type therefore share one loaded asset. The subclasses fix the type arguments for each kind of
 * asset.
 */
namespace Norvane;

/// <summary>A reference to an asset that is loaded on request through the registry. In content files, the asset's name is enough.</summary>
public class LoadableReferenceHandler<T, TObject> where T : AssetReference, new() where TObject : EngineObject
{
    [Brief] public T AssetReference = new();

    public TObject? LoadedAsset => LoadableRegistry<TObject>.GetAsset(AssetReference.RuntimeKey);

    /// <summary>Check this before a request, because many references are empty.</summary>
    public bool RuntimeKeyIsValid() => AssetReference.RuntimeKeyIsValid();

    public Task<TObject?> RequestAsset(object requesting, Action<TObject?>? onLoaded) =>
        LoadableRegistry<TObject>.RequestAsset(requesting, AssetReference.RuntimeKey, onLoaded);

    /// <summary>
    /// Pass the same requester object and callback as in the request. The requester is matched by
    /// reference, and a release by an unknown one does nothing.
    /// </summary>
    public void RequestRelease(object requesting, Action<TObject?>? onLoaded, float unloadDelay = 0, Action? onUnloaded = null) =>
        LoadableRegistry<TObject>.ReleaseAsset(requesting, AssetReference.RuntimeKey, onLoaded, unloadDelay, onUnloaded);

    /// <summary>
    /// Also drops the requests made through other handlers with the same key and asset type.
    /// </summary>
    public void ForceRelease() => LoadableRegistry<TObject>.ForceRelease(AssetReference.RuntimeKey);
}

public class LoadableReferenceHandlerAudioClip : LoadableReferenceHandler<AssetReferenceAudioClip, AudioClip>;
public class LoadableReferenceHandlerSceneObject : LoadableReferenceHandler<AssetReference<SceneObject>, SceneObject>;
[Toolkit]
public class LoadableReferenceHandlerItemKeyProvider : LoadableReferenceHandler<AssetReference<ItemKeyProvider>, ItemKeyProvider>;
[Toolkit]
public class LoadableReferenceHandlerItemRepresentationList
    : LoadableReferenceHandler<AssetReference<ItemRepresentationList>, ItemRepresentationList>;
public class LoadableReferenceHandlerMaterial : LoadableReferenceHandler<AssetReference<Material>, Material>;
public class LoadableReferenceHandlerSprite : LoadableReferenceHandler<AssetReference<Sprite>, Sprite>;
/// <summary>
/// Uses the base type Texture, so LoadedAsset needs a cast before it can serve as a Texture2D.
/// </summary>
public class LoadableReferenceHandlerTexture2D : LoadableReferenceHandler<AssetReference<Texture>, Texture>;
public class LoadableReferenceHandlerVideoClip : LoadableReferenceHandler<AssetReferenceVideoClip, VideoClip>;

public class AssetReferenceAudioClip : AssetReference<AudioClip>
{
    /// <summary>
    /// Needed for the new() constraint of the handler, because declaring the constructor with a key
    /// removes the implicit one.
    /// </summary>
    public AssetReferenceAudioClip() { }
    public AssetReferenceAudioClip(string key) : base(key) { }
}

public class AssetReferenceVideoClip : AssetReference<VideoClip>
{
    public AssetReferenceVideoClip() { }
    public AssetReferenceVideoClip(string key) : base(key) { }
}
