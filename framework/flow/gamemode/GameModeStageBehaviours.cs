namespace Norvane;

/// <summary>
/// Base class for behaviours that start something at one stage of the level and end it at another, or when they are destroyed.
/// </summary>
public abstract class GameModeStageBehaviour : AmbrelGameModeBehaviour
{
    [Authored] GameModeEventType _enterMode = GameModeEventType.GameModeStart;
    [Authored] GameModeEventType _exitMode = GameModeEventType.GameModeEnded;

    protected abstract void Prepare();
    protected abstract void Enter();
    protected abstract void Exit();
    protected virtual bool IsPaused => IsInPool;

    public override void OnGameModeInitialize(bool wasInitialized) => Reach(GameModeEventType.GameModePrepare);
    public override void OnGameModeGreet(bool wasGreet) => Reach(GameModeEventType.GameModeGreet);

    public override void OnGameModeStart(bool wasRunning)
    {
        base.OnGameModeStart(wasRunning);
        Reach(GameModeEventType.GameModeStart);
    }

    public override void OnGameModeEnding(bool wasEnding) => Reach(GameModeEventType.GameModeEnding);

    public override void OnGameModeEnd(bool wasEnded)
    {
        base.OnGameModeEnd(wasEnded);
        Reach(GameModeEventType.GameModeEnded);
    }

    public override void OnGameModeFinalize(bool wasFinalized) => Reach(GameModeEventType.GameModeFinalize);

    protected override void OnValidDestroy() => Exit();

    void Reach(GameModeEventType stage)
    {
        if (IsPaused) return;
        Prepare();
        if (_enterMode == stage) Enter();
        if (_exitMode == stage) Exit();
    }
}

/// <summary>Runs an actor from one stage of the level to another.</summary>
[Toolkit]
public class GameModeActorBeginner : GameModeStageBehaviour
{
    [Authored] Actor _actor;

    protected override void Prepare() => _actor.InitializeIfNot();
    protected override void Enter() => _actor.BeginIfNot();
    protected override void Exit() => _actor.StopIfNot();
}

/// <summary>Runs a state from one stage of the level to another.</summary>
[Toolkit]
public class RunningGameModeStateSGMB : GameModeStageBehaviour
{
    [Authored] MonoStateComponent _monoState;

    protected override bool IsPaused => false;

    protected override void Prepare() => _monoState.TryInitializeIfInitializedSubState(SOPool);
    protected override void Enter() => _monoState.CheckoutEnter(null!);

    protected override void Exit()
    {
        if (_monoState.IsRunning) _monoState.CheckoutExit();
    }
}

/// <summary>Gives a level its own set of pools, which replaces that of the previous level.</summary>
[Toolkit]
public class SceneObjectPoolOverrider : AmbrelGameModeBehaviour
{
    [Authored] List<PoolInfo> _poolSetupList = [];

    public override void OnGameModeGreet(bool wasGreet)
    {
        GOPool!.OverridePools(_poolSetupList);
        Log.Info("Initialize Pool Overrider");
    }
}
