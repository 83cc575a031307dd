namespace Norvane;

/// <summary>
/// Opens the debug page after a secret combination: a number of clicks on one element, then on another. Afterwards, this computer always
/// shows a button for it.
/// </summary>
public class DebugConsoleActivationState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ICoreApplicationPersistentDataSet> _appData = DSGetter<ICoreApplicationPersistentDataSet>.SingleGlobal();
    [Authored] PointerEnterExitBehaviour _validatedUserButton;
    [Authored] PointerEnterExitBehaviour _toggle;
    [Authored] PointerEnterExitBehaviour _closeButton;
    [Authored] int _requiredToggleCountAfterClosesComplete = 5;
    [Authored] int _requiredCloseCount = 3;
    int _closeButtonCount, _toggleButtonClicked;

    /// <summary>Opens the page, and saves that it has been unlocked.</summary>
    public void OpenDebugConsole()
    {
        var application = _appData.GetDataSet(Actor)!;
        if (!application.IsDebuggerValidated)
        {
            application.IsDebuggerValidated = true;
            (application as IDataSet)?.SaveData(null);
        }
        DebugPage.Open();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var application = _appData.Required;
        _toggle.onPointerEnter += OnToggleClicked;
        UntilExit(() => _toggle.onPointerEnter -= OnToggleClicked);
        _closeButton.onPointerEnter += OnCloseClicked;
        UntilExit(() => _closeButton.onPointerEnter -= OnCloseClicked);
        _validatedUserButton.onPointerEnter += OnValidatedUserButtonClicked;
        UntilExit(() => _validatedUserButton.onPointerEnter -= OnValidatedUserButtonClicked);
        UpdateValidation();
        application.onIsDebuggerValidatedChanged += OnDebuggerUserValidated;
    }

    protected override void OnExit()
    {
        base.OnExit();
        _appData.Required.onIsDebuggerValidatedChanged -= OnDebuggerUserValidated;
    }

    void UpdateValidation() => _validatedUserButton.sceneObject.SetActive(_appData.Required.IsDebuggerValidated);
    void OnDebuggerUserValidated(IDataSetContext? context, bool oldValue, bool newValue) => UpdateValidation();
    void OnValidatedUserButtonClicked(PointerEvent pointer) => DebugPage.Open();
    void OnCloseClicked(PointerEvent pointer) => _closeButtonCount++;

    void OnToggleClicked(PointerEvent pointer)
    {
        if (_closeButtonCount != _requiredCloseCount) _closeButtonCount = _toggleButtonClicked = 0;
        else if (++_toggleButtonClicked == _requiredToggleCountAfterClosesComplete) OpenDebugConsole();
    }
}

/// <summary>Adds the framework's own entries to the debug page.</summary>
public class DebugConsoleUIButtonsState : MonoStateComponent
{
    [Authored] EventField _showUI = new();
    [Authored] EventField _hideUI = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        DebugPage.Add(new DebugConsoleUIOptionsContainer { ShowUIEvent = _showUI, HideUIEvent = _hideUI });
        DebugPage.Add(new DebugConsoleOptions());
    }
}

/// <summary>Hides everything except the world, for screenshots.</summary>
public class DebugConsoleUIOptionsContainer
{
    public EventField ShowUIEvent = new();
    public EventField HideUIEvent = new();
    public bool MyUI { get; set; }

    [DebugGroup("Screenshots")]
    public void ShowUI()
    {
        ShowUIEvent.Raise(null);
        Log.Info("Debugger: Show UI");
    }

    public void HideUI()
    {
        HideUIEvent.Raise(null);
        Log.Info("Debugger: Hide UI");
    }
}

public class DebugConsoleOptions
{
    bool _canPanelSignalsDebug;

    [DebugGroup("Log")]
    public bool CanPanelSignalsDebug
    {
        get => _canPanelSignalsDebug;
        set => DebugOptions.CanPanelSignalsDebug = _canPanelSignalsDebug = value;
    }
}
