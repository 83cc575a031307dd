namespace Blastrix;

/// <summary>Plays a sound at each wave of the radial spawning state on the same object.</summary>
public class PlaySoundOnBombSpawnedState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BrixSoundDataSet> _explosionSoundDataSet = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var spawnState = GetComponent<RadialSpawningBombState>()!;
        spawnState.OnSpawned += OnWave;
        UntilExit(() => spawnState.OnSpawned -= OnWave);
    }

    void OnWave()
    {
        _explosionSoundDataSet.Required.PlayRandom(1);
        FinishIfNot();
    }
}
