namespace Blastrix;

/// <summary>The harpoon in its chamber. When touched, it pulls the unit in, retracts its rope, and unlocks the hook.</summary>
public class Actor_HookAbilityUnlock : Actor, INorvaneObject
{
    const string FreezeRequestID = "HookAbilityUnlock";
    const float PullSeconds = 0.25f, TurnSeconds = 0.15f;
    /// <summary>Gives the lock's listeners time before the ability is used.</summary>
    const int SettlingFrames = 3;

    [Authored] DSGetter<DS_InterLayer> _interLayer = new();
    [Authored] SceneObject _hookSceneObject;
    [Authored] Transform _hookCollectPosition;
    /// <summary>The point to which the rope is attached.</summary>
    [Authored] Transform _hookAttackPosition;
    [Authored] Trigger2DFilter _hookCollectTrigger;
    [Authored] GrappleHook _grappleHook;
    [Authored] Transform _hookGun;
    [Authored] ItemKeyProvider _hookItemKey;
    [Authored] AudioSource? _collectSound;
    IBlastrixMovementController? _freezeRequested;
    Tween? _pull, _turn;
    Vector3? _gunRest;

    DS_LockedItem HookLock => _hookItemKey.GetDataSet<DS_LockedItem>();

    protected override void OnBegin()
    {
        base.OnBegin();
        _interLayer.GetDataSet(this);
        if (HookLock.IsUnlocked)
        {
            StopIfNot();
            return;
        }
        _hookGun.LocalPosition = _gunRest ??= _hookGun.LocalPosition;
        _hookSceneObject.SetActive(true);
        _hookCollectTrigger.sceneObject.SetActive(true);
        _hookCollectTrigger.Register(OnTouched);
        _grappleHook.InitializePhases();
        _grappleHook.ThrowGrapple(_hookAttackPosition);
        StartRoutine(DarkenOnEntry());
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        _pull?.Kill();
        _turn?.Kill();
        _hookSceneObject.SetActive(false);
        DisarmTrigger();
        _interLayer.Data?.DarkenRequestingObjects.Remove(this);
        if (_freezeRequested.IsAlive()) _freezeRequested.RequestUnFreezeMovement(FreezeRequestID);
        _freezeRequested = null;
    }

    IEnumerator DarkenOnEntry()
    {
        while (!_interLayer.Required.IsPlayerInLayer) yield return Wait.Frame;
        _interLayer.Required.DarkenRequestingObjects.Add(this);
    }

    void OnTouched(Collider collider, IActor? unit)
    {
        if (unit is null) return;
        DisarmTrigger();
        StartRoutine(Collect(unit));
    }

    void DisarmTrigger()
    {
        _hookCollectTrigger.Unregister(OnTouched);
        _hookCollectTrigger.sceneObject.SetActive(false);
    }

    IEnumerator Collect(IActor unit)
    {
        _hookGun.MoveTo(_hookCollectPosition.Position, PullSeconds);
        _collectSound?.Play();
        yield return Wait.Frame;

        _freezeRequested = unit.GetDataSet<IBlastrixMovementController>();
        _freezeRequested.RequestFreezeMovement(FreezeRequestID, resetVelocity: true);
        var body = unit.MovementTransform;
        _turn = body.TurnTo(0, TurnSeconds);
        _pull = body.MoveTo(_hookCollectPosition.Position.WithZ(body.Position.Z), PullSeconds);
        yield return Wait.Seconds(PullSeconds);
        yield return _grappleHook.ReelGrapple(_hookAttackPosition, isLineer: false);

        _hookSceneObject.SetActive(false);
        HookLock.Lock!.Unlock();
        for (var frame = 0; frame < SettlingFrames; frame++) yield return Wait.Frame;

        var abilities = unit.GetDataSet<IAbilityUserService>();
        abilities.AddAbility(_hookItemKey);
        abilities.TryUseAbility(_hookItemKey, null);
        DS_GameCloudSyncPersistent.GlobalSingle.RequestUpload("UnlockHookAbility");
        StopIfNot();
    }
}
