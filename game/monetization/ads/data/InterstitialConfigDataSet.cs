/*
 * Stores the pacing rules for interstitials: three waiting times, the elapsed time that belongs to
 * each, and the first level that may have them. Consumers use IBaseInterstitialConfigData, which
 * InterstitialConfigDataSet implements and binds. The data set stores the elapsed times but
 * neither advances nor compares them. InterstitialAdRemoteConfigData keeps no values of its own
 * and passes each read and write on to the data set it has been given.
 */
namespace Blastrix;

/// <summary>The minimum waiting times between interstitials, and the elapsed ones. All times are in seconds.</summary>
public interface IBaseInterstitialConfigData : IBindableData
{
    float FirstLaunchNoInterElapsed { get; set; }
    float FirstLaunchNoInterDuration { get; set; }
    event Action<IActor?, float, float> onFirstLaunchNoInterDurationChanged;
    /// <summary>
    /// Belongs with NoInterElapsed, as each duration here has an elapsed time measured against it.
    /// </summary>
    float MinInterstitialInterval { get; set; }
    event Action<IActor?, float, float> onMinInterstitialIntervalChanged;
    /// <summary>The time since the last interstitial.</summary>
    float NoInterElapsed { get; set; }
    /// <summary>The waiting time after a rewarded ad.</summary>
    float AfterRVNoInterDuration { get; set; }
    event Action<IActor?, float, float> onAfterRVNoInterDurationChanged;
    float AfterRVNoInterElapsed { get; set; }
    /// <summary>The first level index with interstitials.</summary>
    int InterstitialBeginLevel { get; set; }
    event Action<IActor?, int, int> onInterstitialBeginLevelChanged;
}

public class InterstitialConfigDataSet : DataSet, IBaseInterstitialConfigData
{
    [Authored] float _firstLaunchNoInterDuration = 20;
    [Authored] float _minInterstitialInterval = 22;
    [Authored] float _afterRVNoInterDuration = 30;
    /// <summary>
    /// With 3, levels whose index is 2 or lower have no interstitials.
    /// </summary>
    [Authored] int _interstitialBeginLevel = 3;

    public event Action<IActor?, float, float>? onFirstLaunchNoInterDurationChanged;
    public event Action<IActor?, float, float>? onMinInterstitialIntervalChanged;
    public event Action<IActor?, float, float>? onAfterRVNoInterDurationChanged;
    public event Action<IActor?, int, int>? onInterstitialBeginLevelChanged;

    /// <summary>
    /// The elapsed times are not authored and have no change events. They start at 0 whenever the
    /// data set is created.
    /// </summary>
    public float FirstLaunchNoInterElapsed { get; set; }
    public float NoInterElapsed { get; set; }
    public float AfterRVNoInterElapsed { get; set; }

    public float MinInterstitialInterval
    {
        get => _minInterstitialInterval;
        set => Change(ref _minInterstitialInterval, value, onMinInterstitialIntervalChanged);
    }

    public float AfterRVNoInterDuration
    {
        get => _afterRVNoInterDuration;
        set => Change(ref _afterRVNoInterDuration, value, onAfterRVNoInterDurationChanged);
    }

    public int InterstitialBeginLevel
    {
        get => _interstitialBeginLevel;
        set => Change(ref _interstitialBeginLevel, value, onInterstitialBeginLevelChanged);
    }

    public float FirstLaunchNoInterDuration
    {
        get => _firstLaunchNoInterDuration;
        set => Change(ref _firstLaunchNoInterDuration, value, onFirstLaunchNoInterDurationChanged);
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IBaseInterstitialConfigData>(context);
    }
}

/// <summary>The interstitial settings, with the names that the remote configuration uses.</summary>
public class InterstitialAdRemoteConfigData
{
    /// <summary>
    /// Must be assigned through InterstitialData before another property is used, since they all
    /// dereference it. The null! only silences the compiler, and an early access throws a
    /// NullReferenceException.
    /// </summary>
    IBaseInterstitialConfigData _interstitialData = null!;

    public IBaseInterstitialConfigData InterstitialData { get => _interstitialData; set => _interstitialData = value; }
    public float MinInterstitialInterval
    {
        get => _interstitialData.MinInterstitialInterval;
        // Writing through the data set's property, not a copy, lets its setter hand the change
        // event to Change, so a remote value takes the same path as a local one.
        set => _interstitialData.MinInterstitialInterval = value;
    }

    public float AfterRVNoInterDuration
    {
        get => _interstitialData.AfterRVNoInterDuration;
        set => _interstitialData.AfterRVNoInterDuration = value;
    }

    public float FirstLaunchNoInterDuration
    {
        get => _interstitialData.FirstLaunchNoInterDuration;
        set => _interstitialData.FirstLaunchNoInterDuration = value;
    }

    /// <summary>
    /// The one setting whose name differs from the data set's, where it is InterstitialBeginLevel.
    /// Renaming it to match would break the link with the remote configuration's name.
    /// </summary>
    public int InterstitialStartLevel
    {
        get => _interstitialData.InterstitialBeginLevel;
        set => _interstitialData.InterstitialBeginLevel = value;
    }
}
