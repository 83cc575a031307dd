/*
 * Tracks whether one requirement for challenges is met and reports each change through a callback.
 * BeginIfNot and StopIfNot guard the OnBegin and OnStop hooks, in which the level-based subclass
 * starts and ends listening to the progress.
 */
namespace Blastrix;

/// <summary>One of the requirements for challenges.</summary>
public abstract class CollectChallangeAvailablityProvider : Component, IRunningBehaviour
{
    [RunTime] public Action<bool>? onChallengeAvailableChanged;
    [RunTime] public bool IsRunning;

    public virtual void BeginIfNot()
    {
        if (IsRunning) return;
        // Set before the hook, so that a nested call during OnBegin does not begin twice.
        IsRunning = true;
        OnBegin();
    }

    public virtual void StopIfNot()
    {
        if (!IsRunning) return;
        IsRunning = false;
        OnStop();
    }

    public abstract bool IsChallengeAvailable { get; set; }
    protected virtual void OnBegin() { }
    protected virtual void OnStop() { }

    protected void OnChallengeAvailableChanged(bool isAvailable) => onChallengeAvailableChanged?.Invoke(isAvailable);
}

/// <summary>Requires a number of runs.</summary>
public class CollectChallengeStarter_Level : CollectChallangeAvailablityProvider
{
    [Authored] DSGetter<IProgressionDataSet> _progressionDataSet = DSGetter<IProgressionDataSet>.SingleGlobal();
    [Authored] int _level;
    bool _isChallengeAvailable;

    public override bool IsChallengeAvailable
    {
        get => _isChallengeAvailable;
        set
        {
            // Starts as false, so listeners hear nothing at the beginning unless the requirement
            // is already met.
            if (_isChallengeAvailable == value) return;
            _isChallengeAvailable = value;
            OnChallengeAvailableChanged(value);
        }
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        var progress = _progressionDataSet.GetDataSet(null)!;
        // The event only reports later changes, so the present count is checked here. The limit is
        // inclusive: with _level 5, a count of 4 fails and 5 passes.
        IsChallengeAvailable = progress.CurrentLevelCount >= _level;
        progress.onCurrentLevelCountChanged += OnLevelCountChanged;
        Log.Info($"IsChallengeAvailable {IsChallengeAvailable} {progress.CurrentLevelCount} {_level}");
    }

    protected override void OnStop()
    {
        base.OnStop();
        _progressionDataSet.Required.onCurrentLevelCountChanged -= OnLevelCountChanged;
    }

    void OnLevelCountChanged(IDataSetContext? context, int old, int count) => IsChallengeAvailable = count >= _level;
}
