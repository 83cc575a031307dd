namespace Blastrix;

/// <summary>Counts the runs that were started with each default bomb.</summary>
public class StatController_DefaultBomb : AmbrelApplicationBehaviour
{
    public override void OnApplicationInjected(bool wasInjected)
    {
        base.OnApplicationInjected(wasInjected);
        BrixGameStateProvider.onPlayerReleasedChanged += OnPlayerReleased;
    }

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        BrixGameStateProvider.onPlayerReleasedChanged -= OnPlayerReleased;
    }

    void OnPlayerReleased(bool isReleased)
    {
        if (!isReleased || !GlobalServices.TryGetService<IPlayerDefaultBombService>(out var bombs)) return;
        var stats = GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>();
        var key = bombs.SelectedDefaultBombProvider!.MinimizedKey;
        stats.ReleaseWithDefaultBombCount[key] = stats.ReleaseWithDefaultBombCount.GetValueOrDefault(key) + 1;
        stats.SaveData(null);
    }
}
