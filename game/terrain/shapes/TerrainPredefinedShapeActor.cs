namespace Blastrix;

/// <summary>A shape that belongs to a tile. It is cut once per map; afterwards it is part of the tile's saved cuts.</summary>
public class TerrainPredefinedShapeActor : StatelessActor
{
    public const int FramesAfterTiles = 3;
    const float TestRadius = 0.05f;
    static readonly QueryFilter _rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    [Authored] EventField<ExplosionSignalArgs> _explosion = new();
    [Authored] DS_TerrainPredefinedShape _shape = new();
    [Authored] bool _generateOnce = true;
    [Authored] DSInstaller<DS_TerrainPredefinedShapeActorPersistent> _isGenerated = new();

    public IEnumerable<(Vector2 Center, float Radius)> Holes => _shape.Holes(transform);

    /// <summary>Null if the shape is cut each time it begins.</summary>
    DS_TerrainPredefinedShapeActorPersistent? _record;

    protected override void OnBeforePrepareDataSets()
    {
        base.OnBeforePrepareDataSets();
        SetDataSet(_shape);
        if (!_generateOnce) return;
        CategoryID = DS_MapLoad.GlobalSingle.ActiveMapItem!.ActorsCategoryID;
        _isGenerated.InstallField(this);
        _record = GetDataSet<DS_TerrainPredefinedShapeActorPersistent>();
    }

    protected override void OnInitialize()
    {
        base.OnInitialize();
        AddTag(ExplosionResponseState.ShapeGeneratorTag);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        if (_shape.GenerateOnStart) Generate(_shape.GenerateOnStartDelayFrame);
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
    }

    public void Generate(Actor[] terrainTiles)
    {
        _shape.WaitedTerrainTiles = terrainTiles;
        Generate(FramesAfterTiles);
    }

    public void Generate(int waitedFrame)
    {
        if (_record is { IsGenerated: true } && !CanGenerateCutAgain()) StopIfNot();
        else StartRoutine(Cut(waitedFrame));
    }

    bool CanGenerateCutAgain()
    {
        if (!_shape.MakeSureCutIsGenerated) return false;
        if (!_shape.TestMiddleOfCutOnly) return Array.Exists(_shape.CutTestPoints, static point => IsRock(point.Position));
        return IsRock(_shape is { SingleExplosion: false, Spline: { } spline } ? spline.PointAt(0) : transform.Position);
    }

    static bool IsRock(Vector3 point) => Physics.OverlapCircle(point.XY(), TestRadius, _rock) is not null;

    IEnumerator Cut(int waitedFrame)
    {
        yield return StartRoutine(
            _shape.Cut(transform, waitedFrame, blast => _explosion.Raise(this, blast with { RequestingActor = this, Damage = 0 })));
        _record?.IsGenerated = true; // the tile saves it together with the cuts
        StopIfNot();
    }
}

/// <summary>Marks an object as a predefined shape.</summary>
[Toolkit]
public class RegisterPredefinedShape : Component;
