/*
 * Keeps a service registered between two stages of a level. WhenCreated finds the level's data, or
 * waits until some appears, and Follow subscribes to the level's flags. Each change can lead to
 * Evaluate, which reduces the flags to one stage and calls RegisterService or RemoveService.
 * Subclasses supply the service and can move both stages.
 */
namespace Norvane;

/// <summary>Base class for services that are only available from one stage of a level to another.</summary>
public abstract class GameModeMonoService<T> : TickingService, INorvaneService where T : class
{
    [Authored] ServiceInstallType<T> _installType;
    GameModeDataSet? _gameModeDataSet;
    /// <summary>Prevents a service from starting twice in the same level.</summary>
    bool _doNotInitializeUntilFinalize;

    public bool IsRegistered { get; set; }

    protected virtual GameModeEventType ServiceStart => GameModeEventType.GameModeGreet;
    protected virtual GameModeEventType ServiceEnd => GameModeEventType.GameModeFinalize;
    protected abstract T Service { get; }

    public abstract void OnServiceBegin();
    public abstract void OnServiceStop();

    public virtual void RegisterService()
    {
        if (IsRegistered) return;
        _installType.Register(null, Service);
        // Set before OnServiceBegin, so a nested call returns at the guard instead of registering
        // twice.
        IsRegistered = true;
        OnServiceBegin();
    }

    public virtual void RemoveService()
    {
        if (!IsRegistered) return;
        _installType.Unregister(null, Service);
        _doNotInitializeUntilFinalize = true;
        IsRegistered = false;
        OnServiceStop();
    }

    protected override void WhenCreated()
    {
        if (DataSetRegistry<GameModeDataSet>.TryGetGlobalData(out var level)) Follow(level);
        else DataSetRegistry<GameModeDataSet>.RegisterDataChanged(OnGlobalDataChanged);
    }

    protected override void WhenDestroyed()
    {
        DataSetRegistry<GameModeDataSet>.UnRegisterDataChanged(OnGlobalDataChanged);
        if (_gameModeDataSet is { } level)
        {
            level.onIsPreparedChanged -= GameModeStatusChanged;
            level.onIsGreetChanged -= GameModeStatusChanged;
            level.onIsRunningChanged -= GameModeStatusChanged;
            level.onIsEndingChanged -= GameModeStatusChanged;
            level.onIsEndedChanged -= GameModeStatusChanged;
            level.onIsFinalizedChanged -= GameModeFinalized;
        }
        RemoveService();
    }

    void OnGlobalDataChanged(DataChangeArgs<GameModeDataSet> args)
    {
        // Null data keeps the service waiting. The first real data set ends the wait.
        if (args.NewData is not { } level) return;
        DataSetRegistry<GameModeDataSet>.UnRegisterDataChanged(OnGlobalDataChanged);
        Follow(level);
    }

    void Follow(GameModeDataSet level)
    {
        _gameModeDataSet = level;
        // A service created in the middle of a level catches up here, without waiting for the next
        // flag to change.
        Evaluate();
        level.onIsPreparedChanged += GameModeStatusChanged;
        level.onIsGreetChanged += GameModeStatusChanged;
        level.onIsRunningChanged += GameModeStatusChanged;
        level.onIsEndingChanged += GameModeStatusChanged;
        level.onIsEndedChanged += GameModeStatusChanged;
        level.onIsFinalizedChanged += GameModeFinalized;
    }

    void GameModeStatusChanged(IDataSetContext? context, bool old, bool value)
    {
        if (IsRegistered || !_doNotInitializeUntilFinalize) Evaluate();
    }

    void GameModeFinalized(IDataSetContext? context, bool old, bool value)
    {
        // Must run before the flag is cleared, because RemoveService sets it. In the reverse order
        // it would still be set afterwards.
        GameModeStatusChanged(context, old, value);
        _doNotInitializeUntilFinalize = false;
    }

    void Evaluate()
    {
        var stage = StageOf(_gameModeDataSet!);
        if (stage == GameModeEventType.None) return;
        // Both comparisons need the enum's values to rise in the order of the stages.
        if (stage >= ServiceStart) RegisterService();
        if (stage >= ServiceEnd) RemoveService();
    }

    /// <summary>
    /// Flags add up, so the latest stage is tested first: with IsPrepared, IsGreet and IsRunning
    /// set, the result is GameModeStart. Stopping the level clears IsRunning and the result falls
    /// back to GameModeGreet, but a registered service stays, as Evaluate only removes it from
    /// ServiceEnd on.
    /// </summary>
    static GameModeEventType StageOf(GameModeDataSet level) =>
        level.IsFinalized ? GameModeEventType.GameModeFinalize
        : level.IsEnded ? GameModeEventType.GameModeEnded
        : level.IsEnding ? GameModeEventType.GameModeEnding
        : level.IsRunning ? GameModeEventType.GameModeStart
        : level.IsGreet ? GameModeEventType.GameModeGreet
        : level.IsPrepared ? GameModeEventType.GameModePrepare
        : GameModeEventType.None;
}
