namespace Blastrix;

/// <summary>Reveals the next feature of the base a moment after the player has come home, if nothing else is announced.</summary>
public class BaseIntroduction : Component
{
    /// <summary>Tutorials and popups start within this time, and take precedence.</summary>
    static readonly Wait _menuSettles = Wait.Seconds(0.5f);

    CanvasGroup _group = null!;

    protected override void WhenCreated() => _group = GetComponent<CanvasGroup>()!;

    protected override void WhenEnabled()
    {
        var visits = GlobalDataSets.GetDataSet<DS_FirstVisits>();
        var isFirstRunOver = GlobalDataSets.GetDataSet<DS_TutorialPersistent>().InitialStage == InitialTutorialStage.Completed;
        if (!visits.HasSeenBase && !isFirstRunOver) visits.AreFeaturesHeldBack = true;
        StartRoutine(Introduce());
    }

    protected override void WhenDisabled()
    {
        StopAllRoutines();
        GlobalDataSets.TryGetDataSet<DS_FirstVisits>()?.HasSeenBase = true;
    }

    IEnumerator Introduce()
    {
        yield return _menuSettles;
        while (_group.Alpha < 1) yield return Wait.Frame; // under a panel, nobody would see it
        FeatureAnnouncement.RevealNext();
    }
}
