namespace Blastrix;

/// <summary>Base class for parts of a pinball table that hold the ball for a moment.</summary>
public abstract class PinballHolder : Component
{
    const float CloseEnough = 0.05f;

    Vector3 _ballScale;

    protected bool IsProcessing => Ball is not null;
    /// <summary>The ball that is being handled.</summary>
    protected Body? Ball { get; private set; }

    protected abstract TriggerArea2D EnterTrigger { get; }

    protected override void WhenEnabled() => EnterTrigger.onTriggerEnterEvent += OnEntered;

    protected override void WhenDisabled()
    {
        EnterTrigger.onTriggerEnterEvent -= OnEntered;
        Cancel();
    }

    /// <summary>Releases the ball immediately, for the end of a visit.</summary>
    public void Cancel()
    {
        StopAllRoutines();
        if (Ball is null) return;
        LetGo();
        Finish();
    }

    /// <summary>The steps after the ball has been caught. They end with <see cref="Finish"/> or <see cref="Reopen"/>.</summary>
    protected abstract IEnumerator Process(Body ball, Vector2 velocity);

    /// <summary>Makes the ball visible and movable again.</summary>
    protected void LetGo()
    {
        if (!Ball.IsAlive()) return;
        Ball.transform.LocalScale = _ballScale;
        Ball.Simulated = true;
    }

    /// <summary>Resets everything, so that the next ball can enter.</summary>
    protected virtual void Finish()
    {
        Ball = null;
    }

    protected static IEnumerator Pull(Transform ball, Transform to, float speed)
    {
        var goal = to.Position.WithZ(0);
        for (ball.Position = ball.Position.WithZ(0); Vector3.Distance(ball.Position, goal) is var way && way > CloseEnough;)
        {
            ball.Position = Vector3.Lerp(ball.Position, goal, Math.Min(speed * Clock.Delta / way, 1));
            yield return Wait.Frame;
        }
        ball.Position = goal;
    }

    /// <summary>Also catches a ball that has come back in the meantime.</summary>
    protected void Reopen()
    {
        Finish();
        foreach (var (other, actor) in EnterTrigger.TriggeredActors.ToArray()) OnEntered(other, actor);
    }

    void OnEntered(Collider other, IActor? actor)
    {
        if (IsProcessing || actor is null || actor.MovementTransform != BRIXPlayerHelper_Blastrix.MovementTransform) return;
        if (actor.MovementTransform.GetComponent<Body>() is not { } ball || !GlobalDataSets.TryGetDataSet<DS_PinballGlobal>(out _)) return;
        var velocity = ball.Velocity;
        Ball = ball;
        _ballScale = ball.transform.LocalScale;
        ball.ResetVelocities();
        ball.Simulated = false;
        StartRoutine(Process(ball, velocity));
    }
}

/// <summary>Shoots the ball back up from the end of an outer lane, and then closes the lane for a moment.</summary>
public class PinballPin : PinballHolder
{
    const float PullSpeed = 5;

    [Authored] TriggerArea2D _enterTrigger;
    /// <summary>Closes the lane.</summary>
    [Authored] SceneObject? _enterBlocker;
    /// <summary>The visible pin, which moves down by 1 in its parent's space.</summary>
    [Authored] Transform? _pin;
    [Authored] Transform? _kickPoint;
    /// <summary>Shown until the ball has left.</summary>
    [Authored] SceneObject? _exitWormHole;
    [Authored] float _pinPullDuration = 1;
    [Authored] float _kickForce = 50;
    [Authored] float _blockerEnableDelay = 0.5f, _blockerDisableDelay = 2;
    [Authored] AudioClip? _launchSound;

    protected override TriggerArea2D EnterTrigger => _enterTrigger;

    protected override IEnumerator Process(Body ball, Vector2 velocity)
    {
        _exitWormHole?.SetActive(true);
        if (_kickPoint is not null) yield return Pull(ball.transform, _kickPoint, PullSpeed);
        for (var timer = new Timer(_pinPullDuration); timer.Tick();)
        {
            SetPin(-timer.Percentage);
            yield return Wait.Frame;
        }
        SetPin(0);
        LetGo();
        ball.AddForce(Vector2.UnitY * _kickForce, ForceMode.Impulse);
        PinballEffects.Play(_launchSound, transform.Position);
        yield return Wait.Seconds(_blockerEnableDelay);
        _enterBlocker?.SetActive(true);
        _exitWormHole?.SetActive(false);
        yield return Wait.Seconds(_blockerDisableDelay);
        Reopen();
    }

    protected override void Finish()
    {
        base.Finish();
        SetPin(0);
        _enterBlocker?.SetActive(false);
        _exitWormHole?.SetActive(false);
    }

    void SetPin(float y) => _pin?.LocalPosition = _pin.LocalPosition with { Y = y };
}

/// <summary>Swallows the ball and spits it out elsewhere.</summary>
public class PinballWormHole : PinballHolder
{
    [Authored] TriggerArea2D _wormHoleEnterTrigger;
    [Authored] Transform? _wormHolePullTransform;
    [Authored] float _enterScoreGain = 100;
    /// <summary>In units per second.</summary>
    [Authored] float _wormHolePullSpeed = 5;
    /// <summary>Whether the ball disappears once it has been pulled in.</summary>
    [Authored] bool _disableBallWhenPulled;
    [Authored] Transform _wormHoleExitPoint;
    [Authored] float _wormHoleExitDelay = 2;
    [Authored] float _wormHoleExitVelocityMultiplier = 1;
    /// <summary>Whether the ball leaves in the upward direction of the exit. Otherwise, it keeps its own.</summary>
    [Authored] bool _getExitDirFromExitPoint = true;
    /// <summary>Whether it leaves with a speed of 1 times the multiplier, however fast it was.</summary>
    [Authored] bool _normalizeExitVelocity = true;
    [Authored] bool _randomizeExitVelocity;
    [Authored] float _exitVelocityRandomRange = 2;
    /// <summary>The seconds after an exit during which the hole is closed. The next ball finds it open again.</summary>
    [Authored] float _reEnterDelay = 1;
    [Authored] AudioClip? _enterSound, _exitSound;
    [Authored] SceneObject[] _exitActivateObjects = [];
    [Authored] SceneObject? _floatingText;

    protected override TriggerArea2D EnterTrigger => _wormHoleEnterTrigger;

    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        _wormHoleEnterTrigger.sceneObject.SetActive(true);
    }

    protected override IEnumerator Process(Body ball, Vector2 velocity)
    {
        if (_enterSound is not null) PinballEffects.Play(_enterSound, transform.Position);
        DS_PinballGlobal.GlobalSingle.TotalScore += _enterScoreGain;
        PinballEffects.ShowPoints(_floatingText, transform.Position, _enterScoreGain);
        if (_wormHolePullTransform is not null) yield return Pull(ball.transform, _wormHolePullTransform, _wormHolePullSpeed);
        if (_wormHolePullTransform is null || _disableBallWhenPulled)
        {
            ball.transform.LocalScale = default;
            PinballEffects.ShowTrail(ball, false);
        }
        yield return Wait.Seconds(_wormHoleExitDelay);

        _wormHoleEnterTrigger.sceneObject.SetActive(false);
        ball.transform.Position = _wormHoleExitPoint.Position.WithZ(0);
        LetGo();
        PinballEffects.ShowTrail(ball, true);
        ball.Velocity = ExitVelocity(velocity);
        if (_exitSound is not null) PinballEffects.Play(_exitSound, _wormHoleExitPoint.Position);
        foreach (var activated in _exitActivateObjects) activated.SetActive(true);
        yield return Wait.Seconds(_reEnterDelay);
        Finish();
    }

    protected override void Finish()
    {
        base.Finish();
        _wormHoleEnterTrigger.OrNull()?.sceneObject.SetActive(true);
    }

    Vector2 ExitVelocity(Vector2 entered)
    {
        var direction = HVectorMath.Normalize(entered, out var speed);
        if (_getExitDirFromExitPoint) direction = _wormHoleExitPoint.Up.XY();
        speed = (_normalizeExitVelocity ? 1 : speed) * _wormHoleExitVelocityMultiplier;
        if (_randomizeExitVelocity) speed += Math.Max(0, Chance.Range(-_exitVelocityRandomRange, _exitVelocityRandomRange));
        return direction * speed;
    }
}
