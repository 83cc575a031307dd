namespace Blastrix;

/// <summary>The parts of an event's card.</summary>
public class DS_EventMapDisplay : DataSet
{
    public SceneObject LockedGo, UnlockedGO;
    public Label[] RemainingTimeTexts = [];
    /// <summary>For the first entry, and for all later ones.</summary>
    public Button Button_FreeEnter, Button_TicketEnter;
    public Label[] TicketCountText = [];
    public ItemKeyProvider TicketKey;
    public Image RewardImage;
    public Label[] RewardTexts = [], NameTexts = [], Descriptions = [];
    public Image[] Pictures = [];
    /// <summary>The event's position in the schedule.</summary>
    public int Index { get; set; }
}

public class MNF_EventMapDisplay : TemplateSingleDataManifest<DS_EventMapDisplay>;
