namespace Blastrix;

/// <summary>One showing of the panel that presents an unlocked item. It ends once: when the panel begins to close or cannot be shown.</summary>
public sealed class UnlockedPanelShowing
{
    readonly ItemKeyProvider item;
    readonly Component owner;
    Action? onEnded;
    DS_IToggleable? panel;
    bool hasEnded;

    UnlockedPanelShowing(ItemKeyProvider item, Component owner, Action? onEnded) => (this.item, this.owner, this.onEnded) = (item, owner, onEnded);

    /// <summary>Loads the panel and opens it a frame later. The next change of the game state cancels it.</summary>
    public static void Begin(GenericKey panelKey, ItemKeyProvider item, Component owner, Action? onEnded)
    {
        var showing = new UnlockedPanelShowing(item, owner, onEnded);
        if (GlobalServices.TryGetService<IGameStateDependentPanelProvideService>(out var panels))
            panels.PreparePanel(panelKey, showing.OnPrepared, _ => showing.Cancel(), alsoOpen: false);
        else showing.End();
    }

    void OnPrepared(IActor prepared)
    {
        // The provider cancels only those who waited for the load, not those who found the panel ready.
        BrixGameStateProvider.onGameStateChanged += OnGameStateChanged;
        StaticUpdater.StartStaticRoutine(OpenNextFrame(prepared));
    }

    IEnumerator OpenNextFrame(IActor prepared)
    {
        yield return Wait.Frame;
        if (!hasEnded && owner.IsAlive() && prepared.IsAlive()) Guard.Run(Open, prepared, owner);
        if (panel is not { IsOpeningOrOpened: true }) End();
    }

    void Open(IActor prepared)
    {
        if (prepared.TryGetDataSet<IVar<ItemKeyProvider>>(out var shown)) shown.Value = item;
        ToggleableRequestProvider.OpenToggleable(prepared.ActorID);
        panel = prepared.GetDataSet<DS_IToggleable>();
        panel.onBeginClosing += OnBeginClosing;
    }

    void OnBeginClosing(DS_IToggleable closing) => End();
    void OnGameStateChanged(BlastrixGameState oldState, BlastrixGameState newState) => Cancel();

    void Cancel()
    {
        var open = panel;
        End();
        if (open is { IsOpeningOrOpened: true }) open.CloseIfNot(default);
    }

    void End()
    {
        var ended = onEnded;
        BrixGameStateProvider.onGameStateChanged -= OnGameStateChanged;
        panel?.onBeginClosing -= OnBeginClosing;
        (hasEnded, panel, onEnded) = (true, null, null);
        ended?.Invoke();
    }
}
