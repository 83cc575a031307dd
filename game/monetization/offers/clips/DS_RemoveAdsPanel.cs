namespace Blastrix;

/// <summary>The cards of the remove-ads panel: one for each level at which the price drops.</summary>
public class DS_RemoveAdsPanel : DataSet
{
    public LevelRemoveAdsOffer[] Offers = [];
    public Progressor Progressor;
    /// <summary>Marks the player's level on the progress bar.</summary>
    public RectTransform ProgressorStick;
    public GenericKey? RemoveAdsDefaultReturnedPanel, RemoveAdsReturnedCustomPanel;
    public Button CloseButton;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        foreach (var (card, level) in Offers.Zip(BrixStaticContent.RemoveAdsOfferLevels)) card.Level = level;
    }
}

public class MNF_RemoveAdsPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_RemoveAdsPanel> _removeAds = new();

    public override void OnInstallManifestData(IActor? actor) => _removeAds.InstallField(actor);
}

/// <summary>The card with the price from a given level on. The cards show their arrows one after another.</summary>
public class LevelRemoveAdsOffer : Component
{
    const int LastCard = 4;
    const float SecondsBetweenCards = 0.3f;

    public Animator? Animator;
    [MayBeOmitted] public ItemKeyProvider RemoveAdsKey;
    /// <summary>The position of the level on the progress bar, from 0 to 1.</summary>
    public float ProgressTarget;
    [RunTime] public int Level;
    public Button BuyButton;
    public SceneObject Arrows;
    public Label LevelText;
    public Label PriceText;
    /// <summary>Visible on the card with the current price; visible on the cards of higher levels.</summary>
    public SceneObject Selection, Padlock;

    protected override void WhenEnabled()
    {
        StartRoutine(BringInArrows());
        LevelText.Text = Level < 1 ? "DEFAULT" : "LEVEL " + Level;
    }

    IEnumerator BringInArrows()
    {
        Arrows.SetActive(false);
        yield return Wait.Seconds((LastCard - transform.SiblingIndex) * SecondsBetweenCards);
        Arrows.SetActive(true);
    }
}
