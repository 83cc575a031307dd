namespace Blastrix;

/// <summary>The panel on which the player sees and sells what a run has brought home.</summary>
public class DS_CollectedPanel : DataSet
{
    /// <summary>All that can be shown.</summary>
    public ItemRepresentationListForLoadableReference RepresentationList;
    public Button NextButton;
    public Button NormalSell;
    /// <summary>The multiplied sale, paid with a clip or a ticket.</summary>
    public BlastrixRewardedBoostButton MultipliedSell;
    /// <summary>The multiplied sale for a player who holds the free multiplier.</summary>
    public Button BoostedMultiplierButton;
    /// <summary>Ends the wait for the flight of the coins.</summary>
    public Button Impatience;
    /// <summary>Shows the multiplier once it has been applied.</summary>
    public Label MultipliedText;
    public Label SellPriceText;
    /// <summary>The coins of the cards fly here while they are counted.</summary>
    public Transform SellPriceIcon;
    public ScrollList SellableScroll;
    /// <summary>Says, below the cards, what a wrecked unit has left in the mine. It takes the last of their places.</summary>
    public SceneObject WreckRow;
    public Label WreckLossText;
    public SceneObject NonSellableContainer;
    /// <summary>The panel with the player's coins; it opens for the sale.</summary>
    public Actor TopMenuDisplay;
    public ParticleSystem SellParticle;
    // These fill the places that no card needs.
    public LoadableReferenceHandlerSceneObject NonSellableDummy = new();
    public LoadableReferenceHandlerSceneObject SellableDummy = new();
    /// <summary>Each shows the multiplier on offer.</summary>
    public Label[] MultiplierTexts = [];
    /// <summary>From the haul's worth, in ordinary hauls, to its multiplier, which is then snapped to 1.5, 2 or 3. With 1 there is no offer.</summary>
    public AnimationCurve MoneyMultiplierCurve = AnimationCurve.Constant(0, 1, 2);
    /// <summary>Raised in the frame of the sale, and again by the "next" button.</summary>
    [RunTime] public Action? OnPanelCompleted;
    bool _isSpawningDisplays;

    public event Action<bool>? onIsSpawningDisplaysChanged;

    public List<SceneObject> DummySellableDisplays { get; } = [];
    public List<SceneObject> DummyNonSellableDisplays { get; } = [];
    /// <summary>The finds of this showing: all that is kept instead of sold.</summary>
    public List<ItemKeyProvider> LastCollectedItems { get; } = [];

    /// <summary>The cards are not complete yet.</summary>
    public bool IsSpawningDisplays
    {
        get => _isSpawningDisplays;
        set
        {
            if (_isSpawningDisplays == value) return;
            _isSpawningDisplays = value;
            onIsSpawningDisplaysChanged?.Invoke(value);
        }
    }

    /// <summary>Flies coins to a place, or to the player's counter if none is given.</summary>
    public static Routine FlyCoins(ItemKeyProviderCountPack[] coins, Vector2Int iconCount, Transform from, Transform? to = null) =>
        GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            MovementArgs = new() { SpawnTransform = from, OptionalReachedTransform = to, InitialDelay = 0.1f, SpeedMultiplier = 1.5f },
            ItemFlowArgs = new() { GivenItems = coins, SpawnCountRange = iconCount, SpawnPositionRandomnessForAxises = new(100) },
        });
}

public class MNF_CollectedPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_CollectedPanel> _collectedPanel = new();

    public override void OnInstallManifestData(IActor? actor) => _collectedPanel.InstallField(actor);
}
