/*
 * Runs the life cycle that all ad formats share, between the game's event fields and an
 * INorvaneAdOperator that talks to the ad network. Entering the state prepares the operator, then
 * subscribes to requests and network callbacks, and may start a load. A show request passes
 * CheckShouldShow before it reaches the operator, and the network's answers come back as callbacks
 * that update IsReady and raise the format's events. A failed load sets a flag that the update
 * loop turns into a retry. Subclasses supply the callbacks and the rule for showing.
 */
namespace Blastrix;

/// <summary>Loads and shows the ads of a format on the ad network. It does not decide whether an ad should be shown.</summary>
public interface INorvaneAdOperator
{
    string AdUnit { get; set; }
    IBaseAdHandlingData BaseAdHandling { get; set; }
    /// <summary>Called when the handler is entered, before the two properties above are set.</summary>
    void Initialize();
    void Finish();
    bool IsShowing { get; }
    bool GetIsReadyFromSDK();
    void ExecuteLoad();
    /// <summary>
    /// The additional data is null when the request has no parameters, so implementations must
    /// accept null.
    /// </summary>
    void RequestShow(AdRequestArgs args, Dictionary<string, object>? additionalData);
    void RequestHide(AdRequestArgs args, Dictionary<string, object>? additionalData);
}

/// <summary>
/// Optional for an operator. The banner handler tests for it with a cast, and an operator without
/// it is hidden but not unloaded.
/// </summary>
public interface INorvaneUnloadableAdOperator
{
    void ExecuteUnload();
}

/// <summary>
/// Base class for the handlers of ad formats. Forwards show requests to its operator, retries failed loads, and raises the events of the
/// format.
/// </summary>
public abstract class BaseAdHandler : MonoStateComponent
{
    [Authored] bool _showDebug;
    [Authored] INorvaneAdOperator _adOperator;
    [Authored, Resolved] DSGetter<ISessionAdData> _sessionAdData = DSGetter<ISessionAdData>.SingleGlobal();
    [Authored, Resolved] DSGetter<IBaseAdHandlingData> _baseAdHandling = new();
    [Authored, Resolved] protected DSGetter<IPersistentAdDataSet> _adsPersistent = DSGetter<IPersistentAdDataSet>.SingleGlobal();
    /// <summary>
    /// Set by a failed load and kept until OnUpdate starts the retry. The retry timer ticks only
    /// while this is set.
    /// </summary>
    bool _shouldRetryLoading;
    /// <summary>
    /// The network's callbacks carry no placement or tag, so those of the last accepted request are
    /// kept for Outcome. They are null until a request has been accepted.
    /// </summary>
    string? _latestRequestedAdPlacement, _latestRequestedAdTag;
    Routine? _readyCheckAfterLoadRoutine;

    public INorvaneAdOperator AdOperator => _adOperator;
    public ISessionAdData SessionAdData => _sessionAdData.Required;
    public IBaseAdHandlingData BaseAdHandlingData => _baseAdHandling.Required;
    public string AdDebugName => BaseAdHandlingData.DebugAdTypeName;
    public string AdUnit => BaseAdHandlingData.AdUnit;
    public bool ShouldRetryLoading => _shouldRetryLoading;
    public bool IsBeingDisplayed { get => BaseAdHandlingData.IsBeingDisplayed; set => BaseAdHandlingData.IsBeingDisplayed = value; }
    public bool IsReady { get => BaseAdHandlingData.IsReady; set => BaseAdHandlingData.IsReady = value; }

    protected override void OnEnter()
    {
        base.OnEnter();
        var data = BaseAdHandlingData;
        _adOperator.Initialize();
        _adOperator.AdUnit = AdUnit;
        _adOperator.BaseAdHandling = data;
        RegisterToEventField(data.RequestShowAd, ExecuteRequestShowAd);
        RegisterToEventField(data.RequestLoadIfNotEvent, ExecuteLoad);
        // Callbacks are registered before the load below, or the result of a load that answers at
        // once would be missed.
        RegisterCallbacks();
        RegisterUpdate(UpdateMode.Update, OnUpdate);
        if (data.LoadAtEnter) ExecuteLoad();
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Callbacks are detached before the operator finishes, so nothing the network raises
        // during the shutdown can change the data or raise events.
        UnregisterCallbacks();
        _adOperator.Finish();
        // Also ends the ready check, which could otherwise set IsReady to true again after it is
        // cleared below.
        StopAllRoutines();
        // Nothing responds to show requests now, so callers must not wait for one.
        IsReady = false;
    }

    /// <summary>
    /// A refused request ends here without an attempt event, and it leaves the stored placement as
    /// it was.
    /// </summary>
    public void ExecuteRequestShowAd(EventArgs senderArgs, AdRequestArgs args)
    {
        if (!CheckShouldShow())
        {
            Debug("Request denied because should show false" + AdDebugName);
            return;
        }
        // Copies the strings into a dictionary of objects, as the operator expects. A request
        // without parameters gives null, not an empty dictionary.
        var additionalData = args.ParameterDictionary?.ToDictionary(entry => entry.Key, object (entry) => entry.Value);
        BaseAdHandlingData.AttemptEvent.Raise(Actor,
            new() { AdUnitID = args.OverridingAdUnitID, Placement = args.Placement, RequestTag = args.RequestTag });
        (_latestRequestedAdPlacement, _latestRequestedAdTag) = (args.Placement, args.RequestTag);
        // Comes after the placement is stored, because a callback raised during this call already
        // reads it through Outcome.
        OnRequestShowAd(args, additionalData);
    }

    /// <summary>
    /// Loads only if no ad is ready, unlike the overload without arguments, which loads in any
    /// case.
    /// </summary>
    public void ExecuteLoad(EventArgs obj)
    {
        if (!IsReady) ExecuteLoad();
    }

    public void ExecuteLoad()
    {
        OnExecuteLoad();
        // Ends the check of the previous load, so that repeated loads do not leave several checks
        // polling side by side.
        StopRoutine(_readyCheckAfterLoadRoutine);
        _readyCheckAfterLoadRoutine = StartRoutine(ContiniousReadyCheckAfterLoad());
    }

    public void TestLoadAd() => ExecuteLoad();
    public void TestShowAd() => ShowOwnAd("TestShow", "TestShowAd", "TestShowAdTag");

    protected virtual bool GetIsReadyFromSDK() => _adOperator.GetIsReadyFromSDK();
    protected virtual void OnExecuteLoad() => _adOperator.ExecuteLoad();
    protected virtual bool CheckShouldShow() => true;
    protected abstract void RegisterCallbacks();
    protected abstract void UnregisterCallbacks();

    protected virtual void OnRequestShowAd(AdRequestArgs requestArgs, Dictionary<string, object>? createdAdditionalData) =>
        _adOperator.RequestShow(requestArgs, createdAdditionalData);

    protected virtual void OnLoaded(string unit, string networkName)
    {
        Debug($"{AdDebugName} Ad Loaded - Ad Unit = {unit}");
        // Asks the SDK instead of assuming true, and does so before the event so that its
        // listeners read the new state.
        IsReady = GetIsReadyFromSDK();
        BaseAdHandlingData.LoadedEvent.Raise(Actor, Outcome(unit, networkName));
    }

    protected virtual void OnLoadFailed(string unit, string errorCode)
    {
        _shouldRetryLoading = true;
        Debug($"{AdDebugName} Ad Load Failed - Ad Unit = {unit} - Error Code = {errorCode}");
        // A failed load does not prove that there is no ad to show, so the SDK is asked here as
        // well.
        IsReady = GetIsReadyFromSDK();
        BaseAdHandlingData.LoadFailedEvent.Raise(Actor, Outcome(unit, null));
    }

    protected virtual void OnClicked(string adUnit, string networkName)
    {
        BaseAdHandlingData.ClickedEvent.Raise(Actor, Outcome(adUnit, networkName));
        Debug($"On Clicked {AdDebugName} - Ad Unit = {adUnit}");
    }

    /// <summary>Subscribes to the callbacks that all formats have.</summary>
    protected void Subscribe(IAdFormat format)
    {
        // The delegate type picks the private overloads that take an AdInfo or AdError. These
        // unpack the argument and call the virtual methods, which is where subclasses hook in.
        format.Loaded += OnLoaded;
        format.LoadFailed += OnLoadFailed;
        format.Clicked += OnClicked;
    }

    protected void Unsubscribe(IAdFormat format)
    {
        format.Loaded -= OnLoaded;
        format.LoadFailed -= OnLoadFailed;
        format.Clicked -= OnClicked;
    }

    /// <summary>
    /// Takes the same path as a request from the game, so CheckShouldShow can still refuse it. The
    /// unit is passed along so that the attempt event can report it.
    /// </summary>
    protected void ShowOwnAd(string eventName, string placement, string tag) =>
        ExecuteRequestShowAd(new() { EventName = eventName, Sender = Actor },
            new() { OverridingAdUnitID = AdUnit, Placement = placement, RequestTag = tag });

    /// <summary>Creates the event arguments for a callback of the network, which does not know the game's placements.</summary>
    protected AdEventArgs Outcome(string unit, string? networkName, int errorCode = 0) => new()
    {
        AdUnitID = unit,
        Placement = _latestRequestedAdPlacement,
        RequestTag = _latestRequestedAdTag,
        ErrorCode = errorCode,
        Network = networkName,
    };

    void OnLoaded(string unit, AdInfo ad) => OnLoaded(unit, ad.NetworkName);
    void OnLoadFailed(string unit, AdError error) => OnLoadFailed(unit, error.ToString());
    void OnClicked(string adUnit, AdInfo ad) => OnClicked(adUnit, ad.NetworkName);

    void OnUpdate()
    {
        // Tick returns true while there is time left. The order matters: without a pending retry
        // the timer is not ticked, so the wait begins with the failure.
        if (!_shouldRetryLoading || BaseAdHandlingData.LoadRetryTimer.Tick()) return;
        Debug("Retrying to Load " + AdDebugName);
        // Cleared before the load, since a load that fails at once sets it again and must get its
        // own retry.
        _shouldRetryLoading = false;
        BaseAdHandlingData.LoadRetryTimer.Reset();
        ExecuteLoad();
    }

    IEnumerator ContiniousReadyCheckAfterLoad()
    {
        // Polls once per frame until the SDK reports an ad or the checks are switched off. If
        // IsReady is already true, it ends without asking.
        while (!IsReady && BaseAdHandlingData.ContinuousReadyChecks)
        {
            IsReady = GetIsReadyFromSDK();
            yield return null;
        }
    }

    void Debug(string message)
    {
        if (_showDebug) Log.Info("NORVANE-Ad : " + message);
    }
}
