namespace Blastrix;

/// <summary>Serves navigation requests: opens the first panel in the root group, the next in that panel's own group, and so on.</summary>
public class State_PanelNavigateRequestControler : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ToggleableGroupDataSet> _rootPanelGroup = new();
    /// <summary>Tried in order on each opened panel to find the next group.</summary>
    [Authored] List<DSGetter<ToggleableGroupDataSet>> _searchedPanelGroups = [new()];
    [Authored] AsyncEventField<PanelNavigationRequest> _panelNavigationRequest = new();
    [Authored] EventField<PanelNavigationRequest> _navigationCompletedEvent = new();
    PanelNavigationRequest? _current;
    CancellationTokenSource? _cancellation;

    public ToggleableGroupDataSet RootPanelGroup => _rootPanelGroup.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _cancellation = _cancellation.RefreshToken();
        _panelNavigationRequest.TryRegisterEvent(Actor, OnRequested, nameof(State_PanelNavigateRequestControler));
    }

    protected override void OnExit()
    {
        base.OnExit();
        _cancellation = _cancellation.CancelAndDispose();
        if (_current is not null) Complete(_current, arrived: false);
        _panelNavigationRequest.TryUnregisterEvent(Actor);
    }

    /// <summary>Returns null if the group cannot open the panel, or if something closes it before it has finished opening.</summary>
    public async Task<IActor?> OpenAndWaitUntilOpened(GenericKey panelKey, ToggleableGroupDataSet panelGroup)
    {
        var token = _cancellation?.Token ?? default;
        if (panelGroup.ToggleableMap.TryGetValue(panelKey.ID, out var panel)) ToggleableRequestProvider.OpenToggleable(panelKey);
        if (panel is null || !IsOpeningOrOpened(panel))
        {
            Log.Error("Failed to open panel with key: " + panelKey, this);
            return null;
        }
        while (panelGroup.Opened != panel)
        {
            await Wait.Frame.For(token);
            // The player has chosen another tab. Waiting any longer would block all later navigation.
            if (!IsOpeningOrOpened(panel)) return null;
        }
        return panel;
    }

    static bool IsOpeningOrOpened(IActor panel) =>
        panel.IsAlive() && panel.IsRunning && panel.TryGetDataSet<DS_IToggleable>() is { IsOpeningOrOpened: true };

    void OnRequested(IEventContext? context, PanelNavigationRequest request)
    {
        if (request.TabNavigationQueue.TryPeek(out var first) && RootPanelGroup.ToggleableMap.ContainsKey(first.ID))
            Serve(request).Forget(this);
        else _panelNavigationRequest.FinishOperation();
    }

    async Task Serve(PanelNavigationRequest request)
    {
        _current = request;
        var arrived = false;
        try { arrived = await Walk(request, _cancellation!.Token); }
        finally { Complete(request, arrived); }
    }

    async Task<bool> Walk(PanelNavigationRequest request, CancellationToken token)
    {
        var group = RootPanelGroup;
        while (request.TryDequeueTabNavigation(out var key))
        {
            if (await OpenAndWaitUntilOpened(key, group) is not { } panel) return false;
            request.OnNavigatedToPanel?.Invoke(key, panel);
            if (request.DelayBetweenPanelNavigation > 0) await Wait.Seconds(request.DelayBetweenPanelNavigation).For(token);
            if (request.TabNavigationQueue.Count == 0) break;
            if (token.IsCancellationRequested || !IsOpeningOrOpened(panel)) return false;
            if (_searchedPanelGroups.Find(getter => getter.TryGetDataSet(panel)) is not { } found)
            {
                Log.Error("Opened panel does not contain a ToggleableGroupDataSet: " + panel, this);
                return false;
            }
            group = found.Required;
        }
        return true;
    }

    void Complete(PanelNavigationRequest request, bool arrived)
    {
        if (_current != request) return;
        _current = null;
        try { request.OnCompleted?.Invoke(arrived); }
        finally { _panelNavigationRequest.FinishOperation(); }
        if (arrived) _navigationCompletedEvent.Raise(Actor, request);
    }
}
