namespace Norvane;

/// <summary>Runs the state that belongs to the status of a panel.</summary>
public abstract class ToggleableStatusBranch : BranchMonoStateComponent
{
    [Authored] StateField _closed = StateField.Optional();
    [Authored] StateField _closing = StateField.Optional();
    [Authored] StateField _opened = StateField.Optional();
    [Authored] StateField _opening = StateField.Optional();
    DS_IToggleable panel = null!;

    protected abstract DSGetter<DS_IToggleable> Getter { get; }
    protected override IActorState InitialState => panel.Choose(_closed, _closing, _opened, _opening);

    protected override void OnInitialize(ISOPool? pool)
    {
        foreach (var state in new[] { _closed, _closing, _opened, _opening }) state.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        panel = Getter.GetDataSet(Actor)!;
    }

    // The state that is entered first may already have changed the panel.
    protected override void OnEnter()
    {
        base.OnEnter();
        if (!IsRunning) return;
        panel.onStatusChanged += OnStatusChanged;
        UntilExit(() => panel.onStatusChanged -= OnStatusChanged);
        OnStatusChanged(panel);
    }

    // Also called once more when another listener to the same change has ended the branch.
    protected virtual void OnStatusChanged(DS_IToggleable panel)
    {
        if (IsRunning) SwitchStateIfNotEntered(InitialState);
    }
}

public class ToggleableBranchState : ToggleableStatusBranch
{
    [Authored] DSGetter<DS_IToggleable> _toggleableData = new();

    public DS_IToggleable Data => _toggleableData.Required;
    protected override DSGetter<DS_IToggleable> Getter => _toggleableData;
}

/// <summary>The same with a second state beside it: one while the panel is there or coming, another while it is gone or going.</summary>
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
        if (IsRunning) HStateExtensions.Switch(ref _currentCombinedState, (panel.IsOpeningOrOpened ? _openingOrOpened : _closingOrClosed).State, Actor);
    }
}

static class ToggleableStates
{
    /// <summary>The state that belongs to the panel's status.</summary>
    public static IActorState Choose(this DS_IToggleable panel, StateField closed, StateField closing, StateField opened, StateField opening) => (panel.Status switch
    {
        ToggleableStatus.Closing => closing,
        ToggleableStatus.Opened => opened,
        ToggleableStatus.Opening => opening,
        _ => closed,
    }).State;

    /// <summary>Runs the states that last over several statuses exactly while they apply.</summary>
    public static void RunFlagStates(this DS_IToggleable panel, IActor main, StateField visible, StateField closingAndClosed, StateField openingAndOpened)
    {
        visible.State.CheckoutIf(main, panel.IsVisible);
        closingAndClosed.State.CheckoutIf(main, panel.IsClosingOrClosed);
        openingAndOpened.State.CheckoutIf(main, panel.IsOpeningOrOpened);
    }
}
