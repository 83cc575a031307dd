/*
 * Gives the base's menu its mission widgets as data: one data set for the story mission and one
 * for a side mission. Each manifest holds its data set in an authored installer and installs it on
 * the actor passed to OnInstallManifestData, so that other code can get the widgets from that
 * actor.
 */
namespace Blastrix;

/// <summary>The parts of the menu's display of the current story mission.</summary>
public class DS_MenuMainMissionDisplay : DataSet
{
    /// <summary>
    /// A parent for cells, where the side mission has a Progressor.
    /// </summary>
    public Transform MissionProgressCellsParent;
    public Label MissionText;
    public SceneObject CollectGO;
    public SceneObject Container;
}

/// <summary>The parts of the menu's display of a side mission.</summary>
public class DS_MenuSideMissionDisplay : DataSet
{
    public Progressor Progressor;
    public Image RewardIcon;
    public Label RewardText;
    public Label ProgressText;
    public Label MissionText;
    public SceneObject CollectGO;
    public SceneObject Container;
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
