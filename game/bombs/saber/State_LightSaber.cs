namespace Blastrix;

/// <summary>A blade that grows out of its launcher, cuts once per frame, and shrinks when its bomb ends.</summary>
public class State_LightSaber : State_BombExplosionControlBase
{
    public const float SecondsBeforeCutting = 0.5f;
    const float GrowSeconds = 0.75f;
    /// <summary>Rock within this many radii of the cut is still ahead of the blade.</summary>
    const float CutMargin = 1.6f;
    // Other bombs throw the unit out of a pit, but the blade cannot. So when it points up, it cuts a way for the unit even through rock
    // that is too hard.
    const float MinRadiusUpwards = 0.5f, MinRise = 0.2f;

    static readonly int _rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    [Authored, Resolved]
    DSGetter<DS_BlastrixUsableItemLauncher> _gunDisplay = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _unitPhysics = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    /// <summary>Rock ahead of the blade slows the unit down to this speed. Otherwise, it would fall through its own tunnel.</summary>
    [Authored] float _speedInRock = 3;
    /// <summary>The part of the blade that cuts.</summary>
    [Authored] Transform _lightTransform;
    [Authored] AudioSource _openSound;
    [Authored] AudioSource _moveSound;
    [Authored] float _soundMultiplier = 0.5f;
    /// <summary>Degrees per frame from which a movement counts as a swing.</summary>
    [Authored] float _soundThreshold = 5;
    Tween? _growth;

    Transform Blade => Actor.MovementTransform;

    protected override void OnEnter()
    {
        base.OnEnter();
        _openSound.Play();
        Blade.LocalScale = new(1, 0, 1);
        GrowTo(1);
        UntilExit(() => _growth?.Kill());
        _routine = StartRoutine(Cut());
        RegisterUpdate(UpdateMode.FixedUpdate, HoldBack);
        Actor.onActorCancelOrFinish += Close;
        UntilExit(() => Actor.onActorCancelOrFinish -= Close);
    }

    IEnumerator Cut()
    {
        for (var opening = new Timer(SecondsBeforeCutting); opening.IsRunning; opening.Tick())
        {
            SnapToHilt();
            yield return Wait.Frame;
        }
        while (true)
        {
            var before = Blade.Angle;
            SnapToHilt();
            PlaySwing(MathF.IEEERemainder(Blade.Angle - before, 360));
            var cut = ExplodeService.Create(_lightTransform.Position, _lightTransform.Angle, UsableItem.onExplosionCalculated,
                isUrgent: false, Actor.FinalUser);
            if (Blade.Up.Y > MinRise) cut.ExplosionRadius = Math.Max(cut.ExplosionRadius, MinRadiusUpwards);
            ExplodeService.Explode(cut);
            yield return Wait.Frame;
        }
    }

    void HoldBack()
    {
        var (unit, cut) = (_unitPhysics.Required.Rigidbody!, _lightTransform.Position);
        var reach = Vector2.Distance(unit.Position, cut.XY()) + CutMargin * ExplodeService.GetCalculatedRadius(cut);
        if (!Physics.Raycast(unit.Position, Blade.Up.XY(), reach, _rock)) return;
        var direction = HVectorMath.Normalize(unit.Velocity, out var speed);
        if (speed > _speedInRock) unit.SetVelocity(direction * _speedInRock);
    }

    void PlaySwing(float degrees)
    {
        if (!_moveSound.IsPlaying)
        {
            if (degrees <= _soundThreshold) return;
            _moveSound.Play();
        }
        _moveSound.Volume = (float.Lerp(_moveSound.Volume, degrees * _soundMultiplier, (Clock.Delta * 5).Clamp01()) + 0.1f).Clamp01();
    }

    void Close(UsableActorEventArgs end)
    {
        StopAllRoutines();
        UnregisterUpdate(UpdateMode.FixedUpdate, HoldBack);
        GrowTo(0).OnStep(SnapToHilt).Then(FinishIfNot);
    }

    Tween GrowTo(float length)
    {
        _growth?.Kill();
        return _growth = Blade.ScaleTo(new Vector3(1, length, 1), GrowSeconds).Eased(Ease.OutBack);
    }

    void SnapToHilt()
    {
        // A closing blade can outlive its launcher. Use the interpolated position, or the blade would jitter between physics steps.
        var hilt = _gunDisplay.Required.GunEndPoint;
        if (hilt.IsAlive()) Blade.SetPositionAndRotation(hilt.DrawnPosition, hilt.Rotation);
    }
}
