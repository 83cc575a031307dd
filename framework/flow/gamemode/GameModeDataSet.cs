namespace Norvane;

/// <summary>The stages of a level, in order. Some services and actors exist from one stage to another.</summary>
public enum GameModeEventType
{
    GameModePrepare = 0,
    GameModeGreet = 1,
    GameModeStart = 2,
    GameModeEnding = 3,
    GameModeEnded = 4,
    GameModeFinalize = 5,
    /// <summary>Only when the owner is destroyed.</summary>
    OnDestroy = 990,
    None = 999,
}

/// <summary>A scene's status while it is being prepared.</summary>
public interface ISceneDataSet : IBindableData
{
    event Action<IDataSetContext?, bool, bool> onIsPreparedChanged;
    bool IsPrepared { get; set; }
}

/// <summary>
/// The status of the current level. The same data set is used for all levels. Only the states of the level's state machine set the flags.
/// </summary>
public class GameModeDataSet : DataSet, ISceneDataSet
{
    bool _isClear, _isInjected, _isPreparing, _isPrepared, _isGreet, _isRunning, _isStopped, _isPaused, _isEnded, _isEnding, _isFinalized,
        _isFinalizing;
    bool _autoStartNextTrigger, _isDesireRestart;
    GenericKey? _outcomeKey;

    public event Action<IDataSetContext?, bool, bool>? onIsClearChanged;
    public event Action<IDataSetContext?, bool, bool>? onIsInjectedChanged;
    public event Action<IDataSetContext?, bool, bool>? onIsPreparingChanged;
    public event Action<IDataSetContext?, bool, bool>? onIsPreparedChanged;
    public event Action<IDataSetContext?, bool, bool>? onIsGreetChanged;
    public event Action<IDataSetContext?, bool, bool>? onIsRunningChanged;
    public event Action<IDataSetContext?, bool, bool>? onIsStoppedChanged;
    public event Action<IDataSetContext?, bool, bool>? onIsPausedChanged;
    public event Action<IDataSetContext?, bool, bool>? onIsEndedChanged;
    public event Action<IDataSetContext?, bool, bool>? onIsEndingChanged;
    public event Action<IDataSetContext?, bool, bool>? onIsFinalizedChanged;
    public event Action<IDataSetContext?, bool, bool>? onIsFinalizingChanged;
    public event Action<IDataSetContext?, GenericKey?, GenericKey?>? onOutcomeKeyChanged;
    public event Action<IDataSetContext?, bool, bool>? onAutoStartNextTriggerChanged;
    public event Action<IDataSetContext?, bool, bool>? onIsDesireRestartChanged;

    public bool IsClear { get => _isClear; set => Change(ref _isClear, value, onIsClearChanged); }
    public bool IsInjected { get => _isInjected; set => Change(ref _isInjected, value, onIsInjectedChanged); }
    public bool IsPreparing { get => _isPreparing; set => Change(ref _isPreparing, value, onIsPreparingChanged); }
    public bool IsPrepared { get => _isPrepared; set => Change(ref _isPrepared, value, onIsPreparedChanged); }
    public bool IsGreet { get => _isGreet; set => Change(ref _isGreet, value, onIsGreetChanged); }
    public bool IsRunning { get => _isRunning; set => Change(ref _isRunning, value, onIsRunningChanged); }
    public bool IsStopped { get => _isStopped; set => Change(ref _isStopped, value, onIsStoppedChanged); }
    public bool IsPaused { get => _isPaused; set => Change(ref _isPaused, value, onIsPausedChanged); }
    public bool IsEnded { get => _isEnded; set => Change(ref _isEnded, value, onIsEndedChanged); }
    public bool IsEnding { get => _isEnding; set => Change(ref _isEnding, value, onIsEndingChanged); }
    public bool IsFinalized { get => _isFinalized; set => Change(ref _isFinalized, value, onIsFinalizedChanged); }
    public bool IsFinalizing { get => _isFinalizing; set => Change(ref _isFinalizing, value, onIsFinalizingChanged); }

    /// <summary>The result of the level. Set by the code that ends it.</summary>
    public GenericKey? OutcomeKey { get => _outcomeKey.OrNull(); set => Change(ref _outcomeKey, value, onOutcomeKeyChanged); }
    /// <summary>If true, the next level starts automatically after its greeting.</summary>
    public bool AutoStartNextTrigger
    {
        get => _autoStartNextTrigger;
        set => Change(ref _autoStartNextTrigger, value, onAutoStartNextTriggerChanged);
    }
    /// <summary>True if the player wants to restart the level.</summary>
    public bool IsDesireRestart { get => _isDesireRestart; set => Change(ref _isDesireRestart, value, onIsDesireRestartChanged); }

    /// <summary>The level is paused while this list has entries.</summary>
    public SignalingList<INorvaneObject, INorvaneObject> GameModePauseRequesters { get; } = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        GameModePauseRequesters.IsUnique = true;
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<ISceneDataSet>(context);
    }
}
