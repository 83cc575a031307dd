namespace Blastrix;

/// <summary>The data of a panel that lists a map's sections. There is no such panel yet.</summary>
[Toolkit]
public class DS_TravelPanel : DataSet
{
    public Transform? SpawnTransform;
    public ScrollList? ScrollRect;
    IActor? _toggledSection;

    public event Action<IActor?, IActor?>? onToggledSectionChanged;

    public List<IActor> Instances { get; } = [];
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
