namespace Blastrix;

/// <summary>The on and off look of a button: the clips "Active" and "Inactive", an animator's "IsActive" parameter, or both.</summary>
public class BlastrixSwitchButtonAnimation : Component
{
    const string ActiveClip = "Active", InactiveClip = "Inactive", ActiveParameter = "IsActive";

    [Authored] float _crossFadeDuration = 0.15f;
    [Authored] bool _switchToLoopModeWhileFading;
    [Authored] bool _keepLoopedOnActive;
    /// <summary>If true, mirrors the registered switch.</summary>
    [Authored] bool _registerToAnotherSwitcher;
    [Authored] BlastrixSwitchButtonAnimation? _registeredSwitcher;
    [Authored] bool _isActive;
    QuickAnimComponent? _animComponent;
    Animator? _animator;
    Routine? _disableRoutine;

    /// <summary>Raised with the new state, before the look changes.</summary>
    public event Action<bool>? onIsActiveChanged;

    public bool IsActive
    {
        get => _isActive;
        set
        {
            if (_isActive == value) return;
            _isActive = value;
            onIsActiveChanged?.Invoke(value);
            FadeToState();
            _animator?.SetBool(ActiveParameter, _isActive);
        }
    }

    string Clip => _isActive ? ActiveClip : InactiveClip;

    protected override void WhenCreated() => (_animComponent, _animator) = (GetComponent<QuickAnimComponent>(), GetComponent<Animator>());

    protected override void WhenEnabled() => StartRoutine(ShowStateNextFrame());

    protected override void WhenDisabled() => _registeredSwitcher?.onIsActiveChanged -= Mirror;

    public void Activate() => IsActive = true;
    public void Deactivate() => IsActive = false;
    public void Toggle() => IsActive = !IsActive;

    IEnumerator ShowStateNextFrame()
    {
        yield return null;
        if (_registerToAnotherSwitcher && _registeredSwitcher.IsAlive())
        {
            _isActive = _registeredSwitcher.IsActive;
            _registeredSwitcher.onIsActiveChanged += Mirror;
        }
        _animComponent?.Play(Clip);
        _animator?.SetBool(ActiveParameter, _isActive);
    }

    void Mirror(bool isActive) => IsActive = isActive;

    void FadeToState()
    {
        // A hidden switch updates when it is enabled.
        if (_animComponent is not { IsActiveAndEnabled: true } animations) return;
        this.StopRoutineIfNotNull(ref _disableRoutine);
        if (_switchToLoopModeWhileFading) SetClipModes(PlaybackMode.Loop);
        animations.CrossFade(Clip, _crossFadeDuration);
        if (_switchToLoopModeWhileFading && !(_keepLoopedOnActive && _isActive)) _disableRoutine = StartRoutine(StopLoopingAfterFade());
    }

    IEnumerator StopLoopingAfterFade()
    {
        yield return Wait.Seconds(2 * _crossFadeDuration);
        if (_animComponent.IsAlive()) SetClipModes(PlaybackMode.Once);
    }

    void SetClipModes(PlaybackMode mode)
    {
        _animComponent!.SetClipMode(ActiveClip, mode);
        _animComponent.SetClipMode(InactiveClip, mode);
    }
}
