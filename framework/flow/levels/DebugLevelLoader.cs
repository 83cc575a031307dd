/*
 * Moves the progression to a chosen level and restarts the flow from there. The options on the
 * debug page hold a delegate to SetLevel, which is set at start. Once the prepared event has come,
 * OnPrepared fetches the data sets, and SetLevel can then end a running level, write the indexes
 * and ask for finalization.
 */
namespace Norvane;

/// <summary>Lets developers jump to any level from the debug page.</summary>
[Toolkit]
public class DebugLevelLoader : Component
{
    /// <summary>The options on the debug page.</summary>
    public class Options
    {
        internal Action<int>? onOptionSetLevel;

        public int Level { get; set; }

        public void SetLevel() => onOptionSetLevel?.Invoke(Level);
    }

    [Authored] LevelListConfig _levelListConfig;
    [Authored] EventField _finalizeGameMode = new();
    [Authored] EventField _stopGameMode = new();
    [Authored] EventField _endGameMode = new();
    [Authored] EventField _preparedMain = new();
    [Authored] DSGetter<IProgressionDataSet> _progressionData = DSGetter<IProgressionDataSet>.SingleGlobal();
    [Authored] DSGetter<GameModeDataSet> _gameModeData = DSGetter<GameModeDataSet>.SingleGlobal();
    readonly Options _options = new();

    protected override void WhenStarted()
    {
        _preparedMain.Register(null, OnPrepared);
        _options.onOptionSetLevel = SetLevel;
        DebugPage.Add(_options);
    }

    protected override void WhenDestroyed()
    {
        _preparedMain.Unregister(null, OnPrepared);
        DebugPage.Remove(_options);
    }

    public void SetLevel(int index)
    {
        // A missing data set is refused like an unprepared one.
        if (_gameModeData.Data is not { IsPrepared: true } level)
        {
            Log.Info("You cannot debug load level, if game mode wasn't prepared!");
            return;
        }
        if (level.IsRunning)
        {
            _stopGameMode.Raise(null);
            _endGameMode.Raise(null);
        }
        var progression = _progressionData.Required;
        // With 10 levels in the list, index 12 loads scene 2, while the player's level index
        // becomes 12 and the count 13. All three are written before finalization is raised, so its
        // listeners find the new level.
        progression.LoadedLevelIndex = LevelIncrement.Wrap(index, _levelListConfig);
        progression.CurrentLevelIndex = index;
        progression.CurrentLevelCount = index + 1;
        _finalizeGameMode.Raise(null);
    }

    void OnPrepared(EventArgs args)
    {
        _gameModeData.GetDataSet(null);
        _progressionData.GetDataSet(null);
    }
}
