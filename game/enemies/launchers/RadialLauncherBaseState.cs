namespace Blastrix;

/// <summary>Fires one or more bursts per launch, each a fan of missiles.</summary>
public class RadialLauncherBaseState : LauncherBaseState
{
    [Authored, Resolved] DSGetter<RadialLauncherDataset> _radialDataset = new();
    [Authored] int _iterationCount = 1;
    /// <summary>The pause after each burst, including the last.</summary>
    [Authored] float _iterationDelay;
    Routine? _mainRoutine;
    bool _isSpawning;

    protected RadialLauncherDataset Fan => _radialDataset.Required;
    protected virtual Vector3 Origin => DirectionTransform.Position;
    protected virtual float Radius => Fan.SpawnRadius;
    protected override bool IsBusy => _isSpawning;

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _isSpawning = false;
    }

    protected override void SpawnAt(LauncherSpawnArgs args, List<IActor> instances) =>
        this.StartCleanRoutine(MainRoutine(args, instances), ref _mainRoutine);

    protected virtual IEnumerator MainRoutine(LauncherSpawnArgs args, List<IActor> instances)
    {
        var firstEdge = CalculateInitialDirection();
        _isSpawning = true;
        for (var burst = 0; burst < _iterationCount; burst++)
        {
            Launcher.IncrementUsedSpawnPosition();
            instances.Clear();
            yield return SpawnRoutine(args, instances, firstEdge);
            RaiseLaunched(args, instances);
            yield return Wait.Seconds(_iterationDelay);
        }
        _isSpawning = false;
    }

    protected virtual IEnumerator SpawnRoutine(LauncherSpawnArgs args, List<IActor> instances, Vector3 firstEdge)
    {
        for (var i = 0; i < Fan.SpawnCount; i++)
        {
            var direction = DirectionInFan(firstEdge, i);
            SpawnSingle(new(args.OnSpawned, Actor, Origin + direction * Radius, GunShots.Facing(direction), UseAmmo: true), instances);
            if (Fan.DelayPerSpawn > 0) yield return Wait.Seconds(Fan.DelayPerSpawn);
        }
        yield return Wait.Frame;
    }

    protected virtual void SpawnSingle(LauncherSpawnArgs args, List<IActor> instances)
    {
        var missile = TakeMissile(args.Position!.Value, args.Rotation!.Value, Actor);
        if (missile.TryGetDataSet<IRigidbodyDataset2D>(out var physics))
        {
            // A pooled missile may still have the speed of its last flight, or be static after its impact.
            if (physics.IsStatic) physics.IsStatic = false;
            physics.Rigidbody.ResetVelocities();
            physics.Rigidbody!.AddForce(missile.transform.Up.XY() * Fan.Force, ForceMode.Impulse);
        }
        args.OnSpawned?.Invoke(missile);
        missile.BeginIfNot();
        instances.Add(missile);
    }

    /// <summary>The direction of the fan's first edge in world space.</summary>
    protected Vector3 CalculateInitialDirection()
    {
        var edge = Fan.CalculateActorInitialDirection();
        return Fan.RelativeMiddileDirection ? DirectionTransform.TransformDirection(edge) : edge;
    }

    protected Vector3 DirectionInFan(Vector3 firstEdge, int index) =>
        Vector3.Transform(firstEdge, Rotations.AboutZ(Fan.CalculateAnglePer() * index));
}

/// <summary>A radial launcher that fires from its model's barrels in turn and plays a reload sound afterwards.</summary>
public class ShotgunLauncherState : RadialLauncherBaseState
{
    [Authored, Resolved] DSGetter<BrixSoundDataSet> _muzzleSoundDataset = new();
    [Authored, Resolved] DSGetter<BrixSoundDataSet> _shotgunReloadSoundDataset = new();
    [Authored, Resolved] DSGetter<LauncherModelInstanceDataset> _modelInstanceDataset = new();

    protected override Vector3 Origin => _modelInstanceDataset.Required.CurrentBarrel(Launcher).SpawnPosition.Position;

    protected override IEnumerator MainRoutine(LauncherSpawnArgs args, List<IActor> instances)
    {
        yield return base.MainRoutine(args, instances);
        _muzzleSoundDataset.Required.PlayRandom(1);
        _shotgunReloadSoundDataset.Required.PlayRandom(1);
    }
}

/// <summary>The fan of a radial launcher.</summary>
public class RadialLauncherDataset : DataSet
{
    public int SpawnCount;
    /// <summary>The distance from the origin at which the missiles appear.</summary>
    public float SpawnRadius;
    /// <summary>The fan's opening angle in degrees.</summary>
    public float TotalRadius;
    public float DelayPerSpawn;
    /// <summary>The impulse of each missile.</summary>
    public float Force;
    public float AngleRandomness = 0.1f;
    public Vector3 MiddleDirection = Vector3.UnitY;
    /// <summary>If true, the fan turns with the launcher.</summary>
    public bool RelativeMiddileDirection = true;

    /// <summary>The angle between neighbouring missiles, randomized on every call. A single missile flies along the first edge.</summary>
    public float CalculateAnglePer() =>
        SpawnCount < 2 ? 0 : TotalRadius / (SpawnCount - 1) * Chance.Range(1 - AngleRandomness, 1 + AngleRandomness);

    public Vector3 CalculateActorInitialDirection() => Vector3.Transform(MiddleDirection, Rotations.AboutZ(-TotalRadius / 2));
}

public class RadialLauncherManifest : TemplateSingleDataManifest<RadialLauncherDataset>;
