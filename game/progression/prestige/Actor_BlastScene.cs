namespace Blastrix;

/// <summary>
/// Base class for cut-scenes in which TNT resets the map while the unit is in a safety cage. However a scene ends, the unit is free again,
/// and everything is as it was before.
/// </summary>
public abstract class Actor_BlastScene : CoreActor
{
    protected const string RequestID = "TNTExplosion";
    protected const float ReleaseSeconds = 0.5f;
    const float CageSettleOffset = 0.6f, SirenVolume = 0.5f, SirenFade = 0.5f;
    /// <summary>In seconds. The effects panel normally requests the reset after 5 seconds; if it does not, it has failed to open.</summary>
    const float LongestWaitForReset = 15;

    [Authored] EventField<ResetMapRequestArgs> _resetMapEvent = new();
    [Authored] EventField<CameraChangeArgs> _cameraChangeEvent = new();
    [Authored] EventField<FollowTargetChangeArgs> _changeFollowTarget = new();
    [Authored] EventField<Transform> _resetFollowTarget = new();
    [Authored] EventField _endCameraChangeEvent = new();
    [Authored] TimelineDirector _tntExplosionDirector;
    [Authored] GenericKey _explosionEffectPanelKey;
    [Authored] GenericKey _prestigeCameraKey;
    [Authored] Transform _tntObject;
    /// <summary>Visible from the siren until the reset is over.</summary>
    [Authored] SceneObject[] _explosionActiveSceneObjects = [];
    [Authored] Transform _cageSnapPoint;
    [Authored] Transform _cageReleasePoint;
    [Authored] AnimationCurve _cageMovementPositionXCurve;
    [Authored] AnimationCurve _cageMovementPositionYCurve;
    [Authored] AnimationCurve _cageMovementScaleCurve;
    [Authored] float _snapDuration = 0.5f;
    [Authored] float _snapScale = 0.5f;
    [Authored] AudioSource _sirenSound;

    IBlastrixMovementController? _blastrixMovementController;
    CancellationTokenSource? _scene;
    Action? _onReset;
    bool _wasMapReset;

    protected bool IsPlaying { get; private set; }
    protected static Transform Unit => BRIXPlayerHelper_Blastrix.MovementTransform;

    /// <summary>Where the unit is locked during the blast.</summary>
    public Vector3 GetSnapPosition() => _cageSnapPoint.Position;

    protected override void OnStop()
    {
        base.OnStop();
        _scene?.Cancel();
        End();
    }

    /// <summary>Plays a scene, unless one is already playing. Returns whether the map was reset.</summary>
    /// <param name="onReset">
    /// Called in the frame of the reset. What belongs to it must be saved there, in case the game is closed meanwhile.
    /// </param>
    protected async Task<bool> Play(Func<Task> scene, Action onReset)
    {
        if (IsPlaying) return false;
        (IsPlaying, _wasMapReset, _onReset) = (true, false, onReset);
        _scene = _scene.RefreshToken();
        try { await scene(); }
        catch (OperationCanceledException) { }
        catch (Exception error) { Log.Exception(error); }
        End();
        return _wasMapReset;
    }

    protected Task Pause(float seconds) => Wait.Seconds(seconds).For(_scene!.Token);
    protected Task NextFrame() => Wait.Frame.For(_scene!.Token);

    /// <summary>Takes the unit and the camera.</summary>
    protected void Hold()
    {
        _blastrixMovementController = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixMovementController>();
        _blastrixMovementController.RequestFreezeMovement(RequestID, resetVelocity: true);
        _cameraChangeEvent.Raise(this, new(_prestigeCameraKey, 0, 0));
        _changeFollowTarget.Raise(this, new(_tntObject, 0, 0));
    }

    protected void SoundAlarm()
    {
        _sirenSound.Volume = 0;
        _sirenSound.Play();
        _ = _sirenSound.VolumeTo(SirenVolume, SirenFade);
        ShowAlarm(true);
    }

    protected void ShowAlarm(bool isShown)
    {
        foreach (var part in _explosionActiveSceneObjects) part.SetActive(isShown);
    }

    /// <summary>Moves the unit into the cage.</summary>
    /// <param name="approach">The way to the cage, if it is far.</param>
    protected async Task MoveIntoCage(Func<Task>? approach = null)
    {
        await Pause(0.3f);
        var tumbling = StartRoutine(RotateOnMovement());
        if (approach is not null) await approach();
        SnapIntoCage();
        await Pause(_snapDuration);
        StopRoutine(tumbling);
        _ = Unit.TurnTo(0, 0.25f).Eased(Ease.OutSine);
    }

    void SnapIntoCage()
    {
        var seat = _cageSnapPoint.Position;
        Unit.MoveXTo(seat.X, _snapDuration).Eased(_cageMovementPositionXCurve);
        Unit.MoveYTo(seat.Y + CageSettleOffset, _snapDuration).Eased(_cageMovementPositionYCurve);
        Unit.MoveZTo(seat.Z, _snapDuration).Eased(_cageMovementPositionYCurve);
        Unit.ScaleTo(_snapScale, _snapDuration).Eased(_cageMovementScaleCurve);
    }

    static IEnumerator RotateOnMovement()
    {
        while (true)
        {
            var before = Unit.Position;
            yield return Wait.Frame;
            var moved = Vector3.Abs(Unit.Position - before);
            Unit.Rotation = Rotations.AboutZ(-100 * (moved.X + 2 * moved.Y + 3 * moved.Z)) * Unit.Rotation;
        }
    }

    /// <summary>Counts down, explodes, and completes when the smoke starts to clear over the new map.</summary>
    protected async Task Explode()
    {
        await Pause(3);
        _ = _sirenSound.VolumeTo(0, SirenFade);
        await Pause(SirenFade);
        _sirenSound.Stop();
        _tntExplosionDirector.sceneObject.SetActive(true);
        _tntExplosionDirector.Play();
        _resetMapEvent.Register(this, OnResetMap);
        GlobalServices.GetService<IGameStateDependentPanelProvideService>()
            .PreparePanel(_explosionEffectPanelKey, null, null, alsoOpen: true, BlastrixGameState.Release);

        for (var waited = 0f; !_wasMapReset; waited += Clock.Delta)
        {
            if (waited > LongestWaitForReset) throw new TimeoutException($"{_explosionEffectPanelKey.ID} did not ask for the map's reset.");
            await NextFrame();
        }
        await Pause(2);
        ToggleableRequestProvider.CloseToggleable(_explosionEffectPanelKey);
    }

    void OnResetMap(EventArgs _, ResetMapRequestArgs request)
    {
        if (_wasMapReset) return;
        _wasMapReset = true;
        _onReset!();
        if (GlobalDataSets.TryGetDataSet<DS_GameCloudSyncPersistent>(out var cloud)) cloud.RequestUpload(UploadID);
    }

    protected virtual string UploadID => RequestID;

    protected async Task Release()
    {
        ShowAlarm(false);
        _ = Unit.MoveTo(_cageReleasePoint.Position with { Z = 0 }, ReleaseSeconds);
        _ = Unit.ScaleTo(1, ReleaseSeconds).Eased(Ease.InOutSine);
        await Pause(ReleaseSeconds);
    }

    /// <summary>Resets everything that the cut-scene has changed, at any point.</summary>
    void End()
    {
        if (!IsPlaying) return;
        IsPlaying = false;
        _resetMapEvent.Unregister(this, OnResetMap);
        if (App.IsQuitting || !this.IsAlive() || !BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive()) return;

        StopAllRoutines();
        _sirenSound.Stop();
        _tntExplosionDirector.Stop();
        ShowAlarm(false);
        ToggleableRequestProvider.CloseToggleable(_explosionEffectPanelKey);
        OnEnded();

        if (_blastrixMovementController is null) return;
        Tweens.Kill(Unit);
        Unit.SetPositionAndRotation(_cageReleasePoint.Position with { Z = 0 }, Quaternion.Identity);
        Unit.LocalScale = Vector3.One;
        _blastrixMovementController.RequestUnFreezeMovement(RequestID);
        _blastrixMovementController = null;
        _endCameraChangeEvent.Raise(this);
        _resetFollowTarget.Raise(this, _tntObject);
    }

    protected virtual void OnEnded() { }
}
