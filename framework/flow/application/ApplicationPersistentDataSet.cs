/*
 * Holds the application's launch history, play time and a few settings and flags, and lets other
 * code use them through an interface. Setters with a change event hand the field, the new value
 * and that event to Change, while the retention list and the play duration are stored directly. No
 * value is derived from another, so callers set the launch times and the day count themselves; the
 * open count is raised here, when the data is initialized.
 */
namespace Norvane;

/// <summary>Data about the application that is kept between starts.</summary>
public interface ICoreApplicationPersistentDataSet : IBindableData
{
    event Action<IDataSetContext?, bool, bool> onAdaptiveQualityEnabledChanged;
    bool AdaptiveQualityEnabled { get; set; }
    event Action<IDataSetContext?, bool, bool> onIsAskedForReviewChanged;
    bool IsAskedForReview { get; set; }
    event Action<IDataSetContext?, DateTime, DateTime> onFirstTimeLaunchTimeChanged;
    DateTime FirstTimeLaunchTime { get; set; }
    event Action<IDataSetContext?, DateTime, DateTime> onLastLaunchTimeChanged;
    DateTime LastLaunchTime { get; set; }
    event Action<IDataSetContext?, DateTime, DateTime> onPreviousLastLaunchTimeChanged;
    DateTime PreviousLastLaunchTime { get; set; }
    event Action<IDataSetContext?, int, int> onDaysPassedSinceFirstLaunchChanged;
    int DaysPassedSinceFirstLaunch { get; set; }
    event Action<IDataSetContext?, int, int> onRenderQualityRatingValueChanged;
    int RenderQualityRatingValue { get; set; }
    event Action<IDataSetContext?, bool, bool> onIsDebuggerValidatedChanged;
    bool IsDebuggerValidated { get; set; }
    int ApplicationOpenCount { get; }
    /// <summary>In seconds, for all sessions together.</summary>
    double ApplicationPlayDuration { get; set; }
    bool IsFirstTimeRun { get; set; }
}

public class ApplicationPersistentDataSet : DataSet<ApplicationPersistentDataSet>, ICoreApplicationPersistentDataSet
{
    [Authored] bool _adaptiveQualityEnabled = true;
    [Authored] bool _isAskedForReview;
    /// <summary>
    /// Starts as true, so new data counts as a first run until other code sets the flag to false.
    /// </summary>
    [Authored] bool _isFirstTimeRun = true;
    /// <summary>
    /// A time that was never set is DateTime.MinValue, which would give a huge span if subtracted
    /// from a real time.
    /// </summary>
    [Authored] DateTime _firstTimeLaunchTime;
    [Authored] DateTime _lastLaunchTime;
    [Authored] DateTime _previousLastLaunchTime;
    [Authored] int _daysPassedSinceFirstLaunch;
    [Authored] int _renderQualityRatingValue;
    [Authored] List<int> _sentRetentionEventList = [];
    [Authored] bool _isDebuggerValidated;
    [Authored] int _applicationOpenCount;
    /// <summary>
    /// The same storage as ApplicationPlayDuration, so a write through either name is seen through
    /// both, and neither raises an event.
    /// </summary>
    public double TotalApplicationPlayDuration;

    public event Action<IDataSetContext?, bool, bool>? onAdaptiveQualityEnabledChanged;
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

    public bool IsAskedForReview { get => _isAskedForReview; set => Change(ref _isAskedForReview, value, onIsAskedForReviewChanged); }
    public bool IsFirstTimeRun { get => _isFirstTimeRun; set => Change(ref _isFirstTimeRun, value, onIsFirstTimeRunChanged); }
    public DateTime FirstTimeLaunchTime
    {
        get => _firstTimeLaunchTime;
        set => Change(ref _firstTimeLaunchTime, value, onFirstTimeLaunchTimeChanged);
    }

    /// <summary>
    /// Does not copy the old value to PreviousLastLaunchTime. To keep it, set that property first,
    /// because the old time is lost once this one is overwritten.
    /// </summary>
    public DateTime LastLaunchTime { get => _lastLaunchTime; set => Change(ref _lastLaunchTime, value, onLastLaunchTimeChanged); }

    public DateTime PreviousLastLaunchTime
    {
        get => _previousLastLaunchTime;
        set => Change(ref _previousLastLaunchTime, value, onPreviousLastLaunchTimeChanged);
    }

    /// <summary>
    /// A stored number, not computed from FirstTimeLaunchTime; it stays as it is until it is set.
    /// </summary>
    public int DaysPassedSinceFirstLaunch
    {
        get => _daysPassedSinceFirstLaunch;
        set => Change(ref _daysPassedSinceFirstLaunch, value, onDaysPassedSinceFirstLaunchChanged);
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

    /// <summary>
    /// The caller gets the list itself, so adding to it changes the stored data without any
    /// notification.
    /// </summary>
    public List<int> SentRetentionEventList { get => _sentRetentionEventList; set => _sentRetentionEventList = value; }
    public int ApplicationOpenCount => _applicationOpenCount;
    public double ApplicationPlayDuration { get => TotalApplicationPlayDuration; set => TotalApplicationPlayDuration = value; }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        // Writes the field directly, as the property has no setter. New data gives 1 after this
        // and data that holds 4 gives 5, so the current session is already counted.
        _applicationOpenCount++;
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        // Binds the data under the interface as well, for code that asks for
        // ICoreApplicationPersistentDataSet and not for the class.
        BindField<ICoreApplicationPersistentDataSet>(context);
    }
}
