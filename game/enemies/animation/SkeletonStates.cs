/*
 * Two states drive the clips of an enemy's skin through the SkeletonAnimation that they find on
 * the skin object at entry. The first plays its clip once per Play call and relies on the track's
 * OnEnd to finish, pause or play again. The second sets AnimationName on its ticks, which starts a
 * clip only when the name changes.
 */
namespace Blastrix;

/// <summary>Plays a named clip of the skin, once or repeatedly with a pause, and tags the enemy while the clip plays.</summary>
public class State_SkeletonPlayAnimation : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<SceneObject> _characterSkinData = new();
    [Authored] GenericKey? _animationActiveTag;
    [Authored] string _animName = "";
    /// <summary>Played during the pause of a loop.</summary>
    [Authored] string _idleAnimName = "Idle";
    [Authored] bool _isLoop;
    [Authored] bool _finishOnEnd;
    [Authored] bool _isReversed;
    [Authored] float _loopCooldown = 0.25f;
    [Authored] float _speed = 1;
    [Authored] float _mixDuration = 0.2f;

    SkeletonAnimation _skeletonAnim = null!;
    AnimationState? _trackEntry;

    protected override void OnEnter()
    {
        base.OnEnter();
        _skeletonAnim = _characterSkinData.Value.GetComponent<SkeletonAnimation>()!;
        Play();
    }

    protected override void OnExit()
    {
        base.OnExit();
        // The clip itself is not stopped here. Only the handler and the pause routine go, so that
        // a late end cannot start another round after the exit.
        _trackEntry?.OnEnd -= OnComplete;
        StopAllRoutines();
        SetTag(false);
    }

    void Play()
    {
        SetTag(true);
        _trackEntry = _skeletonAnim.SetAnimation(_animName, isLooping: false, _isReversed ? -_speed : _speed, _mixDuration);
        _trackEntry.OnEnd += OnComplete;
    }

    void OnComplete()
    {
        // Play subscribes again for each round, so the handler of the finished round is removed
        // first.
        _trackEntry!.OnEnd -= OnComplete;
        // FinishIfNot can leave or re-enter this state. A changed Entry shows that, and the old
        // run must then not start another round.
        var entry = Entry;
        if (_finishOnEnd) FinishIfNot();
        if (!_isLoop || entry != Entry) return;
        if (_loopCooldown > 0) StartRoutine(CoolDown());
        else Play();
    }

    IEnumerator CoolDown()
    {
        SetTag(false);
        // No end handler is attached to the idle clip, so the wait alone decides when the next
        // round starts.
        _skeletonAnim.SetAnimation(_idleAnimName, isLooping: false);
        yield return Wait.Seconds(_loopCooldown);
        Play();
    }

    void SetTag(bool isActive)
    {
        if (_animationActiveTag is null) return;
        if (isActive) this.Owner().AddTag(_animationActiveTag.ID);
        else this.Owner().RemoveTag(_animationActiveTag.ID);
    }
}

/// <summary>Loops the skin's clip "Walk", and restarts it whenever the body moves.</summary>
public class State_CharacterPlayWalkAnimation : MonoStateComponent
{
    const string Walk = "Walk";

    [Authored, Resolved] DSGetter<MovementDataSet> _movementData = new();
    [Authored, Resolved] DSVarGetter<SceneObject> _characterSkinData = new();
    /// <summary>Played while the enemy does not walk. If empty, the figure keeps walking on the spot.</summary>
    [Authored] string _idleAnimName = "";

    SkeletonAnimation _skeletonAnim = null!;
    PlatformerMotor? _motor;
    Body _rigidbody = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _skeletonAnim = _characterSkinData.Value.GetComponent<SkeletonAnimation>()!;
        _rigidbody = _movementData.Required.Actor!.MovementTransform.GetComponent<Body>()!;
        // Without an idle clip the motor stays null, and Tick never leaves the walk.
        _motor = _idleAnimName == "" ? null : _rigidbody.GetComponent<PlatformerMotor>();
        _skeletonAnim.AnimationName = Walk;
        RegisterUpdate(UpdateMode.Update, Tick);
    }

    void Tick()
    {
        if (!IsRunning) return;
        // The motor's direction counts before the velocity: a body that is pushed while the motor
        // has no X direction gets the idle clip. With a direction but a speed below 1e-5, the
        // current clip stays.
        if (_motor is { MoveDirection.X: 0 }) _skeletonAnim.AnimationName = _idleAnimName;
        else if (_rigidbody.Velocity.LengthSquared() >= 1e-10f) _skeletonAnim.AnimationName = Walk;
    }
}
