/*
 * Holds item keys that are set in content and offers them as static properties, so callers need no
 * reference to the data set. Each property reads its field through GlobalSingle at the moment of
 * the call, so the global instance has to be in place first. The manifest at the end supplies the
 * installer that carries the data set. A new key takes a field and a matching static property.
 */
namespace Blastrix;

/// <summary>The items that code refers to directly.</summary>
public class DS_BlastrixCurrencyProvider : DataSet<DS_BlastrixCurrencyProvider>
{
    public ItemKeyProvider Coin;
    /// <summary>Can be used instead of watching an ad.</summary>
    public ItemKeyProvider Ticket_RewardedVideo;
    public ItemKeyProvider UpgradeGear;
    /// <summary>The currency that default bombs cost.</summary>
    public ItemKeyProvider DefaultBomb;
    public ItemKeyProvider RemoveAdsKey;
    /// <summary>An energy cell that fits every unit.</summary>
    public ItemKeyProvider JokerFuelCell;
    public ItemKeyProvider Spin;
    /// <summary>The premium pass.</summary>
    public ItemKeyProvider BattlePass;
    public ItemKeyProvider FreeMultiplierBoost;

    /// <summary>
    /// Nothing is cached here, so a replaced global instance or a changed field shows on the next
    /// read.
    /// </summary>
    public static ItemKeyProvider CoinKey => GlobalSingle.Coin;
    public static ItemKeyProvider Ticket_RewardedVideoKey => GlobalSingle.Ticket_RewardedVideo;
    public static ItemKeyProvider UpgradeGearKey => GlobalSingle.UpgradeGear;
    public static ItemKeyProvider DefaultBombKey => GlobalSingle.DefaultBomb;
    public static ItemKeyProvider RemoveAdsKeyKey => GlobalSingle.RemoveAdsKey;
    public static ItemKeyProvider JokerFuelCellKey => GlobalSingle.JokerFuelCell;
    public static ItemKeyProvider SpinKey => GlobalSingle.Spin;
    public static ItemKeyProvider BattlePassKey => GlobalSingle.BattlePass;
    public static ItemKeyProvider FreeMultiplierBoostKey => GlobalSingle.FreeMultiplierBoost;
}

public class SOManifest_BlastrixCurrencyProvider : SODataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixCurrencyProvider> _blastrixCurrencyProvider = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        Log.Info("SOManifest_BlastrixCurrencyProvider.GetInstallers()");
        return [_blastrixCurrencyProvider];
    }
}
