namespace Blastrix;

public class DS_SpiderNest : DataSet
{
    /// <summary>Saved by index: append new ones, never reorder.</summary>
    public Actor[] SpiderWebs = [];
    public Transform[] MineSpawnForbiddenBounds = [];
    public Actor? RewardActor;
    /// <summary>Runs until the reward is taken.</summary>
    public Actor? EnemySpawner;
}

public class DS_SpiderNestPersistent : DataSet
{
    public List<float>? SpiderWebHealths = [];
}

public class MNF_SpiderNest : MBDataSetManifest
{
    public DSInstaller<DS_SpiderNest> SpiderNest = new();
    public DSInstaller<DS_SpiderNestPersistent> SpiderNestPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        SpiderNest.InstallField(actor);
        SpiderNestPersistent.InstallField(actor);
    }
}

/// <summary>The parts of a nest on the map. No code reads them.</summary>
public class DS_MapNest : DataSet
{
    public Actor? MapIcon;
    public SceneObject? LevelRequiredBadge;
    public WorldText? RequiredLevelBadgeText, RequiredLevelText;
    /// <summary>Its position is the centre of the box, its scale the size.</summary>
    public Transform? MineSpawnForbiddenBounds;
    public TerrainPredefinedShapeGenerator[] ShapeGenerators = [];
    public Actor[] Rocks = [];
    public ItemKeyProvider? RequiredBomb;
    public SceneObject? Container, LevelBadge;
}

public class MNF_MapNest : MBDataSetManifest
{
    public DSInstaller<DS_MapNest> MapNest = new();

    public override void OnInstallManifestData(IActor? actor) => MapNest.InstallField(actor);
}
