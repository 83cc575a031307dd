/*
 * Runs one visit to the table: OnBegin swaps in the table's gravity and speed limit, borrows the
 * player's unit through _lease and starts a game, and OnStop reverts this. A ball is waiting in
 * the launch lane, in play or lost, as told by _isWaitingForInput and _isBallLost;
 * EnterKickStartState, Launch and OnBallDrained lead into these states. Ticks read the input that
 * fits the state, fixed ticks limit and hold the ball, and triggers and collisions drive the
 * score, the ball count and the bridge. Score, ball count and CanInput live in the shared
 * DS_PinballGlobal.
 */
namespace Blastrix;

/// <summary>
/// A pinball table. While it runs, the player's unit is the ball. Everything that this changes about the unit and the physics is restored
/// when it stops.
/// </summary>
public class PinballActor : CoreActor
{
    /// <summary>
    /// The count starts at 0 and is compared with &lt;=, so the tutorial is raised at 0, 1, 2 and
    /// 3: the first four times that a ball enters the launch lane. ResetGame leaves the count
    /// alone.
    /// </summary>
    const int LastLaunchWithTutorial = 3;
    const float BallScale = 0.8f, BallMass = 0.1f, BallDrag = 0.1f;
    const float SecondsUntilPanel = 2.5f, SecondsUntilNextBall = 1;
    /// <summary>
    /// Lower limit for the divisor in ReadLaunch, so that a _timeToMaxKickStart of 0 gives a full
    /// pull almost at once instead of a division by zero.
    /// </summary>
    const float ShortestPull = 0.01f;
    /// <summary>A ball that rests for longer than this gets a push, unless it lies on a flipper.</summary>
    const float LongestRest = 1, RestingSpeed = 0.1f, PushSpeed = 2, FlipperReach = 1.4f, HeightOnFlipper = 0.2f;
    const int BridgeBelowBall = -4;

    [Authored, Resolved] DSGetter<DS_PinballGlobal> _pinballGlobal = DSGetter<DS_PinballGlobal>.SingleGlobal();
    [Authored] GenericKey _pinballPanelKey;
    [Authored] TriggerArea2D _kickStartTriggerArea, _deathTriggerArea;
    /// <summary>The impulse of a launch without and with a full pull.</summary>
    [Authored] float _kickStartForceMin = 20, _kickStartForceMax = 80;
    [Authored] float _timeToMaxKickStart = 1.5f;
    /// <summary>The visible pin, which moves down by 1 in its parent's space.</summary>
    [Authored] Transform? _kickStartPin;
    [Authored] float _gameGravity = -20;
    /// <summary>In units per step.</summary>
    [Authored] float _gameMaxSpeed = 1;
    /// <summary>In units per second.</summary>
    [Authored] float _maxBallVelocity = 15;
    [Authored] Surface _ballMaterial;
    /// <summary>Active during the game.</summary>
    [Authored] SceneObject _camObject;
    [Authored] PinballFlipper _leftFlipper, _rightFlipper;
    [Authored] AudioClip? _gameOverSound, _kickStartRefillSound, _springPullSound, _springReleaseSound;
    /// <summary>With this tag, the unit makes no sounds of its own.</summary>
    [Authored] GenericKey _blastrixSoundBlockerKey;
    [Authored] EventField _showPinballKickStartTutorial = new();
    /// <summary>Ends the visit. Only raised if the panel with the button for that cannot be shown.</summary>
    [Authored] EventField _pinballGameCompletedEvent = new();
    /// <summary>Attached to the ball.</summary>
    [Authored] SceneObject? _glowRing, _ballTrail;

    // The ball rolls over the bridge if it comes up the ramp, and below it from all other directions.
    [Authored] TriggerArea2D[] _bridgeUnderTriggers = [];
    [Authored] TriggerArea2D? _bridgeEnterTrigger;
    [Authored] Collider[] _bridgeUnderColliders = [], _bridgeUnderEnterActivationColliders = [];
    [Authored] Collider[] _bridgeUpperEnterActivationColliders = [], _bridgeUpperEnterDisableColliders = [];
    /// <summary>Keeps the ball from rolling up the ramp backwards.</summary>
    [Authored] Collider? _cageProtectCollider;
    [Authored] SpriteRenderer? _bridgeSprite;
    [Authored] SpriteRenderer[] _bridgeUpperSprites = [];

    /// <summary>
    /// TakeBall and Protect register an undo with OnEnd right beside the change that it reverts.
    /// New changes to the unit need the same, or they outlast the visit.
    /// </summary>
    [Authored] MovementLease _lease = new();
    Body? _ball;
    Vector2 _initialGravity;
    float _initialTopSpeed;
    bool _isWaitingForInput, _isPulling, _isBallLost;
    /// <summary>
    /// What each flipper was last told. Move compares with these, so that Flip and Release, which
    /// play sounds and apply torque, run only when the input changes.
    /// </summary>
    bool _leftFlipperActive, _rightFlipperActive;
    float _currentTensionTime, _restSeconds;
    int _kickStartTutorialShowedCount;

    static int BridgeAboveBall => DrawOrders.Get("Unit") + 19;

    /// <summary>Whether a ball is in the launch lane.</summary>
    public bool IsWaitingForLaunch => _isWaitingForInput;
    public DS_PinballGlobal PinballGlobal => _pinballGlobal.Required;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _pinballGlobal.GetDataSet(this);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        // Done once per visit and not in ResetGame, so a prize that was claimed stays claimed when
        // the player restarts the game at the same table.
        foreach (var prize in PinballGlobal.Prizes) prize.Claimed = false;
        (_initialGravity, _initialTopSpeed) = (Physics.Gravity, Physics.TopSpeed);
        (Physics.Gravity, Physics.TopSpeed) = (new(0, _gameGravity), _gameMaxSpeed);
        BlastrixPhysicsTimeScale.RequestHighQualityPhysics(this);
        _camObject.SetActive(true);
        ReleaseCameraLimit(true);
        Listen(true);
        // Must come before ResetGame, because EnterKickStartState uses _ball without a null check.
        TakeBall();

        ResetGame();
        GlobalServices.TryGetService<IGameStateDependentPanelProvideService>(out var panels);
        // Only prepares the panel. OnPanelPrepared opens it after a delay, and OnPanelLost ends
        // the visit.
        panels?.PreparePanel(_pinballPanelKey, OnPanelPrepared, OnPanelLost, alsoOpen: false);
    }

    protected override void OnStop()
    {
        base.OnStop();
        // Cancels a pending ServeNextBall, which would otherwise use _ball after it was set to
        // null, and a pending opening of the panel.
        StopAllRoutines();
        Listen(false);
        ReleaseFlippers();
        ResetHolders();
        PinballGlobal.CanInput = false;
        _camObject.OrNull()?.SetActive(false);
        ReleaseCameraLimit(false);
        _lease.Dispose();
        // From here on, both tick methods return early and IsBall is false for every actor, until
        // the next TakeBall.
        _ball = null;
        (Physics.Gravity, Physics.TopSpeed) = (_initialGravity, _initialTopSpeed);
        BlastrixPhysicsTimeScale.ReleaseHighQualityPhysics(this);
        ToggleableRequestProvider.CloseToggleable(_pinballPanelKey);
    }

    protected override void WhenTicked()
    {
        if (!IsRunning || _ball is null) return;
        // Runs every tick while input is blocked, which costs little because Move ignores a
        // flipper that is already released.
        if (!PinballGlobal.CanInput) ReleaseFlippers();
        else if (_isWaitingForInput) ReadLaunch();
        else ReadFlippers();
    }

    // Before each step, because impulses can make the ball much faster than this.
    protected override void WhenFixedTicked()
    {
        if (!IsRunning || _ball is null) return;
        var speed = _ball.Velocity.Length();
        // Scales the whole vector, which keeps the direction: at speed 30 with a limit of 15, both
        // components are halved.
        if (speed > _maxBallVelocity) _ball.Velocity *= _maxBallVelocity / speed;
        // Repeated before each step, because the ball stays dynamic in the lane and gravity would
        // pull it away from the launch point.
        if (_isWaitingForInput) HoldBall();
        else PushIfStuck(_ball, speed);
    }

    // It could come to rest on an edge.
    void PushIfStuck(Body ball, float speed)
    {
        var isResting = ball.Simulated && ball.Type == BodyType.Dynamic && speed < RestingSpeed && !IsAt(_leftFlipper)
            && !IsAt(_rightFlipper);
        // Counts only unbroken rest: one step that is too fast, on a flipper or without simulation
        // sets it back to 0. With a step of 0.02 seconds, the push comes after about 50 steps.
        _restSeconds = isResting ? _restSeconds + Clock.FixedStep : 0;
        if (_restSeconds < LongestRest) return;
        _restSeconds = 0;
        ball.WakeUp();
        // Straight up, turned by at most 60 degrees to either side, so the push always has an
        // upward part of at least half its speed.
        ball.Velocity = Vector2.UnitY.Rotate(Chance.Range(-60f, 60f)) * PushSpeed;

        // Near the flipper's origin and clearly above it. An offset of (1, 0.3) counts, with a
        // length of about 1.04; (1, 0.1) does not, because the ball then lies beside the flipper
        // rather than on it.
        bool IsAt(PinballFlipper flipper)
        {
            var way = ball.Position - flipper.transform.Position.XY();
            return way.Length() < FlipperReach && way.Y > HeightOnFlipper;
        }
    }

    public void ResetGame()
    {
        PinballGlobal.CurrentBallCount = PinballGlobal.StartBallCount;
        PinballGlobal.TotalScore = 0;
        EnterKickStartState();
    }

    /// <summary>In a wide window, the walls of the map would keep the table out of the middle.</summary>
    void ReleaseCameraLimit(bool release)
    {
        if (!GlobalDataSets.TryGetDataSet<DS_BrixCamera>(out var camera)) return;
        if (release) camera.CameraLimitReleaseReqesting.Add(this);
        else camera.CameraLimitReleaseReqesting.Remove(this);
    }

    /// <summary>
    /// Adds or removes the same set of listeners, so that both lists cannot drift apart. Calls must
    /// alternate: adding twice would make each event count twice.
    /// </summary>
    void Listen(bool listen)
    {
        Follow(_kickStartTriggerArea, OnBallReturned);
        Follow(_deathTriggerArea, OnBallDrained);
        Follow(_bridgeEnterTrigger, OnBridgeEntered);
        foreach (var trigger in _bridgeUnderTriggers) Follow(trigger, OnBridgePassedBelow);
        if (listen) PinballGlobal.onRestartRequest += ResetGame;
        else PinballGlobal.onRestartRequest -= ResetGame;

        void Follow(TriggerArea2D? trigger, Action<Collider, IActor?> listener)
        {
            if (listen) trigger?.onTriggerEnterEvent += listener;
            else trigger?.onTriggerEnterEvent -= listener;
        }
    }

    void TakeBall()
    {
        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        UserActor = unit;
        _lease.Begin(this);
        var ball = _ball = _lease.Body;
        // It continues to move after a stop only if nothing else holds it.
        _lease.OnEnd(() =>
        {
            ball.transform.LocalScale = Vector3.One;
            ball.Simulated = true;
            _lease.Physics.IsStatic = _lease.Movement.IsMovementFrozen || !unit.IsRunning;
        });
        _lease.TryTakeControl();
        _lease.SetSkinStatus(ShellVisualPartsStatus.SnappedToMin);
        _lease.ShowTurning();
        Protect(unit);

        // Read before the next line overwrites them; the undo below captures these locals.
        // IsBullet asks for continuous collision checks, without which a fast ball could pass
        // through thin colliders between two steps.
        var (mass, drag, isBullet) = (ball.Mass, ball.Drag, ball.IsBullet);
        (ball.Mass, ball.Drag, ball.IsBullet) = (BallMass, BallDrag, true);
        _lease.OnEnd(() => (ball.Mass, ball.Drag, ball.IsBullet) = (mass, drag, isBullet));

        var collider = _lease.Physics.CircleCollider!;
        var surface = collider.Surface;
        collider.Surface = _ballMaterial;
        _lease.OnEnd(() => collider.Surface = surface);

        var collisions = _lease.Physics.Collision2DCollector!;
        collisions.Register(OnCollision);
        _lease.OnEnd(() => collisions.Unregister(OnCollision));

        // The clones are children of the ball, so they follow its position and scale, and they
        // need to be destroyed separately because the unit outlives the visit.
        foreach (var blueprint in (ReadOnlySpan<SceneObject?>)[_glowRing, _ballTrail])
        {
            if (blueprint is null) continue;
            var attached = Objects.Clone(blueprint, ball.transform);
            _lease.OnEnd(() => Objects.Destroy(attached));
        }
    }

    /// <summary>The ball makes no sounds of its own, takes no damage and cannot fire.</summary>
    void Protect(IActor unit)
    {
        unit.AddTag(_blastrixSoundBlockerKey.ID);
        _lease.OnEnd(() => unit.RemoveTag(_blastrixSoundBlockerKey.ID));
        if (unit.TryGetDataSet<DS_Blastrix>() is not { } blastrix) return;
        // The table enters itself as the key, so the undo takes back only its own entry and leaves
        // those of other holders.
        blastrix.ExplosionBlockers.Add(this);
        blastrix.Holders.Add(this);
        _lease.OnEnd(() =>
        {
            blastrix.ExplosionBlockers.Remove(this);
            blastrix.Holders.Remove(this);
        });
    }

    void OnPanelPrepared(IActor panel)
    {
        if (IsRunning) StartRoutine(OpenPanel());

        IEnumerator OpenPanel()
        {
            yield return Wait.Seconds(SecondsUntilPanel);
            // Checked again after the wait, because the panel may be gone or the player no longer
            // released by then.
            if (panel.IsAlive() && BrixGameStateProvider.IsPlayerReleased) ToggleableRequestProvider.OpenToggleable(_pinballPanelKey);
        }
    }

    void OnPanelLost(IActor? panel)
    {
        if (IsRunning) _pinballGameCompletedEvent.Raise(this);
    }

    // Launching

    void EnterKickStartState()
    {
        // Reached for a new game, for the next ball and for a ball that rolls back into the lane.
        // It changes neither score nor ball count, so a launch that was too weak costs no ball.
        if (_kickStartTutorialShowedCount <= LastLaunchWithTutorial)
        {
            _showPinballKickStartTutorial.Raise(null);
            _kickStartTutorialShowedCount++;
        }
        PinballEffects.Play(_kickStartRefillSound, transform.Position);
        ReleaseFlippers();
        ResetHolders();
        var ball = _ball!;
        // A game that ended left the ball kinematic and scaled to zero. The type is restored here
        // and the scale below, so a restart can use the same ball.
        ball.Type = BodyType.Dynamic;
        ball.ResetVelocities();
        ball.Simulated = false;
        ball.transform.Position = PinballGlobal.KickStartPoint.Position.WithZ(0);
        ball.transform.LocalScale = new(BallScale);
        ball.Simulated = true;
        PinballEffects.ShowTrail(ball, true);
        (_isWaitingForInput, _isPulling, _isBallLost, _currentTensionTime) = (true, false, false, 0);
        SetPin(0);
    }

    /// <summary>Opens all holes and lanes for the next ball.</summary>
    void ResetHolders()
    {
        foreach (var holder in GetComponentsInChildren<PinballHolder>(includeInactive: true)) holder.Cancel();
    }

    void HoldBall()
    {
        _ball!.transform.Position = PinballGlobal.KickStartPoint.Position.WithZ(0);
        _ball.ResetVelocities();
    }

    /// <summary>
    /// The first held tick starts the pull, further ones add time and lower the pin, and the first
    /// tick without a hold launches. Held for 0.75 of 1.5 seconds, the pull is 0.5; longer holds
    /// stay at 1.
    /// </summary>
    void ReadLaunch()
    {
        var isHeld = IsLaunchHeld();
        if (isHeld && !_isPulling) PinballEffects.Play(_springPullSound, transform.Position);
        if (isHeld || _isPulling)
        {
            if (isHeld) _currentTensionTime += Clock.Delta;
            var pull = (_currentTensionTime / Math.Max(_timeToMaxKickStart, ShortestPull)).Clamp01();
            if (isHeld) SetPin(-pull);
            else Launch(pull);
        }
        _isPulling = isHeld;
    }

    void Launch(float pull)
    {
        PinballEffects.Play(_springReleaseSound, transform.Position);
        _ball.ResetVelocities();
        // With the default forces of 20 and 80, a pull of 0.5 gives an impulse of 50. Even a short
        // tap gets at least the minimum.
        _ball!.AddForce(Vector2.UnitY * float.Lerp(_kickStartForceMin, _kickStartForceMax, pull), ForceMode.Impulse);
        SetPin(0);
        (_isWaitingForInput, _currentTensionTime) = (false, 0);
    }

    void SetPin(float y) => _kickStartPin?.LocalPosition = _kickStartPin.LocalPosition with { Y = y };

    static bool IsLaunchHeld()
    {
        foreach (var touch in Touches.All)
            if (!touch.IsOver && !touch.IsTaken && touch.Identity != Touches.SteeringKeys) return true;
        return Keyboard.IsHeld(Key.Space);
    }

    // Playing

    void ReadFlippers()
    {
        // Both sides can be held at once, by keys, touches or a mix. A touch exactly in the middle
        // of the screen counts as right.
        var (left, right) = (Keyboard.IsHeld(Key.A) || Keyboard.IsHeld(Key.Left), Keyboard.IsHeld(Key.D) || Keyboard.IsHeld(Key.Right));
        foreach (var touch in Touches.All)
        {
            if (touch.IsOver || touch.IsTaken || touch.Identity is Touches.SteeringKeys or Touches.FireKey) continue;
            // The second mouse button has no position of its own.
            var x = touch.Identity == Touches.RightButton ? Mouse.Position.X : touch.Position.X;
            if (x < Screen.Width / 2) left = true;
            else right = true;
        }
        Move(_leftFlipper, left, ref _leftFlipperActive);
        Move(_rightFlipper, right, ref _rightFlipperActive);
    }

    void ReleaseFlippers()
    {
        Move(_leftFlipper, false, ref _leftFlipperActive);
        Move(_rightFlipper, false, ref _rightFlipperActive);
    }

    static void Move(PinballFlipper flipper, bool isHeld, ref bool isActive)
    {
        if (isHeld == isActive) return;
        isActive = isHeld;
        if (isHeld) flipper.Flip();
        else flipper.Release();
    }

    void OnCollision(Contact contact)
    {
        // A lost ball may still bounce at the bottom, but those hits add no points.
        if (_isBallLost) return;
        // Only circle bouncers get their bonus here. PinballYellowBlockBouncer adds its own, so
        // including it here would count it twice.
        PinballGlobal.TotalScore += PinballGlobal.PerCollisionScoreGain
            + (contact.Other.GetComponent<PinballCircleBouncer>()?.BonusScore ?? 0);
    }

    void OnBallReturned(Collider other, IActor? actor)
    {
        if (IsBall(actor)) EnterKickStartState();
    }

    void OnBallDrained(Collider other, IActor? actor)
    {
        // The ball can bounce at the bottom until the next one is served.
        if (!IsBall(actor) || _isBallLost) return;
        _isBallLost = true;
        PinballEffects.Play(_gameOverSound, transform.Position);
        PinballGlobal.CurrentBallCount--;
        // With three balls, the first two losses leave 2 and 1 and serve another. The third leaves
        // 0, and the ball stays frozen and invisible until ResetGame or the end of the visit.
        if (PinballGlobal.CurrentBallCount > 0) StartRoutine(ServeNextBall());
        else
        {
            _ball.ResetVelocities();
            _ball!.Type = BodyType.Kinematic;
            _ball.transform.LocalScale = default;
            PinballEffects.ShowTrail(_ball, false);
        }
    }

    IEnumerator ServeNextBall()
    {
        yield return Wait.RealSeconds(SecondsUntilNextBall);
        EnterKickStartState();
    }

    /// <summary>
    /// Triggers report other actors as well, so the launch and death listeners compare the
    /// transform with that of the borrowed ball.
    /// </summary>
    bool IsBall(IActor? actor) => _ball is not null && actor?.MovementTransform == _ball.transform;

    // The bridge

    void OnBridgeEntered(Collider other, IActor? actor)
    {
        ShowBridge(BridgeBelowBall, BridgeBelowBall + 1);
        Enable(_bridgeUpperEnterActivationColliders, true);
        Enable(_bridgeUpperEnterDisableColliders, false);
    }

    void OnBridgePassedBelow(Collider other, IActor? actor)
    {
        ShowBridge(BridgeAboveBall, BridgeAboveBall + 2);
        Enable(_bridgeUnderColliders, false);
        Enable(_bridgeUnderEnterActivationColliders, true);
        _cageProtectCollider?.enabled = true;
    }

    /// <summary>
    /// The upper sprites get a higher order than the bridge in both cases: -4 and -3 when the ball
    /// is on top, 19 and 21 above the unit's order when it passes below.
    /// </summary>
    void ShowBridge(int order, int upperOrder)
    {
        _bridgeSprite?.SortingOrder = order;
        foreach (var sprite in _bridgeUpperSprites) sprite.SortingOrder = upperOrder;
    }

    static void Enable(Collider[] colliders, bool isEnabled)
    {
        foreach (var collider in colliders) collider.enabled = isEnabled;
    }
}
