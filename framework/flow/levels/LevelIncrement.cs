namespace Norvane;

/// <summary>Advances the player from one level to the next.</summary>
public static class LevelIncrement
{
    /// <param name="sceneOf">Maps a level to the index of its scene in the level list.</param>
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

    /// <summary>After its last scene, the list starts again.</summary>
    public static int Wrap(int level, LevelListConfig? levels) =>
        levels is { TotalLevelCount: > 0 } ? level % levels.TotalLevelCount : level;
}

/// <summary>Advances the level after a win, unless the player wants to repeat it.</summary>
[Toolkit]
public class Main_DefaultLevelIncrementState : MonoStateComponent
{
    [Authored] EventField _notifyCompleteLevelDecision = new();
    /// <summary>Requests the next level in any case.</summary>
    [Authored] EventField _levelIncrementRequest = new();
    [Authored] EventField _levelIncrementCompletedEvent = new();
    /// <summary>If it has a key, another feature advances the level.</summary>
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
        LevelIncrement.Advance(_progressionData.Required, _sessionData.Required,
            next => LevelIncrement.Wrap(next, _loadData.Required.LevelListConfig));
    }
}

/// <summary>Base class for behaviours that advance the level instead of the state above, as long as the application runs.</summary>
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

    protected void Advance(Func<int, int> sceneOf) =>
        LevelIncrement.Advance(_progressionData.GetDataSet(null)!, _sessionData.GetDataSet(null)!, sceneOf);

    void OnOverride(EventArgs args) => OnLevelIncrement();
}

/// <summary>Always advances to the next level.</summary>
[Toolkit]
public class DefaultLevelIncrementSAB : LevelIncrementSAB
{
    protected override void OnLevelIncrement()
    {
        Log.Info("Override Level Increment is Being Used...");
        Advance(next => LevelIncrement.Wrap(next, _levelListConfig));
    }
}

/// <summary>Advances after a win. After the end of the list, picks levels at random.</summary>
[Toolkit]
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
