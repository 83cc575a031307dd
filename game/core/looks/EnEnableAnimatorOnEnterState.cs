namespace Blastrix;

/// <summary>Enables an animator, and the clip player on its object, while the state runs.</summary>
[Toolkit]
public class EnEnableAnimatorOnEnterState : MonoStateComponent
{
    [Authored] protected Animator? _animator;
    [Authored] bool _enable = true;
    [Authored] bool _disableOnExit = true;
    [Authored] protected AnimationPlayer? _animPlayer;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!_animator.IsAlive())
        {
            _animator = Actor.GetComponent<Animator>()!;
            _animPlayer = _animator.GetComponent<AnimationPlayer>();
        }
        Switch(_enable);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_disableOnExit) Switch(false);
    }

    void Switch(bool isOn)
    {
        _animator!.enabled = isOn;
        if (_animPlayer.IsAlive()) _animPlayer.enabled = isOn;
    }
}

/// <summary>The same, but it always controls the clip player of the animator's own object.</summary>
[Toolkit]
public class EnableAnimatorOnEnterState : EnEnableAnimatorOnEnterState
{
    protected override void OnFirstEnable() => _animPlayer = _animator.OrNull()?.GetComponent<AnimationPlayer>();
}
