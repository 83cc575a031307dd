namespace Blastrix;

/// <summary>The rewards of the hidden caves. They depend on how many caves the player has opened, not on which cave it is.</summary>
public class DS_HiddenRewardCavesGlobal : DataSet
{
    /// <summary>In the order of opening; the last one is repeated.</summary>
    public HiddenCaveRewardData[] HiddenRewardCaves = [];
    /// <summary>In the order in which they are given.</summary>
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
