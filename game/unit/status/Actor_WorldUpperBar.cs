/*
 * Shows bars above an actor, from the open and close logic down to the fill. An attribute change
 * passes through ShouldShow, sets the progressors, refreshes UpdatedTime and calls Show. Show
 * either toggles the bar directly or raises a request event and leaves the opening to its
 * receiver. A bar that toggles itself subscribes CloseIfTimedOut while it is open, which closes it
 * once UpdatedTime is too old.
 */
namespace Blastrix;

/// <summary>A bar above an actor. It either opens and closes by itself, or is shown in turn with the unit's other bars.</summary>
public class Actor_WorldUpperBar : QAToggleableActor
{
    [Authored] DSGetter<DS_InGameProgressBar> _progressBar = new();
    [Authored] bool _showWithRequest;
    [Authored] EventField<IActor> _showRequest = new();
    [Authored] EventField<IActor> _hideRequest = new();

    public float UpdatedTime { get => Bar.UpdatedTime; set => Bar.UpdatedTime = value; }
    protected DS_InGameProgressBar Bar => _progressBar.Required;

    protected override void OnBegin()
    {
        base.OnBegin();
        _progressBar.GetDataSet(this);
        _toggleableData.onBeginOpening += OnBeginOpening;
        _toggleableData.onBeginClosing += BeginClosing;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _toggleableData.onBeginOpening -= OnBeginOpening;
        _toggleableData.onBeginClosing -= BeginClosing;
        // A bar that stops while open no longer gets BeginClosing, so the timeout check must be
        // removed here too.
        StaticUpdater.onUpdate -= CloseIfTimedOut;
    }

    protected virtual void OnBeginOpening(DS_IToggleable bar)
    {
        // With requests, the receiver decides how long the bar stays, so no timeout runs here.
        if (!_showWithRequest) StaticUpdater.onUpdate += CloseIfTimedOut;
    }

    protected virtual void UpdateLastUpdateTime() => UpdatedTime = Clock.Now;

    protected virtual void Show(bool show)
    {
        if (_showWithRequest) (show ? _showRequest : _hideRequest).Raise(this, this);
        else if (show) _toggleableData.OpenIfNot(default);
        else _toggleableData.CloseIfNot(default);
    }

    void BeginClosing(DS_IToggleable bar) => StaticUpdater.onUpdate -= CloseIfTimedOut;

    void CloseIfTimedOut()
    {
        // With a MaxDuration of 3, a bar updated at 10 closes after 13; another update at 12 moves
        // that to 15.
        if (Clock.Now > UpdatedTime + Bar.MaxDuration) _toggleableData.CloseIfNot(default);
    }
}

/// <summary>Shows an attribute when it changes.</summary>
public class Actor_AttributeBar : Actor_WorldUpperBar
{
    [Authored] DSGetter<INumericAttribute> _attribute = new();

    public Progressor[] Progressor => Bar.Progressors;
    protected INumericAttribute Attribute => _attribute.Required;

    protected override void OnBegin()
    {
        base.OnBegin();
        _attribute.GetDataSet(this)!.onCurrentChanged += OnAttributeChanged;
    }

    protected override void OnStop()
    {
        base.OnStop();
        Attribute.onCurrentChanged -= OnAttributeChanged;
    }

    protected virtual void OnAttributeChanged(IActor? actor, float oldValue, float newValue)
    {
        var (share, isOpen) = (Attribute.CurrentPercentage, _toggleableData.IsOpeningOrOpened);
        if (!ShouldShow(oldValue, share))
        {
            if (isOpen) Show(false);
            return;
        }
        foreach (var progressor in Progressor) progressor.SetValue(share, animated: true);
        // Must come before Show: opening starts the timeout check, which would close the bar at
        // once if it still saw an old time.
        UpdateLastUpdateTime();
        if (!isOpen) Show(true);
    }

    /// <summary>The first argument is the old value itself, the second one the new value as a share of the range.</summary>
    protected virtual bool ShouldShow(float oldValue, float newPercentage) => true;
}

/// <summary>Shows the energy while it is low.</summary>
public class Actor_WorldCanvasEnergyBar : Actor_AttributeBar
{
    /// <summary>
    /// The limit itself is not low: with a range of 0 to 100, a change to 25 hides the bar and a
    /// change to 24 can show it.
    /// </summary>
    const float LowShare = 0.25f;

    bool _halfTriggered;

    protected override bool ShouldShow(float oldValue, float newPercentage)
    {
        var isLow = newPercentage < LowShare && newPercentage < oldValue;
        if (!isLow) _halfTriggered = false;
        return isLow;
    }

    protected override void UpdateLastUpdateTime()
    {
        if (Attribute.CurrentPercentage >= LowShare && _toggleableData.IsOpeningOrOpened)
        {
            if (_halfTriggered) return;
            _halfTriggered = true;
        }
        base.UpdateLastUpdateTime();
    }
}

/// <summary>Fills a bar in the world by scaling its object along x.</summary>
public class WidthProgressorTarget : ProgressorTarget
{
    /// <summary>
    /// Clamped, so 1.3 fills the bar and -0.2 empties it; y and z keep their scale.
    /// </summary>
    public override void SetValue(float value) => transform.LocalScale = transform.LocalScale with { X = value.Clamp01() };
}
