namespace Blastrix;

/// <summary>The unit panel's tabs, badges and rune slots.</summary>
public class DS_BlastrixPanel : DataSet
{
    public SimplePanelToggleActor AttributesTabButton;
    public SimplePanelToggleActor SkillsTabButton;
    public SimplePanelToggleActor BlastrixSelectionTabButton;
    public SceneObject AbilityNotification;
    public SceneObject BlastrixNotification;
    /// <summary>Tutorials disable it while they run.</summary>
    public Button ExitButton;
    /// <summary>The page of skins.</summary>
    public Actor BlastrixListPanel;
    /// <summary>The rune slots.</summary>
    public Actor[] SlotActors = [];

    public List<ItemKeyProvider> ShellSkinList { get; set; } = [];

    public void StopTabs()
    {
        foreach (var tab in (ReadOnlySpan<Actor>)[AttributesTabButton, SkillsTabButton, BlastrixSelectionTabButton])
            Actor!.StopTransientUsedActor(tab);
    }
}

public class MNF_BlastrixPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BlastrixPanel> _upgradePanel = new();

    public override void OnInstallManifestData(IActor? actor) => _upgradePanel.InstallField(actor);
}
