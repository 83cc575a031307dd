namespace Blastrix;

/// <summary>Shows the player's progress on the way to the core.</summary>
public class Actor_PathOfCoreDisplay : CoreActor
{
    const float MinShare = 0.16f;

    [Authored] SceneObject _pathOfCoreCompleted;
    [Authored] SceneObject _pathOfCoreNotCompleted;
    [Authored] Label[] _currentDepthTexts = [];
    [Authored] Label[] _targetDepthTexts = [];
    [Authored] Progressor _progressor;

    protected override void OnBegin()
    {
        base.OnBegin();
        if (DS_StoryFlowGlobal.GlobalSingle.Mission_ReachCore is not { } reachCore) return;
        var isCompleted = GlobalServices.GetService<IMissionsController>().IsMissionCompleted(reachCore);
        _pathOfCoreCompleted.SetActive(isCompleted);
        _pathOfCoreNotCompleted.SetActive(!isCompleted);
        if (isCompleted) return;

        var mission = reachCore.GetDataSet<DS_MissionItem>().Mission!;
        var (depth, target) = (mission.GetCurrentProgress(), mission.GetTargetProgress());
        _progressor.SetValue(Math.Clamp(depth / target, MinShare, 1), true);
        _currentDepthTexts.Write($"{depth * Metres.PerUnit:0} m");
        _targetDepthTexts.Write($"{target * Metres.PerUnit} m");
    }
}
