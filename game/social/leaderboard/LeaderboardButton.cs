namespace Blastrix;

/// <summary>Shows the leaderboard's button at the base once the player has reached its level, and presents it the first time.</summary>
public class LeaderboardButton : ActorBehaviour
{
    const string TutorialID = "LeaderboardOpened";
    const int FramesBeforePopup = 3;
    /// <summary>Whoever is further beyond the leaderboard's level has an older save, and needs no popup to find a new button.</summary>
    const int LevelsToPresent = 2;

    [Authored] DSGetter<DS_MenuPanel> _menuPanel = new();
    /// <summary>What the popup presents.</summary>
    [Authored] RectTransform _container;
    /// <summary>Its place in the corner, which it takes only once it is seen.</summary>
    [Authored] LayoutElement _place;

    public List<string> RunningTutorials => Menu.MenuRunningTutorials;
    DS_MenuPanel Menu => _menuPanel.Required;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _menuPanel.GetDataSet(GetComponentInParent<MNF_MenuPanel>()!.GetComponent<IActor>());
        var isUnlocked = GlobalServices.GetService<ILeaderboardService>().IsLeaderboardUnlocked;
        _container.sceneObject.SetActive(isUnlocked);
        _place.IsIgnored = !isUnlocked;
        if (isUnlocked && GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel <= BlastrixFeatureUnlockLevels.Leaderboard + LevelsToPresent)
            DoLeaderboardOpenedAnimation();
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        OnPopupClosed();
    }

    public void DoLeaderboardOpenedAnimation()
    {
        if (FeatureAnnouncement.TryBegin(Menu, TutorialID, tutorials => tutorials.IsLeaderboardOpenedShown)) StartRoutine(ShowOpenedWithSmallDelay());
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
