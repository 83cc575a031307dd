namespace Blastrix;

/// <summary>Who keeps the panel loaded after a click.</summary>
public enum ToggleableProviderType
{
    /// <summary>Until the game state changes.</summary>
    GameStateDependent = 0,
    /// <summary>The button itself, while it runs.</summary>
    Direct = 1,
    /// <summary>A service of the button's actor.</summary>
    PanelPrepareAndReleaseService = 2,
}

/// <summary>Makes a button load a panel and then open it.</summary>
public class ProvideAndOpenToggleable
{
    [Authored] ToggleableProviderType _providerType;
    [Authored] DSGetter<IPanelPrepareAndReleaseService> _panelPrepareAndReleaseService = new();
    [Authored] OtherToggleableGroupHandling _handling;
    [Authored] GenericKey _panelKey;
    [Authored] float _delayBeforeOpen;
    /// <summary>If true, the game state at the time of the click also keeps the panel loaded.</summary>
    [Authored] bool _isCurrentStateDependent = true;
    [Authored] BlastrixGameState[] _extraKeptGameStates = [];

    Button _button = null!;
    EngineObject _requester = null!;
    CancellationTokenSource? _delayedOpenToken;
    bool _isRunning;

    public bool IsDirect => _providerType == ToggleableProviderType.Direct;
    public bool IsPanelPrepareAndReleaseService => _providerType == ToggleableProviderType.PanelPrepareAndReleaseService;
    public bool IsGameStateDependentPanelProvider => _providerType == ToggleableProviderType.GameStateDependent;

    public void BeginIfNot(IDataSetContext? context, EngineObject requester, Button button)
    {
        if (_isRunning) return;
        (_isRunning, _requester, _button) = (true, requester, button);
        if (IsPanelPrepareAndReleaseService) _panelPrepareAndReleaseService.GetDataSet(context)!.onPrepared += OnPrepared;
        button.Clicked += OnClicked;
    }

    public void StopIfNot()
    {
        if (!_isRunning) return;
        _isRunning = false;
        _delayedOpenToken = _delayedOpenToken.CancelAndDispose();
        _button.Clicked -= OnClicked;
        if (IsPanelPrepareAndReleaseService) _panelPrepareAndReleaseService.Data?.onPrepared -= OnPrepared;
        else if (IsDirect && GlobalServices.TryGetService<IToggleableProvideService>(out var panels))
            panels.ReleaseToggleable(_panelKey.ID, _requester, OnPrepared);
    }

    void OnClicked()
    {
        if (IsPanelPrepareAndReleaseService) _panelPrepareAndReleaseService.Required.PreparePanel();
        else if (IsDirect) GlobalServices.GetService<IToggleableProvideService>().PrepareToggleable(_panelKey.ID, _requester, OnPrepared);
        else GlobalServices.GetService<IGameStateDependentPanelProvideService>()
            .PreparePanel(_panelKey, OnPrepared, null, false, KeptStates());
    }

    List<BlastrixGameState> KeptStates() =>
        _isCurrentStateDependent ? [.. _extraKeptGameStates, DS_BlastrixGameState.GlobalSingle.GameState] : [.. _extraKeptGameStates];

    void OnPrepared(IActor panel)
    {
        // The game-state provider can still call back after the button has stopped.
        if (!_isRunning) return;
        _delayedOpenToken = _delayedOpenToken.RefreshToken();
        OpenDelayed(_delayedOpenToken.Token).Forget(_requester);
    }

    async Task OpenDelayed(CancellationToken cancellation)
    {
        await Wait.Seconds(_delayBeforeOpen).For(cancellation);
        ToggleableRequestProvider.OpenToggleable(_panelKey, _handling);
    }
}

/// <summary>Loads and opens a panel on click, while the component is enabled.</summary>
public class ProvideAndOpenToggleableButton : Component
{
    /// <summary>Defaults to the button on the same object.</summary>
    [Authored] Button? _button;
    [Authored, Inlined] ProvideAndOpenToggleable _provideAndOpenToggleable = new();

    protected override void WhenEnabled() => _provideAndOpenToggleable.BeginIfNot(null, this, _button ??= GetComponent<Button>()!);
    protected override void WhenDisabled() => _provideAndOpenToggleable.StopIfNot();
}

/// <summary>Loads and opens a panel on click, while the state is active.</summary>
[Toolkit]
public class State_Button_ProvideAndOpenToggleable : MonoStateComponent
{
    [Authored] bool _getButtonFromDataset = true;
    [Authored] DSVarGetter<Button> _buttonDataset = new();
    [Authored] Button? _button;
    [Authored, Inlined] ProvideAndOpenToggleable _provideAndOpenToggleable = new();

    protected override void OnGetData()
    {
        base.OnGetData();
        if (_getButtonFromDataset) _buttonDataset.GetDataSet(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _provideAndOpenToggleable.BeginIfNot(Actor, this, _getButtonFromDataset ? _buttonDataset.Value : _button!);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _provideAndOpenToggleable.StopIfNot();
    }
}
