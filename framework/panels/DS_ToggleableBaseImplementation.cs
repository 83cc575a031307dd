/*
 * Moves a panel between closed, opening, opened and closing, and applies the view of the two
 * resting statuses. A request sets the in-between status and raises its events, then starts the
 * subclass's animation or finishes at once; in any other mode the panel waits for a call to the
 * matching Checkout method. The Checkout methods set the resting status, apply its view and only
 * then raise their events. The panel's actor calls ExecuteInitialView when it begins and
 * ExecuteToggleableStopView when it stops.
 */
namespace Norvane;

/// <summary>
/// Holds a panel's status and changes it; subclasses add the animation. Requests are not queued: if a listener requests the opposite
/// change, it happens immediately and the interrupted one is abandoned.
/// </summary>
public abstract class DS_ToggleableBaseImplementation : DataSet, DS_IToggleable
{
    [Authored("status")] ToggleableStatus _toggleableStatus;
    [Authored] ToggleableProcessMode _openingMode;
    [Authored] ToggleableProcessMode _closingMode;
    [Authored] CanvasGroup? _canvasGroup;
    [Authored] Canvas? _canvas;
    [Authored] SceneObject? _datasetsContainer;
    [Authored] SceneObject? _toggleObject;
    [Authored] bool _executeFinishedViewsOnActorStop;
    [Authored] bool _executeClosedViewOnActorStop;
    [Authored] bool _doNotIncludeInPreviousOpenedList;
    [Authored] bool _doNotChangeCanvasEnabled;
    int _changes;

    public event Action<DS_IToggleable>? onClosed;
    public event Action<DS_IToggleable>? onBeginClosing;
    public event Action<DS_IToggleable>? onOpened;
    public event Action<DS_IToggleable>? onBeginOpening;
    public event Action<DS_IToggleable>? onStatusChanged;

    public virtual ToggleableStatus Status => _toggleableStatus;
    public virtual ToggleableProcessMode OpeningMode { get => _openingMode; set => _openingMode = value; }
    public virtual ToggleableProcessMode ClosingMode { get => _closingMode; set => _closingMode = value; }
    public virtual CanvasGroup? CanvasGroup { get => _canvasGroup; set => _canvasGroup = value; }
    public virtual Canvas? Canvas { get => _canvas; set => _canvas = value; }
    public virtual SceneObject? ToggledObject { get => _toggleObject; set => _toggleObject = value; }
    public virtual bool ExecuteFinishedViewsOnActorStop => _executeFinishedViewsOnActorStop;
    public virtual bool ExecuteClosedViewOnActorStop => _executeClosedViewOnActorStop;
    public virtual bool DoNotIncludeInPreviousOpenedList
    {
        get => _doNotIncludeInPreviousOpenedList;
        set => _doNotIncludeInPreviousOpenedList = value;
    }
    /// <summary>An object with manifests that the panel's actor installs.</summary>
    public SceneObject? DatasetsContainer { get => _datasetsContainer; set => _datasetsContainer = value; }
    /// <summary>Whether to leave the canvas's enabled flag alone when opening and closing.</summary>
    public bool DoNotChangeCanvasEnabled { get => _doNotChangeCanvasEnabled; set => _doNotChangeCanvasEnabled = value; }

    public virtual bool IsAnimated => IsAnimatedOpening || IsAnimatedClosing;
    public virtual bool IsAnimatedOpening => OpeningMode == ToggleableProcessMode.Animation;
    public virtual bool IsAnimatedClosing => ClosingMode == ToggleableProcessMode.Animation;
    public virtual bool IsImmediateOpening => OpeningMode == ToggleableProcessMode.Immediate;
    public virtual bool IsImmediateClosing => ClosingMode == ToggleableProcessMode.Immediate;
    /// <summary>
    /// Relies on the numeric order of the enum: Closed and Closing must lie below Opened, and
    /// Opening above it. Reordering the values would break this test and the next one.
    /// </summary>
    public virtual bool IsOpeningOrOpened => Status >= ToggleableStatus.Opened;
    public virtual bool IsClosingOrClosed => Status <= ToggleableStatus.Closing;
    public virtual bool IsVisible => Status != ToggleableStatus.Closed;
    public virtual bool IsOpened => Status == ToggleableStatus.Opened;
    public virtual bool IsOpening => Status == ToggleableStatus.Opening;
    public virtual bool IsClosing => Status == ToggleableStatus.Closing;
    public virtual bool IsClosed => Status == ToggleableStatus.Closed;

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<DS_IToggleable>(context);
    }

    public virtual void ExecuteInitialView()
    {
        // A status authored as Opening becomes Opened, and Closing becomes Closed, since no
        // animation has been started that could finish them. No event is raised, so whoever needs
        // the starting status must read it afterwards.
        ChangeTo(IsOpeningOrOpened ? ToggleableStatus.Opened : ToggleableStatus.Closed);
        if (IsOpened) ExecuteOpenedView();
        else ExecuteClosedView();
    }

    public virtual void ExecuteToggleableStopView()
    {
        if (!ExecuteFinishedViewsOnActorStop) return;
        // Comes first so that the subclass can drop a pending animation callback before the
        // transition is finished here.
        OnExecuteToggleableStopView();
        // With the flag set, an opened panel goes straight to Closed without passing through
        // Closing. Without it, a half-done transition is completed in its own direction, and a
        // resting status stays as it is.
        if (ExecuteClosedViewOnActorStop || IsClosing) CheckoutClosingFinished();
        else if (IsOpening) CheckoutOpeningFinished();
    }

    public virtual void OpenIfNot(EventArgs senderArgs)
    {
        // A panel that is still closing may be reopened, because Closing does not count as opening
        // or opened. Without a running actor the request does nothing.
        if (Actor is not { IsRunning: true } || IsOpeningOrOpened) return;
        ShowObjectAndCanvas();
        OnBeforeChangingStatusToOpening();
        var opening = ChangeTo(ToggleableStatus.Opening);
        onBeginOpening?.Invoke(this);
        onStatusChanged?.Invoke(this);
        // A listener may have changed the status meanwhile. If this opening is change 5 and a
        // listener closes the panel, the counter is at least 6 and no animation starts. Comparing
        // statuses would miss a close followed by a reopen, which ends in Opening again.
        if (_changes != opening) return;
        if (IsAnimatedOpening) ExecuteAnimatedOpening();
        else if (IsImmediateOpening) CheckoutOpeningFinished();
    }

    public virtual void CloseIfNot(EventArgs senderArgs)
    {
        if (Actor is not { IsRunning: true } || IsClosingOrClosed) return;
        // The object and canvas stay on during the transition so that the closing animation can be
        // seen; ExecuteClosedView turns them off at the end.
        OnBeforeChangingStatusToClosing();
        var closing = ChangeTo(ToggleableStatus.Closing);
        onBeginClosing?.Invoke(this);
        onStatusChanged?.Invoke(this);
        if (_changes != closing) return;
        if (IsAnimatedClosing) ExecuteAnimatedClosing();
        else if (IsImmediateClosing) CheckoutClosingFinished();
    }

    protected virtual void OnBeforeChangingStatusToOpening() { }
    /// <summary>Starts the opening animation, which must end by calling <see cref="CheckoutOpeningFinished"/>.</summary>
    protected abstract void ExecuteAnimatedOpening();

    public virtual void CheckoutOpeningFinished()
    {
        if (IsOpened) return;
        ChangeTo(ToggleableStatus.Opened);
        ExecuteOpenedView();
        onOpened?.Invoke(this);
        onStatusChanged?.Invoke(this);
    }

    protected virtual void OnBeforeChangingStatusToClosing() { }
    /// <summary>Starts the closing animation, which must end by calling <see cref="CheckoutClosingFinished"/>.</summary>
    protected abstract void ExecuteAnimatedClosing();

    public void CheckoutClosingFinished()
    {
        // Refuses only Closed, so a repeated call raises no second round of events, while
        // ExecuteToggleableStopView can still close a panel that is fully open.
        if (IsClosed) return;
        ChangeTo(ToggleableStatus.Closed);
        ExecuteClosedView();
        onClosed?.Invoke(this);
        onStatusChanged?.Invoke(this);
    }

    protected abstract void OnExecuteClosedView();
    protected abstract void OnExecuteOpenedView();
    protected abstract void OnExecuteToggleableStopView();

    /// <summary>
    /// Status changes must go through here: the returned number identifies this one change, and a
    /// request compares it with the counter to learn whether it is still the latest.
    /// </summary>
    int ChangeTo(ToggleableStatus status)
    {
        _toggleableStatus = status;
        return ++_changes;
    }

    void ExecuteOpenedView()
    {
        // Repeats what OpenIfNot did, because ExecuteInitialView gets here without it.
        ShowObjectAndCanvas();
        OnExecuteOpenedView();
    }

    void ExecuteClosedView()
    {
        if (_toggleObject.IsAlive()) _toggleObject.SetActive(false);
        if (_canvas.IsAlive() && !_doNotChangeCanvasEnabled) _canvas.enabled = false;
        OnExecuteClosedView();
    }

    void ShowObjectAndCanvas()
    {
        if (_toggleObject.IsAlive()) _toggleObject.SetActive(true);
        if (_canvas.IsAlive() && !_doNotChangeCanvasEnabled) _canvas.enabled = true;
    }
}
