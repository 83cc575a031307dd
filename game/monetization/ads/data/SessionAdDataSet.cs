/*
 * Holds ad data that is not carried over between sessions: the counts since the start, and the ad
 * settings. InterstitialVideoAdHandler raises the interstitial count each time one is displayed,
 * and InterstitialDefaultPlacementsState reads NotSeenAnyInterstitialAdInSession to decide on its
 * level start request. NonPersistentAdDataManifest installs these two sets together with the
 * interstitial waiting times.
 */
namespace Blastrix;

public interface ISessionAdData : IBindableData
{
    int InterstitialCountInSession { get; set; }
    bool NotSeenAnyInterstitialAdInSession { get; }
}

/// <summary>Counts the ads since the game was started.</summary>
public class SessionAdDataSet : DataSet, ISessionAdData
{
    /// <summary>
    /// Not authored, so both counts begin at 0 with each new data set. ISessionAdData leaves them
    /// out, and they are reached through the class itself.
    /// </summary>
    int _rewardedDisplayCountInSession, _rewardedReceivedRewardCountInSession;

    public event Action<IActor?, int, int>? onRewardedDisplayCountInSessionChanged;
    public event Action<IActor?, int, int>? onRewardedReceivedRewardCountInSessionChanged;

    public int InterstitialCountInSession { get; set; }
    /// <summary>
    /// Computed from the count, so it needs no reset: it is true at 0 and turns false when the
    /// first displayed interstitial makes the count 1.
    /// </summary>
    public bool NotSeenAnyInterstitialAdInSession => InterstitialCountInSession == 0;

    public int RewardedDisplayCountInSession
    {
        get => _rewardedDisplayCountInSession;
        set => Change(ref _rewardedDisplayCountInSession, value, onRewardedDisplayCountInSessionChanged);
    }

    public int RewardedReceivedRewardCountInSession
    {
        get => _rewardedReceivedRewardCountInSession;
        set => Change(ref _rewardedReceivedRewardCountInSession, value, onRewardedReceivedRewardCountInSessionChanged);
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<ISessionAdData>(context);
    }
}

public interface IAdSettingsData : IBindableData
{
    bool ShowInterstitialAfterFails { get; }
}

public class AdSettingsDataSet : DataSet, IAdSettingsData
{
    [Authored] bool _showInterstitialAfterFails;

    /// <summary>
    /// Has no setter, so the authored value holds for the whole run.
    /// </summary>
    public bool ShowInterstitialAfterFails => _showInterstitialAfterFails;

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IAdSettingsData>(context);
    }
}

public class NonPersistentAdDataManifest : MBDataSetManifest
{
    [Authored] DSInstaller<SessionAdDataSet> _sessionAdData = new();
    [Authored] DSInstaller<AdSettingsDataSet> _adSettingsData = new();
    [Authored] DSInstaller<InterstitialConfigDataSet> _interstitialConfigData = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _sessionAdData.InstallField(actor);
        _adSettingsData.InstallField(actor);
        _interstitialConfigData.InstallField(actor);
    }
}
