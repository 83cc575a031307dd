/*
 * Holds the data for choosing a map section from a list: the panel with its entries, the widgets
 * of one entry, and the references that a controlling state needs. Almost all of it is plain
 * storage to be filled from elsewhere. The one member with behaviour is ToggledSection, which
 * reports its changes through an event.
 */
namespace Blastrix;

/// <summary>The data of a panel that lists a map's sections. There is no such panel yet.</summary>
[Toolkit]
public class DS_TravelPanel : DataSet
{
    public Transform? SpawnTransform;
    public ScrollList? ScrollRect;
    IActor? _toggledSection;

    public event Action<IActor?, IActor?>? onToggledSectionChanged;

    /// <summary>
    /// The list itself cannot be replaced, so entries are added and removed in place.
    /// </summary>
    public List<IActor> Instances { get; } = [];
    /// <summary>
    /// Set the selection here and not through the field, because only the setter hands the event to
    /// Change. Null means that no section is toggled.
    /// </summary>
    public IActor? ToggledSection { get => _toggledSection; set => Change(ref _toggledSection, value, onToggledSectionChanged); }
}

[Toolkit]
public class MNF_TravelPanel : TemplateSingleDataManifest<DS_TravelPanel>;

/// <summary>The widgets of one section in that list.</summary>
[Toolkit]
public class DS_TravelPanelTerrainSection : DataSet
{
    public Progressor? PrestigeProgressor;
    public Color StarNotCompletedColor;
    public StarInfo[] Stars = [];
    public RectTransform? ContainedItemTransform, StartDepthContainer;
    public Button? Button_Select, Button_Prestige, Button_Toggle;
    public SceneObject? SelectedCheckmark;
    public Label? StartDepth;
    public Image[] TerrainImages = [];
    /// <summary>
    /// A plain delegate and not an event, so assigning with = drops the handlers that were added
    /// before.
    /// </summary>
    [RunTime] public Action? PrestigeClicked;

    public class StarInfo
    {
        public Image? StarImage;
        public SceneObject? StarCompleted;
        public Animator? StarTargetAnimator;
    }
}

[Toolkit]
public class MNF_TravelPanelTerrainSection : TemplateSingleDataManifest<DS_TravelPanelTerrainSection>;

/// <summary>The data of the list's state.</summary>
[Toolkit]
public class State_TravelPanelControl : MonoStateComponent
{
    [Authored] protected DSGetter<DS_TravelPanel> _travelPanel = new();
    [Authored] protected DSGetter<DS_TerrainSectionsControl> _terrainSectionsControl = new();
    /// <summary>
    /// Defaults to the global data set, unlike the getters above, which start without a source.
    /// </summary>
    [Authored] protected DSGetter<DS_MapLoad> _mapLoad = DSGetter<DS_MapLoad>.SingleGlobal();
    [Authored] protected DSVarGetter<ItemKeyProvider> _selectedBase = new();
    [Authored] protected SceneObject? _lockedDummy;
    protected IActor? _requestedActor;
    protected int _blueprintLoadRequestCount;

    public DS_TravelPanel TravelPanel => _travelPanel.Required;
}
