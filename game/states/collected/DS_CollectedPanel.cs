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
    /// <summary>What a coin looks like on its way.</summary>
    public SceneObject FlyingCoin = null!;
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

    /// <summary>Lets coins fly from one place to another, one shortly after the other, until the last one has landed.</summary>
    public IEnumerator FlyCoins(ItemKeyProvider coin, int count, Transform from, Transform to)
    {
        const float scatter = 100;
        var flying = count;
        for (var i = 0; i < count; i++)
        {
            var start = from.Position + new Vector3(Chance.Range(-scatter, scatter), Chance.Range(-scatter, scatter), 0);
            ItemFlight.Launch(FlyingCoin, coin, start, to.Position, () =>
            {
                flying--;
                if (to.IsAlive()) to.GetComponent<Animator>()?.SetTrigger("Punch");
            });
            yield return Wait.Seconds(Chance.Range(0.01f, 0.025f));
        }
        while (flying > 0) yield return Wait.Frame;
    }
}

public class MNF_CollectedPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_CollectedPanel> _collectedPanel = new();

    public override void OnInstallManifestData(IActor? actor) => _collectedPanel.InstallField(actor);
}
