namespace Blastrix;

/// <summary>
/// A store card for a one-time product, a repeatable one, or a one-time product that is replaced by a repeatable one after its purchase.
/// </summary>
public class DS_BrixIAPItemDisplay : DataSet
{
    public LoadableSafeItemKeyPicker NonConsumableKeyPicker = new(), ConsumableKeyPicker = new();
    /// <summary>Visible while a product is available, and while none is.</summary>
    public SceneObject? PurchaseAvailableContainer, PurchaseUnAvailableContainer;
    public SceneObject[] NonConsumableAvailableSceneObjects = [], ConsumableAvailableSceneObjects = [];
    public Button[] BuyButtons = [];
    public GivenItemDisplayData[] GivenItemDisplays = [];

    public ParticleSystem[] AllParticles { get; private set; } = [];
    /// <summary>True while the one-time product is available.</summary>
    public bool NonConsumableAvailable { get; set; }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (context is IActor card) AllParticles = [.. card.sceneObject.GetComponentsInChildren<ParticleSystem>()];
    }
}

/// <summary>One of the items that the product contains, as shown on the card.</summary>
public class GivenItemDisplayData
{
    public Mono_ItemIcon ItemIcon;
    public Label ItemCountText;
    public string Prefix = "";

    /// <summary>Shows the items of the product in the slots, and hides the remaining slots.</summary>
    /// <param name="countOf">Returns the count that the player sees.</param>
    public static void Show(GivenItemDisplayData[] slots, ItemKeyProvider product, Func<ItemKeyProviderCountPack, int> countOf)
    {
        var goods = product.GetDataSet<DS_IAPGivenItems>();
        ItemKeyProviderCountPack[] packs = [.. goods.NonConsumableItems, .. goods.ConsumableItems];
        foreach (var (i, slot) in slots.Index())
        {
            slot.ItemIcon.sceneObject.SetActive(i < packs.Length);
            slot.ItemCountText.sceneObject.SetActive(i < packs.Length);
            if (i >= packs.Length) continue;
            slot.ItemIcon.Configure(packs[i].ItemKey, "Default");
            slot.ItemCountText.Text = slot.Prefix + countOf(packs[i]);
        }
    }
}

public class MNF_BrixIAPItemDisplay : MBDataSetManifest, ILoadableSafeItemKeyOwner
{
    [Authored, Inlined] DSInstaller<DS_BrixIAPItemDisplay> _display = new();

    public DS_BrixIAPItemDisplay Display => _display.DataSet!;

    public override void OnInstallManifestData(IActor? actor) => _display.InstallField(actor);
}
