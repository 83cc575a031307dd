namespace Blastrix;

/// <summary>What the hidden caves hold. It depends on how many the player has emptied, not on which cave it is.</summary>
public class DS_HiddenRewardCavesGlobal : DataSet
{
    /// <summary>In the order of opening; the last one repeats.</summary>
    public HiddenCaveRewardData[] HiddenRewardCaves = [];
    /// <summary>In the order in which rune rewards hand them out.</summary>
    public ItemKeyProvider[] AvailableRunes = [];
}

public enum HiddenCaveRewardType { Coin = 0, Ticket = 1, RuneBox = 2, ItemBox = 3 }

public class HiddenCaveRewardData
{
    public HiddenCaveRewardType RewardType;
    /// <summary>In hauls at the player's level.</summary>
    public float CoinMultiplier;
    public int TicketRewardCount;
    public ItemKeyProvider? ItemBox;
}

public class MNF_HiddenRewardCavesGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_HiddenRewardCavesGlobal> _global = new();
    [Authored] DSInstaller<DS_HiddenRewardCavesGlobalPersistent> _persistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _global.InstallField(actor);
        _persistent.InstallField(actor);
    }
}
