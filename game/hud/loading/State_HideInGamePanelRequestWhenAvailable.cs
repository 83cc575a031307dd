/*
 * Listens for the in-game panel becoming prepared, then registers a minimize request with that
 * panel's data and withdraws it on exit. _registeredData remembers which data holds the request,
 * and is null while there is none.
 */
namespace Blastrix;

/// <summary>Applies a preset to the run's HUD while the state is active, even if the HUD is loaded later.</summary>
[Toolkit]
public class State_HideInGamePanelRequestWhenAvailable : MonoStateComponent
{
    [Authored] GenericKey _inGamePanelKey;
    [Authored] InGamePanelMinimizeRequestPreset _requested;
    IToggleableProvideService _panels = null!;
    DS_InGamePanel? _registeredData;

    protected override void OnEnter()
    {
        base.OnEnter();
        _panels = GlobalServices.GetService<IToggleableProvideService>();
        _panels.OnToggleablePreparedStatusChanged += OnToggleablePreparedStatusChanged;
    }

    protected override void OnExit()
    {
        base.OnExit();
        _panels.OnToggleablePreparedStatusChanged -= OnToggleablePreparedStatusChanged;
        _registeredData?.UnRegisterFromMinimizeRequest(_requested, this);
        _registeredData = null;
    }

    void OnToggleablePreparedStatusChanged(string panelID, bool isPrepared)
    {
        if (panelID != _inGamePanelKey.ID) return;
        // When the panel is no longer prepared, its data is only forgotten, so that OnExit does
        // not call into a released panel.
        _registeredData = isPrepared && _panels.GetToggleableIfPrepared(panelID, out var panel) ? panel.GetDataSet<DS_InGamePanel>() : null;
        _registeredData?.RegisterToMinimizeRequest(_requested, this);
    }
}
