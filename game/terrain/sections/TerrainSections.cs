namespace Blastrix;

/// <summary>The sections of a map from the top down. The first one is where the player begins.</summary>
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

/// <summary>Some tiles of the ground with a base of their own.</summary>
public class DS_TerrainSection : DataSet
{
    /// <summary>The tiles.</summary>
    public Actor[] TerrainCellPacks = [];
    public Actor? PipeEnterence;
    /// <summary>The section, and whether the player is at its base now.</summary>
    public Action<IActor, bool>? onPlayerInsideBaseZoneChanged;
    bool _isPlayerInsideBaseZone;

    public bool IsPlayerInsideBaseZone { get => _isPlayerInsideBaseZone; set => Change(ref _isPlayerInsideBaseZone, value, onPlayerInsideBaseZoneChanged); }
}

public class MNF_TerrainSection : MBDataSetManifest
{
    [Authored] DSInstaller<DS_TerrainSection> _terrainSection = new();

    public override void OnInstallManifestData(IActor? actor) => _terrainSection.InstallField(actor);
}

/// <summary>A section as an item: where it lies, and what its base costs.</summary>
public class DS_TerrainSectionItem : DataSet
{
    public Rect Zone;

    /// <summary>How much ground has to be dug away here before the map can be begun anew, one level higher.</summary>
    public float GetPrestigeRequiredSoilAmount(int prestigeLevel) => BrixStaticContent.PrestigeRequiredSoil[prestigeLevel] * Zone.Width * Zone.Height;
}

public class SOContext_TerrainSectionItem : ItemKeyProviderDataSetContext, ILoaded
{
    public DSInstaller<DS_TerrainSectionItem> TerrainSectionItem = new();
    /// <summary>The first price is that of the section's base.</summary>
    public DSInstaller<BuyAbleItemDataset> BuyAbleItem = new();

    public override IDataSetInstaller[] GetInstallers() => [TerrainSectionItem, BuyAbleItem];
    void ILoaded.WhenLoaded() => PersistenceID = name;
}

/// <summary>The sections that the player has had a base in, on any device.</summary>
public class DS_TerrainSectionsGlobalPersistent : DS_CloudDatabaseSynced
{
    [CloudSyncedVariable, Authored] StringListSyncVar _exploredTerrainSections = new();

    public override string TableName => "Environment";

    public bool IsTerrainSectionExplored(ItemKeyProvider terrainSectionKey) => _exploredTerrainSections.Contains(terrainSectionKey.MinimizedKey);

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
