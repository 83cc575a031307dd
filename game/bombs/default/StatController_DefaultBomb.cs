namespace Blastrix;

/// <summary>Counts the runs that were started with each default bomb.</summary>
public class StatController_DefaultBomb : StatControllerBase
{
    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        BrixGameStateProvider.onPlayerReleasedChanged += OnPlayerReleased;
        UntilDestroyed(() => BrixGameStateProvider.onPlayerReleasedChanged -= OnPlayerReleased);
    }

    void OnPlayerReleased(bool isReleased)
    {
        if (!isReleased || !GlobalServices.TryGetService<IPlayerDefaultBombService>(out var bombs)) return;
        ApplyToStandard(_playerStatsPersistent, bombs.SelectedDefaultBombProvider!);
        _playerStatsPersistent.SaveData(null);
    }

    static void ApplyToStandard(IDefaultBombUsageStat pack, ItemKeyProvider bomb) =>
        Add(pack.ReleaseWithDefaultBombCount, bomb.MinimizedKey);
}
