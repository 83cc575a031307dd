namespace Blastrix;

public interface IPrestigeTNTActor : IBindableData
{
    bool IsPrestigeTNTWorking { get; }

    /// <summary>Completes when the cut-scene has ended. The result is whether the map was reset.</summary>
    /// <param name="onReset">
    /// Called in the frame of the reset. The reset must be recorded there, so that both are saved together: the game may be closed during
    /// the cut-scene.
    /// </param>
    Task<bool> RequestPrestigeTNTExplosion(Action onReset);
}

/// <summary>The prestige cut-scene: the unit is thrown into a safety cage, the TNT explodes, and the unit returns to an intact map.</summary>
public class Actor_PrestigeTNT : CoreActor, IPrestigeTNTActor
{
    const string RequestID = "TNTExplosion";
    const float CageSettleOffset = 0.6f, SirenVolume = 0.5f, SirenFade = 0.5f, ReleaseSeconds = 0.5f;
    /// <summary>In seconds. The effects panel normally requests the reset after 5 seconds; if it does not, it has failed to open.</summary>
    const float LongestWaitForReset = 15;

    [Authored] EventField<ResetMapRequestArgs> _resetMapEvent = new();
    [Authored] EventField<CameraChangeArgs> _cameraChangeEvent = new();
    [Authored] EventField<FollowTargetChangeArgs> _changeFollowTarget = new();
    [Authored] EventField<Transform> _resetFollowTarget = new();
    [Authored] EventField<bool> _rebasePlatformDarknessFadeRequest = new();
    [Authored] EventField _endCameraChangeEvent = new();
    [Authored] TimelineDirector _tntExplosionDirector;
    [Authored] GenericKey _explosionEffectPanelKey;
    [Authored] GenericKey _prestigeCameraKey;
    [Authored] SceneObject _container;
    [Authored] Transform _tntObject;
    [Authored] Transform _tntStartSnapPoint;
    [Authored] float _startDelay = 0.5f;
    /// <summary>Visible from the siren until the reset is over.</summary>
    [Authored] SceneObject[] _explosionActiveSceneObjects = [];
    [Authored] Transform _cageSnapPoint;
    [Authored] Transform _cageReleasePoint;
    [Authored] Spline _initialMovementSpline;
    [Authored] float _initialMovementSpeed = 5;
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

    public bool IsPrestigeTNTWorking { get; private set; }

    static Transform Unit => BRIXPlayerHelper_Blastrix.MovementTransform;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        this.ShareDataSet<IPrestigeTNTActor>(this);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        DataSetRegistry<IPrestigeTNTActor>.ShareData(this as IPrestigeTNTActor);
        BrixGameStateProvider.onPlayerInBaseChanged += ShowIfAvailable;
        ShowIfAvailable(BrixGameStateProvider.PlayerInBase);
    }

    protected override void OnStop()
    {
        base.OnStop();
        DataSetRegistry<IPrestigeTNTActor>.UnShareData(this as IPrestigeTNTActor);
        BrixGameStateProvider.onPlayerInBaseChanged -= ShowIfAvailable;
        _scene?.Cancel();
        End();
    }

    public async Task<bool> RequestPrestigeTNTExplosion(Action onReset)
    {
        if (IsPrestigeTNTWorking) return false;
        (IsPrestigeTNTWorking, _wasMapReset, _onReset) = (true, false, onReset);
        _scene = _scene.RefreshToken();
        try
        {
            await Begin();
            await MoveIntoCage();
            await Explode();
            await Release();
        }
        catch (OperationCanceledException) { }
        catch (Exception error) { Log.Exception(error); }
        End();
        return _wasMapReset;
    }

    void ShowIfAvailable(bool isInBase) =>
        _container.SetActive(GlobalServices.TryGetService<IPrestigeResetService>(out var prestige) && prestige.PrestigeAvailable);

    Task Pause(float seconds) => Wait.Seconds(seconds).For(_scene!.Token);
    Task NextFrame() => Wait.Frame.For(_scene!.Token);

    async Task Begin()
    {
        _rebasePlatformDarknessFadeRequest.Raise(this, false);
        _blastrixMovementController = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixMovementController>();
        _blastrixMovementController.RequestFreezeMovement(RequestID, resetVelocity: true);
        _cameraChangeEvent.Raise(this, new(_prestigeCameraKey, 0, 0));
        _changeFollowTarget.Raise(this, new(_tntObject, 0, 0));
        Unit.Position = _tntStartSnapPoint.Position;
        await Pause(_startDelay);

        _sirenSound.Volume = 0;
        _sirenSound.Play();
        _ = _sirenSound.VolumeTo(SirenVolume, SirenFade);
        ShowAlarm(true);
    }

    void ShowAlarm(bool isShown)
    {
        foreach (var part in _explosionActiveSceneObjects) part.SetActive(isShown);
    }

    async Task MoveIntoCage()
    {
        await Pause(0.3f);
        var tumbling = StartRoutine(RotateOnMovement());
        for (var travelled = 0f; travelled < _initialMovementSpline.Length; travelled += _initialMovementSpeed * Clock.Delta)
        {
            Unit.Position = _initialMovementSpline.PointAtDistance(travelled);
            await NextFrame();
        }
        Unit.Position = _initialMovementSpline.PointAt(1);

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

    async Task Explode()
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
        await Pause(3.5f);
    }

    void OnResetMap(EventArgs _, ResetMapRequestArgs request)
    {
        if (_wasMapReset) return;
        _wasMapReset = true;
        _onReset!();
        if (GlobalDataSets.TryGetDataSet<DS_GameCloudSyncPersistent>(out var cloud)) cloud.RequestUpload(RequestID);
    }

    async Task Release()
    {
        ShowAlarm(false);
        _ = Unit.MoveTo(_cageReleasePoint.Position with { Z = 0 }, ReleaseSeconds);
        _ = Unit.ScaleTo(1, ReleaseSeconds).Eased(Ease.InOutSine);
        await Pause(ReleaseSeconds);
    }

    /// <summary>Resets everything that the cut-scene has changed, at any point.</summary>
    void End()
    {
        if (!IsPrestigeTNTWorking) return;
        IsPrestigeTNTWorking = false;
        _resetMapEvent.Unregister(this, OnResetMap);
        if (App.IsQuitting || !this.IsAlive() || !BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive()) return;

        StopAllRoutines();
        _sirenSound.Stop();
        _tntExplosionDirector.Stop();
        ShowAlarm(false);
        ToggleableRequestProvider.CloseToggleable(_explosionEffectPanelKey);

        Tweens.Kill(Unit);
        Unit.SetPositionAndRotation(_cageReleasePoint.Position with { Z = 0 }, Quaternion.Identity);
        Unit.LocalScale = Vector3.One;
        _blastrixMovementController?.RequestUnFreezeMovement(RequestID);
        _blastrixMovementController = null;
        _endCameraChangeEvent.Raise(this);
        _resetFollowTarget.Raise(this, _tntObject);
    }
}
