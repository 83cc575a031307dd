namespace Norvane;

/// <summary>Runs the state for a panel's current status.</summary>
public abstract class ToggleableStatusBranch : BranchMonoStateComponent
{
    [Authored] StateField _closed = StateField.Optional();
    [Authored] StateField _closing = StateField.Optional();
    [Authored] StateField _opened = StateField.Optional();
    [Authored] StateField _opening = StateField.Optional();
    DS_IToggleable _panel = null!;

    protected abstract DSGetter<DS_IToggleable> Getter { get; }
    protected override IActorState InitialState => _panel.Choose(_closed, _closing, _opened, _opening);

    protected override void OnInitialize(ISOPool? pool)
    {
        foreach (var state in new[] { _closed, _closing, _opened, _opening }) state.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        _panel = Getter.GetDataSet(Actor)!;
    }

    // The first state entered may already have changed the panel's status.
    protected override void OnEnter()
    {
        base.OnEnter();
        if (!IsRunning) return;
        _panel.onStatusChanged += OnStatusChanged;
        UntilExit(() => _panel.onStatusChanged -= OnStatusChanged);
        OnStatusChanged(_panel);
    }

    // May be called once after the exit, if an earlier listener to the same change exited this branch.
    protected virtual void OnStatusChanged(DS_IToggleable panel)
    {
        if (IsRunning) SwitchStateIfNotEntered(InitialState);
    }
}

[Toolkit]
public class ToggleableBranchState : ToggleableStatusBranch
{
    [Authored] DSGetter<DS_IToggleable> _toggleableData = new();

    public DS_IToggleable Data => _toggleableData.Required;
    protected override DSGetter<DS_IToggleable> Getter => _toggleableData;
}

/// <summary>
/// A status branch that also runs one state while the panel is opening or open, and another while it is closing or closed.
/// </summary>
[Toolkit]
public class State_ToggleableAdapter : ToggleableStatusBranch
{
    [Authored] DSGetter<DS_IToggleable> _toggleable = new();
    [Authored] StateField _openingOrOpened = StateField.Optional();
    [Authored] StateField _closingOrClosed = StateField.Optional();
    IActorState? _currentCombinedState;

    public DS_IToggleable ToggleableData => _toggleable.Required;
    protected override DSGetter<DS_IToggleable> Getter => _toggleable;

    protected override void OnInitialize(ISOPool? pool)
    {
        base.OnInitialize(pool);
        _openingOrOpened.InitializeIfNeedsInitialize(pool);
        _closingOrClosed.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnExit()
    {
        base.OnExit();
        HStateExtensions.Switch(ref _currentCombinedState, null, Actor);
    }

    protected override void OnStatusChanged(DS_IToggleable panel)
    {
        base.OnStatusChanged(panel);
        if (IsRunning) HStateExtensions.Switch(ref _currentCombinedState,
            (panel.IsOpeningOrOpened ? _openingOrOpened : _closingOrClosed).State, Actor);
    }
}

static class ToggleableStates
{
    /// <summary>Returns the state for the panel's status.</summary>
    public static IActorState Choose(this DS_IToggleable panel, StateField closed, StateField closing, StateField opened,
        StateField opening) => (panel.Status switch
        {
            ToggleableStatus.Closing => closing,
            ToggleableStatus.Opened => opened,
            ToggleableStatus.Opening => opening,
            _ => closed,
        }).State;

    /// <summary>Enters and exits the states that span several statuses, to match the current status.</summary>
    public static void RunFlagStates(this DS_IToggleable panel, IActor main, StateField visible, StateField closingAndClosed,
        StateField openingAndOpened)
    {
        visible.State.CheckoutIf(main, panel.IsVisible);
        closingAndClosed.State.CheckoutIf(main, panel.IsClosingOrClosed);
        openingAndOpened.State.CheckoutIf(main, panel.IsOpeningOrOpened);
    }
}
