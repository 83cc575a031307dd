namespace Blastrix;

/// <summary>The parts of the store's page.</summary>
public class DS_IAPPanel : DataSet
{
    /// <summary>The groups of cards in display order.</summary>
    public IAPPanelPack[] PanelPacks = [];
    public SceneObject[] ExpandedSceneObjects = [], FoldedSceneObjects = [];
    /// <summary>The free gifts, each with the cover that is shown until it is available again.</summary>
    public Button EnergyButton, BombButton;
    public SceneObject EnergyLock, BombLock;
    public Label BombLockText;
    /// <summary>Players who own this boost have no use for the gift of bombs.</summary>
    public GenericKey EndlessBombBoost;
    public Button ExpandButton;
    public Label BombGivenCountText;
    public ScrollRectScrollTo ScrollTo;
    bool _isExpanded;

    public event Action<bool>? onIsExpandedChanged;

    public bool IsExpanded { get => _isExpanded; set => Change(ref _isExpanded, value, onIsExpandedChanged); }
    public ItemKeyProvider BombItemKey => DS_BlastrixCurrencyProvider.GlobalSingle.DefaultBomb;
    public ItemKeyProvider JokerFuelCell => DS_BlastrixCurrencyProvider.GlobalSingle.JokerFuelCell;
}

/// <summary>A group of pack cards.</summary>
public record struct IAPPanelPack()
{
    public SceneObject? Container;
    public SceneObject? Label;
    /// <summary>Show how many cards still offer their one-time product.</summary>
    public Label[] NonConsumableRemainingCount = [];
    public Actor[] Actors = [];
    /// <summary>Navigating to the store with this text scrolls to the group.</summary>
    public string NavigationKey = "";
    /// <summary>Only visible while the page is expanded.</summary>
    public bool IsHiddenInStart;
    /// <summary>Never visible.</summary>
    public bool IsLocked;
}

public class MNF_IAPPanel : TemplateSingleDataManifest<DS_IAPPanel>;
