/*
 * Plays a pipe ride as one coroutine: it swaps the HUD for a panel, holds the unit, sucks it in,
 * moves it along the spline and throws it out. The current ride is kept in _ride from the accepted
 * request until End, and further requests are dropped meanwhile. A full ride finishes through
 * Throw and End, while Abort can cut in at whatever step the coroutine has reached and also
 * finishes through End. Hold and LetGo form a pair, tied by IsHeld, so that the unit is released
 * just once on either path.
 */
namespace Blastrix;

/// <summary>
/// Moves the unit from one section's pipe to another's. If the ride is interrupted, the unit is restored to its previous state.
/// </summary>
public class State_TerrainSectionTravel : MonoStateComponent, IDelegationObject
{
    /// <summary>
    /// The sound starts SoundLead before the suction ends, so the two waits in Travel are 1.85 and
    /// 0.15 seconds, 2 in sum.
    /// </summary>
    const float SuckingSeconds = 2, ThrowSeconds = 1, SoundLead = 0.15f;
    /// <summary>The share of its speed that the unit keeps when it leaves the pipe.</summary>
    const float ThrowShare = 0.25f;

    [Authored, Resolved] DSGetter<DS_SectionTravel> _platformPipe = new();
    [Authored, Resolved] DSGetter<DS_TerrainSectionsControl> _sectionsControl = DSGetter<DS_TerrainSectionsControl>.SingleGlobal();
    [Authored] EventField<TravelRequestArgs> _travelRequest = new();
    [Authored] EventField<TerrainTileTravelArgs> _terrainTileTravel = new();
    [Authored] EventField<CameraChangeArgs> _changeCamera = new();
    [Authored] EventField<string> _endCameraEvent = new();
    [Authored] SceneObject _blockMovement;
    PanelHold _panel = null!;
    Ride? _ride;

    /// <summary>Raised when the unit is free again. This ends the effect that blocks it.</summary>
    public event Action<IDelegationObject>? DelegationEnded;

    public int Priority => 0;
    public bool CanDelegate { get; set; }

    DS_SectionTravel Pipe => _platformPipe.Required;
    /// <summary>
    /// The overlay colour with zero alpha, so that fading changes the opacity but not the hue.
    /// </summary>
    Color Undarkened => Pipe.DarkenOverlayColor with { A = 0 };

    protected override void OnEnter()
    {
        base.OnEnter();
        _panel = new(this);
        RegisterToEventField(_travelRequest, OnTravelRequested);
        // The event is static, so without the matching removal it would keep calling this state
        // after its exit.
        BrixGameStateProvider.onPlayerReleasedChanged += OnReleasedChanged;
        UntilExit(() => BrixGameStateProvider.onPlayerReleasedChanged -= OnReleasedChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Abort();
    }

    /// <summary>
    /// The value is ignored: a change in either direction cuts the ride short.
    /// </summary>
    void OnReleasedChanged(bool isReleased) => Abort();

    void OnTravelRequested(EventArgs args, TravelRequestArgs request)
    {
        // A request during a ride, or while the player is not released, is dropped and not queued.
        if (_ride is not null || !BrixGameStateProvider.IsPlayerReleased) return;
        _ride = new(BRIXPlayerHelper_Blastrix.BlastrixActor!, PipeOf(request.FromPlatform), PipeOf(request.ToPlatform));
        // The route must exist before the coroutine runs, because Travel takes the duration of the
        // flight from the spline's length.
        Pipe.BuildRoute(_ride.From, _ride.To);
        StartRoutine(Travel(_ride));
    }

    /// <summary>
    /// Throws if no section has the key. The pipe is initialized before its data set is read.
    /// </summary>
    ITravelPipeController PipeOf(ItemKeyProvider key)
    {
        var pipe = _sectionsControl.Required.TerrainSections.First(section => TerrainSectionGetter.KeyOf(section) == key)
            .GetDataSet<DS_TerrainSection>().PipeEnterence!;
        pipe.InitializeIfNot();
        return pipe.GetDataSet<ITravelPipeController>();
    }

    IEnumerator Travel(Ride ride)
    {
        _sectionsControl.Required.IsTraveling = true;
        // Listeners get the same object in which End later sets TravelEnded, so one that keeps it
        // can see when the ride is over.
        _terrainTileTravel.Raise(Actor, ride.Tiles);
        ToggleableRequestProvider.CloseToggleable(Pipe.GameFocusedKey);
        var isLoading = true;
        // Either callback ends the wait below, so the ride goes on whichever of them is called.
        _panel.Prepare(Pipe.TravelingPanelKey, _ => isLoading = false, () => isLoading = false);
        while (isLoading) yield return Wait.Frame;
        ToggleableRequestProvider.OpenToggleable(Pipe.TravelingPanelKey);

        // The unit stays free until the panel wait is over. An abort before this point therefore
        // leaves its position alone.
        Hold(ride);
        ride.To.PrepareForExit();
        _changeCamera.Raise(Actor, new(Pipe.SuckingCameraKey, 0, 0));
        Pipe.ShowRoute(true);
        MoveLight(ride.From.EnterPoint.Position);
        Pipe.DarkenLayer.Color = Undarkened;
        Pipe.DarkenLayer.ColorTo(Pipe.DarkenOverlayColor, SuckingSeconds);
        // The suction time below is counted only from the end of this wait, whereas the darkening
        // has already begun.
        for (var entering = ride.From.PrepareForEnter(ride.Unit); !entering.IsCompleted;) yield return Wait.Frame;

        yield return Wait.Seconds(SuckingSeconds - SoundLead);
        Pipe.MovementStartSound.Play();
        yield return Wait.Seconds(SoundLead);
        _changeCamera.Raise(Actor, new(Pipe.PipeMovingCameraKey, 0, 0));
        yield return Wait.Frame;

        Pipe.ThrowingParticle.sceneObject.SetActive(true);
        Pipe.ThrowingParticle.Play();
        // The duration is length divided by speed: a route of 60 at speed 20 takes 3 seconds.
        for (var flight = new Timer(Pipe.Spline.Length / Pipe.MoveSpeed); flight.Tick();)
        {
            MoveLight(ride.Body.Position = Pipe.Spline.PointAt(flight.Percentage));
            yield return Wait.Frame;
        }

        Throw(ride);
        // The unit is already free here, but _ride is still set, so no new ride can start until
        // the throw is over.
        yield return Wait.Seconds(ThrowSeconds);
        End(ride);
    }

    /// <summary>
    /// Physics is switched off because Travel sets the position directly. The effect takes its
    /// duration from this state and ends when LetGo raises DelegationEnded.
    /// </summary>
    void Hold(Ride ride)
    {
        ride.IsHeld = true;
        ride.Unit.TryAddEffect(Actor.FinalUser, Actor, _blockMovement, beginEffect: true, setParentOnEnter: true, snapPosRotToParent: true,
            durationDelegation: this);
        ride.Skin?.Status = ShellVisualPartsStatus.SnappedToMax;
        ride.Physics.ActorDetectingAreaInvisibleRequesters.Add(Actor);
        ride.Physics.IsAllEnabled = false;
    }

    void MoveLight(Vector3 point) => Pipe.Light.transform.Position = point.WithZ(Pipe.Light.transform.Position.Z);

    /// <summary>
    /// LetGo must come before the velocity is set, as it switches physics back on. At a speed of
    /// 20, the unit leaves at 20 * 0.25 = 5.
    /// </summary>
    void Throw(Ride ride)
    {
        ride.Body.Position = ride.To.ExitPoint.Position;
        LetGo(ride);
        ride.Physics.Velocity = ride.To.ExitPoint.Up * Pipe.MoveSpeed * ThrowShare;
        ride.Growth = ride.Body.ScaleTo(1, ThrowSeconds).Eased(Ease.OutExpo);
        Pipe.Light.sceneObject.SetActive(false);
        Pipe.ExitFeedback?.Play();
        Pipe.DarkenLayer.ColorTo(Undarkened, ThrowSeconds);
    }

    /// <summary>
    /// Undoes Hold. A second call, such as an abort during the throw, returns at once. The event is
    /// raised before the unit is checked, so the effect is told to end even if the unit is gone.
    /// </summary>
    void LetGo(Ride ride)
    {
        if (!ride.IsHeld) return;
        ride.IsHeld = false;
        DelegationEnded?.Invoke(this);
        if (!ride.HasUnit) return;
        ride.Physics.ActorDetectingAreaInvisibleRequesters.Remove(Actor);
        // The route lies at the depth of the spline, so the unit is put back to depth 0.
        ride.Body.Position = ride.Body.Position.WithZ(0);
        ride.Physics.IsAllEnabled = true;
        ride.Skin?.Status = ShellVisualPartsStatus.Dynamic;
    }

    void Abort()
    {
        if (_ride is not { } cutShort) return;
        // Stop the coroutine first, or it would go on moving a unit that has been released.
        StopAllRoutines();
        if (cutShort.From.IsAlive()) cutShort.From.CancelEnter();
        // The growth must be killed before the scale is set, or it would overwrite it.
        cutShort.Growth?.Kill();
        if (cutShort.HasUnit)
        {
            cutShort.Body.LocalScale = Vector3.One;
            // Do not leave the unit on the route, most of which is in solid rock.
            if (cutShort.IsHeld) cutShort.Body.Position = cutShort.Tiles.TravelStartPosition;
        }
        LetGo(cutShort);
        End(cutShort);
    }

    /// <summary>
    /// Shared by finished and aborted rides, so it must cope with a ride stopped at any step, even
    /// before the route was shown or a camera was changed.
    /// </summary>
    void End(Ride ended)
    {
        _ride = null;
        if (ended.To.IsAlive()) ended.To.NotifyExitEnded();
        ended.Tiles.TravelEnded = true;
        _sectionsControl.Required.IsTraveling = false;
        // The HUD stays closed if the ride ended because the player is no longer released.
        if (BrixGameStateProvider.IsPlayerReleased) ToggleableRequestProvider.OpenToggleable(Pipe.GameFocusedKey);
        _panel.Release();

        Tweens.Kill(Pipe.DarkenLayer);
        Pipe.ShowRoute(false);
        Pipe.ThrowingParticle.Stop();
        Pipe.Spline.Clear();
        _endCameraEvent.Raise(Actor, Pipe.PipeMovingCameraKey.ID);
        _endCameraEvent.Raise(Actor, Pipe.SuckingCameraKey.ID);
    }

    sealed record Ride(IActor Unit, ITravelPipeController From, ITravelPipeController To)
    {
        public readonly TerrainTileTravelArgs Tiles =
            new() { TravelStartPosition = From.EnterPoint.Position, TravelEndPosition = To.ExitPoint.Position };
        public readonly BasePhysicsDataSet Physics = Unit.GetDataSet<BasePhysicsDataSet>();
        public bool IsHeld;
        public Tween? Growth;

        /// <summary>False if the level is being unloaded and the unit was destroyed first.</summary>
        public bool HasUnit => Unit.IsAlive() && Unit.IsRunning;
        public Transform Body => Physics.Rigidbody!.transform;
        /// <summary>
        /// Looked up on each use, so a skin that was swapped during the ride is the one that gets
        /// the new status. Null if there is no active skin.
        /// </summary>
        public DS_BlastrixSkin? Skin => Unit.GetDataSet<DS_BlastrixSkinOwner>().ActiveSkinInstance?.TryGetDataSet<DS_BlastrixSkin>();
    }
}

/// <summary>On an effect: its target can neither move nor fire, and its current bomb ends.</summary>
public class State_Effect_BlockUnit : MonoStateComponent
{
    const string FreezeRequestID = "BlockUnit";

    /// <summary>
    /// Each block is paired with its removal on exit, so the target is released however the effect
    /// ends. The effect registers itself as the blocker and removes only its own entry.
    /// </summary>
    protected override void OnEnter()
    {
        base.OnEnter();
        var (effect, target) = (Actor, Actor.UserActor!);
        var (unit, movement) = (target.GetDataSet<DS_Blastrix>(), target.GetDataSet<IBlastrixMovementController>());
        unit.ActiveUsableInstance.OrNull()?.StopIfNot();
        unit.ExplosionBlockers.Add(effect);
        UntilExit(() => unit.ExplosionBlockers.Remove(effect));
        movement.RequestFreezeMovement(FreezeRequestID, resetVelocity: true);
        UntilExit(() => movement.RequestUnFreezeMovement(FreezeRequestID));
    }
}
