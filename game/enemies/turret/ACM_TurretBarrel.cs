/*
 * Runs a turret barrel through detecting, aiming, winding up, firing and being destroyed. Two
 * areas feed it: the detection area sets the target and the shooting area lets the shot timer run.
 * Tick turns the barrel and starts a wind-up, and the shoot clip then calls back to release the
 * shell. _isShooting links these steps: it blocks turning and a second trigger until EndShot
 * clears it. Once health reaches zero, Tick only counts down to switching the object off.
 */
namespace Blastrix;

/// <summary>
/// Turns to the unit and shoots at it, but stays still during each shot's wind-up. It flies off when the turret is destroyed.
/// </summary>
public class ACM_TurretBarrel : ActorBehaviour
{
    [Authored] DSGetter<INumericAttribute> _healthAttribute = new();
    [Authored] Animator _animator;
    [Authored] SceneObject _projectileBlueprint;
    /// <summary>Its up axis is turned towards the unit.</summary>
    [Authored] Transform _rotationTransform;
    [Authored] ActorDetectingArea _detectionArea;
    [Authored] SceneObject _detectionIndicator;
    [Authored] ActorDetectingArea _shootingArea;
    [Authored] Transform _barrelEndPoint;
    /// <summary>Seconds between two shots, by the unit's distance.</summary>
    [Authored] AnimationCurve _shootIntervalForCloseness = new();
    [Authored] string _shootAnimationTrigger = "Shoot";
    /// <summary>A tag that the turret has during a wind-up.</summary>
    [Authored] GenericKey _attackingTag;
    [Authored] SceneObject _shootEffectBlueprint;
    [Authored] float _rotationSpeed = 90;
    [Authored] float _loseTargetDelay = 1;
    [Authored] SimplePlaySoundSettings _detectionSound = new(), _shootingStartSound = new(), _shootSound = new();
    [Authored] SceneObject _destroyVFX;
    [Authored] float _launchSpeedOnDestroy = 5;
    [Authored] float _launchTorqueOnDestroy = 360;
    [Authored] float _destroyedLifetime = 5;

    Transform? _playerTransform;
    Body _rigidbody2D = null!;
    bool _playerInShootingArea, _isShooting, _isLosingTarget, _isDestroyed;
    float _shootTimer, _loseTargetTimer, _destroyedTimer;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _rigidbody2D = GetComponent<Body>()!;
        // Undoes an earlier destruction, which leaves the body dynamic and away from its mount.
        _rigidbody2D.Type = BodyType.Static;
        transform.LocalPosition = default;
        var health = _healthAttribute.GetDataSet(Actor)!;
        (_destroyedTimer, _isDestroyed, _shootTimer) = (_destroyedLifetime, health.Current <= 0, GetShootInterval());
        health.onCurrentChanged += OnHealthChanged;
        _detectionArea.onActorEnter += OnDetectionEnter;
        _detectionArea.onActorExit += OnDetectionExit;
        _shootingArea.onActorEnter += OnShootingEnter;
        _shootingArea.onActorExit += OnShootingExit;
        _detectionIndicator.SetActive(false);
        // The unit may already be inside when the turret becomes active.
        if (_detectionArea.DetectedActors.FirstOrDefault() is { } unit) OnDetectionEnter(unit, null);
        // Read from the area directly, since no enter event comes for a unit that was inside
        // before the handlers were added.
        _playerInShootingArea = _shootingArea.HasAnyDetectedActor;
        RegisterUpdate(UpdateMode.Update, Tick);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _healthAttribute.Required.onCurrentChanged -= OnHealthChanged;
        _detectionArea.onActorEnter -= OnDetectionEnter;
        _detectionArea.onActorExit -= OnDetectionExit;
        _shootingArea.onActorEnter -= OnShootingEnter;
        _shootingArea.onActorExit -= OnShootingExit;
        // Clears the target and any wind-up, so the turret doesn't keep the attacking tag and a
        // restart begins without a target.
        LoseTarget();
        EndShot();
    }

    /// <summary>Called by the shoot clip at the moment of the shot.</summary>
    public void OnShootFromAnimationEvent()
    {
        // Destruction or a stop may have cancelled the wind-up while the clip was still playing.
        if (!_isShooting) return;
        EndShot();
        // Restarts the interval at the shot itself, so the wind-up doesn't shorten the pause that
        // follows.
        _shootTimer = GetShootInterval();
        var (muzzle, pool) = (_barrelEndPoint, Actor.GOPool!);
        var shell = pool.Retrieve(_projectileBlueprint, muzzle.Position, muzzle.Rotation)!.GetComponent<IActor>()!;
        // The user is set before the shell initializes and the direction before it begins, so both
        // are there for its starting code.
        shell.UserActor = Actor;
        shell.InitializeIfNot();
        shell.transform.Up = _rotationTransform.Up;
        shell.BeginIfNot();
        pool.Retrieve(_shootEffectBlueprint, muzzle.Position, muzzle.Rotation);
        _shootSound.PlaySound(muzzle.Position.XY());
    }

    void Tick()
    {
        if (_isDestroyed)
        {
            if ((_destroyedTimer -= Clock.Delta) <= 0) sceneObject.SetActive(false);
            return;
        }
        // Until the delay runs out the target is kept, so the barrel goes on following a unit that
        // has just left.
        if (_isLosingTarget && (_loseTargetTimer -= Clock.Delta) <= 0) LoseTarget();
        if (!_playerTransform.IsAlive()) return;
        if (!_isShooting) RotateTowardPlayer(_playerTransform.Position);
        // Outside the shooting area the timer is held at a full interval, so a unit that enters
        // always gets that long before the first wind-up. A pause stops the countdown.
        if (!_playerInShootingArea) _shootTimer = GetShootInterval();
        else if (!GameModeStatusProvider.IsGameModePaused && (_shootTimer -= Clock.Delta) <= 0 && !_isShooting) TriggerShoot();
    }

    void RotateTowardPlayer(Vector3 unit)
    {
        var way = unit - _rotationTransform.Position;
        var angle = _rotationTransform.Angle;
        // Subtracts 90 because the up axis does the aiming, then takes the shorter way round. For
        // a unit straight to the left the goal is 180 - 90 = 90; from an angle of -170 the
        // difference of 260 becomes -100.
        var turn = MathF.IEEERemainder(float.RadiansToDegrees(MathF.Atan2(way.Y, way.X)) - 90 - angle, 360);
        // The speed sets a share of the remaining turn, not degrees. At 90, a frame of 0.005
        // seconds covers 0.45 of it, and the clamp at 1 prevents overshooting in longer frames.
        _rotationTransform.Rotation = Rotations.AboutZ(angle + turn * (_rotationSpeed * Clock.Delta).Clamp01());
    }

    float GetShootInterval()
    {
        // Without a target there is no distance to evaluate, so the curve's first key serves, or 1
        // second if the curve has no keys.
        if (_playerTransform is not null)
            return _shootIntervalForCloseness.Evaluate(Vector2.Distance(transform.Position.XY(), _playerTransform.Position.XY()));
        return _shootIntervalForCloseness.Keys is [var first, ..] ? first.Value : 1;
    }

    /// <summary>
    /// The clip has to call OnShootFromAnimationEvent. Until it does, or the turret is destroyed or
    /// stopped, the barrel neither turns nor fires again.
    /// </summary>
    void TriggerShoot()
    {
        (_shootTimer, _isShooting) = (GetShootInterval(), true);
        Actor.AddTag(_attackingTag.ID);
        _animator.SetTrigger(_shootAnimationTrigger);
        _shootingStartSound.PlaySound(transform.Position.XY());
    }

    void EndShot()
    {
        // Removes the tag only if TriggerShoot added it, so this can also be called when no shot
        // is under way.
        if (_isShooting) Actor.RemoveTag(_attackingTag.ID);
        _isShooting = false;
    }

    void OnDetectionEnter(IActor unit, Collider? collider)
    {
        if (_isDestroyed) return;
        (_playerTransform, _isLosingTarget) = (unit.MovementTransform, false);
        _detectionIndicator.SetActive(true);
        _detectionSound.PlaySound(transform.Position.XY());
    }

    /// <summary>
    /// Only starts the delay. Entering again before it ends clears _isLosingTarget and keeps the
    /// target.
    /// </summary>
    void OnDetectionExit(IActor unit, Collider? collider) => (_isLosingTarget, _loseTargetTimer) = (true, _loseTargetDelay);
    void OnShootingEnter(IActor unit, Collider? collider) => (_playerInShootingArea, _shootTimer) = (true, GetShootInterval());
    void OnShootingExit(IActor unit, Collider? collider) => (_playerInShootingArea, _shootTimer) = (false, GetShootInterval());

    void LoseTarget()
    {
        (_isLosingTarget, _playerTransform) = (false, null);
        _detectionIndicator.SetActive(false);
    }

    void OnHealthChanged(IActor? actor, float old, float now)
    {
        // Reacts only when health falls from above zero to zero or less: 3 to 0 passes, while 5 to
        // 2 and 0 to 0 don't.
        if (old <= 0 || now > 0) return;
        _isDestroyed = true;
        LoseTarget();
        EndShot();
        _animator.SetTrigger("Destroyed");
        // Parented to the barrel, so the effect travels with it as it flies off.
        Objects.Clone(_destroyVFX, transform.Position, Quaternion.Identity).transform.SetParent(transform);
        // Has to come before the velocities, because a static body doesn't move.
        _rigidbody2D.Type = BodyType.Dynamic;
        // X lies between -1 and 1 while Y is 1, so the barrel leaves within 45 degrees of straight
        // up, and normalizing keeps the speed the same for any direction.
        _rigidbody2D.Velocity = Vector2.Normalize(new(Chance.Range(-1f, 1f), 1)) * _launchSpeedOnDestroy;
        _rigidbody2D.AngularVelocity = Chance.Range(-_launchTorqueOnDestroy, _launchTorqueOnDestroy);
    }
}
