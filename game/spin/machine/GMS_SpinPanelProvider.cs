/*
 * Opens the spin panel on request and keeps hold of it between openings. The first request has the
 * panel prepared, and OnPrepared stores and opens it; while the stored panel is alive, later
 * requests open it directly. The start of a run and the end of the service both let go of it
 * through Release.
 */
namespace Blastrix;

public interface ISpinPanelRequestProvider
{
    void OpenSpinPanel();
}

/// <summary>Opens the spin machine at the base. It stays loaded until the next run.</summary>
public class GMS_SpinPanelProvider : GameModeMonoService<ISpinPanelRequestProvider>, ISpinPanelRequestProvider
{
    [Authored] EventField _playerReleased = new();
    [Authored] GenericKey _panelKey;
    IActor? _panelInstance;

    protected override ISpinPanelRequestProvider Service => this;

    public override void OnServiceBegin()
    {
        _playerReleased.Register(null, OnPlayerReleased);
        OwedPrizes.Pay();
    }

    public override void OnServiceStop()
    {
        _playerReleased.Unregister(null, OnPlayerReleased);
        Guard.Run(Release, this);
    }

    public void OpenSpinPanel()
    {
        if (_panelInstance.IsAlive()) ToggleableRequestProvider.OpenToggleable(_panelKey);
        else GlobalServices.GetService<IToggleableProvideService>().PrepareToggleable(_panelKey.ID, this, OnPrepared);
    }

    void OnPrepared(IActor panel)
    {
        _panelInstance = panel;
        ToggleableRequestProvider.OpenToggleable(_panelKey);
    }

    void OnPlayerReleased(EventArgs args) => Release();

    void Release()
    {
        // Forgetting the panel makes the next OpenSpinPanel prepare it again.
        _panelInstance = null;
        // The panel service may already be gone when this service stops, so its absence is
        // accepted here.
        if (GlobalServices.TryGetService<IToggleableProvideService>(out var panels))
            panels.ReleaseToggleable(_panelKey.ID, this, OnPrepared);
    }
}
