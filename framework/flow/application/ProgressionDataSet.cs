/*
 * Stores which level the player is at, which one is loaded, which one was completed latest, and
 * the total play time. The level values go through Change with their events, while the play time
 * is a plain value. OnInitializeData gives new progress its first level number, and
 * OnBindAdditional makes the object available by its interface.
 */
namespace Norvane;

/// <summary>The player's progress through the levels.</summary>
public interface IProgressionDataSet : IBindableData
{
    event Action<IDataSetContext?, int, int> onCurrentLevelIndexChanged;
    /// <summary>Starts at 0.</summary>
    int CurrentLevelIndex { get; set; }
    event Action<IDataSetContext?, int, int> onCurrentLevelCountChanged;
    /// <summary>The displayed number of the level, which starts at 1.</summary>
    int CurrentLevelCount { get; set; }
    event Action<IDataSetContext?, int, int> onLoadedLevelIndexChanged;
    int LoadedLevelIndex { get; set; }
    event Action<IDataSetContext?, int, int> onLatestCompletedLevelIndexChanged;
    int LatestCompletedLevelIndex { get; set; }
    /// <summary>In seconds, for all levels together.</summary>
    float TotalGameplayRunDuration { get; set; }
}

/// <summary>
/// The index and the count are stored separately, and setting one leaves the other as it is, so
/// code that wants both to move has to set both.
/// </summary>
public class ProgressionDataSet : DataSet<ProgressionDataSet>, IProgressionDataSet
{
    [Authored] int _currentLevelIndex;
    [Authored] int _currentLevelCount;
    [Authored] int _loadedLevelIndex;
    [Authored] int _latestCompletedLevelIndex;
    [Authored] float _totalGameplayRunDuration;

    public event Action<IDataSetContext?, int, int>? onCurrentLevelIndexChanged;
    public event Action<IDataSetContext?, int, int>? onCurrentLevelCountChanged;
    public event Action<IDataSetContext?, int, int>? onLoadedLevelIndexChanged;
    public event Action<IDataSetContext?, int, int>? onLatestCompletedLevelIndexChanged;

    public int CurrentLevelIndex { get => _currentLevelIndex; set => Change(ref _currentLevelIndex, value, onCurrentLevelIndexChanged); }
    public int CurrentLevelCount { get => _currentLevelCount; set => Change(ref _currentLevelCount, value, onCurrentLevelCountChanged); }
    public int LoadedLevelIndex { get => _loadedLevelIndex; set => Change(ref _loadedLevelIndex, value, onLoadedLevelIndexChanged); }

    public int LatestCompletedLevelIndex
    {
        get => _latestCompletedLevelIndex;
        set => Change(ref _latestCompletedLevelIndex, value, onLatestCompletedLevelIndexChanged);
    }

    /// <summary>
    /// Has no change event, so a display has to read it again to stay up to date.
    /// </summary>
    public float TotalGameplayRunDuration { get => _totalGameplayRunDuration; set => _totalGameplayRunDuration = value; }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        // Displayed numbers start at 1, so 0 means that no count is stored yet: 0 becomes 1, while
        // a stored 5 stays 5. The assignment uses the property, so it goes through Change with the
        // event.
        if (CurrentLevelCount == 0) CurrentLevelCount = 1;
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IProgressionDataSet>(context);
    }
}
