/*
 * Feeds an actor's velocity into a two-dimensional gait blend, and can play a turn animation while
 * the actor stands. OnEnter hooks up the events, starts the gaits and registers OnUpdate, which
 * hands over to UpdateRelativeMoveAnimation to choose between turn and gaits. _isTurning records
 * which of the two is playing, and both that method and OnTurnEnd switch it. During a turn
 * UpdateLocomotion is skipped, so no footsteps are raised either.
 */
namespace Norvane;

/// <summary>A step of an actor, for sounds and dust.</summary>
public record struct FootstepArgs(IActor FinalActor, IActor ApplierActor, Vector3 FootstepPosition, string FootstepID);

/// <summary>
/// Plays a blend of gaits by the speeds sideways and forwards, and raises footsteps. An actor that stands can also turn on the spot towards
/// where it looks.
/// </summary>
public class MoltraMoveAnimation2DState : MonoStateComponent, IAnimationMaintainer
{
    /// <summary>How much longer the gaits fade in after a turn.</summary>
    const float FadeAfterTurn = 3;

    [Authored] bool _sendFootstepEvents;
    [Authored] EventField<FootstepArgs> _footstepEvent = new() { IsOptional = true };
    /// <summary>Its duration is the time between two steps at the animation's own speed.</summary>
    [Authored] Timer _maxSpeedAnimFootstepTimer = new();
    [Authored] bool _updateRelative2DParameters = true;
    [Authored] ConfiguredUpdateField _updateAnimation = new();
    [Authored] int _layer;
    [Authored, Resolved] DSGetter<TarvosAnimatedCharacterDataSet> _animatedData = new();
    [Authored, Resolved] DSGetter<MovementDataSet> _movementData = new();
    [Authored, Resolved] DSGetter<ITarvosParameterAnimation<Vector2>> _animPlayData = new();
    [Authored] bool _useStationaryTurning;
    /// <summary>In degrees.</summary>
    [Authored] float _angleThreshold = 10;
    [Authored] DSGetter<MoveInputDataSet> _moveInput = new();
    [Authored] DSGetter<ITarvosParameterAnimation<float>> _turnData = new();
    [Authored, Resolved] DSGetter<TarvosAnimatedMoveDataSet> _animatedMoveData = new();
    bool _isTurning;

    public ITarvosParameterAnimation<Vector2> LocomotionAnim => _animPlayData.Required;
    public TarvosAnimatedMoveDataSet AnimatedMove => _animatedMoveData.Required;
    public MovementDataSet MovementData => _movementData.Required;

    IAnimationDataSet Locomotion => (IAnimationDataSet)LocomotionAnim;
    IAnimationDataSet Turn => (IAnimationDataSet)_turnData.Required;
    AnimationPlayer Player => _animatedData.Required.AnimPlayer!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _isTurning = false;
        if (_useStationaryTurning)
        {
            // These two getters are not marked as Resolved, so they are looked up here, before
            // Turn and AngleToLookInput read them. An actor that does not turn on the spot needs
            // neither.
            _moveInput.GetDataSet(Actor);
            _turnData.GetDataSet(Actor);
            // Kept in a local so that the exit unsubscribes from the same object, even if the
            // getter finds another by then.
            var turn = Turn;
            turn.onEnd += OnTurnEnd;
            UntilExit(() => turn.onEnd -= OnTurnEnd);
        }
        _animPlayData.RegisterOnChange(Actor, OnLocomotionChanged);
        UntilExit(() => _animPlayData.UnregisterOnChange(Actor, OnLocomotionChanged));

        Locomotion.NotifyBeginningMaintainingAnimation(this);
        UntilExit(() => Locomotion.NotifyEndingMaintainingAnimation());
        PlayLocomotion();
        _updateAnimation.RegisterUpdate(this, OnUpdate);
        UntilExit(() => _updateAnimation.UnregisterUpdate(this, OnUpdate));
    }

    void OnLocomotionChanged(DataChangeArgs<ITarvosParameterAnimation<Vector2>> change)
    {
        if (!_animPlayData.TryGetDataSet(Actor)) return;
        // Looked up again because Player, which PlayLocomotion uses, reads from it.
        _animatedData.GetDataSet(Actor);
        PlayLocomotion();
    }

    void PlayLocomotion()
    {
        Locomotion.PlayOnAnimPlayer(_layer, Player, 1);
        // Starts the gait cycle from its beginning. PlayingState is read only after the play call
        // above.
        Locomotion.PlayingState!.NormalizedTime = 0;
        // Sets the blend at once, so that the gaits do not start with an old parameter.
        OnUpdate();
    }

    void OnUpdate()
    {
        if (IsRunning && _updateRelative2DParameters) UpdateRelativeMoveAnimation();
    }

    protected virtual void UpdateRelativeMoveAnimation()
    {
        var relative = RelativeVelocity;
        // An exact comparison: even the slightest velocity counts as moving and ends a turn.
        if (_useStationaryTurning && relative == Vector3.Zero)
        {
            var angle = AngleToLookInput;
            if (_isTurning)
            {
                var parameter = _turnData.Required.Parameter;
                // Moves the parameter towards eight times the angle, by at most 1 per update. At
                // 30 degrees the goal is 240: from 100 it goes to 101, and from 239.5 straight to
                // 240.
                _turnData.Required.Parameter = parameter + Math.Clamp(angle * 8 - parameter, -1, 1);
                return;
            }
            // With a threshold of 10, an angle of -12 starts a turn, while 10 does not and falls
            // through to the gaits at zero velocity.
            if (MathF.Abs(angle) > _angleThreshold)
            {
                _isTurning = true;
                PlayTurn(0, angle);
                return;
            }
        }
        else if (_isTurning)
        {
            // The actor began to move during the turn. The flag is cleared before the gaits play,
            // so that OnTurnEnd ignores an end that this may raise.
            _isTurning = false;
            Locomotion.PlayOnAnimPlayer(_layer, Player, FadeAfterTurn);
        }
        UpdateLocomotion(relative);
    }

    /// <summary>
    /// Velocity as seen from the facing direction, so X is sideways and Z is forwards whichever way
    /// the actor points in the world.
    /// </summary>
    Vector3 RelativeVelocity => Actor.GetFinalFacingTransform().InverseTransformDirection(MovementData.VelocityOutput);

    /// <summary>The angle from where the actor faces to where it looks, in degrees around the vertical axis.</summary>
    float AngleToLookInput => HVectorMath.SignedAngle(
        Actor.GetFinalFacingTransform().Forward, _moveInput.Required.LookInputDirection with { Y = 0 }, Vector3.UnitY);

    void PlayTurn(int layer, float angle)
    {
        Turn.PlayOnAnimPlayer(layer, Player, 1);
        // A turn of 20 degrees starts at 300, and the updates then draw it towards 160. The sign
        // of the angle is kept.
        _turnData.Required.Parameter = angle * 15;
    }

    void UpdateLocomotion(Vector3 relative)
    {
        var move = AnimatedMove;
        // With a Delta of 0.02 and a lerp speed of 10, a fifth of the difference is closed. The
        // clamp keeps a long frame from overshooting.
        move.AnimationRelativeVelocity = move.UseAnimationLerp
            ? Vector3.Lerp(move.AnimationRelativeVelocity, relative, Math.Clamp(Clock.Delta * move.AnimationLerpSpeed, 0, 1))
            : relative;
        LocomotionAnim.Parameter = DefineVector2Parameter();

        var ownSpeed = _animatedData.Required.AnimatorMotion is { } motion ? motion.Velocity.Length() : 0;
        // How fast the actor moves compared with the animation's own motion; 0 if there is no such
        // motion, which avoids a division by zero.
        var ratio = ownSpeed > 0 ? MovementData.VelocityOutput.Length() / ownSpeed : 0;
        if (!_sendFootstepEvents) return;
        var steps = _maxSpeedAnimFootstepTimer;
        if (ownSpeed == 0) steps.Reset();
        // At a velocity of 3 and an own speed of 2 the ratio is 1.5, so limits of 1 and 2 give a
        // factor of 1.5 and a tick of 2.25. Ratios up to 1 use the minimum, and from 2 the
        // maximum.
        steps.Tick(ratio * float.Lerp(move.MinAnimSpeed, move.MaxAnimSpeed, Math.Clamp(ratio - 1, 0, 1)));
        if (!steps.IsFinished) return;
        var user = Actor.FinalUser;
        _footstepEvent.Raise(Actor, new(user, Actor, user.GetFinalMoveTransform().Position, "Footstep"));
        steps.Reset();
    }

    /// <summary>
    /// Called after AnimationRelativeVelocity is updated, so an override can rely on the smoothed
    /// value.
    /// </summary>
    protected virtual Vector2 DefineVector2Parameter() =>
        new(AnimatedMove.AnimationRelativeVelocity.X, AnimatedMove.AnimationRelativeVelocity.Z);

    void OnTurnEnd(IActor actor)
    {
        // The turn was already given up because the actor moved, and the gaits are playing.
        if (!_isTurning) return;
        var angle = AngleToLookInput;
        // Still standing and still too far off: another turn follows and _isTurning stays true.
        if (RelativeVelocity == Vector3.Zero && MathF.Abs(angle) > _angleThreshold)
        {
            PlayTurn(_layer, angle);
            return;
        }
        _isTurning = false;
        Locomotion.PlayOnAnimPlayer(_layer, Player, FadeAfterTurn);
    }
}
