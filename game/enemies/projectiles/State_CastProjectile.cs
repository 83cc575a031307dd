/*
 * Entering the state looks up the fire point and registers Tick, which counts a timer down and
 * calls Fire when it runs out. Fire takes an instance from the pool, turns it towards its target
 * and launches it through IProjectile. After the last shot Tick finishes this state and forces the
 * GOMultiState on the same object to finish.
 */
namespace Blastrix;

/// <summary>Fires projectiles from a named point, straight ahead or at the closest target, then finishes its group of states.</summary>
public class State_CastProjectile : MonoStateComponent
{
    public enum ProjectileDirectionType { FirePointRight = 0, TargetDirection = 1 }

    const float StraightDistance = 5;

    [Authored, Resolved]
    DSGetter<TransformRegistryDataSet> _transformRegistry = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<DS_ActorTargeting> _targetingData = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] SceneObject _projectileBlueprint;
    [Authored] TransformKey _spawnPositionKey;
    [Authored] ProjectileDirectionType _directionType;
    [Authored] int _spawnCount = 1;
    [Authored] float _delayBetweenSpawns = 0.2f;
    Transform _firePoint = null!;
    float _timer;
    int _currentSpawnedCount;

    protected override void OnEnter()
    {
        base.OnEnter();
        (_firePoint, _timer, _currentSpawnedCount) = (_transformRegistry.Required.Get(_spawnPositionKey), 0, 0);
        RegisterUpdate(UpdateMode.Update, Tick);
    }

    void Tick()
    {
        // The timer starts at 0, so the first shot falls on the first tick. With 3 shots and a
        // delay of 0.2 they come at about 0, 0.2 and 0.4 seconds, and the state finishes with the
        // third.
        if (!IsRunning || IsFinished || (_timer -= Clock.Delta) > 0) return;
        Fire();
        _timer = _delayBetweenSpawns;
        if (++_currentSpawnedCount < _spawnCount) return;
        FinishIfNot();
        GetComponent<GOMultiState>()?.ForceFinish();
    }

    void Fire()
    {
        var from = _firePoint.Position;
        var enemy = _directionType == ProjectileDirectionType.TargetDirection ? _targetingData.Required.ClosestTarget : null;
        // Also aim ahead if the target has gone: without a position, a bomb would land at the thrower's feet.
        var target = enemy?.MovementTransform.Position ?? from + _firePoint.Right * StraightDistance;
        if (DefaultPoolProvider.Retrieve(_projectileBlueprint, from, Quaternion.Identity) is not { } projectile) return;
        // Must come before Initialize, because a linear shot reads its up direction there to set
        // its velocity.
        projectile.transform.Up = from.DirectionTo(target);
        projectile.GetComponent<IProjectile>()?.Initialize(this.Owner(), target);
    }
}
