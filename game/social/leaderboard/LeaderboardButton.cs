namespace Blastrix;

/// <summary>Shows the leaderboard button at the base once the player has the required level, and introduces it the first time.</summary>
public class LeaderboardButton : ActorBehaviour
{
    [Authored] DSGetter<DS_MenuPanel> _menuPanel = new();
    /// <summary>The part that is shown in the popup.</summary>
    [Authored] RectTransform _container;

    FeaturePopup _popup = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        var menu = _menuPanel.FindAbove(this);
        var record = GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
        _popup = new(menu, "LeaderboardOpened", menu.LeaderboardOpenedPopup, record.IsLeaderboardOpenedShown, record);
        var isUnlocked = GlobalServices.GetService<ILeaderboardService>().IsLeaderboardUnlocked;
        _container.sceneObject.SetActive(isUnlocked);
        if (isUnlocked && _popup.IsDue) DoLeaderboardOpenedAnimation();
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        StopAllRoutines();
        _popup.Close();
    }

    public void DoLeaderboardOpenedAnimation() => StartRoutine(_popup.ShowWithSmallDelay(_container));
}
