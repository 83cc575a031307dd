namespace Blastrix;

/// <summary>Requests the tutorial for runes while the player has runes but none in a slot, and completes it when there is one.</summary>
public class Tutorial_RuneSelect : Actor
{
    readonly List<ItemLock> _watchedLocks = [];
    IRuneSlotController? _runeSlotController;
    DS_Tutorial _tutorial = null!;

    static DS_TutorialPersistent Progress => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();

    protected override void OnBegin()
    {
        base.OnBegin();
        _tutorial = DS_Tutorial.GlobalSingle;
        if (Progress.RuneSelectTutorialCompleted)
        {
            this.StopIfNot();
            return;
        }

        var slots = _runeSlotController = GlobalServices.GetService<IRuneSlotController>();
        var spare = slots.GetUnlockedAndUnpluggedRuneKeys();
        if (spare.Count < slots.GetUnlockedRuneKeys().Count)
        {
            Complete();
            return;
        }
        slots.OnRuneSlotChanged += OnRuneSlotChanged;
        _tutorial.SelectTutorialRequestedRune = spare.FirstOrDefault();
        if (spare.Count > 0) return;
        _watchedLocks.AddRange(DS_RuneGlobal.GlobalSingle.RuneList.KeyDictionary.Values.ClosedLocks());
        foreach (var runeLock in _watchedLocks) runeLock.OnCompletedFirstTime += OnRuneUnlocked;
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopWatchingLocks();
        _runeSlotController?.OnRuneSlotChanged -= OnRuneSlotChanged;
        _tutorial.SelectTutorialRequestedRune = null;
    }

    void OnRuneUnlocked(string unlockedRuneKey)
    {
        StopWatchingLocks();
        _tutorial.SelectTutorialRequestedRune = RuneKeys.Find(unlockedRuneKey);
    }

    void OnRuneSlotChanged(int slot, string? oldKey, string? newKey)
    {
        if (!string.IsNullOrEmpty(newKey)) Complete();
    }

    void Complete()
    {
        Progress.RuneSelectTutorialCompleted = true;
        this.StopIfNot();
    }

    void StopWatchingLocks()
    {
        foreach (var runeLock in _watchedLocks) runeLock.OnCompletedFirstTime -= OnRuneUnlocked;
        _watchedLocks.Clear();
    }
}
