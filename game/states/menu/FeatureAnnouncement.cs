namespace Blastrix;

static class FeatureAnnouncement
{
    /// <summary>
    /// Reserves the menu for a one-time popup and saves that it has been shown. Returns false if it was already shown, a tutorial is
    /// running, or something else has been announced since the player came home.
    /// </summary>
    public static bool TryBegin(DS_MenuPanel menu, string id, Func<DS_TutorialPersistent, BoolSyncVar> isShown)
    {
        var tutorials = GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
        if (isShown(tutorials).Value || menu.HasAnnounced || menu.MenuRunningTutorials.Count > 0
            || tutorials.InitialStage != InitialTutorialStage.Completed)
            return false;
        menu.MenuRunningTutorials.Add(id);
        menu.HasAnnounced = true;
        isShown(tutorials).Value = true;
        tutorials.SaveData(null);
        return true;
    }
}
