/*
 * Defines the ad counters that outlast a session and stores them in a local data set. The handlers
 * know just IPersistentAdDataSet: they raise the counters when an ad is shown or a reward arrives,
 * then call SaveData themselves. PersistentAdDataManifest installs the local implementation on an
 * actor.
 */
namespace Blastrix;

/// <summary>Counts the ads of all sessions.</summary>
public interface IPersistentAdDataSet : IDataSet
{
    bool HasSeenInterstitialAdEver { get; set; }
    int InterstitialAdDisplayCount { get; set; }
    /// <summary>Counts all sessions, despite its name.</summary>
    int RewardedReceivedRewardCountInSession { get; set; }
    /// <summary>
    /// The reward count has a change event too, but it is declared on the implementing classes, so
    /// code holding this interface cannot subscribe to it.
    /// </summary>
    event Action<IActor?, bool, bool> onHasSeenInterstitialAdEverChanged;
}

public class PersistentAdDataSet : DataSet, IPersistentAdDataSet
{
    [Authored] bool _hasSeenInterstitialAdEver;
    [Authored] int _rewardedReceivedRewardCountInSession;
    [Authored] int _interstitialAdDisplayCount;

    public event Action<IActor?, bool, bool>? onHasSeenInterstitialAdEverChanged;
    public event Action<IActor?, int, int>? onRewardedReceivedRewardCountInSessionChanged;

    /// <summary>
    /// Has no change event, so code that shows this count must read it again to notice a new value.
    /// </summary>
    public int InterstitialAdDisplayCount { get => _interstitialAdDisplayCount; set => _interstitialAdDisplayCount = value; }

    public bool HasSeenInterstitialAdEver
    {
        get => _hasSeenInterstitialAdEver;
        set => Change(ref _hasSeenInterstitialAdEver, value, onHasSeenInterstitialAdEverChanged);
    }

    public int RewardedReceivedRewardCountInSession
    {
        get => _rewardedReceivedRewardCountInSession;
        set => Change(ref _rewardedReceivedRewardCountInSession, value, onRewardedReceivedRewardCountInSessionChanged);
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IPersistentAdDataSet>(context);
    }
}

[Toolkit]
public class PersistentAdDataManifest : MBDataSetManifest
{
    [Authored] DSInstaller<PersistentAdDataSet> _persistentAdDataSet = new();

    public override void OnInstallManifestData(IActor? actor) => _persistentAdDataSet.InstallField(actor);
}
