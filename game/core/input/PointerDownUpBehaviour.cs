namespace Blastrix;

/// <summary>Reports fingers that press a part of the screen. Every press gets an end, even if its release is lost.</summary>
public class PointerDownUpBehaviour : Component, IPointerDown, IPointerUp
{
    bool _isPointerDown, _isKey;

    /// <summary>Arguments: sender, old value, new value.</summary>
    public event Action<PointerDownUpBehaviour, bool, bool>? onIsPointerDownChanged;
    public event Action<PointerEvent>? onPointerDown;
    /// <summary>The event is null if a release was lost. Then no finger is down any more.</summary>
    public event Action<PointerEvent?>? onPointerUp;

    public bool IsPointerDown
    {
        get => _isPointerDown;
        set
        {
            var old = _isPointerDown;
            _isPointerDown = value;
            if (old != value) onIsPointerDownChanged?.Invoke(this, old, value);
        }
    }

    public void OnPointerDown(PointerEvent eventData)
    {
        _isKey = eventData.IsKey;
        IsPointerDown = true;
        onPointerDown?.Invoke(eventData);
    }

    public void OnPointerUp(PointerEvent eventData)
    {
        IsPointerDown = false;
        onPointerUp?.Invoke(eventData);
    }

    protected override void WhenTicked()
    {
        if (Touches.Count == 0 && !Mouse.IsHeld() && !_isKey) EndPress();
    }

    protected override void WhenDisabled() => EndPress();

    void EndPress()
    {
        if (!_isPointerDown) return;
        IsPointerDown = false;
        onPointerUp?.Invoke(null);
    }
}

/// <summary>Raises events for presses on its object, for panels and buttons that are wired in content.</summary>
[Toolkit]
public class SendEventOnPointerDownUp : Component
{
    [Authored] EventField _onPointerDown = new();
    [Authored] EventField<PointerEvent> _onPointerDownWithParameter = new();
    [Authored] EventField _onPointerUp = new();
    [Authored] EventField<PointerEvent?> _onPointerUpWithParameter = new();
    PointerDownUpBehaviour _pointerDownUpBehaviour = null!;

    protected override void WhenCreated() => _pointerDownUpBehaviour = GetComponent<PointerDownUpBehaviour>()!;

    protected override void WhenEnabled()
    {
        _pointerDownUpBehaviour.onPointerDown += OnPointerDown;
        _pointerDownUpBehaviour.onPointerUp += OnPointerUp;
    }

    protected override void WhenDisabled()
    {
        _pointerDownUpBehaviour.onPointerDown -= OnPointerDown;
        _pointerDownUpBehaviour.onPointerUp -= OnPointerUp;
    }

    void OnPointerDown(PointerEvent eventData)
    {
        if (_onPointerDown.HasEventKey) _onPointerDown.Raise(null);
        if (_onPointerDownWithParameter.HasEventKey) _onPointerDownWithParameter.Raise(null, eventData);
    }

    void OnPointerUp(PointerEvent? eventData)
    {
        if (_onPointerUp.HasEventKey) _onPointerUp.Raise(null);
        if (_onPointerUpWithParameter.HasEventKey) _onPointerUpWithParameter.Raise(null, eventData);
    }
}
