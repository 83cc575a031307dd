namespace Blastrix;

/// <summary>
/// Lets the base introduce one new thing each time the player comes home: a feature, a tutorial, or a question. The missions come first,
/// because they tell the player where to go.
/// </summary>
static class FeatureAnnouncement
{
    public const string Missions = "MissionPanelOpened";

    /// <summary>
    /// The ID of what has been announced since the last run. It may be announced again, for example after a panel was closed.
    /// </summary>
    static string? _announced;

    static FeatureAnnouncement() => Statics.OnReset(() => _announced = null);

    /// <summary>Whether the first tutorials are completed and nothing else has been announced.</summary>
    public static bool IsFree(string id) =>
        Tutorials.InitialStage == InitialTutorialStage.Completed && (_announced ?? id) == id && (id == Missions || !AreMissionsWaiting);

    static DS_TutorialPersistent Tutorials => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();

    static bool AreMissionsWaiting =>
        !Tutorials.IsMissionOpenedShown.Value && GlobalServices.GetService<IMissionsController>().IsAnyStoryMissionSectionUnlocked();

    /// <summary>Reserves this return to the base for one announcement. All others wait for the next one.</summary>
    public static void Take(string id) => _announced = id;

    /// <summary>Call this when the player leaves the base.</summary>
    public static void Reset() => _announced = null;

    /// <summary>Whether the menu can introduce this now, because no tutorial or popup is running there either.</summary>
    public static bool MayBegin(DS_MenuPanel menu, string id) => menu.MenuRunningTutorials.Count == 0 && IsFree(id);

    /// <summary>Reserves the menu, until the ID is removed from its list.</summary>
    public static void Begin(DS_MenuPanel menu, string id)
    {
        menu.MenuRunningTutorials.Add(id);
        Take(id);
    }

    /// <summary>Begins a one-time popup and saves that it has been shown, unless it was shown before or has to wait.</summary>
    public static bool TryBegin(DS_MenuPanel menu, string id, Func<DS_TutorialPersistent, BoolSyncVar> isShown)
    {
        if (isShown(Tutorials).Value || !MayBegin(menu, id)) return false;
        Begin(menu, id);
        isShown(Tutorials).Value = true;
        Tutorials.SaveData(null);
        return true;
    }
}
