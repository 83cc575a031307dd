namespace Blastrix;

/// <summary>The parts of one mission's cell in the mission panel.</summary>
public class DS_MissionDisplay : DataSet
{
    public Label[] MissionDescriptionTexts = [];
    public Label[] MissionNameTexts = [];
    public Label CurrentProgressText;
    public Progressor CurrentProgressSlider;
    public Label? RewardText;
    public Image RewardImage;

    // The cell is either expanded ("active") or collapsed.
    public SceneObject Container_MissionActive;
    public SceneObject Container_MissionNotActive;
    public float Height_MissionActive = 130;
    public float Height_MissionNotActive = 70;

    public SceneObject?[] Container_MissionRewardNotCollectable = [];
    public SceneObject?[] Container_MissionRewardCollectable = [];
    public SceneObject?[] Container_MissionRewardCollected = [];
}

public class MNF_MissionDisplay : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_MissionDisplay> _displayMission = new();

    public override void OnInstallManifestData(IActor? actor) => _displayMission.InstallField(actor);
}

/// <summary>Formats missions and their rewards for all displays.</summary>
static class MissionDisplayValues
{
    /// <summary>More than 1 if a player has dug past a goal without finding it. A target of 0 counts as reached.</summary>
    public static float ProgressShare(this IMission mission) =>
        mission.GetTargetProgress() is > 0 and var target ? mission.GetCurrentProgress() / target : 1;

    public static string FormatCount(this ItemKeyProviderCountPack reward) => ((long)reward.ShownCount()).FormatNumber();

    /// <summary>Returns the request for the caller to release, or null if the item has no icon.</summary>
    public static IconRequester_Images? ShowIcon(this ItemKeyProviderCountPack reward, Image image)
    {
        if (!reward.ItemKey.TryGetDataSet<DS_ItemIconGetter>(out var icons)) return null;
        var requester = new IconRequester_Images("MissionReward", reward.Count, image);
        requester.Request(icons);
        return requester;
    }
}
