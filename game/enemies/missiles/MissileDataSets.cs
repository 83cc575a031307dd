namespace Blastrix;

/// <summary>A missile's speed and acceleration.</summary>
public class LaunchedEnemyBaseSpeedDataset : DataSet
{
    [Authored] float _missileSpeed = 10;
    [Authored] float _missileAcceleration = 0.5f;
    /// <summary>Relative variation of the speed. A pooled missile keeps its first value.</summary>
    [Authored] float _speedRandomness;
    float _randomizedMissileSpeed;

    public float MissileSpeed => _randomizedMissileSpeed;
    /// <summary>The share of the remaining difference in velocity that is gained per physics step.</summary>
    public float MissileAcceleration => _missileAcceleration;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _randomizedMissileSpeed = _missileSpeed * Chance.Range(1 - _speedRandomness, 1 + _speedRandomness);
    }

    public Vector2 GetVelocity(Vector2 direction, Vector2 currentVelocity, float multiplier) =>
        MissileSteps.Blend(currentVelocity, direction * (MissileSpeed * multiplier), _missileAcceleration);
}

/// <summary>The point that a missile homes on.</summary>
public class TargetedLaunchedEnemyDataset : DataSet
{
    /// <summary>The longest homing time, in seconds.</summary>
    public float MaxRedirectTime = 2;
    /// <summary>The share of the angle to the target by which it turns per physics step.</summary>
    public float TargetingStrength;

    public Vector3 HitPoint { get; set; }
    public Timer TargetingTimer { get; set; } = null!;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        TargetingTimer = new(MaxRedirectTime);
    }
}

/// <summary>A missile that slows down, then locks on to a member of an actor group. Its launcher sets the properties.</summary>
public class LockableLaunchedEnemyDataset : DataSet
{
    public Timer LockDelayTimer = new(0.75f);
    /// <summary>The thrust effect, hidden until it has locked on.</summary>
    public SceneObject TrustVFX;

    /// <summary>Its direction when the thrust starts.</summary>
    public Vector3 LaunchDirection { get; set; }
    public UniqueActorListDataSet Enemies { get; set; } = null!;
    public GenericKey? EnemiesGK { get; set; }
    /// <summary>If null, it takes the nearest enemy.</summary>
    public Transform? LockedTarget { get; set; }
}

/// <summary>A missile that flies to a point and circles there until it faces its target.</summary>
public class CirclingMissileDataset : DataSet
{
    public float CircleRadius;
    /// <summary>The speed of the approach.</summary>
    public float InitialSpeedMultiplier = 10;
    public float InitialAcceleration;
    public float CircilingSpeed = 10;
    public float CircilingAcceleration;
    /// <summary>It leaves the circle when it faces its target within this many degrees.</summary>
    public float BreakLoopAngle = 5;
    /// <summary>The downward pull during the circle.</summary>
    public float VerticalVelocityMultiplier = 0.75f;
    public Vector2 CirclingStartPoint;

    public Vector2 GetInitialVelocityAtTime(Vector2 dir, Vector2 currentVelocity) =>
        MissileSteps.Blend(currentVelocity, dir * InitialSpeedMultiplier, InitialAcceleration);
}

/// <summary>A missile that flies straight for a while before it homes.</summary>
public class RedirectedMissileDataset : DataSet
{
    /// <summary>Speed factor over the straight phase, from 0 to 1.</summary>
    public AnimationCurve InitialSpeedCurve = AnimationCurve.Linear(0, 1, 1, 1);
    public float InitialSpeedMultiplier = 10;
    /// <summary>If 0, the straight phase does not change the velocity.</summary>
    public float InitialAcceleration;
    public float RedirectDelay;

    public Timer RedirectDelayTimer { get; set; } = null!;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        RedirectDelayTimer = new(RedirectDelay);
    }

    public Vector3 GetInitialVelocityAtTime(Vector2 dir, Vector2 currentVelocity, float multiplier)
    {
        var speed = InitialSpeedCurve.Evaluate(RedirectDelayTimer.Percentage) * multiplier * InitialSpeedMultiplier;
        return MissileSteps.Blend(currentVelocity, dir * speed, InitialAcceleration).XYZ();
    }
}

/// <summary>A missile that flies in a wave along a line before it homes.</summary>
public class WavingMissileDataset : DataSet
{
    /// <summary>The amplitude.</summary>
    public float WavingLength;
    /// <summary>Radians of the wave a second.</summary>
    public float HorizontalSpeed;
    /// <summary>Units along the line a second.</summary>
    public float VerticalSpeed;

    public Vector2 WavingStopPoint { get; set; }
    /// <summary>The initial phase in whole waves.</summary>
    public float InitialOffset { get; set; }
}

/// <summary>A missile whose speed follows a curve over a fixed time.</summary>
public class SpeedOverTimeMovementMissileDataset : DataSet
{
    [Authored] Timer _timer = new();
    [Authored] AnimationCurve _speedCurve = AnimationCurve.Linear(0, 1, 1, 1);

    public Timer Timer => _timer;
    public AnimationCurve SpeedCurve => _speedCurve;
}

public class LaunchedEnemyManifest : MBDataSetManifest
{
    [Authored] DSInstaller<LaunchedEnemyBaseSpeedDataset> _directionalMissileDataset = new();
    [Authored] DSInstaller<TargetedLaunchedEnemyDataset> _targetedMissileDataset = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _directionalMissileDataset.InstallField(actor);
        _targetedMissileDataset.InstallField(actor);
    }
}

public class LockableLaunchedEnemyManifest : LaunchedEnemyManifest
{
    [Authored] DSInstaller<LockableLaunchedEnemyDataset> _lockableDataset = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        base.OnInstallManifestData(actor);
        _lockableDataset.InstallField(actor);
    }
}

public class CirclingMissileManifest : TemplateSingleDataManifest<CirclingMissileDataset>;

public class RedirectedMissileManifest : TemplateSingleDataManifest<RedirectedMissileDataset>;

public class WavingMissileManifest : TemplateSingleDataManifest<WavingMissileDataset>;

public class SpeedOverTimeMovementMissileManifest : TemplateSingleDataManifest<SpeedOverTimeMovementMissileDataset>;
