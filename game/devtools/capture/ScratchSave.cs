namespace Blastrix;

/// <summary>
/// Gives the game of its scene a save folder of its own, without accounts and sync, so that nothing in it changes the player's game. It
/// must be created before the game prepares.
/// </summary>
public class ScratchSave : Component
{
    protected override void WhenCreated()
    {
        Folders.Persistent = Path.Combine(Folders.Persistent, sceneObject.Scene!.Name);
        if (GlobalServices.TryGetService<BackendChoice>(out var backends)) GlobalServices.UnRegisterService(backends);
        // Without the consent of this new save, the journal would delete its file, which must not be the player's.
        EventJournal.Install();
        Lessons.AreSkipped = true;
        StaticUpdater.StartStaticRoutine(AnswerAboutData());
    }

    /// <summary>The question about the player's data would cover the scene.</summary>
    static IEnumerator AnswerAboutData()
    {
        DS_UserConsent_Persistent? answers;
        while (!GlobalDataSets.TryGetDataSet(out answers)) yield return null;
        answers.UserConsentFlowShown = true;
    }
}
