namespace Norvane;

/// <summary>A panel that is animated by clips.</summary>
public class ToggleableActor : PanelActor<ToggleableDataSet>
{
    [Authored] TarvosAnimPlayerDataSet _animPlayerData = new();
    [Authored] bool _setParentToUser = true;
    /// <summary>Whether the actor finishes as soon as the panel is closed; a pooled panel then returns to its pool.</summary>
    [Authored] bool _whenClosedFinish;

    protected override void OnAwake()
    {
        base.OnAwake();
        FillReferences();
    }

    protected override void OnInitialize()
    {
        _poolMember = GetComponent<GOPoolMember>();
        StopOnFinish = true;
        _usedDataSet.SetParentToUser = _setParentToUser;
        base.OnInitialize();
    }

    protected override void FillReferences()
    {
        base.FillReferences();
        if (!_animPlayerData.AnimPlayer.IsAlive()) _animPlayerData.AnimPlayer = GetComponent<AnimationPlayer>();
    }

    protected override void InstallOwnData()
    {
        SetDataSet(_animPlayerData);
        base.InstallOwnData();
    }

    protected override void OnStatusStateEntered()
    {
        if (_whenClosedFinish && _toggleableData.IsClosed) CheckoutFinished("FinishedByClose");
    }
}

/// <summary>
/// Installs keyed toggleable data on an actor, unless it already has some under that key, and runs the state for its status from the
/// first change on.
/// </summary>
[Toolkit]
public class ToggleableAdapter : InitializedMonoStateComponent
{
    [Authored] string _toggleableName = "";
    [Authored] ToggleableDataSet _data = new();
    [Authored] StateField _closed = StateField.Optional();
    [Authored] StateField _closing = StateField.Optional();
    [Authored] StateField _opened = StateField.Optional();
    [Authored] StateField _opening = StateField.Optional();
    [Authored] StateField _visible = StateField.Optional();
    [Authored] StateField _closingAndClosed = StateField.Optional();
    [Authored] StateField _openingAndOpened = StateField.Optional();
    ToggleableDataSet _panel = null!;
    IActorState? _currentState;

    protected override void OnInitialize(ISOPool? pool)
    {
        foreach (var state in new[] { _closed, _closing, _opened, _opening, _visible, _closingAndClosed, _openingAndOpened })
            state.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Actor.TryGetDataSet<ToggleableDataSet>(_toggleableName) is { } present) _panel = present;
        else Actor.SetDataSet(_panel = _data, _toggleableName);
        _panel.onStatusChanged += OnStatusChanged;
        UntilExit(() => _panel.onStatusChanged -= OnStatusChanged);
    }

    void OnStatusChanged(DS_IToggleable panel)
    {
        HStateExtensions.Switch(ref _currentState, panel.Choose(_closed, _closing, _opened, _opening), Actor);
        panel.RunFlagStates(Actor, _visible, _closingAndClosed, _openingAndOpened);
    }
}

/// <summary>
/// Runs states while a panel is visible, opening or open, and closing or closed. It updates when the status event is raised.
/// </summary>
[Toolkit]
public class PanelVisibleBranchState : InitializedMonoStateComponent
{
    [Authored] EventField<ToggleArgs> _onStatusChanged = new();
    [Authored, Resolved] DSGetter<ToggleableDataSet> _toggleableData = new();
    [Authored] StateField _closingAndClosed = StateField.Optional();
    [Authored] StateField _openingAndOpened = StateField.Optional();
    [Authored] StateField _visible = StateField.Optional();

    protected override void OnInitialize(ISOPool? pool)
    {
        foreach (var state in new[] { _closingAndClosed, _openingAndOpened, _visible }) state.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_onStatusChanged, OnStatusChanged);
        OnStatusChanged(default, default);
    }

    void OnStatusChanged(EventArgs args, ToggleArgs toggle) =>
        _toggleableData.Required.RunFlagStates(Actor, _visible, _closingAndClosed, _openingAndOpened);
}
