namespace Blastrix;

/// <summary>The enemies that a spawner has brought, and how many of them still live.</summary>
public class DS_EnemySpawner : DataSet
{
    int _aliveEnemyCount;

    /// <summary>Raised with the spawner, the old count and the new one.</summary>
    public event Action<IActor?, int, int>? onAliveEnemyCountChanged;

    /// <summary>In the order of their spawning. The dead stay until the spawner clears the list.</summary>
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
        enemy.IsAlive() && enemy.IsRunning && enemy.TryGetDataSet<LivingDataSet>() is { ShouldDieTrigger: false, IsDying: false, IsDead: false };
}

public class MNF_CharacterEnemySpawner : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_EnemySpawner> _spawnerData = new();

    public override void OnInstallManifestData(IActor? actor) => _spawnerData.InstallField(actor);
}
