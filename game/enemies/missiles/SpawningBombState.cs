namespace Blastrix;

/// <summary>A bomb that fires the launcher on its own actor several times, optionally after an explosion.</summary>
[Toolkit]
public class SpawningBombState : State_BombExplosionControlBase
{
    [Authored] EventField<LauncherSpawnArgs> _launchEvent = new();
    [Authored] float _initialDelay;
    [Authored] bool _startWithExplosion = true;
    [Authored] int _iterationCount = 1;
    [Authored] float _iterationDelay;
    /// <summary>
    /// Lets the unit fire again after the first launch. The actor must not stop on finish then, or there are no further launches.
    /// </summary>
    [Authored] bool _releaseBombSlotAfterFirstIteration;

    /// <summary>Called at the start of every iteration.</summary>
    [RunTime] public Action? OnSpawned;

    protected override void OnEnter()
    {
        var entry = Entry;
        base.OnEnter();
        if (entry != Entry) return;
        if (_startWithExplosion) Explode(finishAfterExplosion: false, onExplosionEnded: StartSpawning);
        else StartSpawning();
    }

    protected virtual IEnumerator SpawnRoutine()
    {
        OnSpawned?.Invoke();
        yield return Wait.Frame;
        _launchEvent.Raise(Actor, new());
    }

    void StartSpawning() => this.StartCleanRoutine(Spawn(), ref _routine);

    IEnumerator Spawn()
    {
        yield return Wait.Frame;
        yield return Wait.Seconds(_initialDelay);
        for (var i = 0; i < _iterationCount; i++)
        {
            yield return SpawnRoutine();
            yield return Wait.Seconds(_iterationDelay);
            if (_releaseBombSlotAfterFirstIteration) Actor.CheckoutFinished(nameof(SpawningBombState));
        }
        FinishIfNot();
    }
}
