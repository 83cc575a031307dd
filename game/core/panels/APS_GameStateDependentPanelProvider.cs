namespace Blastrix;

public interface IGameStateDependentPanelProvideService
{
    /// <summary>Prepares a panel and holds it until the game changes to a state that is not listed.</summary>
    /// <param name="onCancelled">Called when the hold ends, with the panel, or with null if it never loaded.</param>
    void PreparePanel(GenericKey panelKey, Action<IActor>? onPrepared, Action<IActor?>? onCancelled, bool alsoOpen,
        params BlastrixGameState[] gameStatesToKeepPanelAlive);

    void PreparePanel(GenericKey panelKey, Action<IActor>? onPrepared, Action<IActor?>? onCancelled, bool alsoOpen,
        List<BlastrixGameState> gameStatesToKeepPanelAlive);
}

/// <summary>Holds panels on behalf of callers for as long as the game stays in the states they name.</summary>
public class APS_GameStateDependentPanelProvider
    : ApplicationMonoService<IGameStateDependentPanelProvideService>, IGameStateDependentPanelProvideService
{
    readonly Dictionary<GenericKey, PanelRequest> _panels = [];
    DS_BlastrixGameState? _brixGameState;
    IToggleableProvideService _toggleableProvideService = null!;

    protected override IGameStateDependentPanelProvideService Service => this;

    public override void OnServiceBegin()
    {
        _toggleableProvideService = GlobalServices.GetService<IToggleableProvideService>();
        _toggleableProvideService.OnToggleablePreparedStatusChanged += OnPreparedStatusChanged;
        Follow(DataSetRegistry<DS_BlastrixGameState>.TryGetGlobalData());
        DataSetRegistry<DS_BlastrixGameState>.RegisterDataChanged(OnGameStateReplaced);
    }

    public override void OnServiceStop()
    {
        DataSetRegistry<DS_BlastrixGameState>.UnRegisterDataChanged(OnGameStateReplaced);
        Follow(null);
        _toggleableProvideService.OnToggleablePreparedStatusChanged -= OnPreparedStatusChanged;
        foreach (var key in _panels.Keys.ToArray()) _toggleableProvideService.ReleaseToggleable(key.ID, this, OnPanelPrepared);
        _panels.Clear();
    }

    public void PreparePanel(GenericKey panelKey, Action<IActor>? onPrepared, Action<IActor?>? onCancelled, bool alsoOpen,
        params BlastrixGameState[] gameStatesToKeepPanelAlive) =>
        PreparePanel(panelKey, onPrepared, onCancelled, alsoOpen, gameStatesToKeepPanelAlive.ToList());

    public void PreparePanel(GenericKey panelKey, Action<IActor>? onPrepared, Action<IActor?>? onCancelled, bool alsoOpen,
        List<BlastrixGameState> gameStatesToKeepPanelAlive)
    {
        if (!_panels.TryGetValue(panelKey, out var request)) _panels[panelKey] = request = new();
        request.GameStatesToKeepPanelAlive.UnionWith(gameStatesToKeepPanelAlive);

        if (request.IsPrepareRequested && _toggleableProvideService.GetToggleableIfPrepared(panelKey.ID, out var panel))
        {
            onPrepared?.Invoke(panel);
            if (alsoOpen) ToggleableRequestProvider.OpenToggleable(panelKey);
            return;
        }

        request.IsOpenOnPrepareRequested = alsoOpen;
        request.OnPrepared += onPrepared;
        request.OnCancelled += onCancelled;
        if (request.IsPrepareRequested) return;
        request.IsPrepareRequested = true;
        _toggleableProvideService.PrepareToggleable(panelKey.ID, this, OnPanelPrepared);
    }

    void OnPanelPrepared(IActor panel)
    {
        foreach (var (key, request) in RequestsFor(panel.ActorID))
        {
            var (onPrepared, alsoOpen) = (request.OnPrepared, request.IsOpenOnPrepareRequested);
            (request.PanelInstance, request.OnPrepared, request.IsOpenOnPrepareRequested) = (panel, null, false);
            onPrepared.InvokeSafe(panel);
            if (alsoOpen) StartRoutine(OpenNextFrame(key, request));
        }
    }

    KeyValuePair<GenericKey, PanelRequest>[] RequestsFor(string panelID) => [.. _panels.Where(entry => entry.Key.ID == panelID)];

    IEnumerator OpenNextFrame(GenericKey key, PanelRequest request)
    {
        yield return Wait.Frame;
        if (_panels.GetValueOrDefault(key) == request) ToggleableRequestProvider.OpenToggleable(key);
    }

    // The panel failed to load or was destroyed. Its callers would wait until the next change of state, and new ones with them.
    void OnPreparedStatusChanged(string panelID, bool isPrepared)
    {
        if (isPrepared) return;
        foreach (var (key, request) in RequestsFor(panelID)) Cancel(key, request);
    }

    void Follow(DS_BlastrixGameState? gameState)
    {
        _brixGameState?.onGameStateChanged -= OnGameStateChanged;
        _brixGameState = gameState;
        _brixGameState?.onGameStateChanged += OnGameStateChanged;
    }

    void OnGameStateReplaced(DataChangeArgs<DS_BlastrixGameState> change)
    {
        Follow(change.NewData);
        if (change.NewData is { } gameState) OnGameStateChanged(BlastrixGameState.None, gameState.GameState);
    }

    void OnGameStateChanged(BlastrixGameState oldState, BlastrixGameState newState)
    {
        foreach (var (key, request) in _panels.ToArray())
        {
            if (request.GameStatesToKeepPanelAlive.Contains(newState) || _panels.GetValueOrDefault(key) != request) continue;
            Cancel(key, request);
            Log.Info($"Releasing panel {key.ID} due to game state change to {newState}");
        }
    }

    void Cancel(GenericKey key, PanelRequest request)
    {
        _panels.Remove(key);
        request.OnCancelled.InvokeSafe(request.PanelInstance);
        // A caller may have asked for the panel again from its callback.
        if (!_panels.ContainsKey(key)) _toggleableProvideService.ReleaseToggleable(key.ID, this, OnPanelPrepared);
    }

    class PanelRequest
    {
        public readonly HashSet<BlastrixGameState> GameStatesToKeepPanelAlive = [];
        public Action<IActor>? OnPrepared;
        public Action<IActor?>? OnCancelled;
        public bool IsPrepareRequested;
        public bool IsOpenOnPrepareRequested;
        public IActor? PanelInstance;
    }
}
