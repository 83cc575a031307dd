namespace Norvane;

/// <summary>Base class for the stages of a level. Only these states set the flags in the level's data.</summary>
public abstract class GameModeState : MonoStateComponent
{
    [Authored] DSGetter<GameModeDataSet> _gameModeData = DSGetter<GameModeDataSet>.SingleGlobal();

    protected GameModeDataSet Level => _gameModeData.GetDataSet(Actor)!;
}

/// <summary>Waits until the new scene is set up, then resets the data of the last level.</summary>
public class GameMode_InitializeState : GameModeState
{
    [Authored] EventField _gameModeInjectedEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Inject());
    }

    IEnumerator Inject()
    {
        yield return null;
        yield return null;
        _gameModeInjectedEvent.Raise(Actor);
        var level = Level;
        level.OutcomeKey = null;
        level.IsFinalized = false;
        level.IsPrepared = false;
        level.IsGreet = false;
        level.IsInjected = true;
        yield return null;
        FinishIfNot();
    }
}

/// <summary>The level is loaded, and waits for the request to prepare it.</summary>
public class GameMode_ClearState : GameModeState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        Level.IsClear = true;
        FinishIfNot();
    }
}

/// <summary>Runs the preparation steps of all features and waits for them.</summary>
public class GameMode_PrepareState : GameModeState
{
    [Authored] EventField _gameModePrepared = new();
    [Authored] AsyncEventField _delegation = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        Level.IsPreparing = true;
        StartRoutine(Prepare());
    }

    IEnumerator Prepare()
    {
        _delegation.TryStartParallelEvent(Actor);
        while (_delegation.IsOperating(Actor)) yield return null;
        Log.Info("Game Mode Prepared!");
        Level.IsPreparing = false;
        Level.IsPrepared = true;
        _gameModePrepared.Raise(Actor);
        FinishIfNot();
    }
}

/// <summary>Greets the player and waits for the start, which can be automatic.</summary>
public class GameMode_GreetState : GameModeState
{
    [Authored] EventField _gameModeGreet = new();
    [Authored] EventField _requestStartGameMode = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        Level.IsGreet = true;
        _gameModeGreet.Raise(Actor);
        if (Level.AutoStartNextTrigger) StartRoutine(RequestStart());
    }

    IEnumerator RequestStart()
    {
        yield return null;
        _requestStartGameMode.Raise(Actor);
    }
}

/// <summary>Continues with the running stage at once. The level counts as started when all start steps of the features are done.</summary>
public class GameMode_StartState : GameModeState
{
    [Authored] DSGetter<ICoreGameSessionDataSet> _sessionData = DSGetter<ICoreGameSessionDataSet>.SingleGlobal();
    [Authored] EventField _gameModeStarted = new();
    [Authored] AsyncEventField _startModeDelegation = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Begin());
        FinishIfNot();
    }

    IEnumerator Begin()
    {
        _startModeDelegation.TryStartParallelEvent(Actor);
        // If a level is stopped before it has started, it starts when it is continued, or never.
        do yield return null;
        while (_startModeDelegation.IsOperating(Actor) || Level.IsStopped);
        if (Level.IsFinalizing || !Level.IsGreet) yield break;

        _sessionData.GetDataSet(Actor)!.SessionLevelAttemptCount++;
        Level.IsRunning = true;
        _gameModeStarted.Raise(Actor);
    }
}

public class GameMode_RunningState : MonoStateComponent
{
    [Authored] EventField _gameModeEnteredRunning = new();
    [Authored] EventField _gameModeExitedRunning = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _gameModeEnteredRunning.Raise(Actor);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _gameModeExitedRunning.Raise(Actor);
    }
}

public class GameMode_PausedState : GameModeState
{
    [Authored] EventField _pausedEvent = new();
    [Authored] EventField _unpausedEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        Level.IsPaused = true;
        _pausedEvent.Raise(Actor);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Level.IsPaused = false;
        _unpausedEvent.Raise(Actor);
    }
}

/// <summary>The run is over or interrupted. From here the level continues or ends.</summary>
public class GameMode_StoppedState : GameModeState
{
    [Authored] EventField _stoppedEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        Level.IsRunning = false;
        Level.IsStopped = true;
        _stoppedEvent.Raise(Actor);
    }
}

public class GameMode_ContinueState : GameModeState
{
    [Authored] EventField _continueEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        Level.IsRunning = true;
        Level.IsStopped = false;
        _continueEvent.Raise(Actor);
        FinishIfNot();
    }
}

/// <summary>Waits for all features that have something to do at the end of a run.</summary>
public class GameMode_EndingState : GameModeState
{
    [Authored] EventField _gameModeEnding = new();
    [Authored] AsyncEventField _delegation = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        Level.IsEnding = true;
        StartRoutine(End());
    }

    IEnumerator End()
    {
        _delegation.TryStartParallelEvent(Actor);
        _gameModeEnding.Raise(Actor);
        while (_delegation.IsOperating(Actor)) yield return null;
        FinishIfNot();
    }
}

public class GameMode_EndedState : GameModeState
{
    [Authored] EventField _gameModeEnded = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        Level.IsEnded = true;
        Level.IsEnding = false;
        _gameModeEnded.Raise(Actor);
    }
}

/// <summary>Waits for all features that have to clean up before the scene is unloaded.</summary>
public class GameMode_FinalizingState : GameModeState
{
    [Authored] AsyncEventField _delegation = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        Level.IsFinalizing = true;
        StartRoutine(TidyUp());
    }

    IEnumerator TidyUp()
    {
        _delegation.TryStartParallelEvent(Actor);
        bool isOperating;
        do
        {
            isOperating = _delegation.IsOperating(Actor);
            yield return null;
        }
        while (isOperating);
        FinishIfNot();
    }
}

/// <summary>Resets the level's data. The application then loads the next level.</summary>
public class GameMode_FinalizedState : GameModeState
{
    [Authored] EventField _gameModeFinalized = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var level = Level;
        // Set it first, because listeners to the other flags check whether the level is over.
        level.IsFinalized = true;
        level.IsFinalizing = false;
        level.IsEnded = false;
        level.IsPreparing = false;
        level.IsClear = false;
        level.IsPaused = false;
        level.IsStopped = false;
        level.IsRunning = false;
        level.IsInjected = false;
        level.IsPrepared = false;
        level.IsGreet = false;
        _gameModeFinalized.Raise(Actor);
    }
}
