namespace Blastrix;

/// <summary>
/// Shows a light saber while a finger or the fire key is down, and points it in the steering direction. Quick presses share one saber, which
/// stays long enough to cut. A mere click draws none, because it is often meant for something else. Who lets go for a moment, to answer the
/// robot or to open the map, continues the same charge.
/// </summary>
public class State_BlastrixLauncher_LightSaber : State_BrixItemLauncher
{
    /// <summary>
    /// A player who presses again and again, or changes from one steering key to another, lifts all for up to this time. The saber
    /// must stay out then.
    /// </summary>
    const float LongestPause = State_LightSaber.SecondsBeforeCutting + 0.2f;
    const float LongestClick = 0.25f;
    /// <summary>The longest time from one cut to the next of the same charge, without the time in which a panel covers the view.</summary>
    const float LongestBreak = 4;
    const float Reach = 1, Upwards = 0.2f;

    [Authored, Resolved] DSGetter<DS_LightSaberGun> _lightSaber = new();
    [Authored] float _turnSpeed = 10;
    [Authored] EventField<string> _textNotificationEvent = new();
    LauncherAim? _aim;
    float _idleSeconds, _pressedAt, _breakLeft;
    /// <summary>Whether a press has not drawn it yet.</summary>
    bool _isWanted;
    bool _hasToldThatItRests;

    protected override bool IsPaid => _breakLeft > 0;

    protected override void OnEnter()
    {
        base.OnEnter();
        _breakLeft = 0;
        _aim ??= new(Actor.MovementTransform, _turnSpeed);
        RegisterUpdate(UpdateMode.Update, FollowAim);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _aim!.Reset();
        _isWanted = false;
    }

    protected override void HasTouchInputChanged(IActor unit, bool had, bool hasInput)
    {
        _hasToldThatItRests = false;
        if (hasInput) _pressedAt = Clock.Now;
        else if (Clock.Now > _pressedAt + State_LightSaber.SecondsBeforeCutting) PutAwaySaber();
        else if (_isWanted || FiredActorInstance is not null) _textNotificationEvent.Raise(Actor, "Keep holding to cut");
        _isWanted = hasInput && IsAutoShootActive;
    }

    // Ignore the request that comes with a lifted finger: a saber drawn by it would never be closed.
    protected override void FireTriggered(EventArgs args, FireRequest request)
    {
        if (!IsAutoShootActive || !PlayerInput.Required.HasInput || _isWanted && !State_PlayerFireRequester.IsFireHeld || Rests()) return;
        _isWanted = false;
        DrawSaber();
    }

    protected override void OnBeforeBegin(IActor bomb)
    {
        LookAt();
        (bomb.MovementTransform.LocalRotation, bomb.MovementTransform.Position) =
            (Quaternion.Identity, LauncherDataset.GunEndPoint.Position);
    }

    void DrawSaber()
    {
        if (FiredActorInstance is not null) return;
        LookAt();
        Fire();
    }

    void PutAwaySaber() => FiredActorInstance?.CheckoutFinished("LightSaber");

    void FollowAim()
    {
        if (LauncherDataset.IsControlable) LookAt();
        if (_isWanted && !(Mouse.IsHeld() && Clock.Now < _pressedAt + LongestClick) && !Rests())
        {
            _isWanted = false;
            DrawSaber();
        }
        // In the automatic mode, steering keys draw it too, although they don't count as holding it.
        _idleSeconds = PlayerInput.Required.HasInput ? 0 : _idleSeconds + Clock.Delta;
        if (_idleSeconds > LongestPause) PutAwaySaber();
        if (FiredActorInstance is not null) _breakLeft = LongestBreak;
        else if (_breakLeft > 0 && !PlayArea.IsCovered) _breakLeft -= Clock.Delta;
    }

    /// <summary>Returns whether the automatic mode saves the charge, because the saber would cut nothing in front of the unit.</summary>
    bool Rests()
    {
        var mode = Actor.FinalUser.GetDataSet<DS_PlayerBlastrix>().ExplodeInputState;
        if (mode != PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput || State_PlayerFireRequester.IsFireHeld
            || FiredActorInstance is not null || !IsInVain(PlayerInput.Required.InputDirection)) return false;
        if (!_hasToldThatItRests) _textNotificationEvent.Raise(Actor, "AUTO rests. The Light Saber can't cut this");
        return _hasToldThatItRests = true;
    }

    bool IsInVain(Vector2 aim)
    {
        var unit = Actor.FinalUser.MovementTransform.Position.XY();
        return aim.Y < Upwards && ObstacleAhead.Find(unit, aim, Reach).Collider is { } obstacle
            && (-unit.Y > DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth || obstacle.GetComponentInParent<Unbreakable>() is not null);
    }

    void LookAt() => _aim!.Follow(PlayerInput.Required);
}

/// <summary>Marks a launcher as the hilt of a light saber.</summary>
public class DS_LightSaberGun : DataSet;

public class MNF_LightSaberGun : TemplateSingleDataManifest<DS_LightSaberGun>;
