namespace Blastrix;

/// <summary>The panels that are still locked. The feature that owns a panel locks it; locks are not saved.</summary>
public class DS_BlastrixUIGlobal : DataSet<DS_BlastrixUIGlobal>
{
    readonly List<string> _lockedPanelIDs = [];

    public event Action<string>? onPanelLocked;
    public event Action<string>? onPanelLockReleased;

    public void LockPanel(string panelID)
    {
        if (IsPanelLocked(panelID)) return;
        _lockedPanelIDs.Add(panelID);
        onPanelLocked?.Invoke(panelID);
    }

    public void UnlockPanel(string panelID)
    {
        if (_lockedPanelIDs.Remove(panelID)) onPanelLockReleased?.Invoke(panelID);
    }

    public bool IsPanelLocked(string panelID) => _lockedPanelIDs.Contains(panelID);
    public bool IsAnyPanelLocked(IEnumerable<string> panelIDs) => panelIDs.Any(IsPanelLocked);

    public void LockPanel(GenericKey panelKey) => LockPanel(panelKey.ID);
    public void UnlockPanel(GenericKey panelKey) => UnlockPanel(panelKey.ID);
    public bool IsPanelLocked(GenericKey panelKey) => IsPanelLocked(panelKey.ID);
    public bool IsAnyPanelLocked(IEnumerable<GenericKey> panelKeys) => panelKeys.Any(IsPanelLocked);
}

public class MNF_BlastrixUIGlobal : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BlastrixUIGlobal> _global = new();

    public override void OnInstallManifestData(IActor? actor) => _global.InstallField(actor);
}
