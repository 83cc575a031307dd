namespace Blastrix;

/// <summary>The parts of the minimap panel, and the area of the world that it shows.</summary>
public class DS_MiniMapPanel : DataSet
{
    /// <summary>Its size decides how much of the world is shown.</summary>
    public RectTransform ViewPort;
    public RectTransform ContentSpawnParent;
    public RectTransform Player;
    public RectTransform SkyBox;
    public Button CloseButton;
    /// <summary>Marks the icon that has the cursor around it.</summary>
    public Button MarkButton;
    public UIInstancedQuadDrawer ExplosionDrawer;
    public UIInstancedQuadDrawer ExplosionDrawerOutline;
    /// <summary>Half the size of a drawn hole, in canvas units per world unit of the cut's size.</summary>
    public float ExplosionSizeMultiplier = 5;
    public PointerDownUpBehaviour ScrollArea;
    /// <summary>World units that a drag across the whole screen moves the focus. Negative values make the map follow the mouse.</summary>
    public float ScrollSpeed = 1;
    public RectTransform LeftWorldBoundsImage;
    public RectTransform RightWorldBoundsImage;
    public ImageWithOffsetSet GridImage;
    public float GridImageOffsetMultiplier = 1;
    public Button? RemoveAllMarkersButton;
    /// <summary>The ground is drawn down to this far below the deepest point reached.</summary>
    public float MaxDepthVisibilityOffset = 50;
    Vector2 _focusedWorldPosition;
    Rect _cameraWorldBoundsRect;

    /// <summary>Raised after the panel has been redrawn for a new window size.</summary>
    [RunTime] public Action? OnRedrawn;

    /// <summary>While this list has entries, the player can neither scroll nor set markers.</summary>
    public List<object> IsScrollBlockingList { get; } = [];
    /// <summary>The icons of the visible contents.</summary>
    public Dictionary<MiniMapContent, SceneObject> MiniMapContentList { get; } = [];
    /// <summary>While its icon is visible, the cursor selects it instead of the nearest one.</summary>
    public MiniMapContent? SuggestedContent { get; set; }
    public bool IsScrollBlocked => IsScrollBlockingList.Count > 0;
    public Rect CameraWorldBoundsRect => _cameraWorldBoundsRect;
    public Vector2 UIPositionMultiplier => DS_MiniMapGlobal.MinimapPanelUIUnitMultiplier;

    /// <summary>The world position in the middle of the view.</summary>
    public Vector2 FocusedWorldPosition
    {
        get => _focusedWorldPosition;
        set
        {
            _focusedWorldPosition = value;
            ConfigureWorldBoundsRect(value);
        }
    }

    public void ConfigureWorldBoundsRect(Vector2 position) =>
        _cameraWorldBoundsRect = Rect.FromCenter(position, ViewPort.Rect.Size / UIPositionMultiplier);

    /// <summary>Converts a world position to a position in the view, relative to its middle.</summary>
    public Vector2 ToView(Vector2 worldPosition) => (worldPosition - _cameraWorldBoundsRect.Center) * UIPositionMultiplier;
}

public class MNF_MiniMapPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_MiniMapPanel> _miniMapPanel = new();

    public override void OnInstallManifestData(IActor? actor) => _miniMapPanel.InstallField(actor);
}
