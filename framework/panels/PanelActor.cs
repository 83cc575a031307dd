namespace Norvane;

/// <summary>
/// The base class of panel actors. It runs one state for the current status, plus optional states that span several statuses: visible,
/// opening or open, closing or closed. Subclasses differ in how they animate.
/// </summary>
public abstract class PanelActor<TToggleable> : Actor where TToggleable : DS_ToggleableBaseImplementation, new()
{
    [Authored] protected UsableActorDataSet _usedDataSet = new();
    [Authored] protected RelationDataSet _relationData = new();
    [Authored] protected TToggleable _toggleableData = new();
    [Authored] StateField _initialize = StateField.Optional();
    [Authored] StateField _running = StateField.Optional();
    [Authored] StateField _closed = StateField.Optional();
    [Authored] StateField _closing = StateField.Optional();
    [Authored] StateField _opened = StateField.Optional();
    [Authored] StateField _opening = StateField.Optional();
    [Authored] StateField _visible = StateField.Optional();
    [Authored] StateField _closingAndClosed = StateField.Optional();
    [Authored] StateField _openingAndOpened = StateField.Optional();
    /// <summary>The state for the current status; null while the panel is stopped.</summary>
    IActorState? _currentState;

    public bool IsAnimated => _toggleableData.IsAnimated;

    protected IActorState InitialState => _toggleableData.Choose(_closed, _closing, _opened, _opening);

    public void TestOpen() => _toggleableData.OpenIfNot(default);
    public void TestClose() => _toggleableData.CloseIfNot(default);

    protected override void OnAwake()
    {
        base.OnAwake();
        ActorUtility.AddToGroup(CG_ToggleableActor.Group, this);
    }

    protected override void OnBeingDestroyed()
    {
        base.OnBeingDestroyed();
        ActorUtility.RemoveFromGroup(CG_ToggleableActor.Group, this);
    }

    protected override void OnBeforePrepareDataSets()
    {
        base.OnBeforePrepareDataSets();
        if (_toggleableData.DatasetsContainer.IsAlive()) _dataSetManifestGO = _toggleableData.DatasetsContainer;
    }

    protected override void OnInitialize()
    {
        FillReferences();
        InstallOwnData();
        base.OnInitialize();
        foreach (var state in States) state.InitializeIfNeedsInitialize(SOPool);
        _initialize.State.CheckoutInstant(this);
        InitializeSubPanels();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _toggleableData.ExecuteInitialView();
        OnInitialViewExecuted();
        _toggleableData.onStatusChanged += OnStatusChanged;
        _currentState = InitialState;
        _running.State.CheckoutEnter(this);
        if (_currentState is { IsRunning: false }) _currentState.CheckoutEnter(this);
        UpdateFlagStates();
    }

    protected override void OnStop()
    {
        base.OnStop();
        _toggleableData.ExecuteToggleableStopView();
        _toggleableData.onStatusChanged -= OnStatusChanged;
        if (_running.State.IsRunning) _running.State.CheckoutExit();
        HStateExtensions.Switch(ref _currentState, null, this);
        foreach (var state in States)
            if (state.State.IsRunning) state.State.CheckoutExit();
    }

    /// <summary>Called after the initial view has been applied, before any status state is entered.</summary>
    protected virtual void OnInitialViewExecuted() { }

    /// <summary>Fills references that content left empty from the panel's own object.</summary>
    protected virtual void FillReferences()
    {
        _toggleableData.CanvasGroup ??= GetComponent<CanvasGroup>();
        _toggleableData.Canvas ??= GetComponent<Canvas>();
    }

    protected virtual void InstallOwnData()
    {
        SetDataSet(_toggleableData);
        SetDataSet(_usedDataSet);
        SetDataSet(_relationData);
    }

    protected virtual IEnumerable<StateField> States =>
        [_initialize, _running, _closed, _closing, _opened, _opening, _visible, _closingAndClosed, _openingAndOpened];

    protected virtual void UpdateFlagStates()
    {
        RunWhile(_visible, _toggleableData.IsVisible);
        RunWhile(_closingAndClosed, _toggleableData.IsClosingOrClosed);
        RunWhile(_openingAndOpened, _toggleableData.IsOpeningOrOpened);
    }

    // Entering a state may stop the panel; after that, no further state may be entered.
    protected void RunWhile(StateField state, bool holds)
    {
        if (_currentState is not null) state.State.CheckoutIf(this, holds);
    }

    /// <summary>Called after the state for the new status has been entered.</summary>
    protected virtual void OnStatusStateEntered() { }

    void OnStatusChanged(DS_IToggleable panel)
    {
        if (_currentState is null) return;
        HStateExtensions.Switch(ref _currentState, InitialState, this);
        OnStatusStateEntered();
        UpdateFlagStates();
    }

    // Initializes the panels of this panel's own groups. The state that runs such a group begins them.
    void InitializeSubPanels()
    {
        foreach (var group in DataSetRegistry<ToggleableGroupDataSet>.GetAllDataOfContext(this).ToArray())
            foreach (var panel in group.ToggleableMap.Values.ToArray())
            {
                panel.UserActor = this;
                panel.InitializeIfNot();
            }
    }
}

/// <summary>Lets an event or a getter address the panel with a given ID, in any group.</summary>
public class CG_ToggleableActor : IContextGetter
{
    /// <summary>The global group that all panels join.</summary>
    public const string Group = "Group_ToggleableActor";

    [Authored] string _toggleableID = "GamePlay";
    [Authored("key")] GenericKey? _toggleableIDAsGenericKey;

    public IDataSetContext? GetAddressMain(IDataSetContext context) => Find();
    public IEventContext? GetAddressEventContext(IEventContext context) => Find();

    IActor? Find()
    {
        var wanted = _toggleableIDAsGenericKey.IsAlive() ? _toggleableIDAsGenericKey.ID : _toggleableID;
        return ActorUtility.GetGlobalList(Group)?.Find(panel => panel.ActorID == wanted);
    }
}
