namespace Blastrix;

/// <summary>The panel that shows and sells the haul of a run.</summary>
public class DS_CollectedPanel : DataSet
{
    /// <summary>All items that can be shown.</summary>
    public ItemRepresentationListForLoadableReference RepresentationList;
    public Button NextButton;
    public Button NormalSell;
    /// <summary>Sells at the multiplied price, for an ad or a ticket.</summary>
    public BlastrixRewardedBoostButton MultipliedSell;
    /// <summary>Sells at the multiplied price for free, for a player who owns the multiplier.</summary>
    public Button BoostedMultiplierButton;
    /// <summary>Skips the coins' flight.</summary>
    public Button Impatience;
    /// <summary>Shows the multiplier after it has been applied.</summary>
    public Label MultipliedText;
    public Label SellPriceText;
    /// <summary>Coins fly here from the cards while the price is counted.</summary>
    public Transform SellPriceIcon;
    public ScrollList SellableScroll;
    public SceneObject NonSellableContainer;
    /// <summary>The panel with the player's coins, which opens for the sale.</summary>
    public Actor TopMenuDisplay;
    public ParticleSystem SellParticle;
    // Empty places.
    public LoadableReferenceHandlerSceneObject NonSellableDummy = new();
    public LoadableReferenceHandlerSceneObject SellableDummy = new();
    /// <summary>These show the available multiplier.</summary>
    public Label[] MultiplierTexts = [];
    /// <summary>The offered multiplier by the haul's value in coins. Above 2.5 it is 3, above 1.75 it is 2, and otherwise 1.5.</summary>
    public AnimationCurve MoneyMultiplierCurve = AnimationCurve.Constant(0, 1, 2);
    /// <summary>Called in the frame of the sale, and again by the "next" button.</summary>
    [RunTime] public Action? OnPanelCompleted;
    bool _isSpawningDisplays;

    public event Action<bool>? onIsSpawningDisplaysChanged;

    public List<SceneObject> DummySellableDisplays { get; } = [];
    public List<SceneObject> DummyNonSellableDisplays { get; } = [];
    /// <summary>The finds of the current haul, which are kept instead of sold.</summary>
    public List<ItemKeyProvider> LastCollectedItems { get; } = [];

    /// <summary>True until all cards have been created.</summary>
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

    /// <summary>Flies coins to a transform; null for the player's counter.</summary>
    public static Routine FlyCoins(ItemKeyProviderCountPack[] coins, Vector2Int iconCount, Transform from, Transform? to = null) =>
        GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            MovementArgs = new() { SpawnTransform = from, OptionalReachedTransform = to, InitialDelay = 0.1f },
            ItemFlowArgs = new() { GivenItems = coins, SpawnCountRange = iconCount, SpawnPositionRandomnessForAxises = new(100) },
        });
}

public class MNF_CollectedPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_CollectedPanel> _collectedPanel = new();

    public override void OnInstallManifestData(IActor? actor) => _collectedPanel.InstallField(actor);
}
