namespace Blastrix;

/// <summary>Hides objects and disables buttons while a panel is locked. It checks when enabled and whenever a lock is released.</summary>
[Toolkit]
public class DeActivateObjectIfPanelLocked : Component
{
    [Authored] GenericKey _panelKey;
    [Authored] SceneObject[] _contentsToDeactivate = [];
    [Authored] Button[] _buttonsToDisable = [];
    DS_BlastrixUIGlobal? _locks;

    protected override void WhenEnabled()
    {
        _locks = DS_BlastrixUIGlobal.GlobalSingle;
        _locks.onPanelLockReleased += OnLockReleased;
        Refresh();
    }

    protected override void WhenDisabled() => _locks?.onPanelLockReleased -= OnLockReleased;

    void OnLockReleased(string panelID) => Refresh();

    void Refresh()
    {
        var isFree = !_locks!.IsPanelLocked(_panelKey);
        foreach (var content in _contentsToDeactivate) content.SetActive(isFree);
        foreach (var button in _buttonsToDisable) button.IsInteractable = isFree;
    }
}
