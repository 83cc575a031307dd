namespace Blastrix;

/// <summary>Tells of fingers that press a part of the screen. No press stays without its end, even if the release never arrives.</summary>
public class PointerDownUpBehaviour : Component, IPointerDown, IPointerUp
{
    bool _isPointerDown;

    /// <summary>The sender, the value before, the value now.</summary>
    public event Action<PointerDownUpBehaviour, bool, bool>? onIsPointerDownChanged;
    public event Action<PointerEvent>? onPointerDown;
    /// <summary>Without a finger when the release was lost: then none is down any more.</summary>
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
        if (Touches.Count == 0 && !Mouse.IsHeld()) EndPress();
    }

    protected override void WhenDisabled() => EndPress();

    void EndPress()
    {
        if (!_isPointerDown) return;
        IsPointerDown = false;
        onPointerUp?.Invoke(null);
    }
}

/// <summary>Turns the presses on its object into events, for panels and buttons that are put together in content.</summary>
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
