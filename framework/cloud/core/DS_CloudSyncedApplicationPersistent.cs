/*
 * Keeps two kinds of values behind ordinary properties: plain fields, which stay local, and sync
 * variables marked with CloudSyncedVariable. The setters that have an event go through Change,
 * which for a sync variable stores the value first and then notifies if it differs. The TakeOver
 * methods write past the setters, so they raise no events. Initialization counts one more start
 * and limits how often the play time is declared as updated.
 */
namespace Norvane;

/// <summary>Data about the application. The quality setting and the developer options stay on this computer; the rest is synced.</summary>
public class DS_CloudSyncedApplicationPersistent : DS_CloudSyncedCore, ICoreApplicationPersistentDataSet
{
    /// <summary>The play time changes every frame, but must not trigger a sync every frame.</summary>
    const float SecondsBetweenTimeUpdates = 30;

    /// <summary>
    /// Without CloudSyncedVariable, a field reaches this object from an old save only through
    /// TakeOverLocalValues, so a new local field must be added there too.
    /// </summary>
    [Authored] bool _adaptiveQualityEnabled = true;
    [Authored, CloudSyncedVariable] BoolSyncVar _isAskedForReview = new();
    [Authored, CloudSyncedVariable] BoolSyncVar _isFirstTimeRun = new();
    [Authored, CloudSyncedVariable] DateTimeSyncVar _firstTimeLaunchTime = new();
    [Authored, CloudSyncedVariable] DateTimeSyncVar _lastLaunchTime = new();
    [Authored, CloudSyncedVariable] DateTimeSyncVar _previousLastLaunchTime = new();
    [Authored, CloudSyncedVariable] IntSyncVar _daysPassedSinceFirstLaunch = new();
    [Authored, CloudSyncedVariable] DoubleSyncVar _totalApplicationPlayDuration = new();
    [Authored] int _renderQualityRatingValue = 1;
    [Authored] bool _isDebuggerValidated;
    [Authored, CloudSyncedVariable] IntSyncVar _applicationOpenCount = new();

    public event Action<IDataSetContext?, bool, bool>? onAdaptiveQualityEnabledChanged;
    /// <summary>
    /// Raised after the variable is written, with the context, the old value and the new one. A
    /// handler that reads the property already sees the new value.
    /// </summary>
    public event Action<IDataSetContext?, bool, bool>? onIsAskedForReviewChanged;
    public event Action<IDataSetContext?, bool, bool>? onIsFirstTimeRunChanged;
    public event Action<IDataSetContext?, DateTime, DateTime>? onFirstTimeLaunchTimeChanged;
    public event Action<IDataSetContext?, DateTime, DateTime>? onLastLaunchTimeChanged;
    public event Action<IDataSetContext?, DateTime, DateTime>? onPreviousLastLaunchTimeChanged;
    public event Action<IDataSetContext?, int, int>? onDaysPassedSinceFirstLaunchChanged;
    public event Action<IDataSetContext?, int, int>? onRenderQualityRatingValueChanged;
    public event Action<IDataSetContext?, bool, bool>? onIsDebuggerValidatedChanged;

    public bool AdaptiveQualityEnabled
    {
        get => _adaptiveQualityEnabled;
        set => Change(ref _adaptiveQualityEnabled, value, onAdaptiveQualityEnabledChanged);
    }

    public bool IsAskedForReview { get => _isAskedForReview.Value; set => Change(_isAskedForReview, value, onIsAskedForReviewChanged); }
    public bool IsFirstTimeRun { get => _isFirstTimeRun.Value; set => Change(_isFirstTimeRun, value, onIsFirstTimeRunChanged); }
    /// <summary>
    /// Dates count as equal when their ticks are, whatever their Kind: setting the same ticks as
    /// UTC instead of local time stores the value but raises no event.
    /// </summary>
    public DateTime FirstTimeLaunchTime
    {
        get => _firstTimeLaunchTime.Value;
        set => Change(_firstTimeLaunchTime, value, onFirstTimeLaunchTimeChanged);
    }

    /// <summary>
    /// Setting it does not move the old date to PreviousLastLaunchTime. A caller that wants to keep
    /// the old date must copy it there first.
    /// </summary>
    public DateTime LastLaunchTime { get => _lastLaunchTime.Value; set => Change(_lastLaunchTime, value, onLastLaunchTimeChanged); }

    public DateTime PreviousLastLaunchTime
    {
        get => _previousLastLaunchTime.Value;
        set => Change(_previousLastLaunchTime, value, onPreviousLastLaunchTimeChanged);
    }

    public int DaysPassedSinceFirstLaunch
    {
        get => _daysPassedSinceFirstLaunch.Value;
        set => Change(_daysPassedSinceFirstLaunch, value, onDaysPassedSinceFirstLaunchChanged);
    }

    /// <summary>
    /// The setter writes straight to the variable and notifies nobody, so code that shows the time
    /// must read it again itself.
    /// </summary>
    public double ApplicationPlayDuration
    {
        get => _totalApplicationPlayDuration.Value;
        set => _totalApplicationPlayDuration.Value = value;
    }

    public int RenderQualityRatingValue
    {
        get => _renderQualityRatingValue;
        set => Change(ref _renderQualityRatingValue, value, onRenderQualityRatingValueChanged);
    }

    public bool IsDebuggerValidated
    {
        get => _isDebuggerValidated;
        set => Change(ref _isDebuggerValidated, value, onIsDebuggerValidatedChanged);
    }

    public int ApplicationOpenCount => _applicationOpenCount.Value;

    /// <summary>Copies the values of a save from before they were synced. This does not count as a change.</summary>
    public void TakeOver(ICoreApplicationPersistentDataSet old)
    {
        // Dates go into BoxedValue as ticks, numbers and flags as they are. A synced variable that
        // is added to the class needs an assignment here, or its value in an old save is lost.
        TakeOverLocalValues(old);
        (_isAskedForReview.BoxedValue, _isFirstTimeRun.BoxedValue) = (old.IsAskedForReview, old.IsFirstTimeRun);
        (_firstTimeLaunchTime.BoxedValue, _lastLaunchTime.BoxedValue) = (old.FirstTimeLaunchTime.Ticks, old.LastLaunchTime.Ticks);
        (_previousLastLaunchTime.BoxedValue, _daysPassedSinceFirstLaunch.BoxedValue) =
            (old.PreviousLastLaunchTime.Ticks, old.DaysPassedSinceFirstLaunch);
        (_totalApplicationPlayDuration.BoxedValue, _applicationOpenCount.BoxedValue) =
            (old.ApplicationPlayDuration, old.ApplicationOpenCount);
    }

    /// <summary>Copies the values that are not synced.</summary>
    public void TakeOverLocalValues(ICoreApplicationPersistentDataSet old) =>
        (_adaptiveQualityEnabled, _renderQualityRatingValue, _isDebuggerValidated) =
            (old.AdaptiveQualityEnabled, old.RenderQualityRatingValue, old.IsDebuggerValidated);

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _totalApplicationPlayDuration.MinTimeSpanToDeclareDataUpdated = SecondsBetweenTimeUpdates;
        // Counts as an ordinary change, so a stored 4 becomes 5 and is synced. TakeOver replaces
        // the count instead of adding to it, so a later call overwrites this increment.
        _applicationOpenCount.Value++;
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<ICoreApplicationPersistentDataSet>(context);
    }
}
