/*
 * Turns special events and level progress into calls to the analytics services, and offers texts
 * with rounded numbers from which callers can build event parts. Both Send and SendProgression
 * first ask IsReady, which not only reports the state but also begins the analytics or starts the
 * wait for it. Rounding goes through ClassifyCount and ClassifyPlayTime, so many different values
 * end up in a few event names. Level and play time come from the progression data, launch data
 * from the application's persistent data.
 */
namespace Norvane;

/// <summary>
/// Sends design events, whose parts are joined with colons. Events before the analytics have begun are dropped. If nothing else begins
/// them, this class does so after a while.
/// </summary>
public class GAEventSender : InjectionPersistentSingleton<GAEventSender>, IAnalyticEventSender
{
    [Authored] DSGetter<IProgressionDataSet> _progressionData = DSGetter<IProgressionDataSet>.SingleGlobal();
    /// <summary>Whether the level is rounded like other counts.</summary>
    public bool ClassifyLevelEvents = true;
    /// <summary>In seconds of game time. At 0, the first event begins the analytics.</summary>
    public float AutoInitializeTimeOut = 1;
    /// <summary>
    /// Once true it stays true, and HasBegun is not read again.
    /// </summary>
    bool _isReady;
    Routine? _timeOutRoutine;

    /// <summary>Null while the application quits.</summary>
    public static GAEventSender? Instance => instance;

    /// <summary>
    /// Reading this has side effects. With a timeout of 1, the first read finds the analytics not
    /// begun, starts BeginLater and returns false, so that event is dropped. Events in the
    /// following second are dropped too, unless other code begins the analytics meanwhile.
    /// </summary>
    public bool IsReady
    {
        get
        {
            if (_isReady) return true;
            if (!GlobalServices.TryGetService<IAnalytics>(out var analytics))
            {
                Log.Error("field is null", this);
                return false;
            }
            _isReady = analytics.HasBegun;
            if (_isReady) return true;
            if (AutoInitializeTimeOut > float.Epsilon)
            {
                // The assignment happens only while the field is null, so a burst of early events
                // starts one wait and not one for each event.
                _timeOutRoutine ??= StartRoutine(BeginLater());
                return false;
            }
            // Without a timeout, the event that caused this read is sent as well, because the
            // result is already true.
            analytics.Begin();
            return _isReady = true;
        }
    }

    static ICoreApplicationPersistentDataSet? Application => DataSetRegistry<ICoreApplicationPersistentDataSet>.TryGetGlobalData();
    static IDesignAnalytics Events => GlobalServices.GetService<IDesignAnalytics>();

    protected override void OnInitializeInjected()
    {
        base.OnInitializeInjected();
        _progressionData.GetDataSet(null);
    }

    public void SendLevelStart() => SendProgression(ProgressionStatus.Start);
    public void SendLevelComplete() => SendProgression(ProgressionStatus.Complete);
    public void SendLevelFail() => SendProgression(ProgressionStatus.Fail);

    /// <summary>
    /// Here parameter1 stands where the interface has eventName, so it becomes the first part of
    /// the name. The other overloads with a level flag are shifted in the same way.
    /// </summary>
    public void SendSpecialEvent(string parameter1, bool sendLevel) => Send(sendLevel, parameter1);
    public void SendSpecialEvent(string parameter1, string parameter2, bool sendLevel) => Send(sendLevel, parameter1, parameter2);

    public void SendSpecialEvent(string parameter1, string parameter2, string parameter3, bool sendLevel) =>
        Send(sendLevel, parameter1, parameter2, parameter3);

    public void SendSpecialEvent(string parameter1, string parameter2, string parameter3, string parameter4, bool sendLevel) =>
        Send(sendLevel, parameter1, parameter2, parameter3, parameter4);

    public void SendSpecialEvent(string eventName, string parameter1, string parameter2, string parameter3, string parameter4) =>
        Send(false, eventName, parameter1, parameter2, parameter3, parameter4);

    // The texts that event parts are made of. The formats are those of numbers, such as "D2".

    public string GetLevelText(string format) => "Level" + GetLevelRawText(format);

    /// <summary>
    /// With rounding on and the format "D2", level index 3 gives "03" and 7 gives "10". With
    /// rounding off, 7 gives "07".
    /// </summary>
    public string GetLevelRawText(string format)
    {
        var level = _progressionData.GetDataSet(null)!.CurrentLevelIndex;
        return (ClassifyLevelEvents ? ClassifyCount(level) : level).ToString(format);
    }

    public int GetItemCount(ItemKeyProvider key) => DefaultPlayerInventory.GetItemCount(key);
    public string GetItemCountString(ItemKeyProvider key, string format) => GetItemCount(key).ToString(format);
    public static string GetItemKeyStr(ItemKeyProvider key) => key.MinimizedKey;

    /// <summary>
    /// The rounded time is a whole number of seconds, so integer formats work: 95 seconds become
    /// 120 and give "ApplicationDuration120".
    /// </summary>
    public string GetApplicationPlayDurationText(string format, int division) =>
        OfApplication(application => "ApplicationDuration" + ClassifyPlayTime(application.ApplicationPlayDuration).ToString(format));

    public string GetApplicationPlayDurationRawText(string format, int division) =>
        OfApplication(application => ClassifyPlayTime(application.ApplicationPlayDuration).ToString(format));

    public string GetDayText(string format) =>
        OfApplication(application => "Day" + DaysSince(application.FirstTimeLaunchTime).ToString(format));
    public string GetDayRawText(string format) => OfApplication(application => DaysSince(application.FirstTimeLaunchTime).ToString(format));

    public string GetGameModePlayDurationText(string format, int division) =>
        "GameDuration" + ClassifyPlayTime(_progressionData.GetDataSet(null)!.TotalGameplayRunDuration).ToString(format);

    /// <summary>Rounds a count up to one of a few values, and millions down, so that there are not too many different events.</summary>
    public static int ClassifyCount(int count) => count switch
    {
        < 1 => 0,
        <= 5 => count,
        <= 10 => 10,
        <= 25 => 25,
        <= 50 => 50,
        <= 100 => 100,
        <= 250 => 250,
        <= 500 => 500,
        <= 1000 => 1000,
        <= 2500 => 2500,
        <= 5000 => 5000,
        <= 10000 => 10000,
        <= 25000 => 25000,
        <= 50000 => 50000,
        <= 100000 => 100000,
        <= 250000 => 250000,
        <= 500000 => 500000,
        <= 1000000 => 1000000,
        _ => count / 1000000 * 1000000,
    };

    /// <summary>Rounds a time up to one of a few values between a minute and 20 hours. Longer times all give the same.</summary>
    public static int ClassifyPlayTime(double seconds) => seconds switch
    {
        <= 0 => 0,
        <= 60 => 60,
        <= 120 => 120,
        <= 300 => 300,
        <= 600 => 600,
        <= 900 => 900,
        <= 1800 => 1800,
        <= 3600 => 3600,
        <= 7200 => 7200,
        <= 18000 => 18000,
        <= 36000 => 36000,
        <= 72000 => 72000,
        _ => 100000,
    };

    IEnumerator BeginLater()
    {
        yield return Wait.Seconds(AutoInitializeTimeOut);
        // IsReady reads HasBegun again, so nothing is begun twice if other code was faster. The
        // field _isReady is not set after Begin; the next event picks the new state up through
        // IsReady.
        if (!IsReady) GlobalServices.GetService<IAnalytics>().Begin();
    }

    void SendProgression(ProgressionStatus status)
    {
        // Unlike the level in design events, this count is sent without rounding. The progression
        // data is read only once the analytics are ready.
        if (IsReady) Events.SendProgression(status, _progressionData.GetDataSet(null)!.CurrentLevelCount.ToString());
    }

    void Send(bool sendLevel, params ReadOnlySpan<string> parts)
    {
        if (!IsReady) return;
        var name = string.Join(':', parts!);
        // The level becomes the last part: "Shop" and "Open" at level index 7 give
        // "Shop:Open:Level10" if levels are rounded.
        Events.SendDesign(sendLevel ? name + ":" + GetLevelText("D2") : name);
    }

    /// <summary>
    /// Days counts full periods of 24 hours, not calendar dates. After 6 days and 23 hours it is 6,
    /// which is rounded up to 10; a date in the future gives 0.
    /// </summary>
    static int DaysSince(DateTime date) => ClassifyCount((Clock.LocalTime - date).Days);

    /// <summary>
    /// Without the data, the result is "-1" alone: the callers add their prefix inside the
    /// function, which then does not run.
    /// </summary>
    static string OfApplication(Func<ICoreApplicationPersistentDataSet, string> text)
    {
        if (Application is { } application) return text(application);
        Log.Error("Application persistent data could not be found");
        return "-1";
    }
}
