namespace Blastrix;

/// <summary>The base's menu: its top display, its tabs, and the popups for new features.</summary>
public class DS_MenuPanel : DataSet
{
    public Actor[] MenuTabButtons = [];
    public Canvas TabButtonsRaycaster;
    public Actor MenuTopDisplay;
    public Canvas GraphicRaycaster;

    // Each has a MenuItemUnlockedPopup.
    public SceneObject IAPMarketOpenedPopup;
    public SceneObject MissionOpenedPopup;
    public SceneObject BattlePassOpenedPopup;
    public SceneObject IAPProgressiveOpenedPopup;
    public SceneObject DLCMapOpenedPopup;
    public SceneObject MapsOpenedPopup;
    public SceneObject SpinEventOpenedPopup;
    public SceneObject PrestigeResetReadyOpenedPopup;
    public SceneObject LeaderboardOpenedPopup;

    /// <summary>The names of the running tutorials and popups. Another one can only start while this list is empty.</summary>
    public List<string> MenuRunningTutorials { get; private set; } = [];
    /// <summary>Whether a tutorial or popup may begin now: the first tutorials are completed, and no other one is running.</summary>
    public bool MayIntroduce => MenuRunningTutorials.Count == 0
        && GlobalDataSets.GetDataSet<DS_TutorialPersistent>().InitialStage == InitialTutorialStage.Completed;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        MenuRunningTutorials = [];
    }
}

public class MNF_MenuPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_MenuPanel> _menuPanel = new();

    public override void OnInstallManifestData(IActor? actor) => _menuPanel.InstallField(actor);
}
