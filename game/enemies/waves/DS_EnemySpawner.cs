namespace Blastrix;

/// <summary>A spawner's waves, the enemies that it has spawned, and how many of them are alive.</summary>
public class DS_EnemySpawner : DataSet
{
    [Authored, MayBeOmitted] Spline _spawnPath;
    /// <summary>Range of the horizontal distance from the unit at which enemies appear.</summary>
    public Vector2 SpawnDistanceRange;
    int _aliveEnemyCount;
    [Authored, MayBeOmitted] ActorDetectingArea _detector2D;
    public float DelayBetweenEachWave;
    /// <summary>The bosses, which appear one at a time after all other waves.</summary>
    public EnemySpawnWave BossWave = new();
    public List<EnemySpawnWave> SpawnWaves = [];
    /// <summary>A collectable that the last boss drops. The spawner finishes when it is collected.</summary>
    public SceneObject? BossRewardBlueprint;
    public float SpawnedEnemyHealthMultiplier = 1;

    /// <summary>Raised with the spawner, the old count and the new one.</summary>
    public event Action<IActor?, int, int>? onAliveEnemyCountChanged;

    public Spline SpawnPath => _spawnPath;
    public ActorDetectingArea Detector2D => _detector2D;

    /// <summary>In spawn order. Dead enemies stay until the spawner clears the list.</summary>
    public List<Actor> SpawnedActors { get; } = [];

    public int AliveEnemyCount
    {
        get => _aliveEnemyCount;
        set
        {
            var old = _aliveEnemyCount;
            _aliveEnemyCount = value;
            if (old != value) onAliveEnemyCountChanged?.Invoke(Actor, old, value);
        }
    }

    /// <summary>Whether a spawned enemy still exists and is neither dying nor dead.</summary>
    public static bool IsFighting([NotNullWhen(true)] IActor? enemy) =>
        enemy.IsAlive() && enemy.IsRunning
        && enemy.TryGetDataSet<LivingDataSet>() is { ShouldDieTrigger: false, IsDying: false, IsDead: false };
}

public class EnemySpawnWave
{
    /// <summary>Each enemy is picked from these at random.</summary>
    public SceneObject[] EnemyActorBlueprints = [];
    public int SpawnCount;
    [RunTime] public Action<EnemySpawnWave>? OnWaveStart;
}

public class MNF_CharacterEnemySpawner : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_EnemySpawner> _spawnerData = new();

    public override void OnInstallManifestData(IActor? actor) => _spawnerData.InstallField(actor);
}
