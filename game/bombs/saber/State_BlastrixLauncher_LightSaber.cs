namespace Blastrix;

/// <summary>Shows a light saber while a finger or the fire key is down, and points it in the steering direction.</summary>
public class State_BlastrixLauncher_LightSaber : State_BrixItemLauncher
{
    /// <summary>A player who changes from one steering key to another can lift both for this time. That must not cost a charge.</summary>
    const float LongestKeyChange = 0.4f;

    [Authored, Resolved] DSGetter<DS_LightSaberGun> _lightSaber = new();
    [Authored] float _turnSpeed = 10;
    [Authored] EventField<string> _textNotificationEvent = new();
    LauncherAim? _aim;
    float _idleSeconds, _drawnAt;

    protected override void OnEnter()
    {
        base.OnEnter();
        _aim ??= new(Actor.MovementTransform, _turnSpeed);
        RegisterUpdate(UpdateMode.Update, FollowAim);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _aim!.Reset();
    }

    protected override void HasTouchInputChanged(IActor unit, bool had, bool hasInput)
    {
        if (hasInput) DrawSaber();
        else PutAwaySaber();
    }

    // Ignore the request that comes with a lifted finger: a saber drawn by it would never be closed.
    protected override void FireTriggered(EventArgs args, FireRequest request)
    {
        if (PlayerInput.Required.HasInput) DrawSaber();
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
        if (Fire()) _drawnAt = Clock.Now;
    }

    void PutAwaySaber()
    {
        if (FiredActorInstance is not { } saber) return;
        saber.CheckoutFinished("LightSaber");
        if (Clock.Now < _drawnAt + State_LightSaber.SecondsBeforeCutting) _textNotificationEvent.Raise(Actor, "Keep holding to cut");
    }

    void FollowAim()
    {
        if (LauncherDataset.IsControlable) LookAt();
        // In the automatic mode, steering keys draw it too, although they don't count as holding it.
        _idleSeconds = PlayerInput.Required.HasInput ? 0 : _idleSeconds + Clock.Delta;
        if (_idleSeconds > LongestKeyChange) PutAwaySaber();
    }

    void LookAt() => _aim!.Follow(PlayerInput.Required);
}

/// <summary>Marks a launcher as the hilt of a light saber.</summary>
public class DS_LightSaberGun : DataSet;

public class MNF_LightSaberGun : TemplateSingleDataManifest<DS_LightSaberGun>;
