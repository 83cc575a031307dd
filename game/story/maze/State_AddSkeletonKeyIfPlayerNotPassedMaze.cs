namespace Blastrix;

/// <summary>Gives the skeleton key, a second into a run, to a player who has never had it and never completed a maze.</summary>
public class State_AddSkeletonKeyIfPlayerNotPassedMaze : MonoStateComponent
{
    [Authored] ItemKeyProvider _skeletonKey;
    Routine? _giving;

    // The inventory is saved at once and the statistics later, so after a crash only the inventory knows of the key.
    bool IsDue => GlobalDataSets.GetDataSet<DS_MazeStatPersistent>().CompletedMazesCount == 0 && _skeletonKey.GetCountInDefaultInventory() == 0
        && GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>().TotalEarnedCurrency.GetValueOrDefault(_skeletonKey.MinimizedKey) == 0;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!IsDue) return;
        BrixGameStateProvider.onPlayerReleasedChanged += OnReleasedChanged;
        OnReleasedChanged(BrixGameStateProvider.IsPlayerReleased);
    }

    protected override void OnExit()
    {
        base.OnExit();
        BrixGameStateProvider.onPlayerReleasedChanged -= OnReleasedChanged;
        StopRoutine(_giving);
    }

    void OnReleasedChanged(bool isReleased)
    {
        StopRoutine(_giving);
        if (isReleased) _giving = StartRoutine(Give());
    }

    IEnumerator Give()
    {
        yield return Wait.Seconds(1);
        BrixGameStateProvider.onPlayerReleasedChanged -= OnReleasedChanged;
        BRIXPlayerHelper_Upgrade.DefaultInventory.AddItem(_skeletonKey, 1, saveImmediately: true);
        GlobalServices.GetService<IBlastrixOverlayUIItemAnimation>().PlayItemGainedAnimation(_skeletonKey, 1, null);
    }
}
