namespace Norvane;

/// <summary>One line of a price or of proceeds on a display: an item's icon and its amount.</summary>
public record struct RequiredItemDisplayArray()
{
    public SceneObject? Container;
    public Label[] Texts = [];
    public Image[] Images = [];

    /// <summary>Returns whether the line for this cost is visible. A cost of 0 is only shown if it is the whole price.</summary>
    public static bool IsShownCost(int cost, int packCount) => cost > 0 || packCount == 1;

    /// <summary>Shows the line with this amount, or hides it if the text is null.</summary>
    public readonly void ShowText(string? text)
    {
        if (Container.IsAlive()) Container.SetActive(text is not null);
        foreach (var label in Texts)
        {
            label.sceneObject.SetActive(text is not null);
            if (text is not null) label.Text = text;
        }
    }

    public readonly void ShowImages(bool isShown)
    {
        foreach (var image in Images) image.sceneObject.SetActive(isShown);
    }
}

/// <summary>The price lines and buttons of a display whose item the player can buy.</summary>
public class DS_ItemDisplayBuyAble : DataSet
{
    public RequiredItemDisplayArray[] DisplayFields = [];
    public Label[] GivenItemCountTexts = [];
    public Label[] SpecialBuyTexts = [];
    public Button[] NormalBuyButtons = [];
    /// <summary>The buttons that pay by watching a rewarded video.</summary>
    public Button[] RVBuyButtons = [];
    public string Placement = "BuyItem";
}

public class MNF_ItemDisplayBuyAble : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ItemDisplayBuyAble> _buyAbleBombDisplayBaseDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _buyAbleBombDisplayBaseDataset.InstallField(actor);
}

/// <summary>The lines for the proceeds and the buttons of a display whose item the player can sell.</summary>
public class DS_ItemDisplaySellAble : DataSet
{
    public string Placement = "";
    public RequiredItemDisplayArray[] DisplayFields = [];
    public Button[] SellButtons = [];
}

public class MNF_ItemDisplaySellAble : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ItemDisplaySellAble> _sellAbleDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _sellAbleDataset.InstallField(actor);
}

/// <summary>The countdown, price and buttons of a display whose item is locked for some time.</summary>
[Toolkit]
public class DS_ItemDisplayUnlockAble : DataSet
{
    public Button[] NormalBuyButtons = [];
    public Button[] RVBuyButtons = [];
    public Label[] RemainingTimeTexts = [];
    public Label[] UnlockCostTexts = [];

    /// <summary>Raised when the player pays to skip the waiting time. Arguments: display, old value, new value.</summary>
    public event Action<IActor, bool, bool>? onUnlockedChanged;

    internal void AnnounceUnlocked(IActor display) => onUnlockedChanged?.Invoke(display, false, true);
}

[Toolkit]
public class MNF_ItemDisplayUnlockAble : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ItemDisplayUnlockAble> _unlockableItemDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _unlockableItemDataset.InstallField(actor);
}

/// <summary>The cost lines, level labels and buttons of a display that upgrades its item.</summary>
public class DS_ItemDisplayUpgradeAble : DataSet
{
    public RequiredItemDisplayArray[] UpgradeCostTexts = [];
    public Label[] UpgradeLevelTexts = [];
    public Button[] NormalUpgradeButtons = [];
    public Button[] RVUpgradeButtons = [];
    public string Placement = "UpgradeItem";
    [Authored] int _upgradeCount = 1;

    /// <summary>Raised with the old and the new count.</summary>
    public event Action<int, int>? onUpgradeCountChanged;

    /// <summary>The number of levels that one click buys.</summary>
    public int UpgradeCount
    {
        get => _upgradeCount;
        set
        {
            var old = _upgradeCount;
            _upgradeCount = value;
            if (old != value) onUpgradeCountChanged?.Invoke(old, value);
        }
    }
}

public class MNF_ItemDisplayUpgradeAble : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ItemDisplayUpgradeAble> _upgradAbleDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _upgradAbleDataset.InstallField(actor);
}

public static class ItemDisplayExtensions
{
    public static void Write(this Label[] labels, string text)
    {
        foreach (var label in labels) label.Text = text;
    }

    /// <summary>Shows one cost on each line and hides the other lines.</summary>
    public static void ShowCosts(this RequiredItemDisplayArray[] lines, int[] costs, bool isShort, int decimalPlaces)
    {
        for (var i = 0; i < lines.Length; i++)
        {
            var isShown = i < costs.Length && RequiredItemDisplayArray.IsShownCost(costs[i], costs.Length);
            lines[i].ShowText(isShown ? costs[i].FormatNumber(isShort, decimalPlaces) : null);
        }
    }
}
