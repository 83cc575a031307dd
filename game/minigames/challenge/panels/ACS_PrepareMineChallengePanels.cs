/*
 * Passes requests for three panels on to the global toggleable provider and repeats the provider's
 * callbacks as events. A request consists of a key, this object and a callback, and the release
 * hands over the same three, so both sides have to match. A panel is held from its request until
 * the release event is raised or the service stops.
 */
namespace Blastrix;

/// <summary>Prepares the panels of the challenge. Subscribe before you call a method, because a panel can be ready at once.</summary>
public interface IMineChallengePanelsPrepareService
{
    event Action<IActor>? onSearchPanelPrepared;
    void PrepareSearchPanel();
    event Action<IActor>? onJoinPanelPrepared;
    void PrepareJoinPanel();
    event Action<IActor>? onMainPanelPrepared;
    void PrepareMainPanel();
}

/// <summary>Keeps the prepared panels until an event is raised or its actor stops.</summary>
public class ACS_PrepareMineChallengePanels : ActorMonoService<IMineChallengePanelsPrepareService>, IMineChallengePanelsPrepareService
{
    [Authored] EventField _releasePanelEvent = new();
    [Authored] GenericKey _searchPanelKey;
    [Authored] GenericKey _joinPanelKey;
    [Authored] GenericKey _mainPanelKey;

    public event Action<IActor>? onSearchPanelPrepared;
    public event Action<IActor>? onJoinPanelPrepared;
    public event Action<IActor>? onMainPanelPrepared;

    protected override IMineChallengePanelsPrepareService Service => this;

    public override void OnServiceBegin() => _releasePanelEvent.Register(Actor, ReleasePanel);

    public override void OnServiceStop()
    {
        _releasePanelEvent.Unregister(Actor, ReleasePanel);
        // The handler doesn't read its arguments, so the default value is enough.
        ReleasePanel(default);
    }

    public void PrepareSearchPanel() => Prepare(_searchPanelKey, OnSearchPanelPrepared);
    public void PrepareJoinPanel() => Prepare(_joinPanelKey, OnJoinPanelPrepared);
    public void PrepareMainPanel() => Prepare(_mainPanelKey, OnMainPanelPrepared);

    void ReleasePanel(EventArgs eventArgs)
    {
        // The release also runs at the stop of the service, when the provider may be gone already,
        // and then there is nothing to do. Requests, in contrast, expect the provider to exist.
        if (!GlobalServices.TryGetService<IToggleableProvideService>(out var panels)) return;
        // Releases all three keys, whether or not they were requested. Another panel needs its own
        // line here, or it stays held.
        panels.ReleaseToggleable(_searchPanelKey.ID, this, OnSearchPanelPrepared);
        panels.ReleaseToggleable(_joinPanelKey.ID, this, OnJoinPanelPrepared);
        panels.ReleaseToggleable(_mainPanelKey.ID, this, OnMainPanelPrepared);
    }

    void Prepare(GenericKey key, Action<IActor> onPrepared) =>
        GlobalServices.GetService<IToggleableProvideService>().PrepareToggleable(key.ID, this, onPrepared);

    void OnSearchPanelPrepared(IActor panel) => onSearchPanelPrepared?.Invoke(panel);
    void OnJoinPanelPrepared(IActor panel) => onJoinPanelPrepared?.Invoke(panel);
    void OnMainPanelPrepared(IActor panel) => onMainPanelPrepared?.Invoke(panel);
}
