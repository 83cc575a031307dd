namespace Blastrix;

[Toolkit]
public class BT_ActivateSceneObject : BehaviourTask
{
    [Authored] SceneObject _sceneObject;
    [Authored] bool _active;
    [Authored] bool _revertOnEnd = true;

    protected override void WhenStarted() => _sceneObject.SetActive(_active);
    protected override TaskResult Tick() => TaskResult.Success;

    protected override void WhenEnded()
    {
        if (_revertOnEnd) _sceneObject.SetActive(!_active);
    }
}

/// <summary>Makes the body on the tree's object static until the tree stops.</summary>
[Toolkit]
public class BT_FreezeRigidbody2D : BehaviourTask
{
    [Authored] bool _unfreezeOnStop = true;
    Body? _body;

    protected override void WhenStarted()
    {
        _body = Tree.GetComponent<Body>();
        _body?.Type = BodyType.Static;
    }

    protected override TaskResult Tick() => TaskResult.Success;

    protected override void WhenTreeStopped()
    {
        if (_unfreezeOnStop && _body.IsAlive()) _body.Type = BodyType.Dynamic;
        _body = null;
    }
}

/// <summary>Plays a clip on the enemy and succeeds at its end, or holds the pose shortly before the end until it is interrupted.</summary>
[Toolkit]
public class BT_PlayAnimPlayer : BehaviourTask
{
    [Authored] ClipTransition _clipTransition = new();
    /// <summary>If not 0, the clip stops this many seconds before its end.</summary>
    [Authored] float _stopRemainingDuration;
    AnimationState? _state;

    protected override void WhenStarted() =>
        _state = this.Owner()?.sceneObject.GetComponentInChildren<AnimationPlayer>()?.Play(_clipTransition);

    protected override TaskResult Tick()
    {
        if (_state is null) return TaskResult.Failure;
        if (!_state.IsPlaying) return TaskResult.Success;
        if (_state.RemainingTime > _stopRemainingDuration) return TaskResult.Running;
        if (_stopRemainingDuration == 0) return TaskResult.Success;
        _state.Speed = 0;
        return TaskResult.Running;
    }
}

/// <summary>Shows or hides the enemy's animated figure.</summary>
[Toolkit]
public class BT_SetActiveSkeleton : BehaviourTask
{
    [Authored] bool _active;
    AnimationPlayer? _figure;

    protected override void WhenStarted()
    {
        _figure = this.Owner()?.sceneObject.GetComponentInChildren<AnimationPlayer>(includeInactive: true);
        _figure?.sceneObject.SetActive(_active);
    }

    protected override TaskResult Tick() => _figure is null ? TaskResult.Running : TaskResult.Success;
}

/// <summary>Toggles a shared flag.</summary>
[Toolkit]
public class NewAction : BehaviourTask
{
    [Authored("m_Bool")] Shared<bool> _flag = new();

    protected override TaskResult Tick()
    {
        _flag.In(Tree).Value ^= true;
        return TaskResult.Success;
    }
}
