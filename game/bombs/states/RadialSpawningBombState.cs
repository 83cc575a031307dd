/*
 * Throws sub-bombs in waves spread over an arc. OnEnter starts the work directly or once a first
 * explosion has ended; Spawn then runs the waves one after another, and SpawnRoutine places and
 * throws the bombs of one wave. Subclasses can steer the fan by overriding the direction methods.
 * An optional second routine keeps the bomb on its unit, and the death event stops everything.
 */
namespace Blastrix;

/// <summary>A bomb that throws smaller bombs along an arc, in one or several waves.</summary>
public class RadialSpawningBombState : State_BombExplosionControlBase
{
    /// <summary>Settings for the smaller bombs.</summary>
    public struct SpawnedBombInfo
    {
        public SceneObject? BombBlueprint;
        public int BombSpawnCount;
        /// <summary>The distance from the bomb at which they appear.</summary>
        public float SpawnRadius;
        /// <summary>The arc in degrees.</summary>
        public float TotalRadius;
        public float DelayPerSpawn;
        public float Force;
        /// <summary>The direction of the middle of the arc.</summary>
        public Vector3 MiddleDirection;
    }

    [Authored, Resolved] DSGetter<ISubBombSpawnerService> _subBombSpawnerService = new();
    [Authored] EventField _playerDied = new();
    [Authored] protected SpawnedBombInfo _spawnedBomb;
    [Authored] float _initialDelay;
    /// <summary>If true, the bomb follows its unit.</summary>
    [Authored] bool _followPlayer;
    [Authored] bool _startWithExplosion = true;
    [Authored] bool _autoSpawn = true;
    [Authored] bool _limitSpawnedBombCountOnOneIteration;
    [Authored] int _maxSpawnedBombCountOnOneIteration = 1;
    [Authored] float _iterationDelay;
    /// <summary>If true, the unit can fire again after the first wave.</summary>
    [Authored] bool _releaseBombSlotAfterFirstIteration;
    Routine? _spawning, _followRoutine;
    Vector3 _initialDirection;

    /// <summary>Called at the start of every wave.</summary>
    [RunTime] public Action? OnSpawned;

    /// <summary>
    /// With a SpawnCount of 3 and a limit of 5, a wave has 3 bombs.
    /// </summary>
    public int SpawnedBombCountOnOneIteration => _limitSpawnedBombCountOnOneIteration
        ? Math.Min(_maxSpawnedBombCountOnOneIteration, BombAttributes.SpawnCount) : BombAttributes.SpawnCount;

    /// <summary>
    /// A SpawnCount of 10 with a limit of 4 gives 2.5, rounded up to 3 waves. The lower bound of 1
    /// prevents a division by zero.
    /// </summary>
    public int IterationCount => _limitSpawnedBombCountOnOneIteration
        ? (int)MathF.Ceiling(BombAttributes.SpawnCount / (float)Math.Max(1, _maxSpawnedBombCountOnOneIteration)) : 1;

    protected override void OnEnter()
    {
        var entry = Entry;
        base.OnEnter();
        if (entry != Entry) return;
        RegisterToEventField(_playerDied, OnPlayerDied);
        if (_followPlayer) _followRoutine = StartRoutine(Follow());
        // With a starting explosion, _autoSpawn is not read. If both flags are off, nothing is
        // thrown until StartSpawning is called.
        if (_startWithExplosion) Explode(finishAfterExplosion: false, onExplosionEnded: StartSpawning);
        else if (_autoSpawn) StartSpawning();
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_spawning);
        StopRoutine(_followRoutine);
    }

    /// <summary>Starts with the first wave, even if it is already running.</summary>
    protected void StartSpawning()
    {
        StopRoutine(_spawning);
        _spawning = StartRoutine(Spawn());
    }

    /// <summary>
    /// Turns the middle direction back by half the arc to get its first edge. For 90 degrees and 4
    /// bombs, the throws lie at -45, -15, 15 and 45 degrees from the middle.
    /// </summary>
    protected virtual Vector3 CalculateInitialDirection() =>
        Vector3.Transform(_spawnedBomb.MiddleDirection, Rotations.AboutZ(-_spawnedBomb.TotalRadius / 2));
    /// <summary>
    /// Read for each bomb, so an override can change the aim within a wave.
    /// </summary>
    protected virtual Vector3 GetInitialDirection() => _initialDirection;
    protected virtual float CalculateAnglePer() => RadialSteps.Between(SpawnedBombCountOnOneIteration, _spawnedBomb.TotalRadius);

    /// <summary>One wave.</summary>
    protected virtual IEnumerator SpawnRoutine()
    {
        OnSpawned?.Invoke();
        for (var i = 0; i < SpawnedBombCountOnOneIteration; i++)
        {
            var (center, direction) =
                (Actor.MovementTransform.Position, Vector3.Transform(GetInitialDirection(), Rotations.AboutZ(CalculateAnglePer() * i)));
            // The multiplier is taken at the full distance and then shortens it: a SpawnRadius of
            // 2 with a multiplier of 0.5 places the bomb 1 away.
            var distance =
                _spawnedBomb.SpawnRadius * ExplodeService.GetRadiusMultiplierAtDepth(center + direction * _spawnedBomb.SpawnRadius);
            Throw(_subBombSpawnerService.Required.SpawnSubBomb(center + direction * distance, Quaternion.Identity,
                useStackedAttributes: true), direction);
            yield return Wait.Seconds(_spawnedBomb.DelayPerSpawn);
        }
    }

    IEnumerator Spawn()
    {
        yield return Wait.Frame;
        yield return Wait.Seconds(_initialDelay);
        // Fixed only after the initial delay, and then kept for all waves.
        _initialDirection = CalculateInitialDirection();
        for (var wave = 0; wave < IterationCount; wave++)
        {
            yield return SpawnRoutine();
            yield return Wait.Seconds(_iterationDelay);
            if (_releaseBombSlotAfterFirstIteration) Actor.CheckoutFinished(nameof(RadialSpawningBombState));
        }
        FinishIfNot();
    }

    void Throw(IActor bomb, Vector3 direction)
    {
        // A sub-bomb without a rigidbody gets no push but still begins. Otherwise the old velocity
        // is cleared first, so that only the impulse sets its speed.
        if (bomb.TryGetDataSet<BasePhysicsDataSet>(out var physics) && physics.Rigidbody is { } body)
        {
            body.Type = BodyType.Dynamic;
            body.Velocity = default;
            body.AddForce(direction.XY() * _spawnedBomb.Force, ForceMode.Impulse);
        }
        bomb.BeginIfNot();
    }

    IEnumerator Follow()
    {
        // Has no end of its own; OnExit or the death event stops it.
        while (true)
        {
            Actor.MovementTransform.Position = Actor.FinalUser.MovementTransform.Position;
            yield return Wait.Frame;
        }
    }

    void OnPlayerDied(EventArgs args)
    {
        // Stops the waves and the following before finishing, so no further bomb is thrown.
        StopAllRoutines();
        FinishIfNot();
    }
}
