namespace Blastrix;

/// <summary>The button that opens the player's company. There are no companies yet.</summary>
[Toolkit]
public class DS_MenuCompanyPanel : DataSet
{
    public Button? OpenPanelButton;
}

[Toolkit]
public class MNF_MenuCompanyPanel : MBDataSetManifest
{
    [Authored] DSInstaller<DS_MenuCompanyPanel> _companyPanel = new();

    public override void OnInstallManifestData(IActor? actor) => _companyPanel.InstallField(actor);
}

/// <summary>The widgets with which a new company gets its name, its goal and its flag.</summary>
[Toolkit]
public class DS_CompanyCreatePanel : DataSet
{
    public Button? OpenPanelButton, CloseCreatePanelButton;
    public TextField? CompanyNameField, CompanyGoalField;
    public Transform? FlagsSpawnContainer;
    public ItemRepresentationList? FlagsList;
    public CanvasGroup? Container;
}

[Toolkit]
public class MNF_MenuCreatePanel : MBDataSetManifest
{
    [Authored] DSInstaller<DS_CompanyCreatePanel> _companyPanel = new();

    public override void OnInstallManifestData(IActor? actor) => _companyPanel.InstallField(actor);
}

/// <summary>The company's flag and name on a module of the prestige panel, and their unlocking.</summary>
[Toolkit]
public class DS_PrestigeModule_Company : DataSet
{
    public SceneObject? UnlockedGO, UnlockParticle, Flag, FlagPipe, TouchHand;
    public TimelineDirector? CompanyUnlockedTimeline;
    public SpriteRenderer? FlagOuterColor, FlagInner;
    public Material? FlagMaterial;
    public WorldText? CompanyName;
}

[Toolkit]
public class MNF_PrestigeModule_Company : MBDataSetManifest
{
    [Authored] DSInstaller<DS_PrestigeModule_Company> _company = new();

    public override void OnInstallManifestData(IActor? actor) => _company.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_company];
}
