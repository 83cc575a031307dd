namespace Blastrix;

/// <summary>Fires volleys of rays from the unit's launcher. Each shot explodes where it hits and pushes the unit back.</summary>
public class State_BlastrixGun : State_SpecialBomb
{
    const string CheckoutReason = "GunBomb";
    /// <summary>Seconds between the initial push and the initial delay.</summary>
    const float PushSeconds = 0.5f;
    /// <summary>
    /// A missile's speed is increased by this factor times the unit's own speed towards the target, so that the unit never overtakes it.
    /// </summary>
    const float InheritedSpeed = 1.5f;

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _playerPhysics = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<DS_BlastrixGunBomb> _gunDataset = new();
    [Authored, Resolved] DSGetter<DS_BlastrixFallStick> _fallDataset = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] EventField _endInputEvent = new();
    readonly CastHit[] _hits = new CastHit[8];
    DS_BlastrixUsableItemLauncher _gunDisplayDataset = null!;
    BrixSoundDataSet? _ammoSoundDataset;
    float _lastMuzzleTime;
    int _missilesInFlight;

    /// <summary>Raised before and after each volley, with its middle direction.</summary>
    public event Action<Vector3>? OnShoot, OnShootEnded;
    public event Action? OnGunEnded;

    public DS_BlastrixGunBomb Gun => _gunDataset.Required;
    public float RayLength => BombAttributes.Range;
    public float ReverseForce => Gun.ReverseForce + Gun.ReverseForceModification;
    protected DS_BlastrixUsableItemLauncher GunDisplay => _gunDisplayDataset;

    protected override void OnGetData()
    {
        base.OnGetData();
        _gunDisplayDataset = Launcher;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        Gun.IterationCount = BombAttributes.ProjectileCount;
        _missilesInFlight = 0;
        UntilExit(() => Gun.ReverseForceModification = 0);
        if (Gun.FollowPlayer) FollowUnit();
        _routine = StartRoutine(MainRoutine());
    }

    IEnumerator MainRoutine()
    {
        if (Gun.BlastrixInitialVelocity != default)
        {
            _playerPhysics.Required.Velocity = Gun.BlastrixInitialVelocity.XYZ();
            yield return Wait.Seconds(PushSeconds);
        }
        yield return InitialDelayRoutine();
        if (IsFinished) yield break;

        // The recoil can throw the unit against a wall, which must not count as a hard landing.
        var fallStick = _fallDataset.Required;
        fallStick.DisablingMains.Add(this);
        Lease.OnEnd(() => fallStick.DisablingMains.Remove(this));
        yield return IterationRoutine();

        if (Gun.EndInputOnEnd)
        {
            _endInputEvent.Raise(Actor);
            Lease.PressKeysAgain();
        }
        OnGunEnded?.Invoke();
        Actor.CheckoutFinished(CheckoutReason);
        // Wait for the last missiles to hit.
        while (_missilesInFlight > 0) yield return Wait.Frame;
        Finish();
    }

    protected virtual IEnumerator InitialDelayRoutine()
    {
        yield return Wait.Seconds(Gun.InitialDelay);
    }

    protected virtual IEnumerator IterationRoutine()
    {
        var pause = Wait.Seconds(Gun.IterationDelay);
        for (var volley = 0; volley < Gun.IterationCount; volley++)
        {
            if (Gun.ImpulseStrength > 0) Gun.ImpulseEvent.Raise(Actor, new(Gun.ImpulseStrength));
            FlashMuzzle();
            GunDisplay.PlayAnimation();
            SetMiddleVector();
            var fan = Gun.RadialDirectionInfo;
            OnShoot?.Invoke(fan.MiddleVector);
            if (fan.DivisionCount <= 1) yield return ExplodeOnDirection(fan.MiddleVector);
            else
                foreach (var direction in RadialHelper.GetDirections(fan)) yield return ExplodeOnDirection(direction);
            OnShootEnded?.Invoke(fan.MiddleVector);

            if (Gun.AmmoParticle is { } shell)
            {
                yield return Wait.Frame;
                SpawnAmmoParticle(shell);
            }
            yield return pause;
            if (Gun.ReleaseBombSlotAfterFirstIteration) Actor.CheckoutFinished(CheckoutReason);
        }
    }

    void FlashMuzzle()
    {
        if (Gun.MuzzleParticle is not { } flash || Clock.Now - _lastMuzzleTime <= Gun.MinMuzzleTime) return;
        _lastMuzzleTime = Clock.Now;
        StartRoutine(GunShots.FlashMuzzle(GOPool!, flash, GunDisplay));
    }

    protected virtual void SetMiddleVector() => Gun.RadialDirectionInfo.MiddleVector = GunDisplay.GunDirection;

    /// <summary>Fires one shot, which takes a frame.</summary>
    protected IEnumerator ExplodeOnDirection(Vector3 direction)
    {
        var origin = GunDisplay.GunStartPoint.Position;
        SetRandomizedOriginAndDirection(ref direction, ref origin);
        var hit = Raycast(origin, direction);
        var endPoint = hit ? hit.Point.XYZ() : origin + direction * RayLength;
        if (Gun.MissileParticle is null) Land(endPoint, hit);
        else StartRoutine(MissileParticleRoutine(origin, endPoint, hit));
        if (ReverseForce > float.Epsilon) UnitBody.AddForce(-direction.XY() * ReverseForce, ForceMode.Impulse);
        yield return Wait.Frame;
    }

    protected virtual void SetRandomizedOriginAndDirection(ref Vector3 direction, ref Vector3 origin) =>
        GunShots.Scatter(ref direction, ref origin, Gun.SpawnPositionRandomness, Gun.DirectionRandomness);

    protected virtual CastHit Raycast(Vector3 origin, Vector3 direction)
    {
        var count = Physics.Raycast(origin.XY(), direction.XY(), RayLength, BrixLayersHelper.PhysicsInteractables, _hits);
        return GunShots.NearestHit(_hits.AsSpan(0, count), Actor.FinalUser);
    }

    protected virtual IEnumerator MissileParticleRoutine(Vector3 origin, Vector3 endPoint, bool didHit)
    {
        var (shot, muzzle) = (origin.DirectionTo(endPoint), GunDisplay.GunEndPoint.Position);
        var toEnd = HVectorMath.Normalize(endPoint - muzzle, out var distance);
        // Only show a missile if the target is in front of the muzzle, not between the two ends of the gun.
        if (Vector3.Dot(shot, toEnd) > 0)
        {
            var speed = Gun.MissileSpeed + MathF.Max(0, Vector2.Dot(toEnd.XY(), UnitBody.Velocity)) * InheritedSpeed;
            var start = Math3d.ProjectPointOnLine(origin, shot, muzzle);
            var flight = new Timer(speed > 0 ? distance / speed : 0);
            var missile = SpawnMissile(start, toEnd, flight.Duration);
            _missilesInFlight++;
            try
            {
                for (; flight.IsRunning; flight.Tick())
                {
                    missile.transform.Position = Vector3.Lerp(start, endPoint, flight.Percentage);
                    yield return Wait.Frame;
                }
            }
            finally
            {
                _missilesInFlight--;
                if (missile.IsAlive()) missile.Stop();
            }
        }
        Land(endPoint, didHit);
    }

    ParticleSystem SpawnMissile(Vector3 position, Vector3 direction, float seconds)
    {
        var missile = GOPool!.Retrieve(Gun.MissileParticle!, position, GunShots.Facing(direction))!.GetComponent<ParticleSystem>()!;
        if (Gun.ControlParticleParameters)
        {
            (missile.Duration, missile.Lifetime) = (seconds, seconds);
            if (Gun.MissileTrailWidth > float.Epsilon && seconds > 0) missile.Tail = Gun.MissileTrailWidth / seconds;
        }
        missile.sceneObject.SetActive(true);
        return missile;
    }

    void Land(Vector3 point, bool didHit)
    {
        if (didHit || !Gun.DontExplodeIfDontHit) Explode(finishAfterExplosion: false, customPosition: point, shakeScreen: false);
    }

    void SpawnAmmoParticle(SceneObject shell)
    {
        (_ammoSoundDataset ??= Gun.AmmoSoundDataset.GetDataSet(Actor))?.PlayRandom(1);
        GunShots.EjectShell(GOPool!, shell, GunDisplay, UnitBody.Velocity, Gun.AmmoParticleSpeedOffset);
    }
}

/// <summary>Plays a sound at every volley of the gun state on the same object.</summary>
public class PlaySoundOnGunShootState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BrixSoundDataSet> _explosionSoundDataSet = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var gun = GetComponent<State_BlastrixGun>()!;
        gun.OnShoot += Play;
        UntilExit(() => gun.OnShoot -= Play);
        // Needed if the gun ends without a volley: otherwise the bomb would never finish.
        gun.OnGunEnded += FinishIfNot;
        UntilExit(() => gun.OnGunEnded -= FinishIfNot);
    }

    void Play(Vector3 direction)
    {
        _explosionSoundDataSet.Required.PlayRandom(1);
        FinishIfNot();
    }
}
