namespace Blastrix;

/// <summary>Applies a preset to the run's HUD while enabled, even to a HUD that appears later.</summary>
public class InGamePanelMinimizeRequester : Component
{
    [Authored] bool _requestOnEnable = true;
    [Authored] bool _removeRequestOnDisable = true;
    [Authored] InGamePanelMinimizeRequestPreset _minimizeRequestPreset;
    IActor? _inGamePanelActor;
    DS_InGamePanel? _inGamePanel;
    UniqueActorListDataSet _toggleableActorGroup = null!;

    protected override void WhenEnabled()
    {
        _toggleableActorGroup = ActorUtility.GetOrCreateActorGroupList(CG_ToggleableActor.Group);
        foreach (var panel in _toggleableActorGroup.MainList)
            if (TryTake(panel)) break;
        _toggleableActorGroup.onAdded += OnActorAdded;
        _toggleableActorGroup.onRemoved += OnActorRemoved;
    }

    protected override void WhenDisabled()
    {
        _toggleableActorGroup.onAdded -= OnActorAdded;
        _toggleableActorGroup.onRemoved -= OnActorRemoved;
        if (!_removeRequestOnDisable || _inGamePanel is null) return;
        RemoveMinimizeRequest();
        (_inGamePanelActor, _inGamePanel) = (null, null);
    }

    protected override void WhenDestroyed()
    {
        if (_inGamePanel is not null) RemoveMinimizeRequest();
    }

    public void RequestMinimize()
    {
        if (!HasPanel()) return;
        _inGamePanel.RegisterToMinimizeRequest(_minimizeRequestPreset, this);
        ShowStick(false);
    }

    public void RemoveMinimizeRequest()
    {
        if (!HasPanel()) return;
        _inGamePanel.UnRegisterFromMinimizeRequest(_minimizeRequestPreset, this);
        ShowStick(true);
    }

    [MemberNotNullWhen(true, nameof(_inGamePanel))]
    bool HasPanel()
    {
        if (_inGamePanel is null) Log.Warning("InGamePanelActor or InGamePanel is not set.", this);
        return _inGamePanel is not null;
    }

    void ShowStick(bool isShown)
    {
        if (_minimizeRequestPreset
            is not (InGamePanelMinimizeRequestPreset.AllHidden or InGamePanelMinimizeRequestPreset.DepthStaysOnly)) return;
        foreach (var image in _inGamePanel!.JoystickImages)
            if (image.IsAlive()) image.enabled = isShown;
    }

    bool TryTake(IActor panel)
    {
        if (panel.TryGetDataSet<DS_InGamePanel>() is not { } data) return false;
        (_inGamePanelActor, _inGamePanel) = (panel, data);
        if (_requestOnEnable) RequestMinimize();
        return true;
    }

    // Wait a frame until the panel's data is installed.
    void OnActorAdded(UniqueActorListDataSet group, IActor panel)
    {
        if (IsActiveAndEnabled) StartRoutine(TakeLater());

        IEnumerator TakeLater()
        {
            yield return null;
            if (panel.IsAlive()) TryTake(panel);
        }
    }

    void OnActorRemoved(UniqueActorListDataSet group, IActor panel)
    {
        if (panel != _inGamePanelActor) return;
        RemoveMinimizeRequest();
        (_inGamePanelActor, _inGamePanel) = (null, null);
    }
}
