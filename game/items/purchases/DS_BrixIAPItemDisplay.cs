namespace Blastrix;

/// <summary>A card that sells a one-time product, a repeatable one, or first the one and then the other.</summary>
public class DS_BrixIAPItemDisplay : DataSet
{
    public LoadableSafeItemKeyPicker NonConsumableKeyPicker = new(), ConsumableKeyPicker = new();
    /// <summary>Shown while something is on offer, and while nothing is.</summary>
    public SceneObject? PurchaseAvailableContainer, PurchaseUnAvailableContainer;
    public SceneObject[] NonConsumableAvailableSceneObjects = [], ConsumableAvailableSceneObjects = [];
    public Button[] BuyButtons = [];
    public GivenItemDisplayData[] GivenItemDisplays = [];

    public ParticleSystem[] AllParticles { get; private set; } = [];
    /// <summary>True while the one-time product is on offer.</summary>
    public bool NonConsumableAvailable { get; set; }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (context is IActor card) AllParticles = [.. card.sceneObject.GetComponentsInChildren<ParticleSystem>()];
    }
}

/// <summary>A slot on the card for one of the items that the product gives.</summary>
public class GivenItemDisplayData
{
    public Mono_ItemIcon ItemIcon;
    public Label ItemCountText;
    public string Prefix = "";
}

public class MNF_BrixIAPItemDisplay : MBDataSetManifest, ILoadableSafeItemKeyOwner
{
    [Authored, Inlined] DSInstaller<DS_BrixIAPItemDisplay> _display = new();

    public DS_BrixIAPItemDisplay Display => _display.DataSet!;

    public override void OnInstallManifestData(IActor? actor) => _display.InstallField(actor);
}
