namespace Blastrix;

/// <summary>
/// Lets the base introduce one new thing each time the player comes home: a feature, a tutorial, or a question. The missions come first,
/// because they tell the player where to go. Then come tutorials, parts of the base that already contain something of the player's, popups
/// and questions, and finally all other parts that were held back until now.
/// </summary>
static class FeatureAnnouncement
{
    public const string Missions = "MissionPanelOpened";

    /// <summary>The parts that contain something for the player, in the order in which they are revealed.</summary>
    static readonly string[] _first = ["Armory", "Boxes", "Letters", "Discoveries", "IAPMarketOpened"];

    /// <summary>
    /// The ID of what has been announced since the last run. It may be announced again, for example after a panel was closed.
    /// </summary>
    static string? _announced;
    /// <summary>Whether one of the first parts had to wait at the last return. Now, popups and questions wait for it.</summary>
    static bool _isPartWaiting;
    static readonly List<IHeldBack> _heldBack = [];

    static FeatureAnnouncement() => Statics.OnReset(() =>
    {
        (_announced, _isPartWaiting) = (null, false);
        _heldBack.Clear();
    });

    /// <summary>
    /// Whether the first tutorials are completed, nothing else has been announced, and nothing more important is waiting.
    /// </summary>
    public static bool IsFree(string id) => IsTurnOf(id) && (id == Missions || !_isPartWaiting);

    static bool IsTurnOf(string id) =>
        Tutorials.InitialStage == InitialTutorialStage.Completed && (_announced ?? id) == id && (id == Missions || !AreMissionsWaiting);

    static DS_TutorialPersistent Tutorials => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
    static DS_FirstVisits Visits => GlobalDataSets.GetDataSet<DS_FirstVisits>();

    static bool AreMissionsWaiting =>
        !Tutorials.IsMissionOpenedShown.Value && GlobalServices.GetService<IMissionsController>().IsAnyStoryMissionSectionUnlocked();

    /// <summary>Reserves this return to the base for one announcement. All others wait for the next one.</summary>
    public static void Take(string id)
    {
        _announced = id;
        Reveal(id);
    }

    /// <summary>Call this when the player leaves the base.</summary>
    public static void Reset() =>
        (_announced, _isPartWaiting) = (null, _heldBack.Exists(part => part.IsDue && _first.Contains(part.Announcement)));

    /// <summary>Whether the menu can introduce this now, because no tutorial or popup is running there either.</summary>
    public static bool MayBegin(DS_MenuPanel menu, string id) => menu.MenuRunningTutorials.Count == 0 && IsFree(id);

    /// <summary>The same for a tutorial.</summary>
    public static bool MayTeach(DS_MenuPanel menu, string id) => menu.MenuRunningTutorials.Count == 0 && IsTurnOf(id);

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

    /// <summary>No part waits for its announcement any more.</summary>
    public static bool HoldBack(IHeldBack part) => false;

    public static void Forget(IHeldBack part) => _heldBack.Remove(part);

    /// <summary>Whether the part was revealed, but the player has not opened it yet.</summary>
    public static bool IsNew(IHeldBack part) =>
        Visits.Revealed.Contains(part.Announcement) && !Visits.Visited.Contains(part.Announcement);

    public static void Visit(IHeldBack part)
    {
        if (!IsNew(part)) return;
        Visits.Visited.Add(part.Announcement);
        Visits.SaveData(null);
    }

    /// <summary>Reveals a part to which a tutorial leads, or which an announcement is about.</summary>
    public static void Reveal(string announcement)
    {
        if (!Visits.AreFeaturesHeldBack || Visits.Revealed.Contains(announcement)) return;
        Visits.Revealed.Add(announcement);
        foreach (var part in _heldBack.FindAll(part => part.Announcement == announcement))
        {
            _heldBack.Remove(part);
            part.Reveal();
        }
    }

    /// <summary>Reveals the next part, unless something else is new.</summary>
    public static void RevealNext()
    {
        var next = _heldBack.Where(part => part.IsDue).Select(part => part.Announcement)
            .OrderBy(id => Array.IndexOf(_first, id) is >= 0 and var place ? place : _first.Length).FirstOrDefault();
        if (next is null || !IsTurnOf(next)) return;
        Take(next);
        Visits.SaveData(null);
    }
}

/// <summary>A part of the base that a new player does not see, or cannot open, before its announcement.</summary>
public interface IHeldBack
{
    string Announcement { get; }
    /// <summary>Whether the part is available and has no popup of its own, so that it can be revealed.</summary>
    bool IsDue { get; }
    void Reveal();
}
