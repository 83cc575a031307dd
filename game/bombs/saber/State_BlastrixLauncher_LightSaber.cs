namespace Blastrix;

/// <summary>Shows a light saber while a finger or the fire key is down, and points it in the steering direction.</summary>
public class State_BlastrixLauncher_LightSaber : State_BrixItemLauncher
{
    [Authored, Resolved] DSGetter<DS_LightSaberGun> _lightSaber = new();
    [Authored] float _turnSpeed = 10;
    LauncherAim? _aim;
    bool _isHeld;

    /// <summary>Steering alone does not draw the saber.</summary>
    bool IsHeld => PlayerInput.Required is { HasInput: true, OnlySteers: false };

    protected override void OnEnter()
    {
        base.OnEnter();
        _isHeld = IsHeld;
        _aim ??= new(Actor.MovementTransform, _turnSpeed);
        RegisterUpdate(UpdateMode.Update, FollowInput);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _aim!.Reset();
    }

    // Ignore the request that comes with a lifted finger: a saber drawn by it would never be closed.
    protected override void FireTriggered(EventArgs args, FireRequest request)
    {
        if (PlayerInput.Required.HasInput) DrawSaber();
    }

    protected override void OnBeforeBegin(IActor bomb)
    {
        LookAt();
        (bomb.MovementTransform.LocalRotation, bomb.MovementTransform.Position) = (Quaternion.Identity, LauncherDataset.GunEndPoint.Position);
    }

    void DrawSaber()
    {
        if (FiredActorInstance is not null) return;
        LookAt();
        Fire();
    }

    void FollowInput()
    {
        if (_isHeld != IsHeld)
        {
            _isHeld = !_isHeld;
            if (_isHeld) DrawSaber();
            else FiredActorInstance?.CheckoutFinished("LightSaber");
        }
        if (LauncherDataset.IsControlable) LookAt();
    }

    void LookAt() => _aim!.Follow(PlayerInput.Required);
}

/// <summary>Marks a launcher as the hilt of a light saber.</summary>
public class DS_LightSaberGun : DataSet;

public class MNF_LightSaberGun : TemplateSingleDataManifest<DS_LightSaberGun>;
