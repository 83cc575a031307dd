/*
 * Holds the state, settings and event fields of the ad formats and works out whether an ad may be
 * shown. Three blocking flags feed IsDisplayAllowed, which is computed when the data is
 * initialized and again when a flag changes. The data sets load and show nothing themselves:
 * handlers read the settings, maintain IsReady and IsBeingDisplayed and raise the events.
 * BaseVideoAdHandlingDataSet adds what a full-screen ad needs, and AdHandlingDataManifest installs
 * one set each for interstitial, rewarded and banner ads.
 */
namespace Blastrix;

/// <summary>The state and events of an ad format. Ads are only shown if none of the three blocking flags is set.</summary>
public interface IBaseAdHandlingData : IBindableData
{
    /// <summary>
    /// Derived from the three flags, so it has no setter; set a flag to change it. RequestShowAd
    /// can be raised regardless of it, so the code that shows the ad has to check it.
    /// </summary>
    bool IsDisplayAllowed { get; }
    /// <summary>Set if the player has bought the removal of ads.</summary>
    bool IsUserBlockedDisplay { get; set; }
    /// <summary>
    /// Each source of a block has its own flag, so it can lift its block without lifting another's.
    /// If this flag and the rule flag are set, clearing this one leaves the display disallowed
    /// until the rule flag is cleared too.
    /// </summary>
    bool IsApplicationBlockedDisplay { get; set; }
    bool IsRuleBlockedDisplay { get; set; }
    /// <summary>
    /// Depends on the user flag alone: an ad may still be loaded while the application or a rule
    /// forbids showing it, and is then at hand when that block ends.
    /// </summary>
    bool IsLoadingAllowed { get; }
    bool IsBeingDisplayed { get; set; }
    /// <summary>Whether an ad is loaded and can be shown.</summary>
    bool IsReady { get; set; }
    EventField<AdRequestArgs> RequestShowAd { get; }
    /// <summary>Raised for each show request that the handler accepts.</summary>
    EventField<AdEventArgs> AttemptEvent { get; }
    EventField<AdEventArgs> LoadedEvent { get; }
    EventField<AdEventArgs> LoadFailedEvent { get; }
    EventField<AdEventArgs> ClickedEvent { get; }
    EventField RequestLoadIfNotEvent { get; }
    /// <summary>Raised before <see cref="IsDisplayAllowed"/> is updated.</summary>
    event Action<IActor?, bool, bool> onIsApplicationBlockedDisplayChanged;
    event Action<IActor?, bool, bool> onIsDisplayAllowedChanged;
    event Action<IActor?, bool, bool> onIsBeingDisplayedChanged;
    event Action<IActor?, bool, bool> onIsReadyChanged;
    string DebugAdTypeName { get; }
    bool LoadAtEnter { get; }
    /// <summary>Whether the handler checks every frame if a loaded ad is ready.</summary>
    bool ContinuousReadyChecks { get; }
    Timer LoadRetryTimer { get; }
    string AdUnit { get; }
}

/// <summary>The data of a full-screen format.</summary>
public interface IVideoAdHandlingData : IBaseAdHandlingData
{
    EventField<AdEventArgs> FailedToDisplayEvent { get; }
    EventField<AdEventArgs> DisplayedEvent { get; }
    EventField<AdEventArgs> HiddenEvent { get; }
    bool LoadAfterEachHidden { get; }
    /// <summary>In seconds of game time.</summary>
    float LoadDelayAfterHidden { get; }
}

public class BaseAdHandlingDataSet : DataSet, IBaseAdHandlingData
{
    [Authored] GenericKey? _iosAdUnit;
    /// <summary>The ad unit that is used.</summary>
    [Authored] GenericKey _androidAdUnit;
    [Authored] string _debugAdTypeName = "Inter";
    [Authored] bool _loadAtEnter;
    [Authored] bool _continuousReadyChecks;
    [Authored] Timer _loadRetryTimer = new();
    [Authored] EventField<AdRequestArgs> _requestShowAd = new();
    [Authored] EventField<AdEventArgs> _attemptEvent = new();
    [Authored] EventField<AdEventArgs> _loadedEvent = new();
    [Authored] EventField<AdEventArgs> _loadFailedEvent = new();
    [Authored] EventField<AdEventArgs> _clickedEvent = new();
    [Authored] EventField _requestLoadIfNotEvent = new();
    /// <summary>
    /// The three flags may be set from the start. OnInitializeData takes them into account, so such
    /// a block holds without a setter being called.
    /// </summary>
    [Authored] bool _isApplicationBlockedDisplay;
    [Authored] bool _isUserBlockedDisplay;
    [Authored] bool _isRuleBlockedDisplay;
    bool _isDisplayAllowed, _isBeingDisplayed, _isReady;

    public event Action<IActor?, bool, bool>? onIsDisplayAllowedChanged;
    public event Action<IActor?, bool, bool>? onIsApplicationBlockedDisplayChanged;
    /// <summary>
    /// This event and the one for the rule flag are not part of IBaseAdHandlingData, so a listener
    /// needs the class itself. Through the interface, onIsDisplayAllowedChanged covers their
    /// effect.
    /// </summary>
    public event Action<IActor?, bool, bool>? onIsUserBlockedDisplayChanged;
    public event Action<IActor?, bool, bool>? onIsRuleBlockedDisplayChanged;
    public event Action<IActor?, bool, bool>? onIsBeingDisplayedChanged;
    public event Action<IActor?, bool, bool>? onIsReadyChanged;

    public string AdUnit => _androidAdUnit.ID;
    public string DebugAdTypeName => _debugAdTypeName;
    public bool LoadAtEnter => _loadAtEnter;
    public bool ContinuousReadyChecks => _continuousReadyChecks;
    public Timer LoadRetryTimer => _loadRetryTimer;
    public EventField<AdRequestArgs> RequestShowAd => _requestShowAd;
    public EventField<AdEventArgs> AttemptEvent => _attemptEvent;
    public EventField<AdEventArgs> LoadedEvent => _loadedEvent;
    public EventField<AdEventArgs> LoadFailedEvent => _loadFailedEvent;
    public EventField<AdEventArgs> ClickedEvent => _clickedEvent;
    public EventField RequestLoadIfNotEvent => _requestLoadIfNotEvent;
    public bool IsDisplayAllowed => _isDisplayAllowed;
    public bool IsLoadingAllowed => !_isUserBlockedDisplay;
    /// <summary>
    /// Stored as given, without a check against IsReady or IsDisplayAllowed; the handler has to
    /// keep both flags true to the ad.
    /// </summary>
    public bool IsBeingDisplayed { get => _isBeingDisplayed; set => Change(ref _isBeingDisplayed, value, onIsBeingDisplayedChanged); }
    public bool IsReady { get => _isReady; set => Change(ref _isReady, value, onIsReadyChanged); }

    public bool IsApplicationBlockedDisplay
    {
        get => _isApplicationBlockedDisplay;
        set => SetBlock(ref _isApplicationBlockedDisplay, value, onIsApplicationBlockedDisplayChanged);
    }

    public bool IsUserBlockedDisplay
    {
        get => _isUserBlockedDisplay;
        set => SetBlock(ref _isUserBlockedDisplay, value, onIsUserBlockedDisplayChanged);
    }

    public bool IsRuleBlockedDisplay
    {
        get => _isRuleBlockedDisplay;
        set => SetBlock(ref _isRuleBlockedDisplay, value, onIsRuleBlockedDisplayChanged);
    }

    bool IsBlocked => _isApplicationBlockedDisplay || _isUserBlockedDisplay || _isRuleBlockedDisplay;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        // Assigned directly, so no change event is raised for the first value. Until this line has
        // run the field is false, even if no flag is set.
        _isDisplayAllowed = !IsBlocked;
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IBaseAdHandlingData>(context);
    }

    /// <summary>
    /// Common path of the three block setters. The flag is passed by reference, so the first Change
    /// writes to the field itself and IsBlocked counts the new value in the second. Setting a flag
    /// to the value that it has ends here and raises neither event.
    /// </summary>
    void SetBlock(ref bool flag, bool value, Action<IActor?, bool, bool>? changed)
    {
        if (flag == value) return;
        Change(ref flag, value, changed);
        // Must follow the change of the flag, or the result would rest on the old value. With two
        // flags set, clearing the first gives false again and clearing the second gives true.
        Change(ref _isDisplayAllowed, !IsBlocked, onIsDisplayAllowedChanged);
    }
}

public class BaseVideoAdHandlingDataSet : BaseAdHandlingDataSet, IVideoAdHandlingData
{
    [Authored] EventField<AdEventArgs> _displayedEvent = new();
    [Authored] EventField<AdEventArgs> _failedToDisplayEvent = new();
    [Authored] EventField<AdEventArgs> _hiddenEvent = new();
    [Authored] bool _loadAfterEachHidden;
    [Authored] float _loadDelayAfterHidden;

    public EventField<AdEventArgs> DisplayedEvent => _displayedEvent;
    public EventField<AdEventArgs> FailedToDisplayEvent => _failedToDisplayEvent;
    public EventField<AdEventArgs> HiddenEvent => _hiddenEvent;
    public bool LoadAfterEachHidden => _loadAfterEachHidden;
    public float LoadDelayAfterHidden => _loadDelayAfterHidden;

    /// <summary>
    /// The base call binds IBaseAdHandlingData; leaving it out would make the set unavailable to
    /// getters of that interface, such as the one in DebugConsoleAdSettings.
    /// </summary>
    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IVideoAdHandlingData>(context);
    }
}

public class AdHandlingDataManifest : MBDataSetManifest
{
    /// <summary>
    /// Interstitial and rewarded data share a class and its interfaces, so the type alone does not
    /// tell them apart.
    /// </summary>
    [Authored] DSInstaller<BaseVideoAdHandlingDataSet> _interstitialHandlingData = new();
    [Authored] DSInstaller<BaseVideoAdHandlingDataSet> _rewardedHandlingData = new();
    /// <summary>
    /// A banner gets the base class, without events for display, hiding and failure to display, so
    /// code that asks for IVideoAdHandlingData cannot use it.
    /// </summary>
    [Authored] DSInstaller<BaseAdHandlingDataSet> _bannerHandlingData = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _interstitialHandlingData.InstallField(actor);
        _rewardedHandlingData.InstallField(actor);
        _bannerHandlingData.InstallField(actor);
    }
}
