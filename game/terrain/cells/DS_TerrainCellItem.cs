namespace Blastrix;

/// <summary>What all cells of one kind of ground share: their looks, their stamps, and which bombs they refuse.</summary>
public class DS_TerrainCellItem : DataSet
{
    static readonly int mainTexId = PropertyId.Of("_MainTex"), baseMapId = PropertyId.Of("_BaseMap");

    /// <summary>Stamps that replace those of the map.</summary>
    public ExplosionTextureInfo[] OverridenExplosionTextures = [];
    public bool HasFilter;
    /// <summary>If there are any, only these cut it.</summary>
    public SceneObject[] AcceptedDamageBlueprints = [];
    public SceneObject[] RejectedDamageBlueprints = [];
    /// <summary>For each pixel removed.</summary>
    public float ScoreMultiplier = 0.1f;
    public Vector2 MiniMapTileMultiplier = Vector2.One;
    /// <summary>Of its dust.</summary>
    public Color RepresentedColor;
    public Color SpawnedRockColor;
    public bool PlayPostParticleVFX;
    public Material ActiveMaterial;
    public Material DeactiveMaterial;
    public Material? StaticCellMaterial;
    public bool ChangeDaylightMaterial = true;
    public float NoDaylightLightEfficiency = 1;

    Material? activeInTheDark, deactiveInTheDark;

    public Dictionary<int, ExplosionTextureInfo> OverridenExplosionTexturesDictionary { get; } = [];
    /// <summary>Keeps the pictures of the dimmed materials too.</summary>
    public DS_LoadableTextureOwner? DestructibleTextureOwner { get; set; }

    /// <summary>The kind of ground that an actor is a piece of, if it is one.</summary>
    public static DS_TerrainCellItem? Of(IActor? cell) =>
        cell?.TryGetDataSet<DS_Destructible>()?.ItemKeyProvider is { } item && item.TryGetDataSet<DS_TerrainCellItem>(out var kind) ? kind : null;

    /// <summary>Whether the kind's filter holds off a bomb with this damage.</summary>
    public bool Refuses(SceneObject? damageBlueprint) => HasFilter
        && (AcceptedDamageBlueprints.Length > 0 && !AcceptedDamageBlueprints.Contains(damageBlueprint) || RejectedDamageBlueprints.Contains(damageBlueprint));

    public Material GetActiveMaterial(bool hasDayLight) => hasDayLight || !ChangeDaylightMaterial
        ? ActiveMaterial
        : activeInTheDark ??= Dim(ActiveMaterial, "_Color", mainTexId);

    public Material GetDeactiveMaterial(bool hasDayLight) => hasDayLight || !ChangeDaylightMaterial
        ? DeactiveMaterial
        : deactiveInTheDark ??= Dim(DeactiveMaterial, "_BaseColor", DeactiveMaterial.HasProperty(baseMapId) ? baseMapId : mainTexId);

    Material Dim(Material material, string color, int texture)
    {
        var dimmed = DayLightMaterialHelper.CreateNoDayLightInstance(material, color, NoDaylightLightEfficiency);
        DestructibleTextureOwner?.ExtraMaterials.Add(dimmed, texture);
        return dimmed;
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        OverridenExplosionTexturesDictionary.Clear();
        foreach (var texture in OverridenExplosionTextures)
        {
            OverridenExplosionTexturesDictionary.Add(texture.TextureIndex, texture);
            texture.LogName = $"TerrainCellItem[{context?.name}].OverridenExplosionTexture[{texture.TextureIndex}]";
        }
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        Objects.Destroy(activeInTheDark);
        Objects.Destroy(deactiveInTheDark);
        activeInTheDark = deactiveInTheDark = null;
    }
}

/// <summary>
/// One picture on a set of materials, loaded while anybody needs it and for some minutes after; until it is there the
/// materials show another one.
/// </summary>
public class DS_LoadableTextureOwner : DataSet
{
    const float SecondsKept = 240;

    public Material[] Materials = [];
    /// <summary>Under which name each of these takes the picture.</summary>
    public string[] MaterialTexturePropertyIDs = [];
    [Authored] Texture? _temporaryTexture;
    public LoadableReferenceHandlerTexture2D TextureHandler = new();

    bool isValidLoadable;
    Texture? loaded;
    Action<Texture?>? onTextureLoaded;

    /// <summary>Further materials and the name under which they take the picture.</summary>
    public Dictionary<Material, int> ExtraMaterials { get; } = [];
    public int RequestCount { get; private set; }

    public void RequestTexture(Action<Texture?>? onLoaded)
    {
        if (RequestCount++ > 0 && loaded is not null)
        {
            onLoaded?.Invoke(loaded);
            return;
        }
        onTextureLoaded += onLoaded;
        if (RequestCount > 1) return;
        Show(_temporaryTexture);
        if (isValidLoadable) TextureHandler.RequestAsset(this, OnLoaded).Forget();
    }

    public void RequestReleaseTexture(Action<Texture?>? onLoaded)
    {
        RequestCount--;
        onTextureLoaded -= onLoaded;
        if (RequestCount != 0 || !isValidLoadable) return;
        TextureHandler.RequestRelease(this, OnLoaded, SecondsKept, () => Show(_temporaryTexture));
        loaded = null;
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        RequestCount = 0;
        ExtraMaterials.Clear();
        isValidLoadable = TextureHandler.RuntimeKeyIsValid();
        if (isValidLoadable) LoadableRegistry<Texture>.RegisterToRelease(TextureHandler.AssetReference.RuntimeKey, OnReleased);
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        if (!isValidLoadable) return;
        LoadableRegistry<Texture>.UnRegisterToRelease(TextureHandler.AssetReference.RuntimeKey, OnReleased);
        TextureHandler.RequestRelease(this, OnLoaded);
        loaded = null;
    }

    void OnLoaded(Texture? texture)
    {
        loaded = texture;
        Show(texture);
        var waiting = onTextureLoaded;
        onTextureLoaded = null;
        waiting?.Invoke(texture);
    }

    void OnReleased()
    {
        Show(_temporaryTexture);
        loaded = null;
    }

    void Show(Texture? texture)
    {
        foreach (var (material, property) in Materials.Zip(MaterialTexturePropertyIDs)) material.SetTexture(property, texture);
        foreach (var (material, property) in ExtraMaterials) material.SetTexture(property, texture);
    }
}

/// <summary>What is drawn on top of cells of a kind, by day and in the dark.</summary>
public class DS_TerrainCellDecalMaterial : DataSet
{
    public LoadableReferenceHandlerMaterial[] FrontDecalMaterials = [];
    public LoadableReferenceHandlerMaterial[] FrontDecalMaterials_NoDaylight = [];
    public LoadableReferenceHandlerMaterial[] BackDecalMaterials = [];
    public LoadableReferenceHandlerMaterial[] BackDecalMaterials_NoDaylight = [];
}

/// <summary>A kind of ground as an item.</summary>
public class SOContext_TerrainCellItem : ItemKeyProviderDataSetContext
{
    public DSInstaller<DS_TerrainCellItem> TerrainCell = new();
    public DSInstaller<DS_LoadableTextureOwner> DestructibleTexture = new();
    public DSInstaller<DS_LoadableTextureOwner> StaticTexture = new();
    public DSInstaller<DS_TerrainCellDecalMaterial> TerrainCellDecalMaterial = new();

    public override IDataSetInstaller[] GetInstallers()
    {
        TerrainCell.DataSet!.DestructibleTextureOwner = DestructibleTexture.DataSet;
        return [TerrainCell, DestructibleTexture, StaticTexture, TerrainCellDecalMaterial];
    }
}
