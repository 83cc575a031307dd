namespace Blastrix;

/// <summary>The parts of the menu's display of the current story mission.</summary>
public class DS_MenuMainMissionDisplay : DataSet
{
    public Transform MissionProgressCellsParent = null!;
    public Label MissionText = null!;
    public SceneObject CollectGO = null!;
    public SceneObject Container = null!;
}

/// <summary>The parts of the menu's display of a side mission.</summary>
public class DS_MenuSideMissionDisplay : DataSet
{
    public Progressor Progressor = null!;
    public Image RewardIcon = null!;
    public Label RewardText = null!;
    public Label ProgressText = null!;
    public Label MissionText = null!;
    public SceneObject CollectGO = null!;
    public SceneObject Container = null!;
}

public class MNF_MenuMainMissionDisplay : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_MenuMainMissionDisplay> _missionDisplay = new();

    public override void OnInstallManifestData(IActor? actor) => _missionDisplay.InstallField(actor);
}

public class MNF_MenuSideMissionDisplay : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_MenuSideMissionDisplay> _missionDisplay = new();

    public override void OnInstallManifestData(IActor? actor) => _missionDisplay.InstallField(actor);
}
