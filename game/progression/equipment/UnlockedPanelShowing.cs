namespace Blastrix;

/// <summary>Shows the panel for an unlocked item. Calls back once: when the panel starts to close, or if it cannot be shown.</summary>
public sealed class UnlockedPanelShowing
{
    readonly ItemKeyProvider _item;
    readonly Component _owner;
    Action? _onEnded;
    DS_IToggleable? _panel;
    bool _hasEnded;

    UnlockedPanelShowing(ItemKeyProvider item, Component owner, Action? onEnded) => (_item, _owner, _onEnded) = (item, owner, onEnded);

    /// <summary>Loads the panel and opens it a frame later. A change of the game state cancels it.</summary>
    public static void Begin(GenericKey panelKey, ItemKeyProvider item, Component owner, Action? onEnded)
    {
        var showing = new UnlockedPanelShowing(item, owner, onEnded);
        if (GlobalServices.TryGetService<IGameStateDependentPanelProvideService>(out var panels))
            panels.PreparePanel(panelKey, showing.OnPrepared, _ => showing.Cancel(), alsoOpen: false);
        else showing.End();
    }

    void OnPrepared(IActor prepared)
    {
        // The provider only cancels requests that are still loading, so handle the change here once the panel is ready.
        BrixGameStateProvider.onGameStateChanged += OnGameStateChanged;
        StaticUpdater.StartStaticRoutine(OpenNextFrame(prepared));
    }

    IEnumerator OpenNextFrame(IActor prepared)
    {
        yield return Wait.Frame;
        if (!_hasEnded && _owner.IsAlive() && prepared.IsAlive()) Guard.Run(Open, prepared, _owner);
        if (_panel is not { IsOpeningOrOpened: true }) End();
    }

    void Open(IActor prepared)
    {
        if (prepared.TryGetDataSet<IVar<ItemKeyProvider>>(out var shown)) shown.Value = _item;
        ToggleableRequestProvider.OpenToggleable(prepared.ActorID);
        _panel = prepared.GetDataSet<DS_IToggleable>();
        _panel.onBeginClosing += OnBeginClosing;
    }

    void OnBeginClosing(DS_IToggleable closing) => End();
    void OnGameStateChanged(BlastrixGameState oldState, BlastrixGameState newState) => Cancel();

    void Cancel()
    {
        var open = _panel;
        End();
        if (open is { IsOpeningOrOpened: true }) open.CloseIfNot(default);
    }

    void End()
    {
        var ended = _onEnded;
        BrixGameStateProvider.onGameStateChanged -= OnGameStateChanged;
        _panel?.onBeginClosing -= OnBeginClosing;
        (_hasEnded, _panel, _onEnded) = (true, null, null);
        ended?.Invoke();
    }
}
