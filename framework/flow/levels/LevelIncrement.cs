namespace Norvane;

/// <summary>The step from one level to the next.</summary>
public static class LevelIncrement
{
    /// <param name="sceneOf">Which place of the level list is loaded for the new level.</param>
    public static void Advance(IProgressionDataSet progression, ICoreGameSessionDataSet session, Func<int, int> sceneOf)
    {
        var old = progression.CurrentLevelIndex;
        var next = old + 1;
        progression.LoadedLevelIndex = sceneOf(next);
        progression.CurrentLevelIndex = next;
        progression.CurrentLevelCount = next + 1;
        progression.LatestCompletedLevelIndex = old;
        session.SessionLatestCompletedLevelAttempt = session.SessionLevelAttemptCount;
        session.SessionLevelAttemptCount = 0;
    }

    /// <summary>After its last scene the list begins anew.</summary>
    public static int Wrap(int level, LevelListConfig? levels) => levels is { TotalLevelCount: > 0 } ? level % levels.TotalLevelCount : level;
}

/// <summary>Counts the player's levels: after a level that was won the next one comes, unless he wants the same once more.</summary>
public class Main_DefaultLevelIncrementState : MonoStateComponent
{
    [Authored] EventField _notifyCompleteLevelDecision = new();
    /// <summary>Asks for the next level whatever the player wants.</summary>
    [Authored] EventField _levelIncrementRequest = new();
    [Authored] EventField _levelIncrementCompletedEvent = new();
    /// <summary>With a key, somebody else counts.</summary>
    [Authored] EventField _levelChangeDelegate = new();
    [Authored] bool _onlyOnWins = true;
    [Authored] GenericKey? _winKey;
    [Authored, Resolved] DSGetter<ICoreGameSessionDataSet> _sessionData = DSGetter<ICoreGameSessionDataSet>.SingleGlobal();
    [Authored, Resolved] DSGetter<IProgressionDataSet> _progressionData = DSGetter<IProgressionDataSet>.SingleGlobal();
    [Authored, Resolved] DSGetter<MainLoadDataSet> _loadData = DSGetter<MainLoadDataSet>.SingleGlobal();
    [Authored, Resolved] DSGetter<GameModeDataSet> _gameModeData = DSGetter<GameModeDataSet>.SingleGlobal();

    public bool HasLevelChangeDelegate => _levelChangeDelegate.HasEventKey;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_notifyCompleteLevelDecision, OnDecision);
        if (_levelIncrementRequest.HasEventKey) _levelIncrementRequest.Register(Actor, OnRequest);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_levelIncrementRequest.HasEventKey) _levelIncrementRequest.Unregister(Actor, OnRequest);
    }

    void OnDecision(EventArgs args)
    {
        if (_gameModeData.Required.IsDesireRestart) _gameModeData.Required.IsDesireRestart = false;
        else OnRequest(args);
    }

    void OnRequest(EventArgs args)
    {
        if (HasLevelChangeDelegate) _levelChangeDelegate.Raise(Actor);
        else HandleIncrement();
        _levelIncrementCompletedEvent.Raise(Actor);
    }

    void HandleIncrement()
    {
        if (_onlyOnWins && _gameModeData.Required.OutcomeKey != _winKey) return;
        LevelIncrement.Advance(_progressionData.Required, _sessionData.Required, next => LevelIncrement.Wrap(next, _loadData.Required.LevelListConfig));
    }
}

/// <summary>Counts the levels in place of the state above, for as long as the application runs.</summary>
public abstract class LevelIncrementSAB : AmbrelApplicationBehaviour
{
    [Authored] DSGetter<ICoreGameSessionDataSet> _sessionData = DSGetter<ICoreGameSessionDataSet>.SingleGlobal();
    [Authored] DSGetter<IProgressionDataSet> _progressionData = DSGetter<IProgressionDataSet>.SingleGlobal();
    [Authored] protected LevelListConfig _levelListConfig;
    [Authored] EventField _overrideLevelIncrementEvent = new();

    protected abstract void OnLevelIncrement();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _overrideLevelIncrementEvent.Register(null, OnOverride);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _overrideLevelIncrementEvent.Unregister(null, OnOverride);
    }

    protected void Advance(Func<int, int> sceneOf) => LevelIncrement.Advance(_progressionData.GetDataSet(null)!, _sessionData.GetDataSet(null)!, sceneOf);

    void OnOverride(EventArgs args) => OnLevelIncrement();
}

/// <summary>Goes on in any case.</summary>
public class DefaultLevelIncrementSAB : LevelIncrementSAB
{
    protected override void OnLevelIncrement()
    {
        Log.Info("Override Level Increment is Being Used...");
        Advance(next => LevelIncrement.Wrap(next, _levelListConfig));
    }
}

/// <summary>Goes on after a win; once the list is through, by chance.</summary>
public class RandomIfOutOfLevelsLevelIncrementSAB : LevelIncrementSAB
{
    [Authored] GenericKey? _winKey;
    [Authored] DSGetter<GameModeDataSet> _gameModeData = DSGetter<GameModeDataSet>.SingleGlobal();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        Log.Info("Random Level Increment Initialized");
    }

    protected override void OnLevelIncrement()
    {
        if (_gameModeData.GetDataSet(null)!.OutcomeKey != _winKey) return;
        var count = _levelListConfig.TotalLevelCount;
        Advance(next => next < count ? next : Chance.Range(0, count));
    }
}
