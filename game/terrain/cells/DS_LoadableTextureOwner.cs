namespace Blastrix;

/// <summary>
/// A texture for a set of materials. It is loaded while there are requests and for some minutes afterwards; until then the materials show a
/// placeholder.
/// </summary>
public class DS_LoadableTextureOwner : DataSet
{
    const float SecondsKept = 240;

    public Material[] Materials = [];
    /// <summary>The texture property of each material.</summary>
    public string[] MaterialTexturePropertyIDs = [];
    [Authored] Texture? _temporaryTexture;
    public LoadableReferenceHandlerTexture2D TextureHandler = new();

    bool _isValidLoadable;
    Texture? _loaded;
    Action<Texture?>? _onTextureLoaded;

    /// <summary>Further materials and their texture properties.</summary>
    public Dictionary<Material, int> ExtraMaterials { get; } = [];
    public int RequestCount { get; private set; }
    /// <summary>The loaded texture, or the placeholder.</summary>
    public Texture? CurrentTexture => _loaded ?? _temporaryTexture;

    /// <summary>For materials created by code: sets a texture that they show until a loaded one replaces it.</summary>
    public void Assign(Texture picture, string property, params Material[] materials)
    {
        (_temporaryTexture, Materials) = (picture, materials);
        MaterialTexturePropertyIDs = Array.ConvertAll(materials, _ => property);
    }

    public void RequestTexture(Action<Texture?>? onLoaded)
    {
        if (RequestCount++ > 0 && _loaded is not null)
        {
            onLoaded?.Invoke(_loaded);
            return;
        }
        _onTextureLoaded += onLoaded;
        if (RequestCount > 1) return;
        Show(_temporaryTexture);
        if (_isValidLoadable) TextureHandler.RequestAsset(this, OnLoaded).Forget();
    }

    public void RequestReleaseTexture(Action<Texture?>? onLoaded)
    {
        RequestCount--;
        _onTextureLoaded -= onLoaded;
        if (RequestCount != 0 || !_isValidLoadable) return;
        TextureHandler.RequestRelease(this, OnLoaded, SecondsKept, () => Show(_temporaryTexture));
        _loaded = null;
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        RequestCount = 0;
        ExtraMaterials.Clear();
        _isValidLoadable = TextureHandler.RuntimeKeyIsValid();
        if (_isValidLoadable) LoadableRegistry<Texture>.RegisterToRelease(TextureHandler.AssetReference.RuntimeKey, OnReleased);
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        if (!_isValidLoadable) return;
        LoadableRegistry<Texture>.UnRegisterToRelease(TextureHandler.AssetReference.RuntimeKey, OnReleased);
        TextureHandler.RequestRelease(this, OnLoaded);
        _loaded = null;
    }

    void OnLoaded(Texture? texture)
    {
        _loaded = texture;
        Show(texture);
        var waiting = _onTextureLoaded;
        _onTextureLoaded = null;
        waiting?.Invoke(texture);
    }

    void OnReleased()
    {
        Show(_temporaryTexture);
        _loaded = null;
    }

    void Show(Texture? texture)
    {
        foreach (var (material, property) in Materials.Zip(MaterialTexturePropertyIDs)) material.SetTexture(property, texture);
        foreach (var (material, property) in ExtraMaterials) material.SetTexture(property, texture);
    }
}

/// <summary>Keeps the textures of a kind of ground loaded while its object exists and the level is running.</summary>
[Toolkit]
public class RequestLoadableTextureMono : AmbrelGameModeBehaviour
{
    [Authored] ItemKeyProvider _textureOwner;
    [Authored] DSGetter<DS_LoadableTextureOwner> _loadableTexture = new(DataSetInstallType.Key, DataSetAddressType.Context);

    public DS_LoadableTextureOwner? Requested { get; private set; }

    public override void OnGameModeStart(bool wasRunning)
    {
        base.OnGameModeStart(wasRunning);
        Request();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (GameModeStatusProvider.IsGameModeRunning) Request();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Requested?.RequestReleaseTexture(null);
        Requested = null;
    }

    void Request()
    {
        if (Requested is not null) return;
        Requested = _loadableTexture.GetDataSet(_textureOwner.GetDefaultKeeperItemContext())!;
        Requested.RequestTexture(null);
    }
}
