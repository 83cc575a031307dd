/*
 * Sends the start, win and loss of a level to different analytics services. The base class decides
 * when something is reported and with which level number, and each subclass only turns the three
 * calls into the events of its service. The triggers are either the game mode's own start and stop
 * or a pair of custom events, never both. The level number is stored at the start and used again
 * for the outcome.
 */
namespace Blastrix;

/// <summary>Base class for senders that report the start and the outcome of each level, or of what two events define as one.</summary>
public abstract class LevelProgressionSender : AmbrelGameModeBehaviour
{
    [Authored] DSGetter<IProgressionDataSet> _progressionData = DSGetter<IProgressionDataSet>.SingleGlobal();
    [Authored] DSGetter<GameModeDataSet> _gameModeData = DSGetter<GameModeDataSet>.SingleGlobal();
    [Authored] GenericKey _winKey;
    [Authored] GenericKey _loseKey;
    [Authored] bool _useCustomEvents;
    [Authored] EventField _gameModeStartedEvent = new() { IsOptional = true };
    [Authored] EventField _gameModeStoppedEvent = new() { IsOptional = true };
    /// <summary>
    /// The progression may already point to the next level when the mode stops, so the outcome uses
    /// this stored number.
    /// </summary>
    int _startedLevelCount;
    /// <summary>
    /// Guards against registering twice, and tells WhenDestroyed whether there is anything to
    /// unregister.
    /// </summary>
    bool _isListening;

    protected IProgressionDataSet Progression => _progressionData.Required;
    protected virtual int LevelCount => Progression.CurrentLevelIndex + 1;

    protected abstract void SendStart(int level);
    protected abstract void SendWin(int level);
    protected abstract void SendLoss(int level);

    public override void OnGameModeInitialize(bool wasInitialized)
    {
        base.OnGameModeInitialize(wasInitialized);
        _gameModeData.GetDataSet(null);
        _progressionData.GetDataSet(null);
        // Called again for each level if the object outlives it.
        if (!_useCustomEvents || _isListening) return;
        _isListening = true;
        _gameModeStartedEvent.Register(null, OnStarted);
        _gameModeStoppedEvent.Register(null, OnStopped);
    }

    public override void OnGameModeStart(bool wasRunning)
    {
        base.OnGameModeStart(wasRunning);
        // With custom events the handlers are called by those events instead, and the game mode's
        // own start and stop must not report a second time.
        if (!_useCustomEvents) OnStarted(default);
    }

    public override void OnGameModeStopped(bool wasStopped)
    {
        base.OnGameModeStopped(wasStopped);
        if (!_useCustomEvents) OnStopped(default);
    }

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        if (!_isListening) return;
        _gameModeStartedEvent.Unregister(null, OnStarted);
        _gameModeStoppedEvent.Unregister(null, OnStopped);
    }

    void OnStarted(EventArgs args)
    {
        _startedLevelCount = LevelCount;
        SendStart(_startedLevelCount);
    }

    void OnStopped(EventArgs args)
    {
        // The outcome has to be set before the stop arrives. A key that is neither win nor loss,
        // as when a level is left, sends nothing.
        var outcome = _gameModeData.Required.OutcomeKey;
        if (outcome == _winKey) SendWin(_startedLevelCount);
        else if (outcome == _loseKey) SendLoss(_startedLevelCount);
    }
}

/// <summary>
/// Sends the level as a progression status with the number as text. The log line is written even
/// when the device is offline and nothing was sent.
/// </summary>
[Toolkit]
public class GameAnalyticsProgressionEventSenderSGMB : LevelProgressionSender
{
    protected override void SendStart(int level) => Send(ProgressionStatus.Start, level);
    protected override void SendWin(int level) => Send(ProgressionStatus.Complete, level);
    protected override void SendLoss(int level) => Send(ProgressionStatus.Fail, level);

    static void Send(ProgressionStatus status, int level)
    {
        if (Device.IsReachable) GlobalServices.GetService<IDesignAnalytics>().SendProgression(status, level.ToString());
        Log.Info($"NORVANE - GameAnalytics Progression Event = {status}:{level}");
    }
}

/// <summary>
/// Sends the level as a parameter of a named event.
/// </summary>
public class FacebookProgressionEventSenderSGMB : LevelProgressionSender
{
    [Authored] DSVarGetter<bool> _isFacebookInitialized = DSVarGetter<bool>.SingleGlobal();

    protected override void SendStart(int level) => SendFBEvent("level_start", level);
    protected override void SendWin(int level) => SendFBEvent("level_completed", level);
    protected override void SendLoss(int level) => SendFBEvent("level_fail", level);

    void SendFBEvent(string eventID, int index)
    {
        // Until the initialized flag is true, or while the device is offline, the event is dropped
        // without a log line and is not repeated later.
        if (!_isFacebookInitialized.Get(null)!.Value || !Device.IsReachable) return;
        GlobalServices.GetService<IAnalytics>().Write(eventID, ("level", index));
        Log.Info($"Sent Facebook Event - {eventID} - level count : {index}");
    }
}

/// <summary>
/// Takes the level number from the progression's own count, where the other senders add one to the
/// index. A win is sent as "level_up" and a loss as "level_end".
/// </summary>
[Toolkit]
public class SGB_FirebaseProgressEventSender : LevelProgressionSender
{
    protected override int LevelCount => Progression.CurrentLevelCount;

    protected override void SendStart(int level) => Send("level_start", "Start", level);
    protected override void SendWin(int level) => Send("level_up", "Complete", level);
    protected override void SendLoss(int level) => Send("level_end", "Fail", level);

    static void Send(string eventName, string status, int level)
    {
        GlobalServices.GetService<IAnalytics>().Write(eventName);
        Log.Info($"NORVANE - Firebase Progression Event = {status}:{level}");
    }
}
