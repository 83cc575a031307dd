namespace Blastrix;

/// <summary>Requests the tutorial for skins when there are two to choose from, and completes it when the player changes the skin.</summary>
public class Tutorial_BlastrixSelect : Actor
{
    [Authored] DSVarGetter<string> _selectedBlastrix = DSVarGetter<string>.SingleGlobal();
    readonly List<ItemLock> _registeredLocks = [];
    DS_Tutorial _tutorial = null!;

    public static List<ItemKeyProvider> MarketBlastrixs => DS_PlayerShellSkinLogic.GlobalSingle.MarketBlastrixs;

    static DS_TutorialPersistent Progress => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();

    protected override void OnBegin()
    {
        base.OnBegin();
        _tutorial = DS_Tutorial.GlobalSingle;
        _selectedBlastrix.Get(this);
        if (Progress.BlastrixSelectTutorialCompleted) this.StopIfNot();
        else if (!TryRequest())
        {
            _registeredLocks.AddRange(MarketBlastrixs.ClosedLocks());
            foreach (var skinLock in _registeredLocks) skinLock.OnCompletedFirstTime += OnBlastrixUnlocked;
        }
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopWatchingLocks();
        _selectedBlastrix.Required.onValueChanged -= OnBlastrixSelected;
        _tutorial.SelectTutorialRequestedBlastrix = null;
    }

    bool TryRequest()
    {
        var unlocked = MarketBlastrixs.FindAll(skin => skin.GetDataSet<DS_LockedItem>().IsUnlocked);
        if (unlocked.Count < 2) return false;
        _tutorial.SelectTutorialRequestedBlastrix = unlocked.Find(skin => skin.Key != _selectedBlastrix.Value);
        _selectedBlastrix.Required.onValueChanged += OnBlastrixSelected;
        return true;
    }

    void OnBlastrixUnlocked(string key)
    {
        if (TryRequest()) StopWatchingLocks();
    }

    void OnBlastrixSelected(IDataSetContext? context, string oldKey, string newKey)
    {
        Progress.BlastrixSelectTutorialCompleted = true;
        this.StopIfNot();
    }

    void StopWatchingLocks()
    {
        foreach (var skinLock in _registeredLocks) skinLock.OnCompletedFirstTime -= OnBlastrixUnlocked;
        _registeredLocks.Clear();
    }
}
