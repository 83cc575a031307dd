namespace Blastrix;

/// <summary>
/// Counts the fingers on the level's play area. A press counts until its own release, and ends at the latest when the last finger is
/// lifted, the focus is lost or the play area disappears.
/// </summary>
public class APS_PointerDownUpBehaviourInputProvider : ApplicationMonoService<IInGameInputProvider>, IInGameInputProvider
{
    /// <summary>A finger that moves further than this steers, so its press was no accident.</summary>
    const float ClickDistance = 60;
    /// <summary>So long after something else has taken a click, the next ones may still be meant for it. They throw no bomb.</summary>
    const float SecondClickSeconds = 1;

    [Authored] DSGetter<IVar<PointerDownUpBehaviour>> _pointerData = DSGetter<IVar<PointerDownUpBehaviour>>.SingleGlobal();
    /// <summary>IDs of the fingers that are down.</summary>
    readonly List<int> _pointers = [];
    bool _hasInput;
    /// <summary>When something else has last taken a click, or could have.</summary>
    float _blockedAt = float.MinValue;

    public event Action<bool>? OnInputChanged;
    public event InputProviderOnPointerEvent? OnPointerDown;
    public event InputProviderOnPointerEvent? OnPointerUp;

    public int ActiveInputCount => _pointers.Count;
    public bool HasInput => _hasInput;
    public bool WasCutShort { get; private set; }
    public List<INorvaneObject> InputBlockers { get; set; } = [];
    protected override IInGameInputProvider Service => this;

    public override void OnServiceBegin()
    {
        if (_pointerData.TryGetDataSet(null)) Follow(_pointerData.Data, true);
        _pointerData.RegisterOnChange(null, OnPointerDataChanged);
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    public override void OnServiceStop()
    {
        ResetInput();
        UnRegisterUpdate(UpdateMode.Update, OnUpdate);
        Follow(_pointerData.Data, false);
        _pointerData.UnregisterOnChange(null, OnPointerDataChanged);
    }

    public void ResetInput()
    {
        _pointers.Clear();
        WasCutShort = true;
        ChangeHasInput(false);
    }

    protected override void WhenFocused(bool focused)
    {
        if (!focused) ResetInput();
    }

    protected override void WhenPaused(bool paused)
    {
        if (paused) ResetInput();
    }

    void OnPointerDataChanged(DataChangeArgs<IVar<PointerDownUpBehaviour>> change)
    {
        Follow(change.OldData, false);
        Follow(change.NewData, true);
        ResetInput();
        _pointerData.TryGetDataSet(null);
    }

    void Follow(IVar<PointerDownUpBehaviour>? playArea, bool follow)
    {
        if (playArea?.Value is not { } area) return;
        area.onPointerDown -= OnPointerDownInternal;
        area.onPointerUp -= OnPointerUpInternal;
        if (!follow) return;
        area.onPointerDown += OnPointerDownInternal;
        area.onPointerUp += OnPointerUpInternal;
    }

    void OnPointerDownInternal(PointerEvent eventData)
    {
        if (eventData.Identity == Touches.LeftButton)
        {
            // A click beside an open panel closes it, and can be the first half of a double click.
            if (InputBlockers.Count > 0) _blockedAt = Clock.RealNow;
            else if (Clock.RealNow < _blockedAt + SecondClickSeconds) eventData.IsStray = true;
        }
        if (InputBlockers.Count > 0 || _pointers.Contains(eventData.Identity)) return;
        _pointers.Add(eventData.Identity);
        OnPointerDown?.Invoke(eventData, _pointers.Count);
        ChangeHasInput(_pointers.Count > 0);
    }

    void OnPointerUpInternal(PointerEvent? eventData)
    {
        if (_pointers.Count == 0) return;
        // A release without event data ends all presses.
        if (eventData is null) _pointers.Clear();
        else if (!_pointers.Remove(eventData.Identity)) return;
        // Who lets go when a dialogue has appeared wants to read or answer it.
        WasCutShort = eventData is null or { IsCancelled: true } || IsAccident(eventData) || PlayArea.IsCovered;
        OnPointerUp?.Invoke(eventData, _pointers.Count);
        if (_pointers.Count == 0) ChangeHasInput(false);
    }

    static bool IsAccident(PointerEvent pointer) => pointer.IsStray
        && Vector2.Distance(pointer.Position, pointer.PressPosition) < ClickDistance;

    void ChangeHasInput(bool value)
    {
        if (_hasInput == value) return;
        _hasInput = value;
        OnInputChanged?.Invoke(value);
    }

    void OnUpdate()
    {
        if (_hasInput && !IsAnythingDown()) ResetInput();
        // Who presses the jump's button too early still clicks where to jump.
        if (Mouse.WasPressed() && Pointers.HitTest(Mouse.Position)?.GetComponentInParent<Button>() is { CanInteract: false })
            _blockedAt = Clock.RealNow;
        // A button in the world can slide away from the mouse, or vanish under it.
        if (ACS_WorldTransformFollowingButton.ActiveCount > 0) _blockedAt = Clock.RealNow;
    }

    static bool IsAnythingDown()
    {
        if (Touches.Count == 0) return Mouse.IsHeld();
        foreach (var touch in Touches.All)
            if (!touch.IsOver) return true;
        return false;
    }
}
