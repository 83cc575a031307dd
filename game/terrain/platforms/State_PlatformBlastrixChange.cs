/*
 * Hides a skin change behind a ride on the base's lift. A request starts a routine that lowers the
 * lift, releases the new skin at the bottom, waits, and raises the lift again. The request in
 * progress is kept in a field, and its IsChanging flag stays true until the skin may be swapped.
 * Leaving the base or this state cuts the ride short through the same method that ends it
 * normally.
 */
namespace Blastrix;

/// <summary>Lowers the unit on the lift when its skin is changed at the base, and raises it again with the new one.</summary>
public class State_PlatformBlastrixChange : MonoStateComponent
{
    [Authored, Resolved]
    DSGetter<DS_PlatformEstablished> _rebasePlatform = new(DataSetInstallType.Single, DataSetAddressType.ContextOrUsers);
    [Authored] DSGetter<DS_BlastrixSkinOwner> _playerSkin = new();
    [Authored] EventField<ChangeBlastrixRequest> _changeBlastrix = new();
    [Authored] float _pumpBottomYPosition = -0.5f;
    [Authored] float _playerPumpOffset = 0.5f;
    [Authored] float _pumpMoveSpeed = 2;
    [Authored] float _durationInBottom = 0.5f;
    [Authored] float _pipeMoveSoundFadeDistance = 0.5f;
    /// <summary>The volume at the bottom (x), and from the fade distance on (y).</summary>
    [Authored] Vector2 _pipeMoveSoundVolumeRange = new(0.3f, 1);
    ChangeBlastrixRequest? _running;

    DS_PlatformEstablished Platform => _rebasePlatform.Required;
    AudioSource PipeSound => Platform.PipeMovementSound!;
    /// <summary>
    /// A destroyed skin instance is turned into a real null here, so that the null checks below
    /// also cover it.
    /// </summary>
    Transform? Skin => _playerSkin.Required.ActiveSkinInstance.OrNull()?.MovementTransform;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_changeBlastrix, OnChangeRequested);
        BrixGameStateProvider.onPlayerInBaseChanged += OnInBaseChanged;
        UntilExit(() => BrixGameStateProvider.onPlayerInBaseChanged -= OnInBaseChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Finish();
        Platform.BlastrixChangeSound!.Stop();
        Platform.ChangeBlastrixParticle!.Stop();
        Platform.ChangeBlastrixParticle.sceneObject.SetActive(false);
    }

    // A run must not start while the unit is down.
    void OnInBaseChanged(bool isInBase) => Finish();

    void OnChangeRequested(EventArgs args, ChangeBlastrixRequest request)
    {
        if (request.TargetedActor != _playerSkin.GetDataSet(Actor)!.Actor) return;
        // The answer is written back into the request. Away from the base it is false, and nothing
        // is animated.
        request.IsChanging = BrixGameStateProvider.PlayerInBase;
        if (!request.IsChanging) return;
        StopAllRoutines();
        // A newer request takes over: the older one is released so that it does not stay marked as
        // changing, and the lift goes on from its current height.
        _running?.IsChanging = false;
        _running = request;
        StartRoutine(Change(request));
    }

    IEnumerator Change(ChangeBlastrixRequest request)
    {
        // The game state may still be moving the same lift by tween, which would work against the
        // steps below.
        Tweens.Kill(Platform.Pump);
        yield return StartRoutine(MovePump(_pumpBottomYPosition));
        yield return Wait.Frame;

        // The swap is released only at the bottom. The skin is then placed again, because the
        // active instance may now be a different one.
        request.IsChanging = false;
        PlaceSkin();
        Platform.BlastrixChangeSound!.Stop();
        Platform.BlastrixChangeSound.Play();
        Platform.ChangeBlastrixParticle!.sceneObject.SetActive(true);
        Platform.ChangeBlastrixParticle.Restart();
        yield return Wait.Seconds(_durationInBottom);

        yield return StartRoutine(MovePump(Platform.RebasePumpActiveYPosition));
        Finish();
    }

    /// <summary>
    /// Moves at constant speed without overshooting, because the goal is clamped to one step around
    /// the current height. From 0 to -0.5 with steps of 0.2, the heights are -0.2, -0.4 and -0.5.
    /// The last step yields the goal itself, so the exact comparison ends the loop.
    /// </summary>
    IEnumerator MovePump(float goal)
    {
        PipeSound.Play();
        while (Platform.PumpHeight != goal)
        {
            var step = _pumpMoveSpeed * Clock.Delta;
            Platform.PumpHeight = Math.Clamp(goal, Platform.PumpHeight - step, Platform.PumpHeight + step);
            PlaceSkin();
            // With the default values, a lift 0.25 above the bottom gives a share of 0.5 and a
            // volume of 0.65.
            var share = (MathF.Abs(Platform.PumpHeight - _pumpBottomYPosition) / _pipeMoveSoundFadeDistance).Clamp01();
            PipeSound.Volume = float.Lerp(_pipeMoveSoundVolumeRange.X, _pipeMoveSoundVolumeRange.Y, share);
            yield return Wait.Frame;
        }
        PipeSound.Stop();
    }

    void PlaceSkin()
    {
        // Works in world space and changes only the height, so the skin follows the lift even
        // though it is not its child.
        if (Skin is { } skin) skin.Position = skin.Position with { Y = Platform.Pump.Position.Y + _playerPumpOffset };
    }

    /// <summary>Jumps to the end of a running change, so that the requested skin appears even if the animation is interrupted.</summary>
    void Finish()
    {
        // With no change in progress the lift is left alone, so callers need not check first.
        if (_running is not { } request) return;
        _running = null;
        StopAllRoutines();
        PipeSound.Stop();
        request.IsChanging = false;
        Platform.PumpHeight = Platform.RebasePumpActiveYPosition;
        // Removes the offset that following the lift has left on the skin.
        Skin?.LocalPosition = Vector3.Zero;
    }
}
