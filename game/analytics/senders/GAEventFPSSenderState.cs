/*
 * Watches the frame rate during a level and reports the level if the rate fell to 30 or lower. The
 * start event resets the minimum and begins the tracking on each update, and the send event reads
 * the minimum and decides. The minimum lives in a shared data set, while the level index and the
 * registration flag belong to this state.
 */
namespace Blastrix;

/// <summary>Tracks the lowest frame rate of each level, and reports it on request if it was too low.</summary>
public class GAEventFPSSenderState : MonoStateComponent
{
    const float Best = 60, Critical = 30, VeryCritical = 24;

    [Authored] EventField _gameModeStartEvent = new();
    [Authored] EventField _sendEvent = new();
    [Authored, Resolved] DSVarGetter<float> _latestFPS = new();
    [Authored, Resolved] DSGetter<FPSTrackingDataSet> _trackingData = DSGetter<FPSTrackingDataSet>.SingleGlobal();
    [Authored, Resolved] DSGetter<IProgressionDataSet> _progressionData = DSGetter<IProgressionDataSet>.SingleGlobal();
    int _latestStartedLevelIndex;
    bool _isRegisteredToUpdate;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_sendEvent, SendAnalytics);
        RegisterToEventField(_gameModeStartEvent, OnGameModeStart);
        UntilExit(StopTracking);
    }

    void OnGameModeStart(EventArgs args)
    {
        // Kept from the start, so the report names the level that was measured even if the
        // progression has moved on.
        _latestStartedLevelIndex = _progressionData.Required.CurrentLevelIndex;
        // Also the highest value that can be recorded, since Track only lowers it.
        _trackingData.Required.LowestFPSWhilePlaying = Best;
        // A new level can start while tracking still runs; registering again would run Track twice
        // per update.
        if (_isRegisteredToUpdate) return;
        _isRegisteredToUpdate = true;
        RegisterUpdate(UpdateMode.Update, Track);
    }

    void Track()
    {
        var data = _trackingData.Required;
        data.LowestFPSWhilePlaying = Math.Min(data.LowestFPSWhilePlaying, _latestFPS.Value);
    }

    void SendAnalytics(EventArgs args)
    {
        var lowest = _trackingData.Required.LowestFPSWhilePlaying;
        if (lowest == 0) Log.Error("FPS is not being tracked! not sending event", this);
        // 45 sends nothing and tracking goes on, 30 is still sent. A minimum of 0 counts as never
        // tracked.
        if (lowest is 0 or > Critical) return;

        // Severity 1 is the worse one: 22 gives 1, while 24 and 27 give 2.
        var (level, severity) = (_latestStartedLevelIndex + 1, lowest < VeryCritical ? 1 : 2);
        GlobalServices.GetService<IDesignAnalytics>().SendDesign($"LevelCriticalFPS:{level}:{severity}");
        Log.Info($"Sent Critical FPS event,Level = {level} - SeverityType = {severity}");
        StopTracking();
    }

    void StopTracking()
    {
        if (!_isRegisteredToUpdate) return;
        _isRegisteredToUpdate = false;
        UnregisterUpdate(UpdateMode.Update, Track);
    }
}
