/*
 * Stores level indices, a level count and the total run time in sync variables. The setters of the
 * indices and the count go through the inherited Change, which writes first and then raises the
 * event if the value differs. The values are independent: setting one does not adjust another.
 * TakeOver writes past the setters and raises no events.
 */
namespace Norvane;

/// <summary>The player's progress through the levels, synced between computers.</summary>
public class DS_CloudSyncedProgression : DS_CloudSyncedCore, IProgressionDataSet
{
    /// <summary>The time changes every frame, but must not trigger a sync every frame.</summary>
    const float SecondsBetweenTimeUpdates = 30;

    [Authored, CloudSyncedVariable] IntSyncVar _currentLevelIndex = new();
    [Authored, CloudSyncedVariable] IntSyncVar _currentLevelCount = new();
    [Authored, CloudSyncedVariable] IntSyncVar _loadedLevelIndex = new();
    [Authored, CloudSyncedVariable] IntSyncVar _latestCompletedLevelIndex = new();
    [Authored, CloudSyncedVariable] FloatSyncVar _totalGameplayRunDuration = new();

    public event Action<IDataSetContext?, int, int>? onCurrentLevelIndexChanged;
    public event Action<IDataSetContext?, int, int>? onCurrentLevelCountChanged;
    public event Action<IDataSetContext?, int, int>? onLoadedLevelIndexChanged;
    public event Action<IDataSetContext?, int, int>? onLatestCompletedLevelIndexChanged;

    public int CurrentLevelIndex { get => _currentLevelIndex.Value; set => Change(_currentLevelIndex, value, onCurrentLevelIndexChanged); }
    public int CurrentLevelCount { get => _currentLevelCount.Value; set => Change(_currentLevelCount, value, onCurrentLevelCountChanged); }
    public int LoadedLevelIndex { get => _loadedLevelIndex.Value; set => Change(_loadedLevelIndex, value, onLoadedLevelIndexChanged); }

    /// <summary>
    /// Takes a lower value too: after 8, setting 3 stores 3 and raises the event with 8 and 3. A
    /// caller that wants the highest level must compare first.
    /// </summary>
    public int LatestCompletedLevelIndex
    {
        get => _latestCompletedLevelIndex.Value;
        set => Change(_latestCompletedLevelIndex, value, onLatestCompletedLevelIndexChanged);
    }

    /// <summary>
    /// Raises no event, so code that shows the time must read it again itself.
    /// </summary>
    public float TotalGameplayRunDuration { get => _totalGameplayRunDuration.Value; set => _totalGameplayRunDuration.Value = value; }

    /// <summary>Copies the values of a save from before they were synced. This does not count as a change.</summary>
    public void TakeOver(IProgressionDataSet old)
    {
        (_currentLevelIndex.BoxedValue, _currentLevelCount.BoxedValue) = (old.CurrentLevelIndex, old.CurrentLevelCount);
        (_loadedLevelIndex.BoxedValue, _latestCompletedLevelIndex.BoxedValue) = (old.LoadedLevelIndex, old.LatestCompletedLevelIndex);
        _totalGameplayRunDuration.BoxedValue = old.TotalGameplayRunDuration;
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        // Runs after the base initialization. A count of 0 becomes 1 through the property, so
        // listeners get 0 and 1; a count of 7 stays.
        if (CurrentLevelCount == 0) CurrentLevelCount = 1;
        _totalGameplayRunDuration.MinTimeSpanToDeclareDataUpdated = SecondsBetweenTimeUpdates;
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IProgressionDataSet>(context);
    }
}
