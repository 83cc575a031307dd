namespace Blastrix;

/// <summary>The few items that code has to know by name.</summary>
public class DS_BlastrixCurrencyProvider : DataSet<DS_BlastrixCurrencyProvider>
{
    public ItemKeyProvider Coin = null!;
    /// <summary>Spent in place of watching a film.</summary>
    public ItemKeyProvider Ticket_RewardedVideo = null!;
    /// <summary>What default bombs are paid with.</summary>
    public ItemKeyProvider DefaultBomb = null!;

    public static ItemKeyProvider CoinKey => GlobalSingle.Coin;
    public static ItemKeyProvider Ticket_RewardedVideoKey => GlobalSingle.Ticket_RewardedVideo;
    public static ItemKeyProvider DefaultBombKey => GlobalSingle.DefaultBomb;
}

public class SOManifest_BlastrixCurrencyProvider : SODataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixCurrencyProvider> _blastrixCurrencyProvider = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [_blastrixCurrencyProvider];
}
