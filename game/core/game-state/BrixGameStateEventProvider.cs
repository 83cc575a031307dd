namespace Blastrix;

/// <summary>Republishes the events of the game cycle as plain C# events, for code that has no event fields.</summary>
public class BrixGameStateEventProvider : PersistentSingleton<BrixGameStateEventProvider>
{
    const string DebugName = "GameStateEventProvider";

    [Authored] AsyncEventField _prebase = new();
    /// <summary>Runs while the screen is dark on the way home.</summary>
    [Authored] AsyncEventField _prebaseBlackScreen = new();
    [Authored] EventField _rebased = new();
    [Authored] AsyncEventField _preRelease = new();
    [Authored] EventField _released = new();

    static BrixGameStateEventProvider() =>
        Statics.OnReset(() => OnPreBase = OnPreBaseBlackScreen = OnRebased = OnPreRelease = OnReleased = null);

    public static event Action? OnPreBase;
    public static event Action? OnPreBaseBlackScreen;
    public static event Action? OnRebased;
    public static event Action? OnPreRelease;
    public static event Action? OnReleased;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _prebase.TryRegisterEvent(null, _ => Pass(_prebase, OnPreBase), PreBaseDelegationPriorities.ClearGameMode, DebugName);
        _prebaseBlackScreen.TryRegisterEvent(null, _ => Pass(_prebaseBlackScreen, OnPreBaseBlackScreen), 0, DebugName);
        _preRelease.TryRegisterEvent(null, _ => Pass(_preRelease, OnPreRelease), 0, DebugName);
        _rebased.Register(null, Rebased);
        _released.Register(null, Released);
    }

    protected override void OnInstanceDestroyed()
    {
        base.OnInstanceDestroyed();
        _prebase.TryUnregisterEvent(null);
        _prebaseBlackScreen.TryUnregisterEvent(null);
        _preRelease.TryUnregisterEvent(null);
        _rebased.Unregister(null, Rebased);
        _released.Unregister(null, Released);
    }

    static void Rebased(EventArgs args) => OnRebased.InvokeSafe();
    static void Released(EventArgs args) => OnReleased.InvokeSafe();

    static void Pass(AsyncEventField operation, Action? listeners)
    {
        listeners.InvokeSafe();
        operation.FinishOperation();
    }
}

/// <summary>The order of listeners when a run starts. Higher values run earlier, here and below.</summary>
public static class PreReleasePriorities
{
    public const int LoadInGamePanels = 3;
    public const int ReleaseTutorial = 2;
    public const int HideMenuPanelBottom = 1;
    public const int HideMenuPanel = 0;
}

/// <summary>The order of listeners on the way home.</summary>
public static class PreBaseDelegationPriorities
{
    public const int ClearGameMode = 12;
    public const int Stats = 11;
    public const int RateUS = 10;
    public const int BeforeFirstInterstitialPanel = 9;
    public const int BlastrixTeleport = 8;
    public const int TeleportPanel = 7;
    public const int CollectedPanel = 6;
    public const int Analytics = 2;
    public const int SyncLevelCount = 1;
    public const int SaveData = 0;
}

/// <summary>The order of listeners while the screen is dark on the way home.</summary>
public static class PreBaseBlackScreenPriorities
{
    public const int LoadMenuPanels = 3;
    public const int Interstitial = 2;
    public const int SaveData = 1;
    public const int ClearGarbage = 0;
}

/// <summary>The order of listeners when the base's menu appears.</summary>
public static class MenuFlowPriorities
{
    public const int SubscriptionsDailyBonusPanel = 7;
    public const int CollectedPanel = 6;
    public const int ShowLevelUpPanel = 5;
    public const int DiscardItemBox = 4;
    public const int Analytics = 3;
    public const int UpComingMarsPanel = 2;
    public const int OpenMenuPanel = 1;
}

/// <summary>The order of listeners when the HUD of a run appears.</summary>
public static class InGameFlowPriorities
{
    public const int ShowMapEntrancePanel = 1;
    public const int OpenInGamePanel = 0;
}
