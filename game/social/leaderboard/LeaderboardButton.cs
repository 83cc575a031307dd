namespace Blastrix;

/// <summary>Shows the leaderboard button at the base once the player has the required level, and introduces it the first time.</summary>
public class LeaderboardButton : ActorBehaviour
{
    const string TutorialID = "LeaderboardOpened";
    const int FramesBeforePopup = 3;

    [Authored] DSGetter<DS_MenuPanel> _menuPanel = new();
    /// <summary>The part that is shown in the popup.</summary>
    [Authored] RectTransform _container;

    public List<string> RunningTutorials => Menu.MenuRunningTutorials;
    DS_MenuPanel Menu => _menuPanel.Required;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _menuPanel.GetDataSet(GetComponentInParent<MNF_MenuPanel>()!.GetComponent<IActor>());
        var isUnlocked = GlobalServices.GetService<ILeaderboardService>().IsLeaderboardUnlocked;
        _container.sceneObject.SetActive(isUnlocked);
        if (isUnlocked) DoLeaderboardOpenedAnimation();
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        OnPopupClosed();
    }

    public void DoLeaderboardOpenedAnimation()
    {
        if (FeatureAnnouncement.TryBegin(Menu, TutorialID, tutorials => tutorials.IsLeaderboardOpenedShown))
            StartRoutine(ShowOpenedWithSmallDelay());
    }

    IEnumerator ShowOpenedWithSmallDelay()
    {
        for (var i = 0; i < FramesBeforePopup; i++) yield return null;
        Menu.LeaderboardOpenedPopup.SetActive(true);
        Menu.LeaderboardOpenedPopup.GetComponent<MenuItemUnlockedPopup>()!.Show(_container, OnPopupClosed);
    }

    void OnPopupClosed()
    {
        if (RunningTutorials.Remove(TutorialID)) Menu.LeaderboardOpenedPopup.SetActive(false);
    }
}
