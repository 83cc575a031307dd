/*
 * The attacks of one boss share a base class that looks up the target and body parts, holds the
 * tag against turning and fires projectiles. The laser and the ground slam place a mark through
 * Telegraph.Run and strike in its callback, which can come after the exit. The ranged attack moves
 * a temporary aim target along an arc and fires towards it. The whip casts along its segments on
 * each update. A sweep or a series of columns can outlast the exit too, and is ended in
 * WhenDisabled.
 */
namespace Blastrix;

/// <summary>The base class of Razivod's attacks. While one runs, a tag prevents the boss from turning.</summary>
public abstract class RazivodAttackState : MonoStateComponent
{
    /// <summary>The start scale of a mark that fills from its centre line outwards.</summary>
    protected static readonly Vector3 NoWidth = new(0, 1, 1);

    [Authored, Resolved]
    DSGetter<TransformRegistryDataSet> _transformRegistry = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<DS_ActorTargeting> _targetingData = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] GenericKey _blockRotationKey;

    /// <summary>Still set after the exit, for strikes that are still pending.</summary>
    protected IActor Boss { get; private set; } = null!;
    /// <summary>Null if the unit is wrecked or gone.</summary>
    protected Transform? Target => _targetingData.Required.ClosestTarget?.MovementTransform;

    protected override void OnEnter()
    {
        base.OnEnter();
        // The owner is kept, so that the exit takes the tag from the actor that got it.
        Boss = this.Owner();
        Boss.AddTag(_blockRotationKey.ID);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Boss.RemoveTag(_blockRotationKey.ID);
    }

    protected Transform Part(TransformKey key) => _transformRegistry.Required.Get(key);

    protected void Fire(SceneObject blueprint, Vector3 position, Vector3 direction)
    {
        // A mark may fill after the boss has died; nothing is fired then.
        if (!Boss.IsAlive()) return;
        var projectile = DefaultPoolProvider.Retrieve(blueprint, position, Quaternion.Identity)!;
        projectile.transform.Up = direction;
        projectile.GetComponent<IProjectile>()!.Initialize(Boss);
    }
}

/// <summary>Marks a line towards the target, then fires a laser along it.</summary>
public class State_RazivodLaserAttack : RazivodAttackState
{
    const float BeamSeconds = 0.7f;

    [Authored] EventField<HitBoxCast2DArgs> _hitBoxRequest = new();
    [Authored] SceneObject _rectangleIndicator;
    /// <summary>Has a line renderer that runs along its z axis.</summary>
    [Authored] SceneObject _laserFx;
    [Authored] SceneObject[] _effectsToApply = [];
    [Authored] TransformKey _spawnPositionKey;
    [Authored] float _indicatorCompleteDuration = 0.6f;

    protected override void OnEnter()
    {
        base.OnEnter();
        // The line is fixed at entry, so a target that moves while the mark fills can leave it.
        // Without a target there is no mark, but the boss is still kept from turning.
        if (Target is not { } target) return;
        var source = Part(_spawnPositionKey).Position;
        var way = (target.Position - source).XY();
        // This angle turns the mark's y axis towards the target: a way of (1, 0) gives Atan2(-1,
        // 0), which is -90 degrees, and a way of (0, 1) gives 0.
        var angle = float.RadiansToDegrees(MathF.Atan2(-way.X, way.Y));
        var indicator = GOPool!.Retrieve(_rectangleIndicator, source, Rotations.AboutZ(angle))!;
        Telegraph.Run(indicator, NoWidth, _indicatorCompleteDuration, () => Burn(indicator, angle));
    }

    void Burn(SceneObject indicator, float angle)
    {
        // An exit does not cancel the strike, because only IsAlive is checked and not IsRunning.
        if (!this.IsAlive()) return;
        // The mark's own collider is the hit area, so the strike covers what was shown.
        _hitBoxRequest.Raise(Actor, new(indicator.GetComponent<BoxCollider>()!, ClearHits: true, _effectsToApply));
        // The mark points along its y axis but the beam along its z axis, so the same angle needs
        // another rotation.
        var beam = GOPool!.Retrieve(_laserFx, indicator.transform.Position, Rotations.FromEuler(new(angle - 90, -90, 90)))!;
        var style = beam.GetComponent<LineRenderer>()!.Style;
        // The beam comes from the pool, where its last use left the width at 0.
        style.Width = 1;
        Tweens.To(() => style.Width, width => style.Width = width, 0, BeamSeconds, beam)
            .Then(() => beam.GetComponent<GOPoolMember>()!.ReturnToPool());
    }
}

/// <summary>Swings the boss's aim from the floor up over its head and fires along the way.</summary>
public class State_RazivodRangedAttack : RazivodAttackState
{
    const float TakeAimSeconds = 0.5f, ReturnSeconds = 1;
    /// <summary>In degrees clockwise from the right: 90 is straight down.</summary>
    const float RightStart = 50, LeftStart = 130, StraightUp = -90, CutMargin = 5;

    [Authored] SceneObject _projectileBlueprint;
    [Authored] float _delayBetweenSpawns;
    [Authored] float _arcAngleDegrees = 180;
    [Authored] float _rotationDuration = 2;

    AimControl _aimIk = null!;
    /// <summary>
    /// _oldAimTarget is the attack's target at entry, not what the aim control held before.
    /// ReleaseAim hands the aim to it.
    /// </summary>
    Transform? _oldAimTarget, _newAimTarget;
    Transform _circleCenter = null!;
    float _projectileSpawnTimer, _circleRadius, _startAngleDeg, _elapsedTime;
    bool _isRotating;

    protected override void OnEnter()
    {
        base.OnEnter();
        // The exit does not end a sweep, so one from the last entry may still be running and must
        // give up its aim first.
        ReleaseAim();
        if ((_oldAimTarget = Target) is null) return;
        _aimIk = Boss.sceneObject.GetComponentInChildren<AimControl>()!;
        _aimIk.Target = _newAimTarget = new SceneObject("AimTarget").transform;
        _newAimTarget.Position = _oldAimTarget.Position;
        _circleCenter = _aimIk.Ik!.AimTransform;

        // The X comes from the aim's centre, the height from the boss's own position. A way of (3,
        // 1) gives about -18 degrees, which counts as right; (-3, 1) gives about -162, which
        // counts as left.
        var way = _newAimTarget.Position.XY() - new Vector2(_circleCenter.Position.X, Boss.MovementTransform.Position.Y);
        var isRight = float.RadiansToDegrees(MathF.Atan2(-way.Y, way.X)) > StraightUp;
        (_circleRadius, _elapsedTime) = (way.Length(), 0);
        _startAngleDeg = isRight ? RightStart : LeftStart;
        // Sweeps from the right run to smaller angles, those from the left to larger ones.
        // CopySign replaces the sign that the last entry left in the field.
        _arcAngleDegrees = MathF.CopySign(_arcAngleDegrees, isRight ? -1 : 1);
        _newAimTarget.MoveTo(PointAt(_startAngleDeg), TakeAimSeconds).Then(() => _isRotating = true);
    }

    protected override void WhenTicked()
    {
        if (!_isRotating || _newAimTarget is null) return;
        _elapsedTime += Clock.Delta;
        _projectileSpawnTimer += Clock.Delta;
        var angle = _startAngleDeg + _arcAngleDegrees * (_elapsedTime / _rotationDuration).Clamp01();
        _newAimTarget.Position = PointAt(angle);
        if (_projectileSpawnTimer >= _delayBetweenSpawns)
        {
            _projectileSpawnTimer = 0;
            Fire(_projectileBlueprint, _circleCenter.Position, _circleCenter.Position.XY().DirectionTo(_newAimTarget.Position.XY()).XYZ());
        }
        // The sweep ends when its time is over or the angle is less than 5 degrees from
        // StraightUp. From the right with the default values, the angle falls from 50 by 90
        // degrees per second and passes -85 after 1.5 seconds.
        if (_elapsedTime < _rotationDuration && MathF.Abs(angle - StraightUp) >= CutMargin) return;

        _isRotating = false;
        // If the target is gone, the aim moves to where it already is, so the finish still follows
        // after the same delay.
        _newAimTarget.MoveTo((_oldAimTarget.OrNull() ?? _newAimTarget).Position, ReturnSeconds).Then(() =>
        {
            ReleaseAim();
            GetComponent<GOMultiState>()?.ForceFinish();
        });
    }

    // The attack is pooled, and may be disabled during a sweep when the boss dies.
    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        ReleaseAim();
    }

    /// <summary>
    /// The angle is negated because the fields count clockwise. With a radius of 4, 50 degrees
    /// gives a point about (2.6, -3.1) from the centre.
    /// </summary>
    Vector3 PointAt(float degrees) => _circleCenter.Position + Vector2.UnitX.Rotate(-degrees).XYZ() * _circleRadius;

    void ReleaseAim()
    {
        _isRotating = false;
        if (!_newAimTarget.IsAlive()) return;
        // The tween moves the object that is destroyed next, so it is killed first.
        Tweens.Kill(_newAimTarget);
        Objects.Destroy(_newAimTarget.sceneObject);
        // The ability's own exit may already have reset the aim.
        if (_aimIk.Target == _newAimTarget) _aimIk.Target = _oldAimTarget;
        _newAimTarget = null;
    }
}

/// <summary>Applies effects to every target that a segment of the whip touches, once per swing.</summary>
public class State_RazivodWhipAttack : RazivodAttackState
{
    const int MaxCircleCastHits = 8;

    [Authored] SceneObject[] _effectsToApply = [];
    [Authored] TransformKey _whipTransformKey;
    [Authored] float _circleCastRadius = 0.5f, _circleCastDistance = 1;
    [Authored] LayerMask _hitLayers;

    readonly CastHit[] _circleCastHits = new CastHit[MaxCircleCastHits];
    /// <summary>
    /// _detectedTransforms holds bodies rather than colliders, so a victim with several colliders
    /// is hit once per entry.
    /// </summary>
    readonly List<Transform> _whipChildren = [], _detectedTransforms = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        _whipChildren.Clear();
        _detectedTransforms.Clear();
        AddSegments(Part(_whipTransformKey));
        RegisterUpdate(UpdateMode.Update, Sweep);
    }

    void AddSegments(Transform segment)
    {
        _whipChildren.Add(segment);
        foreach (var child in segment.Children) AddSegments(child);
    }

    void Sweep()
    {
        foreach (var segment in _whipChildren)
        {
            var count = Physics.CircleCast(segment.Position.XY(), _circleCastRadius, segment.Right.XY(), _circleCastDistance, _hitLayers,
                _circleCastHits);
            // An applied effect may end this state, so IsRunning is checked before each hit. One
            // cast yields at most 8 hits, the size of the buffer.
            for (var i = 0; i < count && IsRunning; i++)
            {
                var hit = _circleCastHits[i];
                if (!hit.Collider!.GetFinalPointedCollider2DOwner(out var victim, out var body) || _detectedTransforms.Contains(body))
                    continue;
                _detectedTransforms.Add(body);
                ApplyHit(victim, hit.Point.XYZ());
            }
        }
    }

    void ApplyHit(IActor victim, Vector3 point)
    {
        foreach (var blueprint in _effectsToApply)
        {
            // The effect is added without beginning, so that the hit point and its position are
            // already set when it starts.
            var effect = victim.TryAddEffect(Boss, Actor, blueprint, beginEffect: false, setParentOnEnter: true, snapPosRotToParent: true);
            if (effect is null) continue;
            effect.TryGetDataSet<DamageDataset>()?.Set(null, null, point);
            effect.MovementTransform.Position = point;
            effect.BeginIfNot();
        }
    }
}

/// <summary>Marks a series of columns around the target, and drops a projectile down each.</summary>
public class State_GroundSlamProjectileSpawner : RazivodAttackState
{
    const float Scatter = 2;

    [Authored] SceneObject _rectangleIndicator;
    [Authored] float _indicatorLength;
    /// <summary>How far above the boss the projectiles start.</summary>
    [Authored] int _spawnPosYOffset;
    [Authored] SceneObject _projectileBlueprint;
    [Authored] int _projectileAmount;
    [Authored] float _delayBetweenSpawns;
    [Authored] float _indicatorCompleteDuration = 0.6f;

    /// <summary>
    /// A point in time on Clock.Now, not a countdown. It is kept between entries, so a new series
    /// may first wait out the last delay.
    /// </summary>
    float _projectileSpawnTimer;
    int _spawnedCount;
    bool _casted;

    protected override void OnEnter()
    {
        base.OnEnter();
        (_spawnedCount, _casted) = (0, true);
    }

    // The series continues after the exit, as long as there is a target.
    protected override void WhenTicked()
    {
        if (!_casted || Clock.Now <= _projectileSpawnTimer) return;
        _projectileSpawnTimer = Clock.Now + _delayBetweenSpawns;
        var target = Boss.IsAlive() ? Target : null;
        // The count rises before the comparison, so an amount of 3 gives three marks, and 0 or 1
        // both give one. A missing target or a dead boss ends the series without another mark.
        _casted = ++_spawnedCount < _projectileAmount && target is not null;
        if (target is not null) Mark(target.Position);
    }

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        _casted = false;
    }

    void Mark(Vector3 target)
    {
        // The first column stands right at the target, each later one up to 2 to either side.
        var x = target.X + (_spawnedCount == 1 ? 0 : Scatter * Chance.InsideUnitCircle.X);
        var top = new Vector3(x, Boss.MovementTransform.Position.Y + _spawnPosYOffset, target.Z);
        // Turned by 180 degrees, the mark runs downwards from the point where the projectile will
        // start.
        var indicator = GOPool!.Retrieve(_rectangleIndicator, top, Rotations.AboutZ(180))!;
        indicator.transform.LocalScale = new(1, _indicatorLength, 1);
        Telegraph.Run(indicator, NoWidth, _indicatorCompleteDuration, () => Fire(_projectileBlueprint, top, -Vector3.UnitY));
    }
}
