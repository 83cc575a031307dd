namespace Blastrix;

/// <summary>Turns the unit into a spinning saw that the player steers through the rock. When its time is up, the blades fly off.</summary>
public class State_Bomb_Saw : State_SpecialBomb
{
    const float SparkReach = 0.5f, SparkPause = 0.1f, UprightTime = 0.5f;

    static readonly int _rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    [Authored, Resolved] DSGetter<BrixTimelineDataset> _timelineDataset = new();
    /// <summary>Seconds between two cuts.</summary>
    [Authored] float _digCooldown;
    /// <summary>Degrees per second.</summary>
    [Authored] float _rotationSpeed;
    [Authored] float _particleRotationSpeed;
    /// <summary>The distance of the cut from the unit at full input.</summary>
    [Authored] Vector2 _digPositionOffset;
    [Authored] SawBlades _sawBlades;
    [Authored] SawBombMovement _movement;
    [Authored] Transform _bladesParent;
    /// <summary>Each child is a spark emitter on the edge of the saw.</summary>
    [Authored] Transform _particlesParent;
    ParticleSystem[]? _particleSystems;
    Transform? _shell;

    ParticleSystem[] Sparks => _particleSystems ??=
        [.. Enumerable.Range(0, _particlesParent.ChildCount).Select(i => _particlesParent.GetChild(i).GetComponent<ParticleSystem>()!)];

    protected override void OnEnter()
    {
        base.OnEnter();
        Actor.MovementTransform.Rotation = Quaternion.Identity;
        FollowUnit();
        TakeShell();
        _sawBlades.ActivateBlades();
        PlayUntilEnd(_timelineDataset.Required);
        StartRoutine(Saw());
    }

    void TakeShell()
    {
        _shell = Lease.SkinInstance?.MovementTransform;
        if (Lease.SkinInstance?.GetDataSet<DS_BlastrixSkin>() is not { } skin) return;
        Tweens.Kill(_shell!);
        skin.Status = ShellVisualPartsStatus.SnappedToMax;
        Lease.ShowTurning();
        Lease.OnEnd(() => _shell!.TurnLocalTo(0, UprightTime).Then(() => skin.Status = ShellVisualPartsStatus.Dynamic));
    }

    IEnumerator Saw()
    {
        var spin = 0f;
        while (_sawBlades.Percentage < 1)
        {
            Spin(spin = _sawBlades.Percentage);
            yield return null;
        }

        _movement.Activate();
        StartRoutine(ThrowSparks());
        var (digging, digDelay) = (new Timer(BombAttributes.Duration), new Timer(_digCooldown));
        while (true)
        {
            if (digDelay.IsFinished)
            {
                Cut();
                digDelay.Reset();
                if (digging.IsFinished) break;
            }
            digDelay.Tick(Clock.Scale);
            digging.Tick(Clock.Scale);
            Spin(spin);
            yield return null;
        }

        foreach (var sparks in Sparks) sparks.Stop();
        Lease.RestartInput();
        _sawBlades.BreakBlades();
        _movement.Deactivate();
        Finish("SawBomb");
    }

    void Spin(float share)
    {
        var turn = Rotations.AboutZ(Clock.Delta * share * _rotationSpeed);
        _bladesParent.LocalRotation *= turn;
        _shell?.LocalRotation *= turn;
        _particlesParent.LocalRotation *= Rotations.AboutZ(Clock.Delta * share * _particleRotationSpeed);
    }

    void Cut()
    {
        var ahead = UnitInput.HasDirectionalInput ? UnitInput.InputDirection * UnitInput.Input * _digPositionOffset : default;
        Explode(finishAfterExplosion: false, customPosition: Actor.MovementTransform.Position + ahead.XYZ());
    }

    IEnumerator ThrowSparks()
    {
        var pause = Wait.Seconds(SparkPause);
        while (true)
        {
            foreach (var sparks in Sparks)
            {
                var center = _particlesParent.Position.XY();
                if (Physics.Raycast(center, center.DirectionTo(sparks.transform.Position.XY()), SparkReach, _rock)) sparks.Play();
                else sparks.Stop();
                yield return null;
                yield return null;
            }
            yield return pause;
        }
    }
}
