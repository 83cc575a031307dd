namespace Blastrix;

/// <summary>Data that all cells of one kind of ground share: materials, stamps, and the bombs to which they are immune.</summary>
public class DS_TerrainCellItem : DataSet
{
    static readonly int _mainTexId = PropertyId.Of("_MainTex"), _baseMapId = PropertyId.Of("_BaseMap");

    /// <summary>Stamps that replace the map's.</summary>
    public ExplosionTextureInfo[] OverridenExplosionTextures = [];
    public bool HasFilter;
    /// <summary>If not empty, only these can cut it.</summary>
    public SceneObject[] AcceptedDamageBlueprints = [];
    public SceneObject[] RejectedDamageBlueprints = [];
    /// <summary>The score for each removed pixel.</summary>
    public float ScoreMultiplier = 0.1f;
    public Vector2 MiniMapTileMultiplier = Vector2.One;
    /// <summary>The colour of its dust.</summary>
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
    /// <summary>Also sets the textures of the materials for the dark.</summary>
    public DS_LoadableTextureOwner? DestructibleTextureOwner { get; set; }

    /// <summary>Returns the kind of ground of a cell; null if the actor is not a cell.</summary>
    public static DS_TerrainCellItem? Of(IActor? cell) =>
        cell?.TryGetDataSet<DS_Destructible>()?.ItemKeyProvider is { } item && item.TryGetDataSet<DS_TerrainCellItem>(out var kind)
            ? kind : null;

    /// <summary>Returns whether the kind is immune to this damage.</summary>
    public bool Refuses(SceneObject? damageBlueprint) => HasFilter
        && (AcceptedDamageBlueprints.Length > 0 && !AcceptedDamageBlueprints.Contains(damageBlueprint)
            || RejectedDamageBlueprints.Contains(damageBlueprint));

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

/// <summary>The materials drawn over cells of a kind, for daylight and for the dark.</summary>
public class DS_TerrainCellDecalMaterial : DataSet
{
    public LoadableReferenceHandlerMaterial[] FrontDecalMaterials = [];
    public LoadableReferenceHandlerMaterial[] FrontDecalMaterials_NoDaylight = [];
    public LoadableReferenceHandlerMaterial[] BackDecalMaterials = [];
    public LoadableReferenceHandlerMaterial[] BackDecalMaterials_NoDaylight = [];
}

/// <summary>The item of a kind of ground.</summary>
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
