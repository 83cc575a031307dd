namespace Blastrix;

/// <summary>
/// A second after the start of a run, gives the skeleton key to a player who has never had it and has never completed a maze.
/// </summary>
public class State_AddSkeletonKeyIfPlayerNotPassedMaze : MonoStateComponent
{
    [Authored] ItemKeyProvider _skeletonKey;
    Routine? _giving;

    // Check the inventory too. It is saved at once, but the statistics later, so after a crash only the inventory contains the key.
    bool IsDue => GlobalDataSets.GetDataSet<DS_MazeStatPersistent>().CompletedMazesCount == 0
        && _skeletonKey.GetCountInDefaultInventory() == 0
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
