namespace Blastrix;

/// <summary>A shape that belongs to a tile. It is cut once a map; afterwards it comes back with the tile's saved cuts.</summary>
public class TerrainPredefinedShapeActor : StatelessActor
{
    public const int FramesAfterTiles = 3;
    const float TestRadius = 0.05f;
    static readonly QueryFilter rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    [Authored] EventField<ExplosionSignalArgs> explosion = new();
    [Authored] DS_TerrainPredefinedShape shape = new();
    [Authored] bool generateOnce = true;
    [Authored] DSInstaller<DS_TerrainPredefinedShapeActorPersistent> isGenerated = new();

    public IEnumerable<(Vector2 Center, float Radius)> Holes => shape.Holes(transform);

    /// <summary>Null if the shape is cut on every begin.</summary>
    DS_TerrainPredefinedShapeActorPersistent? record;

    protected override void OnBeforePrepareDataSets()
    {
        base.OnBeforePrepareDataSets();
        SetDataSet(shape);
        if (!generateOnce) return;
        CategoryID = DS_MapLoad.GlobalSingle.ActiveMapItem!.ActorsCategoryID;
        isGenerated.InstallField(this);
        record = GetDataSet<DS_TerrainPredefinedShapeActorPersistent>();
    }

    protected override void OnInitialize()
    {
        base.OnInitialize();
        AddTag(ExplosionResponseState.ShapeGeneratorTag);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        if (shape.GenerateOnStart) Generate(shape.GenerateOnStartDelayFrame);
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
    }

    public void Generate(Actor[] terrainTiles)
    {
        shape.WaitedTerrainTiles = terrainTiles;
        Generate(FramesAfterTiles);
    }

    public void Generate(int waitedFrame)
    {
        if (record is { IsGenerated: true } && !CanGenerateCutAgain()) StopIfNot();
        else StartRoutine(Cut(waitedFrame));
    }

    bool CanGenerateCutAgain()
    {
        if (!shape.MakeSureCutIsGenerated) return false;
        if (!shape.TestMiddleOfCutOnly) return Array.Exists(shape.CutTestPoints, static point => IsRock(point.Position));
        return IsRock(shape is { SingleExplosion: false, Spline: { } spline } ? spline.PointAt(0) : transform.Position);
    }

    static bool IsRock(Vector3 point) => Physics.OverlapCircle(point.XY(), TestRadius, rock) is not null;

    IEnumerator Cut(int waitedFrame)
    {
        yield return StartRoutine(shape.Cut(transform, waitedFrame, blast => explosion.Raise(this, blast with { RequestingActor = this, Damage = 0 })));
        record?.IsGenerated = true; // the tile saves it together with the cuts
        StopIfNot();
    }
}

/// <summary>Marks an object as a predefined shape.</summary>
public class RegisterPredefinedShape : Component;
