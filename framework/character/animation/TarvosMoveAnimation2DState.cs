/*
 * Starts the actor's locomotion animation on entry and then keeps its blend in line with the
 * movement. Each update turns the world velocity into the character's own frame, optionally
 * smooths it, stores it in the shared move data and passes its X and Z on as the blend parameter.
 */
namespace Norvane;

/// <summary>Plays a blend of gaits whose two parameters are the speeds sideways and forwards.</summary>
public class TarvosMoveAnimation2DState : MonoStateComponent
{
    [Authored] bool _updateRelative2DParameters = true;
    [Authored] ConfiguredUpdateField _updateAnimation = new();
    [Authored] int _layer;
    [Authored, Resolved] DSGetter<TarvosAnimatedCharacterDataSet> _animatedData = new();
    [Authored, Resolved] DSGetter<MovementDataSet> _movementData = new();
    [Authored, Resolved] DSGetter<TarvosAnimPlayDataSet> _animPlayData = new();
    [Authored, Resolved] DSGetter<TarvosAnimatedMoveDataSet> _animatedMoveData = new();
    /// <summary>If true, each entry plays the other one of two copies, so that the animation can fade to itself.</summary>
    [Authored] bool _useSwap;

    public virtual bool IsSwap { get; set; }
    public MovementDataSet MovementData => _movementData.Required;
    public TarvosAnimPlayDataSet Play => _animPlayData.Required;
    public TarvosAnimatedMoveDataSet AnimatedMove => _animatedMoveData.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        Play.PlayData.PlayOnAnimPlayer(_layer, _animatedData.Required.AnimPlayer!, _useSwap, IsSwap);
        // Must follow the play call, since PrimeState is dereferenced without a check, and precede
        // BeginUpdate, which tracks moments from time 0.
        Play.PlayData.PrimeState!.NormalizedTime = 0;
        Play.BeginUpdate();
        UntilExit(Play.EndUpdate);
        IsSwap = !IsSwap;
        // Sets the blend at once, so that the animation does not start with the parameters of an
        // earlier run.
        OnUpdate();
        _updateAnimation.RegisterUpdate(this, OnUpdate);
        UntilExit(() => _updateAnimation.UnregisterUpdate(this, OnUpdate));
    }

    void OnUpdate()
    {
        if (_updateRelative2DParameters) UpdateRelativeMoveAnimation();
    }

    protected virtual void UpdateRelativeMoveAnimation()
    {
        // Only the yaw counts, so a tilted model does not mix vertical speed into the blend.
        var heading = Rotations.FromEuler(new(0, _animatedData.Required.AnimPlayer!.transform.EulerAngles.Y, 0));
        var relative = Vector3.Transform(MovementData.VelocityOutput, Quaternion.Conjugate(heading));
        var move = AnimatedMove;
        // The clamp keeps a long frame from overshooting the target. With smoothing off, the new
        // velocity applies at once.
        move.AnimationRelativeVelocity = move.UseAnimationLerp
            ? HVectorMath.Slerp(move.AnimationRelativeVelocity, relative, Math.Clamp(Clock.Delta * move.AnimationLerpSpeed, 0, 1))
            : relative;
        Play.PlayData.Vector2Parameter = DefineVector2Parameter();
    }

    protected virtual Vector2 DefineVector2Parameter() =>
        new(AnimatedMove.AnimationRelativeVelocity.X, AnimatedMove.AnimationRelativeVelocity.Z);
}
