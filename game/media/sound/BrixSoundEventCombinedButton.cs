namespace Blastrix;

/// <summary>Base class for components that answer a click with a sound and a vibration, and report it to the analytics.</summary>
public abstract class SoundEventControl : AmbrelApplicationBehaviour
{
    [Authored] string _buttonName = "Button_";
    /// <summary>In real seconds, because game time stands still in a paused game.</summary>
    [Authored] float _eventCooldown = 0.05f;
    [Authored] bool _vibrate = true;
    [Authored] EventField<UIButtonClickEvent> _uiButtonEventSignal = new();
    /// <summary>If true, uses the shared clips instead of its own.</summary>
    [Authored] bool _useSO;
    [Authored] AudioClipData[] _audioClips = [];
    [Authored] AudioClipsData? _audioClipSO;
    [Authored] float _delay;
    [Authored] EventField<PlaySoundArgs> _event = new();
    double _lastEventFiredTime;
    bool _isPrepared, _assigned;

    /// <summary>Subscribes to the control on this object. Returns false if there is none.</summary>
    protected abstract bool TryListen();
    protected abstract void StopListening();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _lastEventFiredTime = Clock.RealNowExact;
        _isPrepared = true;
        if (IsActiveAndEnabled) Assign();
    }

    protected override void WhenEnabled()
    {
        if (_isPrepared) Assign();
    }

    protected override void WhenDisabled()
    {
        if (!_assigned) return;
        _assigned = false;
        StopListening();
    }

    protected void OnClick()
    {
        if (Clock.RealNowExact - _lastEventFiredTime <= _eventCooldown) return;
        if (_vibrate) BlastrixHaptic.PlayClick();
        _lastEventFiredTime = Clock.RealNowExact;
        _uiButtonEventSignal.Raise(null, new(_buttonName));
        if (GetClip() is { } clip) _event.Raise(null, new(clip.AudioClip, clip.Volume, _delay));
    }

    void Assign() => _assigned = _assigned || TryListen();
    AudioClipData? GetClip() => _useSO ? _audioClipSO?.GetRandom() : AudioClipData.AnyOf(_audioClips);
}

public class BrixSoundEventCombinedButton : SoundEventControl
{
    Button? _assignedButton;

    protected override bool TryListen()
    {
        _assignedButton ??= GetComponent<Button>();
        _assignedButton?.Clicked += OnClick;
        return _assignedButton is not null;
    }

    protected override void StopListening() => _assignedButton!.Clicked -= OnClick;
}

/// <summary>Only reacts when the toggle is switched on.</summary>
public class BrixSoundEventCombinedToggle : SoundEventControl
{
    Toggle? _assignedToggle;

    protected override bool TryListen()
    {
        _assignedToggle ??= GetComponent<Toggle>();
        _assignedToggle?.Changed += OnClick;
        return _assignedToggle is not null;
    }

    protected override void StopListening() => _assignedToggle!.Changed -= OnClick;

    void OnClick(bool isOn)
    {
        if (isOn) OnClick();
    }
}
