/*
 * Lets an actor load a panel ahead of time through the global panel service, with this component
 * as the requester. PreparePanel starts the request, onPrepared reports the panel, and the release
 * event or the end of the service gives it back.
 */
namespace Norvane;

public interface IPanelPrepareAndReleaseService
{
    event Action<IActor> onPrepared;
    void PreparePanel();
}

/// <summary>Loads one panel on demand and keeps it until an event is raised or its actor stops.</summary>
[Toolkit]
public class ACS_PanelPrepareAndRelease : ActorMonoService<IPanelPrepareAndReleaseService>, IPanelPrepareAndReleaseService
{
    [Authored] EventField _releasePanelEvent = new();
    [Authored] GenericKey _panelKey;

    public event Action<IActor>? onPrepared;

    protected override IPanelPrepareAndReleaseService Service => this;

    public override void OnServiceBegin() => _releasePanelEvent.Register(Actor, Release);

    public override void OnServiceStop()
    {
        _releasePanelEvent.Unregister(Actor, Release);
        Release(default);
        onPrepared = null;
    }

    /// <summary>
    /// Subscribe to onPrepared first: if the panel is already there, the event is raised during
    /// this call.
    /// </summary>
    public void PreparePanel() => GlobalServices.GetService<IToggleableProvideService>().PrepareToggleable(_panelKey.ID, this, OnPrepared);

    void OnPrepared(IActor panel) => onPrepared?.Invoke(panel);

    void Release(EventArgs args)
    {
        // The global service may already be gone when this actor stops. The same method is passed
        // as in PreparePanel, so a callback that is still waiting is removed.
        if (GlobalServices.TryGetService<IToggleableProvideService>(out var panels))
            panels.ReleaseToggleable(_panelKey.ID, this, OnPrepared);
    }
}
