namespace Blastrix;

/// <summary>The panel on which the player sees and sells what a run has brought home.</summary>
public class DS_CollectedPanel : DataSet
{
    /// <summary>All that can be shown.</summary>
    public ItemRepresentationListForLoadableReference RepresentationList = null!;
    public Button NormalSell = null!;
    public Label SellPriceText = null!;
    /// <summary>The coins of the cards fly here while they are counted.</summary>
    public Transform SellPriceIcon = null!;
    public ScrollList SellableScroll = null!;
    /// <summary>Fills the places that no card needs.</summary>
    public LoadableReferenceHandlerSceneObject SellableDummy = new();
    bool _isSpawningDisplays;

    public event Action<bool>? onIsSpawningDisplaysChanged;

    public List<SceneObject> DummySellableDisplays { get; } = [];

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
            MovementArgs = new() { SpawnTransform = from, OptionalReachedTransform = to, InitialDelay = 0.1f },
            ItemFlowArgs = new() { GivenItems = coins, SpawnCountRange = iconCount, SpawnPositionRandomnessForAxises = new(100) },
        });
}

public class MNF_CollectedPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_CollectedPanel> _collectedPanel = new();

    public override void OnInstallManifestData(IActor? actor) => _collectedPanel.InstallField(actor);
}
