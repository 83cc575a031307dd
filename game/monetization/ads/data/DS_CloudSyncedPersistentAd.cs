/*
 * Keeps the player's lifetime ad counters in cloud-synced variables and offers them through
 * IPersistentAdDataSet, the same interface as the local PersistentAdDataSet, so the ad handlers
 * work with either. Property setters write the synced variables, and those with a change event
 * hand it to Change together with the new value. TakeOver fills the variables from another data
 * set by way of BoxedValue instead.
 */
namespace Blastrix;

/// <summary>Counts the ads of all sessions on all of the player's computers.</summary>
public class DS_CloudSyncedPersistentAd : DS_CloudSyncedCore, IPersistentAdDataSet
{
    [Authored, CloudSyncedVariable] BoolSyncVar _hasSeenInterstitialAdEver = new();
    [Authored, CloudSyncedVariable] IntSyncVar _rewardedDisplayCountInSession = new();
    [Authored, CloudSyncedVariable] IntSyncVar _rewardedReceivedRewardCountInSession = new();
    [Authored, CloudSyncedVariable] IntSyncVar _interstitialAdDisplayCount = new();

    public event Action<IActor?, bool, bool>? onHasSeenInterstitialAdEverChanged;
    public event Action<IActor?, int, int>? onRewardedDisplayCountInSessionChanged;
    public event Action<IActor?, int, int>? onRewardedReceivedRewardCountInSessionChanged;

    public bool HasSeenInterstitialAdEver
    {
        get => _hasSeenInterstitialAdEver.Value;
        set => Change(_hasSeenInterstitialAdEver, value, onHasSeenInterstitialAdEverChanged);
    }

    /// <summary>
    /// Written straight to the variable because this count has no change event to hand to Change.
    /// </summary>
    public int InterstitialAdDisplayCount { get => _interstitialAdDisplayCount.Value; set => _interstitialAdDisplayCount.Value = value; }

    public int RewardedDisplayCountInSession
    {
        get => _rewardedDisplayCountInSession.Value;
        set => Change(_rewardedDisplayCountInSession, value, onRewardedDisplayCountInSessionChanged);
    }

    public int RewardedReceivedRewardCountInSession
    {
        get => _rewardedReceivedRewardCountInSession.Value;
        set => Change(_rewardedReceivedRewardCountInSession, value, onRewardedReceivedRewardCountInSessionChanged);
    }

    /// <summary>Imports the values of a save from before they were synced, without marking them as changed.</summary>
    public void TakeOver(IPersistentAdDataSet old)
    {
        (_hasSeenInterstitialAdEver.BoxedValue, _interstitialAdDisplayCount.BoxedValue) =
            (old.HasSeenInterstitialAdEver, old.InterstitialAdDisplayCount);
        // Going through BoxedValue rather than the property also bypasses this class's change
        // events, so listeners hear nothing of the import.
        _rewardedReceivedRewardCountInSession.BoxedValue = old.RewardedReceivedRewardCountInSession;
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        // Binds the set under the interface, which is the type that BaseAdHandler's getter asks
        // for.
        BindField<IPersistentAdDataSet>(context);
    }
}
