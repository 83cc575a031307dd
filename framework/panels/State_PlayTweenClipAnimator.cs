namespace Norvane;

/// <summary>Plays or stops a tween clip when the state is entered or exited.</summary>
[Toolkit]
public class State_PlayTweenClipAnimator : MonoStateComponent
{
    [Authored] TweenClipPlayer _animatorPlayer;
    [Authored] bool _playOnEnter;
    [Authored] bool _playOnExit;
    [Authored] bool _stopOnEnter;
    [Authored] bool _stopOnExit;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_playOnEnter) _animatorPlayer.Play();
        if (_stopOnEnter) _animatorPlayer.Stop();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_playOnExit) _animatorPlayer.Play();
        if (_stopOnExit) _animatorPlayer.Stop();
    }
}
