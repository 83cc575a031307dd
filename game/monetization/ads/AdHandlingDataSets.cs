/*
 * Holds the shared state of an ad: whether it is ready, whether it is on display, and the event
 * fields through which it is requested and reported. The data sets do not change the flags
 * themselves; code that shows the ad, such as RewardedClipState, registers to RequestShowAd, sets
 * the flags and raises the events. AdHandlingDataManifest installs one such set, for rewarded
 * videos.
 */
namespace Blastrix;

/// <summary>How one kind of ad stands.</summary>
public interface IBaseAdHandlingData : IBindableData
{
    bool IsBeingDisplayed { get; set; }
    /// <summary>One is loaded and can be shown.</summary>
    bool IsReady { get; set; }
    /// <summary>
    /// Raising it is a request without a promise: RewardedClipState ignores it while its clip is on
    /// display.
    /// </summary>
    EventField<AdRequestArgs> RequestShowAd { get; }
    event Action<IActor?, bool, bool> onIsBeingDisplayedChanged;
    event Action<IActor?, bool, bool> onIsReadyChanged;
}

/// <summary>The same for ads that fill the screen.</summary>
public interface IVideoAdHandlingData : IBaseAdHandlingData
{
    EventField<AdEventArgs> FailedToDisplayEvent { get; }
    /// <summary>
    /// RewardedClipState sets IsBeingDisplayed and IsReady before it raises this event or
    /// HiddenEvent, so listeners already read the new state.
    /// </summary>
    EventField<AdEventArgs> DisplayedEvent { get; }
    EventField<AdEventArgs> HiddenEvent { get; }
}

public class BaseAdHandlingDataSet : DataSet, IBaseAdHandlingData
{
    [Authored] EventField<AdRequestArgs> _requestShowAd = new();
    bool _isBeingDisplayed, _isReady;

    public event Action<IActor?, bool, bool>? onIsBeingDisplayedChanged;
    public event Action<IActor?, bool, bool>? onIsReadyChanged;

    /// <summary>
    /// Change gets the event's delegate as it is at this moment, which is null while nobody
    /// listens.
    /// </summary>
    public bool IsBeingDisplayed { get => _isBeingDisplayed; set => Change(ref _isBeingDisplayed, value, onIsBeingDisplayedChanged); }
    public bool IsReady { get => _isReady; set => Change(ref _isReady, value, onIsReadyChanged); }
    public EventField<AdRequestArgs> RequestShowAd => _requestShowAd;

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IBaseAdHandlingData>(context);
    }
}

public class BaseVideoAdHandlingDataSet : BaseAdHandlingDataSet, IVideoAdHandlingData
{
    [Authored] EventField<AdEventArgs> _displayedEvent = new();
    [Authored] EventField<AdEventArgs> _failedToDisplayEvent = new();
    [Authored] EventField<AdEventArgs> _hiddenEvent = new();

    public EventField<AdEventArgs> DisplayedEvent => _displayedEvent;
    public EventField<AdEventArgs> FailedToDisplayEvent => _failedToDisplayEvent;
    public EventField<AdEventArgs> HiddenEvent => _hiddenEvent;

    /// <summary>
    /// The base call binds IBaseAdHandlingData, so the same object is bound under both interfaces.
    /// </summary>
    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IVideoAdHandlingData>(context);
    }
}

public class AdHandlingDataManifest : MBDataSetManifest
{
    [Authored] DSInstaller<BaseVideoAdHandlingDataSet> _rewardedHandlingData = new();

    public override void OnInstallManifestData(IActor? actor) => _rewardedHandlingData.InstallField(actor);
}
