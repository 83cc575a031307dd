namespace Blastrix;

/// <summary>Installs all statistics.</summary>
public class MNF_PlayerStat : MBDataSetManifest
{
    [Authored] DSInstaller<DS_PlayerStatsPersistent> _statsPersistent = new();
    [Authored] DSInstaller<DS_MapStatPersistent> _mapStats = new();
    [Authored] DSInstaller<DS_AttemptStatPersistent> _attemptStats = new();
    [Authored] DSInstaller<DS_ChestStatPersistent> _chestStats = new();
    [Authored] DSInstaller<DS_TimeIntervalStatPersistent> _timeIntervalStats = new();
    [Authored] DSInstaller<DS_TreasureBugStatPersistent> _goblinStats = new();
    [Authored] DSInstaller<DS_MazeStatPersistent> _mazeStats = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        IDataSetInstaller[] installers = [_statsPersistent, _mapStats, _attemptStats, _chestStats, _timeIntervalStats, _goblinStats,
            _mazeStats];
        foreach (var installer in installers) installer.InstallField(actor);
    }
}
