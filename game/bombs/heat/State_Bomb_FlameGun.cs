namespace Blastrix;

/// <summary>
/// Emits smoke, then a flame in the launcher's aim direction that burns the rock where it hits. The player can keep steering.
/// </summary>
public class State_Bomb_FlameGun : State_SpecialBomb
{
    const int FramesPerBlast = 3;
    const float FadeDuration = 0.5f, EffectDepth = -0.35f;

    [Authored] float _smokeDuration;
    [Authored] SceneObject _smokeParticle;
    [Authored] SceneObject _flameParticle;
    /// <summary>The length of the flame at the speeds set in content.</summary>
    [Authored] float _flameParticleInitialLength = 3.3f;
    [Authored] float _flameMinSpeedMultiplier = 0.3f;
    readonly Dictionary<ParticleSystem, FloatRange> _flameParticles = [];
    readonly CastHit[] _hits = new CastHit[8];
    DS_BlastrixUsableItemLauncher _gunDisplayDataset = null!;

    Vector3 Muzzle => Actor.MovementTransform.Position;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_flameParticles.Count == 0) RecordSpeeds();
        Lease.OnEnd(HideEffects);
        FollowUnit();
        StartRoutine(MainRoutine());
    }

    void RecordSpeeds()
    {
        List<ParticleSystem> systems = [];
        _flameParticle.GetComponentsInChildren(systems, includeInactive: true);
        foreach (var system in systems) _flameParticles[system] = system.Speed;
    }

    IEnumerator MainRoutine()
    {
        yield return null;
        _gunDisplayDataset = Launcher;
        var timeline = PlayLauncherTimeline();
        _smokeParticle.SetActive(true);
        yield return StartRoutine(AimFor(_smokeDuration));

        _flameParticle.SetActive(true);
        for (var timer = new Timer(BombAttributes.Duration); !timer.IsFinished;)
        {
            var direction = _gunDisplayDataset.GunDirection;
            var landing = ExplosionThrough(direction, BombAttributes.Range);
            ReachTo(landing);
            for (var frame = 0; frame < 2 * FramesPerBlast; frame++)
            {
                if (frame == FramesPerBlast) ExplosionNear(landing, direction);
                Aim();
                timer.Tick();
                yield return null;
            }
        }

        timeline?.StopIfNot();
        _flameParticle.GetComponent<ParticleSystem>()!.Stop();
        yield return StartRoutine(AimFor(FadeDuration));
        Lease.RestartInput();
        Finish();
    }

    IEnumerator AimFor(float seconds)
    {
        for (var timer = new Timer(seconds); !timer.IsFinished;)
        {
            Aim();
            timer.Tick();
            yield return null;
        }
    }

    /// <summary>Rotates the bomb so that its left side points in the aim direction.</summary>
    void Aim()
    {
        Actor.MovementTransform.Up = Vector3.Cross(_gunDisplayDataset.GunDirection, Vector3.UnitZ);
        _smokeParticle.transform.Position = _smokeParticle.transform.Position with { Z = EffectDepth };
        _flameParticle.transform.Position = _flameParticle.transform.Position with { Z = EffectDepth };
    }

    /// <summary>Explodes at the first obstacle, or at the full distance. Returns the position.</summary>
    Vector3 ExplosionThrough(Vector3 direction, float distance)
    {
        var count = Physics.Raycast(Muzzle.XY(), direction.XY(), distance, BrixLayersHelper.PhysicsInteractables, _hits);
        var hit = GunShots.NearestHit(_hits.AsSpan(0, count), Actor.FinalUser);
        var point = hit.IsHit ? hit.Point.XYZ() : Muzzle + direction * distance;
        Explode(finishAfterExplosion: false, customPosition: point, shakeScreen: false);
        return point;
    }

    /// <summary>Flames rise: the second blast of a pair is half a radius above the first.</summary>
    void ExplosionNear(Vector3 landing, Vector3 direction)
    {
        var upperSide = Vector3.Cross(direction.X > 0 ? Vector3.UnitZ : -Vector3.UnitZ, direction);
        var target = landing + upperSide * ExplodeService.GetCalculatedRadius(landing) / 2;
        ExplosionThrough(Muzzle.DirectionTo(target), Vector3.Distance(Muzzle, target));
    }

    void ReachTo(Vector3 landing)
    {
        var factor = Math.Max(Vector3.Distance(_flameParticle.transform.Position, landing) / _flameParticleInitialLength,
            _flameMinSpeedMultiplier);
        foreach (var (system, speed) in _flameParticles) system.Speed = new(speed.From * factor, speed.To * factor);
    }

    void HideEffects()
    {
        _flameParticle.SetActive(false);
        _smokeParticle.SetActive(false);
    }
}
