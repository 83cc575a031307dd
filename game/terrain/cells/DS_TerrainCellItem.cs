namespace Blastrix;

/// <summary>What all cells of one kind of ground share: their looks, their stamps, and which bombs they refuse.</summary>
public class DS_TerrainCellItem : DataSet
{
    static readonly int _mainTexId = PropertyId.Of("_MainTex"), _baseMapId = PropertyId.Of("_BaseMap");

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

    Material? _activeInTheDark, _deactiveInTheDark;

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
        : _activeInTheDark ??= Dim(ActiveMaterial, "_Color", _mainTexId);

    public Material GetDeactiveMaterial(bool hasDayLight) => hasDayLight || !ChangeDaylightMaterial
        ? DeactiveMaterial
        : _deactiveInTheDark ??= Dim(DeactiveMaterial, "_BaseColor", DeactiveMaterial.HasProperty(_baseMapId) ? _baseMapId : _mainTexId);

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
        Objects.Destroy(_activeInTheDark);
        Objects.Destroy(_deactiveInTheDark);
        _activeInTheDark = _deactiveInTheDark = null;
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
