namespace Blastrix;

/// <summary>The settings of the everyday spin machine.</summary>
public class DS_BlastrixSpin : DataSet<DS_BlastrixSpin>
{
    /// <summary>The value at which prizes are asked for their weights.</summary>
    public float SpinValueMultiplier = 1;
    public GenericKey SpinPanelKey;
    /// <summary>The items of these lists are prizes.</summary>
    public List<ItemRepresentationList> SpinIncludedRepresentations = [];
    public List<ItemKeyProvider> SpinIncludedItemGivers = [];
    /// <summary>An item of the lists that is never a prize.</summary>
    public ItemKeyProvider? CurrencyItemGiver;
    /// <summary>Hours between two spins for a clip.</summary>
    public float SpinDropTimeInHours = 24;

    public ItemKeyProvider SpinCurrency => DS_BlastrixCurrencyProvider.SpinKey;
}

public class DS_BlastrixSpinPersistent : DataSet<DS_BlastrixSpinPersistent>
{
    /// <summary>In local time. From then on, a clip gives a spin again.</summary>
    public DateTime NextSpinDrop;
    public int TotalSpinCount;

    public void RefreshNextSpinDrop() => NextSpinDrop = Clock.LocalTime;
}

/// <summary>The data of the spin machine, and the inventories that all spin machines share.</summary>
public class MNF_BlastrixSpin : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixSpin> _spin = new();
    [Authored] DSInstaller<DS_BlastrixSpinPersistent> _persistentSpin = new();
    /// <summary>What the player has won during a stay at the fair.</summary>
    [Authored] DSInstaller<InventoryData> _spinSessionInventory = new();
    /// <summary>What the player has won since the current machine was opened.</summary>
    [Authored] DSInstaller<InventoryData> _collectedInventory = new();
    /// <summary>What the current spin will give; see <see cref="OwedPrizes"/>.</summary>
    [Authored] DSInstaller<InventoryData> _owedInventory = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _spin.InstallField(actor);
        _persistentSpin.InstallField(actor);
        _spinSessionInventory.InstallField(actor);
        _collectedInventory.InstallField(actor);
        _owedInventory.InstallField(actor);
    }
}

/// <summary>Whether the player can spin, and for how long not.</summary>
public static class SpinTimes
{
    public static bool HasSpin => DefaultPlayerInventory.GetItemCount(DS_BlastrixCurrencyProvider.SpinKey) > 0;
    public static bool IsAbleToSpin => HasSpin || Clock.LocalTime > NextDrop;

    /// <summary>The time until the next spin for a clip.</summary>
    public static TimeSpan Remaining => NextDrop > Clock.LocalTime ? NextDrop - Clock.LocalTime : TimeSpan.Zero;

    static DateTime NextDrop =>
        DS_BlastrixSpinPersistent.GlobalSingle.NextSpinDrop.UnlessAhead(Clock.LocalTime,
            DS_BlastrixSpin.GlobalSingle.SpinDropTimeInHours / 24 + 1);
}
