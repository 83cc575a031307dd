namespace Blastrix;

/// <summary>The terrain sections of a map, from top to bottom. The player starts in the first one.</summary>
public class DS_TerrainSectionsControl : DataSet
{
    public Actor[] TerrainSections = [];
    bool _isTraveling;

    public event Action<bool>? onIsTravelingChanged;

    public bool IsTraveling { get => _isTraveling; set => Change(ref _isTraveling, value, onIsTravelingChanged); }
}

public class MNF_TerrainSectionsControl : MBDataSetManifest
{
    [Authored] DSInstaller<DS_TerrainSectionsControl> _terrainSectionsControl = new();

    public override void OnInstallManifestData(IActor? actor) => _terrainSectionsControl.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_terrainSectionsControl];
}

/// <summary>A part of the map's tiles, with its own base.</summary>
public class DS_TerrainSection : DataSet
{
    /// <summary>The tiles.</summary>
    public Actor[] TerrainCellPacks = [];
    public Actor? PipeEnterence;
    /// <summary>Arguments: the section, and whether the player is at its base.</summary>
    public Action<IActor, bool>? onPlayerInsideBaseZoneChanged;
    bool _isPlayerInsideBaseZone;

    public bool IsPlayerInsideBaseZone
    {
        get => _isPlayerInsideBaseZone;
        set => Change(ref _isPlayerInsideBaseZone, value, onPlayerInsideBaseZoneChanged);
    }
}

public class MNF_TerrainSection : MBDataSetManifest
{
    [Authored] DSInstaller<DS_TerrainSection> _terrainSection = new();

    public override void OnInstallManifestData(IActor? actor) => _terrainSection.InstallField(actor);
}

/// <summary>A section's item: its area and the price of its base.</summary>
public class DS_TerrainSectionItem : DataSet
{
    public Rect Zone;

    /// <summary>The area that must be dug in this section before the map can be reset to the next prestige level.</summary>
    public float GetPrestigeRequiredSoilAmount(int prestigeLevel) =>
        BrixStaticContent.PrestigeRequiredSoil[prestigeLevel] * Zone.Width * Zone.Height;
}

public class SOContext_TerrainSectionItem : ItemKeyProviderDataSetContext, ILoaded
{
    public DSInstaller<DS_TerrainSectionItem> TerrainSectionItem = new();
    /// <summary>The first price is that of the section's base.</summary>
    public DSInstaller<BuyAbleItemDataset> BuyAbleItem = new();

    public override IDataSetInstaller[] GetInstallers() => [TerrainSectionItem, BuyAbleItem];
    void ILoaded.WhenLoaded() => PersistenceID = name;
}

/// <summary>The sections whose base the player has used, on any device.</summary>
public class DS_TerrainSectionsGlobalPersistent : DS_CloudDatabaseSynced
{
    [CloudSyncedVariable, Authored] StringListSyncVar _exploredTerrainSections = new();

    public override string TableName => "Environment";

    public bool IsTerrainSectionExplored(ItemKeyProvider terrainSectionKey) =>
        _exploredTerrainSections.Contains(terrainSectionKey.MinimizedKey);

    public void MarkTerrainSectionAsExplored(ItemKeyProvider terrainSectionKey)
    {
        if (!IsTerrainSectionExplored(terrainSectionKey)) _exploredTerrainSections.Add(terrainSectionKey.MinimizedKey);
    }
}

public class SOManifest_TerrainSectionGlobal : SODataSetManifest
{
    [Authored] DSInstaller<DS_TerrainSectionsGlobalPersistent> _terrainSections = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [_terrainSections];
}
