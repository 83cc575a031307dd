namespace Blastrix;

/// <summary>Turns the unit into a hovering turret. Its beam follows the aim, and causes explosions at a fixed rate where it hits.</summary>
public class State_Bomb_LaserTurret : State_BlastrixGun
{
    const string FreezeRequestKey = "Laser";
    const float HopSpeed = 5, HopDuration = 0.5f, FoldDuration = 0.5f;

    /// <summary>The skin's animations that unfold the turret, and fold it back.</summary>
    [Authored] GenericKey _settleAnimationGK;
    [Authored] GenericKey _settleAnimationGK_OFF;
    [Authored] LineRenderer _laser;
    [Authored] SceneObject _laserHit;
    bool _isUnfolded;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (IsFinished) return;
        Gun.IterationCount = Gun.IterationDelay > 0 ? (BombAttributes.Duration / Gun.IterationDelay).RoundToInt() : 0;
        UnitBody.AngularVelocity = 0;
        Lease.Own(UnitBody.TurnTo(0, HopDuration));
    }

    protected override IEnumerator InitialDelayRoutine()
    {
        if (!TakeControl()) yield break;
        Lease.SetSkinStatus(ShellVisualPartsStatus.SnappedToMax);
        Lease.OnEnd(PackUp);
        PlayLauncherTimeline();
        PlaySkinAnimation(_settleAnimationGK);
        while (IsUnitFrozen) yield return null;
        UnitBody.Velocity = new(0, HopSpeed);
        yield return null;

        _laserHit.SetActive(true);
        _laser.enabled = true;
        var isHovering = false;
        for (var timer = new Timer(Gun.InitialDelay); !timer.IsFinished;)
        {
            SetLaserBeam();
            var share = timer.Percentage;
            _laser.Fade(share, share * share, share * share);
            _laserHit.transform.LocalScale = new(share * share);
            timer.Tick();
            if (!isHovering && timer.ElapsedTime > HopDuration)
            {
                isHovering = true;
                UnitBody.AngularVelocity = 0;
                Lease.Freeze(FreezeRequestKey);
            }
            yield return null;
        }
    }

    protected override IEnumerator IterationRoutine()
    {
        var timer = new Timer(Gun.IterationDelay);
        for (var shot = 0; shot < Gun.IterationCount; shot++)
        {
            for (timer.Reset(); !timer.IsFinished;)
            {
                SetLaserBeam();
                timer.Tick();
                yield return null;
            }
            yield return ExplodeOnDirection(Gun.RadialDirectionInfo.MiddleVector);
        }
        HideBeam();
        PlaySkinAnimation(_settleAnimationGK_OFF);
        yield return Wait.Seconds(FoldDuration);
    }

    protected override CastHit Raycast(Vector3 origin, Vector3 direction)
    {
        var hit = base.Raycast(origin, direction);
        _laser.Span(GunDisplay.GunEndPoint.Position, hit ? hit.Point.XYZ() : origin + direction * RayLength, _laserHit);
        return hit;
    }

    void SetLaserBeam()
    {
        SetMiddleVector();
        var (origin, direction) = (GunDisplay.GunStartPoint.Position, Gun.RadialDirectionInfo.MiddleVector);
        SetRandomizedOriginAndDirection(ref direction, ref origin);
        Raycast(origin, direction);
    }

    void PlaySkinAnimation(GenericKey animation)
    {
        if (Lease.SkinInstance is not { } skin || skin.TryGetDataSet<TarvosAnimatedCharacterDataSet>()?.AnimPlayer is not { } player)
            return;
        player.enabled = true;
        skin.GetDataSet<TarvosAnimPlayDataSet>(animation.ID).PlayData.PlayOnAnimPlayer(player);
        _isUnfolded = animation == _settleAnimationGK;
    }

    void PackUp()
    {
        HideBeam();
        // If interrupted, the skin must fold its turret legs back in.
        if (_isUnfolded) PlaySkinAnimation(_settleAnimationGK_OFF);
    }

    void HideBeam()
    {
        _laser.enabled = false;
        _laserHit.SetActive(false);
    }
}
