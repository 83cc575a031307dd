using static Blastrix.BrixLayersHelper;

namespace Blastrix;

/// <summary>Heats the unit until it melts the rock below it and sinks.</summary>
public class State_Bomb_MagmaMeltDown : State_SpecialBomb
{
    const float MeltOffset = 1 / 12f, ResetDuration = 0.01f;
    const float SparkReach = 0.75f, SparkInterval = 0.1f;

    /// <summary>If true, finishes right after the melting, without cooling down.</summary>
    [Authored] bool _finishAfterDiggingEnded;
    /// <summary>Seconds between two blasts.</summary>
    [Authored] float _diggingDelay;
    /// <summary>Seconds to heat up, and to cool down.</summary>
    [Authored] float _heatUpDuration;
    [Authored] SceneObject _meltOverlay;
    [Authored] ParticleSystem _glowParticle;
    /// <summary>Each child emits sparks while there is rock in its direction.</summary>
    [Authored] Transform _particlesParent;
    readonly List<ParticleSystem> _particleSystems = [];

    public float Duration => BombAttributes.Duration;

    IEnumerable<BlastrixVisualPart> GlowingParts =>
        Lease.SkinInstance?.TryGetDataSet<DS_BlastrixSkin>()?.ShellVisualParts.SelectMany(part => part.VisualParts) ?? [];

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_particleSystems.Count == 0) _particlesParent.sceneObject.GetComponentsInChildren(_particleSystems);
        Actor.MovementTransform.Rotation = Quaternion.Identity;
        Lease.OnEnd(StopParticles);
        Lease.OnEnd(() => HeatDownMaterials(ResetDuration));
        FollowUnit();
        StartRoutine(MainRoutine());
    }

    /// <summary>Called when the melting ends, before the unit cools down.</summary>
    protected virtual void HeatEnded() { }

    protected virtual void SunBombEnded() => Finish();

    IEnumerator MainRoutine()
    {
        // Continue even if this is refused: it also melts rock while something else steers the unit.
        Lease.TryTakeControl();
        _glowParticle.Play();
        var timeline = PlayLauncherTimeline();
        var sparks = StartRoutine(SparkRoutine());
        foreach (var part in GlowingParts) part.Glow(_heatUpDuration);
        yield return Wait.Seconds(_heatUpDuration);

        _meltOverlay.SetActive(true);
        var (melting, delay) = (new Timer(Duration), new Timer(_diggingDelay));
        while (true)
        {
            if (delay.IsFinished)
            {
                var below = (UnitBody.Position - new Vector2(0, MeltOffset)).XYZ();
                Explode(finishAfterExplosion: false, customPosition: below, shakeScreen: false, isUrgent: true);
                delay.Reset();
                if (melting.IsFinished) break;
            }
            melting.Tick(Clock.Scale);
            delay.Tick(Clock.Scale);
            yield return null;
        }

        StopRoutine(sparks);
        StopParticles();
        Lease.RestartInput();
        Lease.ReleaseControl();
        timeline?.StopIfNot();
        HeatEnded();
        if (!_finishAfterDiggingEnded)
        {
            HeatDownMaterials(_heatUpDuration);
            yield return Wait.Seconds(2 * _heatUpDuration);
        }
        SunBombEnded();
    }

    IEnumerator SparkRoutine()
    {
        var interval = Wait.Seconds(SparkInterval);
        while (true)
        {
            foreach (var sparks in _particleSystems)
            {
                var centre = _particlesParent.Position.XY();
                if (Physics.Raycast(centre, centre.DirectionTo(sparks.transform.Position.XY()), SparkReach,
                    GetLayer(KnownLayers.ForeGround)).IsHit) sparks.Play();
                else sparks.Stop();
                yield return null;
                yield return null;
            }
            yield return interval;
        }
    }

    void StopParticles()
    {
        foreach (var sparks in _particleSystems) sparks.Stop();
        _glowParticle.Stop();
        _meltOverlay.SetActive(false);
    }

    void HeatDownMaterials(float duration)
    {
        foreach (var part in GlowingParts) part.GlowReverse(duration);
    }
}

/// <summary>Melts its way down, then starts a sub-bomb at the bottom of the shaft.</summary>
public class State_Bomb_MeltingSuperNova : State_Bomb_MagmaMeltDown
{
    [Authored, Resolved] DSGetter<DS_Blastrix> _playerBombDataSet = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);

    protected override void HeatEnded()
    {
        var nova = (Actor)SpawnSubBomb(Actor.MovementTransform.Position, Quaternion.Identity, useStackedAttributes: true);
        // The sub-bomb outlives this bomb, which is pooled and may be reused by then. So it belongs to the unit.
        nova.UserActor = Actor.UserActor;
        _playerBombDataSet.Required.ActiveUsableInstance = nova;
        nova.sceneObject.SetActive(true);
        nova.BeginIfNot();
    }
}
