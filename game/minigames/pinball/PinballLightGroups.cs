namespace Blastrix;

/// <summary>A lamp that the ball switches on and off by rolling over it.</summary>
public class PinballLightButton : Component, ITriggerListener
{
    [Authored] PinballLight? _light;
    [Authored] bool _autoDisable;
    [Authored] float _autoDisableDelay = 2;
    PinballLightButtonGroup? _group;
    Routine? _autoDisableRoutine;

    public bool IsLightOn => _light is { IsOn: true };

    public void SetGroup(PinballLightButtonGroup group) => _group = group;

    public void ResetButton()
    {
        StopRoutine(_autoDisableRoutine);
        _autoDisableRoutine = null;
        _light?.TurnOff();
    }

    void ITriggerListener.WhenTriggerEntered(Collider other)
    {
        if (_light is null) return;
        _light.Toggle();
        _group?.OnButtonToggled();
        if (_autoDisable && IsLightOn) this.StartCleanRoutine(TurnOffLater(), ref _autoDisableRoutine);
    }

    IEnumerator TurnOffLater()
    {
        yield return Wait.Seconds(_autoDisableDelay);
        if (IsLightOn)
        {
            _light!.TurnOff();
            _group?.OnButtonToggled();
        }
        _autoDisableRoutine = null;
    }
}

/// <summary>Turns off its lamps when all of them are on.</summary>
public class PinballLightButtonGroup : Component
{
    [Authored] PinballLightButton[] _buttons = [];

    protected override void WhenEnabled()
    {
        foreach (var button in _buttons) button.SetGroup(this);
    }

    public void OnButtonToggled()
    {
        if (!_buttons.All(button => button.IsLightOn)) return;
        foreach (var button in _buttons) button.ResetButton();
    }
}

/// <summary>A ring of lamps with an endless light show. It can lead other rings, which play the same effects.</summary>
public class PinballCircularLightGroup : Component
{
    public enum LightEffect { Rotating = 0, PingPong = 1, FlashAll = 2 }

    /// <summary>In their order on the ring.</summary>
    [Authored] PinballLight[] _lights = [];
    [Authored] bool _counterClockwise;
    [Authored] PinballCircularLightGroup[] _syncFollowers = [];
    /// <summary>The number of lamps that are on while they rotate.</summary>
    [Authored] int _rotatingWindowSize = 3;
    [Authored] float _stepInterval = 0.1f, _pauseBetweenEffects = 2;
    [Authored] float _flashInterval = 0.15f;
    [Authored] int _flashCount = 4;
    Wait _step = null!, _flash = null!, _pause = null!;
    bool _isFollower;

    protected override void WhenCreated() =>
        (_step, _flash, _pause) = (Wait.Seconds(_stepInterval), Wait.Seconds(_flashInterval), Wait.Seconds(_pauseBetweenEffects));

    protected override void WhenEnabled()
    {
        foreach (var follower in _syncFollowers) follower._isFollower = true;
        StartRoutine(PlayAll());
    }

    protected override void WhenDisabled()
    {
        StopEffect();
        AllOff();
    }

    /// <summary>Repeats the effect until another one is started or it is stopped.</summary>
    public void StartEffect(LightEffect effect)
    {
        StopEffect();
        AllOff();
        StartRoutine(Repeat(effect));
    }

    public void StopEffect() => StopAllRoutines();

    public void AllOn()
    {
        foreach (var light in _lights) light.TurnOn();
    }

    public void AllOff()
    {
        foreach (var light in _lights) light.TurnOff();
    }

    IEnumerator PlayAll()
    {
        // The leader may be enabled later.
        yield return Wait.Frame;
        for (var i = 0; !_isFollower; i++)
        {
            var effect = (LightEffect)(i % 3);
            foreach (var follower in _syncFollowers) follower.StartEffect(effect);
            yield return Play(effect);
            AllOff();
            foreach (var follower in _syncFollowers)
            {
                follower.StopEffect();
                follower.AllOff();
            }
            yield return _pause;
        }
    }

    IEnumerator Repeat(LightEffect effect)
    {
        while (_lights.Length > 0) yield return Play(effect);
    }

    IEnumerator Play(LightEffect effect) => effect switch
    {
        LightEffect.Rotating => Rotate(),
        LightEffect.PingPong => MoveBackAndForth(),
        _ => Flash(),
    };

    IEnumerator Rotate()
    {
        for (var step = 0; step < 2 * _lights.Length; step++)
        {
            AllOff();
            for (var i = 0; i < _rotatingWindowSize; i++) LightAt((step + i) % _lights.Length).TurnOn();
            yield return _step;
        }
    }

    IEnumerator MoveBackAndForth()
    {
        // Also takes a step if there is only one lamp, because the effect is repeated without a pause.
        for (var step = 0; step < Math.Max(_lights.Length, 2 * _lights.Length - 2); step++)
        {
            AllOff();
            LightAt(step < _lights.Length ? step : 2 * _lights.Length - 2 - step).TurnOn();
            yield return _step;
        }
    }

    IEnumerator Flash()
    {
        for (var i = 0; i < _flashCount; i++)
        {
            AllOn();
            yield return _flash;
            AllOff();
            yield return _flash;
        }
    }

    PinballLight LightAt(int index) => _lights[_counterClockwise ? _lights.Length - 1 - index : index];
}
