/*
 * Keeps two kinds of runtime status: how far the application's start has come, and the attempt
 * counters of the session. MainFlowDataSet sends its two start flags through Reach, which runs a
 * callback when a flag turns true; GameSessionDataSet sends its counters through Change with their
 * events. Each class also binds itself under its interface.
 */
namespace Norvane;

/// <summary>The status of the application's start.</summary>
public class MainFlowDataSet : DataSet<MainFlowDataSet>, IApplicationFlowDataSet
{
    bool _isApplicationInjected, _isApplicationPrepared;
    /// <summary>Not set by the flow itself.</summary>
    protected bool _isLoadingGameMode;

    public event Action<IDataSetContext?, bool, bool>? onIsLoadingGameModeChanged { add { } remove { } }

    /// <summary>
    /// A settable delegate, not an event: add handlers with +=, since = replaces the existing ones.
    /// A late subscriber must check IsApplicationInjected itself.
    /// </summary>
    public Action? OnApplicationInjected { get; set; }
    public Action? OnApplicationPrepared { get; set; }

    public bool IsApplicationInjected
    {
        get => _isApplicationInjected;
        set => Reach(ref _isApplicationInjected, value, OnApplicationInjected);
    }

    public bool IsApplicationPrepared
    {
        get => _isApplicationPrepared;
        set => Reach(ref _isApplicationPrepared, value, OnApplicationPrepared);
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IApplicationFlowDataSet>(context);
    }

    static void Reach(ref bool flag, bool value, Action? reached)
    {
        // Compare before the next line overwrites the flag. False to true runs the callback, true
        // to true does not, and true to false only resets the flag, so that the next true runs it
        // again.
        var isNew = value && !flag;
        flag = value;
        // The flag is already stored here, so a callback that reads the property gets true.
        if (isNew) reached?.Invoke();
    }
}

/// <summary>Counts the player's attempts in this session.</summary>
public interface ICoreGameSessionDataSet : IBindableData
{
    event Action<IDataSetContext?, int, int> onSessionLevelAttemptCountChanged;
    int SessionLevelAttemptCount { get; set; }
    event Action<IDataSetContext?, int, int> onSessionLatestCompletedLevelAttemptChanged;
    int SessionLatestCompletedLevelAttempt { get; set; }
}

public class GameSessionDataSet : DataSet<GameSessionDataSet>, ICoreGameSessionDataSet
{
    int _sessionLevelAttemptCount, _sessionLatestCompletedLevelAttempt;

    public event Action<IDataSetContext?, int, int>? onSessionLevelAttemptCountChanged;
    public event Action<IDataSetContext?, int, int>? onSessionLatestCompletedLevelAttemptChanged;

    public int SessionLevelAttemptCount
    {
        get => _sessionLevelAttemptCount;
        set => Change(ref _sessionLevelAttemptCount, value, onSessionLevelAttemptCountChanged);
    }

    public int SessionLatestCompletedLevelAttempt
    {
        get => _sessionLatestCompletedLevelAttempt;
        set => Change(ref _sessionLatestCompletedLevelAttempt, value, onSessionLatestCompletedLevelAttemptChanged);
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<ICoreGameSessionDataSet>(context);
    }
}
