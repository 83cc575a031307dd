namespace Blastrix;

/// <summary>Plays an animation when the button on its object is clicked.</summary>
public abstract class ButtonClickAnimation : Component
{
    Button _button = null!;

    protected override void WhenCreated() => _button = GetComponent<Button>()!;
    protected override void WhenEnabled() => _button.Clicked += OnClicked;
    protected override void WhenDisabled() => _button.Clicked -= OnClicked;

    protected abstract void Play();

    void OnClicked()
    {
        // An earlier listener may have hidden the button.
        if (IsActiveAndEnabled) Play();
    }
}

/// <summary>Plays a tween clip on the button. The clip's player is disabled in between, so that an idle button costs nothing.</summary>
public class ButtonClickAnimation_TweenClipAnimatorPlayer : ButtonClickAnimation
{
    TweenClipPlayer _animComponent = null!;

    protected override void WhenCreated()
    {
        base.WhenCreated();
        _animComponent = GetComponent<TweenClipPlayer>()!;
    }

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        SwitchOff();
    }

    protected override void Play()
    {
        _animComponent.enabled = true;
        _animComponent.Play(SwitchOff);
    }

    void SwitchOff() => _animComponent.enabled = false;
}

/// <summary>Plays a clip with the button's animation player. The player and its animator are disabled in between.</summary>
[Toolkit]
public class ButtonClickAnimation_AnimationClip : ButtonClickAnimation
{
    [Authored] AnimationClip _animationClip;
    [Authored] bool _crossFade = true;
    [Authored] float _crossFadeDuration = 0.1f;
    AnimationPlayer _animation = null!;

    protected override void WhenCreated()
    {
        base.WhenCreated();
        _animation = this.GetOrAddComponent<AnimationPlayer>();
        Switch(false);
    }

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        Switch(false);
    }

    protected override void Play()
    {
        Switch(true);
        var state = _animation.Play(_animationClip, _crossFade ? _crossFadeDuration : 0);
        state.NormalizedTime = 0;
        state.OnEnd = () => Switch(false);
    }

    void Switch(bool isOn) => _animation.enabled = _animation.Animator.enabled = isOn;
}

/// <summary>Plays one of the button's quick animations.</summary>
[Toolkit]
public class ButtonClickAnimation_QuickAnim : ButtonClickAnimation
{
    [Authored] string _animationName = "Click";
    [Authored] bool _crossFade = true;
    [Authored] float _crossFadeDuration = 0.1f;
    [Authored] QuickAnimComponent? _animComponent;

    protected override void Play() =>
        (_animComponent ??= GetComponent<QuickAnimComponent>()!).CrossFade(_animationName, _crossFade ? _crossFadeDuration : 0);
}
