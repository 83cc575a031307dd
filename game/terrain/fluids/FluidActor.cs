namespace Blastrix;

/// <summary>One pooled drop of a fluid group. Its terrain item holds the fluid's item and the drop's index in the group.</summary>
public class FluidActor : CoreActor
{
    /// <summary>The global group of all spawned drops.</summary>
    public const string Group = "ActiveFluidActors";

    [Authored] DSInstaller<DS_TerrainSpawned> _terrainSpawned = new();
    [Authored] DSInstaller<BasePhysicsDataSet> _physics = new();
    [Authored] DSInstaller<DS_Fluid> _fluid = new();

    public DS_TerrainSpawned TerrainSpawnedItem => _terrainSpawned.DataSet!;
    public BasePhysicsDataSet PhysicsData => _physics.DataSet!;
    public DS_Fluid Fluid => _fluid.DataSet!;

    protected override void OnBeforePrepareDataSets()
    {
        base.OnBeforePrepareDataSets();
        _terrainSpawned.InstallField(this);
        _physics.InstallField(this);
        _fluid.InstallField(this);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        ActorUtility.AddToGroup(Group, this);
    }

    protected override void OnStop()
    {
        base.OnStop();
        ActorUtility.RemoveFromGroup(Group, this);
        if (!IsBeingDestroyed) GetComponent<IGOPoolMember>()?.ReturnToPool();
    }

    public void SetPhysics(BodyType type, bool collides)
    {
        PhysicsData.Collider!.enabled = collides;
        PhysicsData.Rigidbody!.Type = type;
    }
}

public class DS_Fluid : DataSet
{
    /// <summary>The soft blob that merges with neighbouring ones in the fluid passes.</summary>
    public SceneObject Alpha;
    /// <summary>Draws the merged surface in the world.</summary>
    public SceneObject Render;
    bool _isCollected;

    public event Action<IActor?, bool>? onIsCollectedChanged;

    public bool IsCollected { get => _isCollected; set => Change(ref _isCollected, value, onIsCollectedChanged); }
}
