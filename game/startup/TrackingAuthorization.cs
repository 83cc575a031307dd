namespace Blastrix;

/// <summary>The player's answer to the system's question about tracking across apps.</summary>
public enum TrackingAuthorization { NotDetermined = 0, Restricted = 1, Denied = 2, Authorized = 3 }

/// <summary>Receives the player's answer.</summary>
public interface IGameAnalyticsATTListener
{
    void GameAnalyticsATTListenerNotDetermined();
    void GameAnalyticsATTListenerRestricted();
    void GameAnalyticsATTListenerDenied();
    void GameAnalyticsATTListenerAuthorized();
}

/// <summary>The system's question to the player. Desktop systems have none, so the answer is always "not determined".</summary>
public static class TrackingPrompt
{
    static TrackingPrompt() => Statics.OnReset(() => Answer = TrackingAuthorization.NotDetermined);

    public static TrackingAuthorization Answer { get; set; }

    public static void Ask(IGameAnalyticsATTListener listener)
    {
        if (Answer == TrackingAuthorization.NotDetermined) listener.GameAnalyticsATTListenerNotDetermined();
        else if (Answer == TrackingAuthorization.Restricted) listener.GameAnalyticsATTListenerRestricted();
        else if (Answer == TrackingAuthorization.Denied) listener.GameAnalyticsATTListenerDenied();
        else if (Answer == TrackingAuthorization.Authorized) listener.GameAnalyticsATTListenerAuthorized();
    }
}

/// <summary>One variable for each answer.</summary>
public class TrackingFlags
{
    [Authored] DSVarGetter<bool> _notDeterminedCVK = DSVarGetter<bool>.SingleGlobal();
    [Authored] DSVarGetter<bool> _restrictedCVK = DSVarGetter<bool>.SingleGlobal();
    [Authored] DSVarGetter<bool> _deniedCVK = DSVarGetter<bool>.SingleGlobal();
    [Authored] DSVarGetter<bool> _authorizedCVK = DSVarGetter<bool>.SingleGlobal();

    /// <summary>Sets the variable for the answer; returns false if there is none.</summary>
    public bool Set(TrackingAuthorization answer, IDataSetContext? context)
    {
        DSVarGetter<bool>[] flags = [_notDeterminedCVK, _restrictedCVK, _deniedCVK, _authorizedCVK];
        if (!Enum.IsDefined(answer)) return false;
        flags[(int)answer].Get(context)!.Value = true;
        return true;
    }
}

/// <summary>Opens the event journal when the player has answered, whatever the answer.</summary>
[Toolkit]
public class GameAnalyticsATTListener : Component, IGameAnalyticsATTListener
{
    public void GameAnalyticsATTListenerNotDetermined() => Begin("Not determined");
    public void GameAnalyticsATTListenerRestricted() => Begin("Restricted");
    public void GameAnalyticsATTListenerDenied() => Begin("Denied");
    public void GameAnalyticsATTListenerAuthorized() => Begin("Authorized");

    static void Begin(string answer)
    {
        Log.Info(answer);
        InitializeGameAnalytics.Begin();
    }
}

/// <summary>For a start-up that waits for the answer and stores it.</summary>
public class GameAnalyticsSOATTListener : DataAsset, IGameAnalyticsATTListener
{
    [Authored, Inlined] TrackingFlags _flags = new();

    public InitializeProcess? Process { get; set; }
    public IDataSetContext? Context { get; set; }

    public void GameAnalyticsATTListenerNotDetermined() => Begin(TrackingAuthorization.NotDetermined, "Not determined");
    public void GameAnalyticsATTListenerRestricted() => Begin(TrackingAuthorization.Restricted, "Restricted");
    public void GameAnalyticsATTListenerDenied() => Begin(TrackingAuthorization.Denied, "Denied");
    public void GameAnalyticsATTListenerAuthorized() => Begin(TrackingAuthorization.Authorized, "Authorized");

    void Begin(TrackingAuthorization answer, string name)
    {
        Log.Info("Game Analytics ATT: " + name);
        Log.Info("Game Analytics IOS Initialization");
        _flags.Set(answer, Context);
        InitializeGameAnalytics.Begin();
        Process?.TryNotifyFinished();
    }
}

/// <summary>Requests the answer and stores it.</summary>
[Toolkit]
public class AdjustSOATTHandler : DataAsset
{
    [Authored, Inlined] TrackingFlags _flags = new();

    public IDataSetContext? Context { get; set; }

    public void HandleATT(Action? handleEnd, IDataSetContext? context)
    {
        if (_flags.Set(TrackingPrompt.Answer, Context)) handleEnd?.Invoke();
    }
}
