namespace Blastrix;

static class FeatureAnnouncement
{
    /// <summary>
    /// Reserves the menu for a one-time popup and saves that it has been shown. Returns false if it was already shown, or a tutorial is
    /// running.
    /// </summary>
    public static bool TryBegin(DS_MenuPanel menu, string id, Func<DS_TutorialPersistent, BoolSyncVar> isShown)
    {
        var tutorials = GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
        if (isShown(tutorials).Value || menu.MenuRunningTutorials.Count > 0 || tutorials.InitialStage != InitialTutorialStage.Completed)
            return false;
        menu.MenuRunningTutorials.Add(id);
        isShown(tutorials).Value = true;
        tutorials.SaveData(null);
        return true;
    }
}
