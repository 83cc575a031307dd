using static Blastrix.BrixLayersHelper;

namespace Blastrix;

/// <summary>Turns the unit into a hammer: it repeatedly jumps and hits the ground, each time harder than before.</summary>
public class State_Bomb_Hammer : State_SpecialBomb
{
    public const string FreezeRequestKey = "Hammer";
    /// <summary>The ground probes are this much narrower than the unit, so that they do not hit walls beside it.</summary>
    const float Clearance = 0.1f;
    const float CeilingStep = 0.1f, ShakePerPower = 0.5f, SparkScalePerPower = 1.25f, RecoverTime = 0.5f;

    // The unit is moved without physics, so the probes must also find the map's own floor.
    static readonly int _ground = GetLayer(KnownLayers.Environment, KnownLayers.ForeGround, KnownLayers.BoundWalls);

    /// <summary>Power over the hits, from the first (0) to the last (1).</summary>
    [Authored] AnimationCurve _powerIncrementPerHammer = AnimationCurve.Constant(0, 1, 1);
    /// <summary>Followed by the camera until the first hit.</summary>
    [Authored] Transform _followTransform;
    /// <summary>The hammer's sprite, which swings back during the jump.</summary>
    [Authored] Transform _model;
    [Authored] float _swingAngle;

    [Authored] float _jumpSpeed = 1;
    /// <summary>The height of the jump at power 1.</summary>
    [Authored] float _jumpDistance = 1;
    [Authored] AnimationCurve _jumpMovementCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] AnimationCurve _jumpFollowTargetZPositionCurve = AnimationCurve.Constant(0, 1, 0);

    /// <summary>The length of each ground probe.</summary>
    [Authored] float _nailDistance = 1;
    /// <summary>The speed at power 1, over the seconds of the downward movement.</summary>
    [Authored] AnimationCurve _nailSpeedCurve = AnimationCurve.Constant(0, 1, 10);
    [Authored] float _nailFollowTargetZPositionResetDistance = 1;
    [Authored] ParticleSystem[] _nailFlowParticles = [];
    [Authored] SpriteRenderer[] _nailFlowSprites = [];
    [Authored] float _flowSpritesFadeInDuration;
    [Authored] ParticleSystem _nailSparkParticle;

    [Authored] AudioSource _movementSound;
    [Authored] AnimationCurve _moveUpSoundCurve = AnimationCurve.Constant(0, 1, 1);
    [Authored] AnimationCurve _moveDownSoundCurve = AnimationCurve.Constant(0, 1, 1);
    [Authored] AudioSource _hitSound;
    /// <summary>Volume by power.</summary>
    [Authored] AnimationCurve _hitSoundCurve = AnimationCurve.Constant(0, 1, 1);
    SpriteFader? _flowFader;

    /// <param name="HitPoint">The ground below the unit, or the end of the probe if it hit nothing.</param>
    readonly record struct NailCastData(bool DidHit, Vector2 HitPoint);

    public int HammerCount => BombAttributes.SpawnCount;
    SpriteFader FlowFader => _flowFader ??= new(_nailFlowSprites);

    protected override void OnEnter()
    {
        base.OnEnter();
        FlowFader.Show(0);
        if (!TakeControl()) return;
        Actor.MovementTransform.Rotation = Quaternion.Identity;
        FollowUnit();
        _model.sceneObject.SetActive(true);
        PlaceCamera(0);
        Lease.Follow(_followTransform);
        Lease.OnEnd(PutAway);
        StartRoutine(MainRoutine());
    }

    // Does nothing: the body is frozen, so no other module can move the unit before the last hit.
    protected override void OnControlLost() { }

    IEnumerator MainRoutine()
    {
        Lease.SettleUpright();
        for (var i = 0; i < HammerCount; i++)
        {
            var power = _powerIncrementPerHammer.Evaluate(HammerCount > 1 ? i / (HammerCount - 1f) : 0);
            yield return StartRoutine(JumpRoutine(power));
            yield return StartRoutine(NailRoutine(power));
            yield return StartRoutine(NailRoutine(power));
            _model.LocalScale = new(1.35f, 0.7f, 1);
            Lease.Own(_model.ScaleTo(1, RecoverTime).Eased(Ease.OutBack));
            yield return Wait.Seconds(RecoverTime);
        }
        Finish();
    }

    IEnumerator JumpRoutine(float power)
    {
        Lease.Freeze(FreezeRequestKey);
        Lease.SetSkinStatus(ShellVisualPartsStatus.SnappedToMax);
        var start = UnitBody.Position;
        var height = FreeHeight(_jumpDistance * power);
        _movementSound.Play();
        for (var timer = new Timer(height / _jumpSpeed); timer.Tick();)
        {
            var lift = _jumpMovementCurve.Evaluate(timer.Percentage).Clamp01();
            UnitBody.Position = start + Vector2.UnitY * height * lift;
            _model.LocalRotation = Rotations.AboutZ(_swingAngle * lift);
            PlaceCamera(_jumpFollowTargetZPositionCurve.Evaluate(timer.Percentage) * power);
            _movementSound.Volume = _moveUpSoundCurve.Evaluate(timer.ElapsedTime);
            yield return null;
        }
    }

    /// <summary>Returns how much of a jump fits below the ceiling.</summary>
    float FreeHeight(float wanted)
    {
        var hit = Probe(Vector2.UnitY, wanted);
        if (!hit) return wanted;
        var (toHit, height) = (hit.Point - UnitBody.Position, 0f);
        while (height < toHit.Y && Vector2.Distance(new(0, height), toHit) >= UnitRadius) height = Math.Min(height + CeilingStep, toHit.Y);
        return height;
    }

    CastHit Probe(Vector2 direction, float distance) =>
        Physics.CircleCast(UnitBody.Position + Vector2.UnitY * UnitRadius / 2, Math.Max(UnitRadius - Clearance, 0), direction,
            distance, _ground);

    void PlaceCamera(float offsetZ)
    {
        MoveToUnit();
        _followTransform.Position = UnitBody.transform.Position + Vector3.UnitZ * offsetZ;
    }

    IEnumerator NailRoutine(float power)
    {
        Lease.Freeze(FreezeRequestKey);
        Lease.SetSkinStatus(ShellVisualPartsStatus.SnappedToMin);
        foreach (var particles in _nailFlowParticles) particles.Play();
        _movementSound.Play();
        var (startTime, cameraOffset) = (Clock.Now, _followTransform.Position.Z - UnitBody.transform.Position.Z);
        while (true)
        {
            var (start, cast) = (UnitBody.Position, GetNailCast());
            var distance = Vector2.Distance(start, cast.HitPoint);
            for (var moved = 0f; moved < distance;)
            {
                var time = Clock.Now - startTime;
                moved = Math.Min(moved + _nailSpeedCurve.Evaluate(time) * power * Clock.Delta, distance);
                UnitBody.Position = Vector2.Lerp(start, cast.HitPoint, moved / distance);
                _model.LocalRotation = Quaternion.Slerp(_model.LocalRotation, Quaternion.Identity, (Clock.Delta * 20).Clamp01());
                FlowFader.Show(time < _flowSpritesFadeInDuration ? time / _flowSpritesFadeInDuration : 1);
                _movementSound.Volume = _moveDownSoundCurve.Evaluate(time);
                PlaceCamera(cameraOffset * (cast.DidHit ? ((distance - moved) / _nailFollowTargetZPositionResetDistance).Clamp01() : 1));
                yield return null;
            }
            if (cast.DidHit) break;
            yield return null;
        }
        Strike(power);
    }

    NailCastData GetNailCast()
    {
        var (position, hit) = (UnitBody.Position, Probe(-Vector2.UnitY, _nailDistance));
        return new(hit, position with { Y = hit ? hit.Point.Y : position.Y - _nailDistance });
    }

    void Strike(float power)
    {
        EndDrive();
        MoveToUnit();
        Lease.Shake(power * ShakePerPower);
        _nailSparkParticle.transform.LocalScale = new(power * SparkScalePerPower);
        _nailSparkParticle.Play();
        _hitSound.Volume = _hitSoundCurve.Evaluate(power);
        Log.Info("Hammer hit sound volume: " + _hitSound.Volume);
        _hitSound.Play();
        Explode(finishAfterExplosion: false, shakeScreen: false, radiusMultiplier: power);
        Lease.EndFollowing(_followTransform);
        Lease.Unfreeze(FreezeRequestKey);
    }

    void EndDrive()
    {
        _movementSound.Stop();
        foreach (var particles in _nailFlowParticles) particles.Stop();
        FlowFader.Show(0);
        _model.LocalRotation = Quaternion.Identity;
    }

    void PutAway()
    {
        if (!_model.IsAlive()) return;
        EndDrive();
        _model.LocalScale = Vector3.One;
        _model.sceneObject.SetActive(false);
    }
}
