namespace Blastrix;

/// <summary>Starts a navigation on click, unless a panel on its path is locked.</summary>
public class PanelNavigateButton : Component
{
    [Authored] AsyncEventField<PanelNavigationRequest> _panelNavigationRequest = new();
    [Authored] float _delayBetweenNavigation;
    [Authored] string _navigateArgs = "";
    [Authored] GenericKey[] _navigationQueue = [];
    [Authored] Button _button;
    [Authored] bool _deActivateIfPanelLocked;
    /// <summary>Hidden while the path is locked. It must not be this component's own object.</summary>
    [Authored] SceneObject? _contentToDeactivate;
    DS_BlastrixUIGlobal? _watched;

    protected override void WhenEnabled()
    {
        _button.Clicked += OnClicked;
        if (!_deActivateIfPanelLocked || !GlobalDataSets.TryGetDataSet(out _watched)) return;
        _watched.onPanelLocked += ShowIfUnlocked;
        _watched.onPanelLockReleased += ShowIfUnlocked;
        ShowIfUnlocked("");
    }

    protected override void WhenDisabled()
    {
        _button.Clicked -= OnClicked;
        if (_watched is null) return;
        _watched.onPanelLocked -= ShowIfUnlocked;
        _watched.onPanelLockReleased -= ShowIfUnlocked;
    }

    internal static bool IsLocked(GenericKey[] path) =>
        GlobalDataSets.TryGetDataSet<DS_BlastrixUIGlobal>(out var ui) && ui.IsAnyPanelLocked(path);

    void ShowIfUnlocked(string changedPanel) => _contentToDeactivate?.SetActive(!IsLocked(_navigationQueue));

    void OnClicked()
    {
        if (IsLocked(_navigationQueue)) return;
        _panelNavigationRequest.TryStartSequencedEvent(null, null, new(_delayBetweenNavigation, _navigateArgs, _navigationQueue));
    }
}

/// <summary>While it runs, a click starts a navigation from the state's actor, unless a panel on its path is locked.</summary>
[Toolkit]
public class State_NavigateRequestWithButton : MonoStateComponent
{
    [Authored] AsyncEventField<PanelNavigationRequest> _panelNavigationRequest = new();
    [Authored] float _delayBetweenNavigation;
    [Authored] Button _button;
    [Authored] string _navigateArgs = "";
    [Authored] GenericKey[] _navigationQueue = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        _button.Clicked += OnClicked;
        UntilExit(() => _button.Clicked -= OnClicked);
    }

    void OnClicked()
    {
        if (PanelNavigateButton.IsLocked(_navigationQueue)) return;
        _panelNavigationRequest.TryStartSequencedEvent(Actor, null, new(_delayBetweenNavigation, _navigateArgs, _navigationQueue));
    }
}
