namespace Blastrix;

/// <summary>What a button does that offers a reward for a video.</summary>
public enum RewardedVideoABType
{
    /// <summary>It starts the video, or spends a ticket.</summary>
    RegularVideoOrTicket = 0,
    /// <summary>It lets the player choose.</summary>
    VideoOrTicketPopup = 1,
}

/// <summary>How the game offers videos.</summary>
public class DS_BlastrixAds : DataSet<DS_BlastrixAds>
{
    public RewardedVideoABType RewardedVideoType;
}

public class SOManifest_BlastrixAds : SODataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixAds> _blastrixAds = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [_blastrixAds];
}
