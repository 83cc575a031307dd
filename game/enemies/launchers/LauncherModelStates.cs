/*
 * Drives what a launcher's visible model shows: the aim line, the recoil and muzzle flash of each
 * launch, the barrel smoke, and the opening and closing of the electric model. The aim line works
 * alone and is updated every frame. The other two states react to events and share a base class
 * that restarts the smoke delay after a shot and cancels it on exit. For the electric model
 * control also flows back, since a moment in its opening animation raises the event that the gun
 * is ready.
 */
namespace Blastrix;

/// <summary>Shows the aim line, which extends to the nearest enemy in the line of fire.</summary>
public class LauncherModelAimControlState : MonoStateComponent
{
    /// <summary>The share of the remaining distance by which the line grows or shrinks per second.</summary>
    const float ReachRate = 10, RetractRate = 1;

    static readonly QueryFilter _enemies = new(BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Enemy), WithTriggers: true);

    [Authored, Resolved] DSGetter<LauncherModelDataset> _launcherModelDataset = new();
    [Authored] float _maxDistance = 8;
    [Authored] float _minDistance = 2;
    [Authored] float _boxWidth = 0.2f;
    [Authored("showsAim")] bool _isAimShown = true;
    /// <summary>
    /// Reused by each query, so only the first entries, up to the returned count, belong to the
    /// current frame. No more than five enemies are compared.
    /// </summary>
    readonly Collider[] _collider2Ds = new Collider[5];
    float _lastLength;

    LauncherModelDataset Model => _launcherModelDataset.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        Show(_isAimShown);
        if (!_isAimShown) return;
        _lastLength = _minDistance;
        // LauncherRotationControlState turns the launcher in Update, so measuring in LateUpdate
        // uses the direction of the same frame.
        RegisterUpdate(UpdateMode.LateUpdate, UpdateLine);
        UntilExit(() => Show(false));
    }

    void Show(bool isShown)
    {
        Model.AimLines.sceneObject.SetActive(isShown);
        Model.Aim.SetActive(isShown);
    }

    void UpdateLine()
    {
        var line = Model.AimLines;
        var start = line.Position.XY();
        // The goal is the near edge of the enemy, not its centre, and may be shorter than
        // _minDistance, which applies only when no enemy is found.
        var (goal, rate) = NearestEnemy(line) is { } enemy ? (Vector2.Distance(start, enemy.ClosestPoint(start)), ReachRate)
            : (_minDistance, RetractRate);
        // At 0.02 seconds per frame the line covers 0.2 of the gap when reaching and 0.02 when
        // retracting: from 2 towards 7 it first grows to 3. The clamp stops a long frame from
        // overshooting the goal.
        _lastLength = float.Lerp(_lastLength, goal, (rate * Clock.Delta).Clamp01());
        // Dividing by the parent's scale keeps the length in world units: a length of 3 under a
        // parent scaled by 1.5 needs a local scale of 2.
        line.LocalScale = new(1, _lastLength / line.Parent!.WorldScale.Y, 1);
        Model.Aim.transform.Position = line.Position + line.Up * _lastLength;
    }

    Collider? NearestEnemy(Transform line)
    {
        var start = line.Position.XY();
        // The box is centred half its length ahead, so it begins at the line's start: with a
        // distance of 8, the centre lies 4 units along the up axis.
        var count = Physics.OverlapBox(start + line.Up.XY() * _maxDistance / 2, new(_boxWidth, _maxDistance), line.Angle, _enemies,
            _collider2Ds);
        var (nearest, least) = ((Collider?)null, float.MaxValue);
        foreach (var collider in _collider2Ds.AsSpan(0, count))
            if (Vector2.DistanceSquared(start, collider.transform.Position.XY()) is var distance && distance < least)
                (nearest, least) = (collider, distance);
        return nearest;
    }
}

/// <summary>Base class for model states whose barrel smokes some time after the last shot.</summary>
public abstract class LauncherModelSmokeState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<LauncherModelDataset> _launcherModelDataset = new();
    Routine? _smokeRoutine;

    protected LauncherModelDataset Model => _launcherModelDataset.Required;

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_smokeRoutine);
    }

    protected void RestartSmokeDelay()
    {
        if (!Model.HasBarrelSmoke) return;
        // Starts the full delay again, so the barrel smokes only after a pause in firing that is
        // longer than the delay.
        Model.BarrelSmokeDelayTimer.Reset();
        this.StartCleanRoutine(SmokeAfterDelay(), ref _smokeRoutine);
    }

    IEnumerator SmokeAfterDelay()
    {
        while (Model.BarrelSmokeDelayTimer.Tick()) yield return Wait.Frame;
        // A model that sets HasBarrelSmoke must also have BarrelSmoke, as only the flag is checked
        // before the wait.
        Model.BarrelSmoke!.Play();
    }
}

/// <summary>Shows each launch on the model: the recoil of body and barrel, and the muzzle flash.</summary>
public class LauncherModelShootAnimationControlState : LauncherModelSmokeState
{
    [Authored, Resolved] DSGetter<LauncherDataset> _launcherDataset = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored] bool _playOnAllBarrels;
    [Authored] EventField<LauncherSpawnArgs, IEnumerable<IActor>> _launchedEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_launchedEvent, OnLaunched);
    }

    void OnLaunched(EventArgs eventArgs, LauncherSpawnArgs args, IEnumerable<IActor> launched)
    {
        Replay(Model.AnimPlayerComponent, Model.ShootAnimation);
        // The launcher's spawn index selects the barrel, so unless all barrels play, BarrelPacks
        // needs an entry for each spawn position, in the same order.
        var barrels = _playOnAllBarrels ? Model.BarrelPacks
            : Model.BarrelPacks.AsSpan(_launcherDataset.Required.LastUsedSpawnPositionIndex, 1);
        var middle = Vector3.Zero;
        foreach (var barrel in barrels)
        {
            Replay(barrel.BarrelAnimPlayer, barrel.BarrelShootAnimation);
            // Adds up to the average of the mouths: barrels at x = 1 and x = 3 put the flash at x
            // = 2.
            middle += barrel.SpawnPosition.Position / barrels.Length;
        }
        if (Model.ShootParticle is { } flash)
        {
            flash.transform.Position = middle;
            flash.Restart();
        }
        RestartSmokeDelay();
    }

    static void Replay(AnimationPlayer? player, ClipTransition? clip)
    {
        // Resetting the time makes a launch during the clip start the recoil again.
        if (player is not null && clip is not null) player.Play(clip).Time = 0;
    }
}

/// <summary>Opens and closes the electric launcher's model, and reports when it has opened far enough to fire.</summary>
public class LauncherModel5ControlState : LauncherModelSmokeState, IAnimationMaintainer
{
    const string ReadyMoment = "GunReady";

    [Authored, Resolved] DSGetter<LauncherModel5Dataset> _model5Dataset = new();
    [Authored, Resolved] DSGetter<ClipAnimationDataSet> _startShootingAnimation = new();
    [Authored, Resolved] DSGetter<ClipAnimationDataSet> _endShootingAnimation = new();
    [Authored] EventField _gunReadyEvent = new();
    [Authored] EventField _endShootingEvent = new();
    [Authored] EventField _startShootingEvent = new();

    ClipAnimationDataSet Opening => _startShootingAnimation.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_startShootingEvent, Open);
        RegisterToEventField(_endShootingEvent, Close);
        // The opening animation's data must define a moment with this name, because only its
        // passing raises the ready event.
        var ready = Opening.GetMoment(ReadyMoment);
        ready.onMomentPassed += OnGunReady;
        UntilExit(() => ready.onMomentPassed -= OnGunReady);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Also reached when the launcher never opened or has already closed, so this call has to
        // tolerate a missing beginning.
        Opening.NotifyEndingMaintainingAnimation();
        if (_model5Dataset.Required.Orb.IsAlive()) _model5Dataset.Required.Orb.SetActive(false);
    }

    void Open(EventArgs args)
    {
        Opening.PlayOnAnimPlayer(0, Model.AnimPlayerComponent, 1);
        Opening.NotifyBeginningMaintainingAnimation(this);
    }

    void OnGunReady(AnimPlayMoment moment) => _gunReadyEvent.Raise(Actor);

    void Close(EventArgs args)
    {
        Opening.NotifyEndingMaintainingAnimation();
        _endShootingAnimation.Required.PlayOnAnimPlayer(0, Model.AnimPlayerComponent, 1);
        RestartSmokeDelay();
    }
}
