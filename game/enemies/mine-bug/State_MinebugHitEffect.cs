/*
 * Answers each drop of the watched attribute with a routine that moves the bug along a curve,
 * while a modification holds back its speed. The field _hitEffectSpeedModification marks that a
 * stun is held, so quick hits restart the push but share one modification. It is released when the
 * push ends, when the state exits, or when the attribute rises above zero again.
 */
namespace Blastrix;

/// <summary>Stuns a bug that is hit and pushes it away from the hitter, within 45 degrees of the vertical.</summary>
public class State_MinebugHitEffect : AttributeHandleOwnerState
{
    const float WidestAngle = 45;

    [Authored, Resolved] DSGetter<INumericAttribute> _speed = new();
    [Authored, Resolved] DSGetter<IAttributeModificationHandler> _speedHandler = new();
    [Authored] float _hitEffectDuration;
    [Authored] float _hitEffectMovementDistance;
    [Authored] AnimationCurve _hitEffectMovementCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] AnimationCurve _hitEffectScaleCurve = AnimationCurve.Linear(0, 1, 1, 1);

    AttributeModificationArgs? _hitEffectSpeedModification;
    Routine? _hitEffectRoutine;

    protected override bool RegisterModificationApplied => true;
    protected override bool RegisterValueChange => false;

    protected override void OnExit()
    {
        base.OnExit();
        EndEffect();
    }

    protected override void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        if (change is { OldValue: <= 0, NewValue: > 0 }) EndEffect();
        if (change.NewValue >= change.OldValue) return;
        var body = Actor.MovementTransform;
        // Without a requester the bug stands in as its own hitter. PushDirection turns a zero
        // vector into straight down.
        var push = PushDirection(body.Position.XY().DirectionTo((args.Requester ?? Actor).MovementTransform.Position.XY()));
        body.Right = -push.XYZ();
        StopRoutine(_hitEffectRoutine);
        _hitEffectRoutine = StartRoutine(Push(args, push));
    }

    /// <summary>
    /// Picks up or down, whichever leads away from the hitter, then tilts it by at most 45 degrees.
    /// A hitter at (0.6, -0.8) gives up tilted by 37 degrees, (-0.6, 0.8). A hitter at (1, 0) gives
    /// -90, clamped to -45, so the bug goes down and left.
    /// </summary>
    public static Vector2 PushDirection(Vector2 toHitter)
    {
        var axis = toHitter.Y < 0 ? Vector2.UnitY : -Vector2.UnitY;
        var angle = toHitter == default ? 0 : float.RadiansToDegrees(MathF.Atan2(axis.Y * toHitter.X, -axis.Y * toHitter.Y));
        return axis.Rotate(Math.Clamp(angle, -WidestAngle, WidestAngle));
    }

    IEnumerator Push(AttributeModificationArgs hit, Vector2 push)
    {
        // Skipped while a stun is held, because the current speed would then already include that
        // stun.
        if (_hitEffectSpeedModification is null)
        {
            _hitEffectSpeedModification = new(-_speed.Required.Current, hit.RequesterFinalUser, hit.Requester, hit.Applier, isFactor: true);
            _speedHandler.Required.RequestHandle(_hitEffectSpeedModification);
        }
        var body = Actor.MovementTransform;
        var start = body.Position;
        for (var timer = new Timer(_hitEffectDuration); timer.Tick();)
        {
            // Measured from the start rather than added up, so the frame rate does not alter the
            // distance.
            body.Position = start
                + push.XYZ() * (_hitEffectMovementDistance * _hitEffectMovementCurve.Evaluate(timer.Percentage).Clamp01());
            body.LocalScale = new(_hitEffectScaleCurve.Evaluate(timer.Percentage));
            yield return Wait.Frame;
        }
        ReleaseSpeed();
    }

    void EndEffect()
    {
        // A stopped routine never reaches its own release, so it must follow here.
        StopRoutine(_hitEffectRoutine);
        ReleaseSpeed();
    }

    void ReleaseSpeed()
    {
        if (_hitEffectSpeedModification is not { } held) return;
        // Cleared before the request, so a repeated call finds nothing to remove.
        _hitEffectSpeedModification = null;
        _speedHandler.Required.RequestRemove(held);
    }
}
