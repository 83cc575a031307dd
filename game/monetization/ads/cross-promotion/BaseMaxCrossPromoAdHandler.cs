namespace Blastrix;

/// <summary>Handles the ad slot for promoting another game. Unlike a video, it stays until it is hidden.</summary>
public class BaseMaxCrossPromoAdHandler : BaseAdHandler
{
    [Authored] EventField<AdRequestArgs> _requestHideAd = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_requestHideAd, OnRequestHideAd);
    }

    public void TestHideAd() => OnRequestHideAd(default, new() { Placement = "TestHideAd", RequestTag = "TestHideAdTag" });

    // The ad network has no callbacks for this format.
    protected override void RegisterCallbacks() { }
    protected override void UnregisterCallbacks() { }

    protected virtual void OnRequestHideAd(EventArgs eventArgs, AdRequestArgs args) => AdOperator.RequestHide(args, null);
}

public class CrossPromoAdDataManifest : TemplateSingleDataManifest<BaseAdHandlingDataSet>;

/// <summary>Installs the variable with which a screen defines the position of the slot.</summary>
public class CrossPromoSimulatorManifest : TemplateSingleDataManifest<RefVar<RectTransform>>;

/// <summary>Forwards the handler's calls to the slot.</summary>
public class DirectMaxCrossPromoOperator : INorvaneAdOperator
{
    bool _crossPromoCreated, _isShowing;

    public string AdUnit { get; set; } = "";
    public IBaseAdHandlingData BaseAdHandling { get; set; } = null!;
    public bool IsShowing => _isShowing;

    public void Initialize() { }
    public void Finish() { }
    public bool GetIsReadyFromSDK() => _crossPromoCreated;

    public void ExecuteLoad()
    {
        NorvaneCrossPromo.CreateIfNotExists();
        _crossPromoCreated = true;
    }

    public void RequestShow(AdRequestArgs args, Dictionary<string, object>? additionalData)
    {
        NorvaneCrossPromo.ShowCrossPromoStatic();
        _isShowing = true;
    }

    public void RequestHide(AdRequestArgs args, Dictionary<string, object>? additionalData)
    {
        NorvaneCrossPromo.HideCrossPromoStatic();
        _isShowing = false;
    }
}
