namespace Blastrix;

/// <summary>Minimizes the run's screen by a preset whenever the screen is loaded while the state is active.</summary>
public class State_HideInGamePanelRequestWhenAvailable : MonoStateComponent
{
    [Authored] GenericKey _inGamePanelKey = null!;
    [Authored] InGamePanelMinimizeRequestPreset _requested;
    IToggleableProvideService panels = null!;
    DS_InGamePanel? _registeredData;

    protected override void OnEnter()
    {
        base.OnEnter();
        panels = GlobalServices.GetService<IToggleableProvideService>();
        panels.OnToggleablePreparedStatusChanged += OnToggleablePreparedStatusChanged;
    }

    protected override void OnExit()
    {
        base.OnExit();
        panels.OnToggleablePreparedStatusChanged -= OnToggleablePreparedStatusChanged;
        _registeredData?.UnRegisterFromMinimizeRequest(_requested, this);
        _registeredData = null;
    }

    void OnToggleablePreparedStatusChanged(string panelID, bool isPrepared)
    {
        if (panelID != _inGamePanelKey.ID) return;
        _registeredData = isPrepared && panels.GetToggleableIfPrepared(panelID, out var panel) ? panel.GetDataSet<DS_InGamePanel>() : null;
        _registeredData?.RegisterToMinimizeRequest(_requested, this);
    }
}
