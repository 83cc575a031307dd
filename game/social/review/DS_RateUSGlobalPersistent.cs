namespace Blastrix;

/// <summary>Whether each of the three questions about the game has been asked, and whether the answer was yes.</summary>
public class DS_RateUSGlobalPersistent : DataSet<DS_RateUSGlobalPersistent>
{
    /// <summary>Set after the review panel. The player is then not asked again.</summary>
    public bool RateClicked;
    public bool RateUs1Shown;
    public bool RateUs2Shown;
    public bool RateUs3Shown;
    /// <summary>The number of the run after which the player was last asked.</summary>
    public int LastRateUsShownAttempt;
}

public class MNF_RateUSGlobal : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_RateUSGlobalPersistent> _rateUSGlobal = new();

    public override void OnInstallManifestData(IActor? actor) => _rateUSGlobal.InstallField(actor);
}

/// <summary>
/// For players with an older save, the first question counts as asked, so that the next one only appears after some more runs.
/// </summary>
public class MigrateRateQuestion : InitializeSaveFileProcess
{
    public string ProcessName => "The first question about the game counts as asked";

    public void Process()
    {
        if (SaveMigrations.Load<DS_CloudSyncedProgression>(DataSet.DefaultCategoryString) is not { CurrentLevelIndex: > 0 and var runs })
            return;
        SaveMigrations.Save(DataSet.DefaultCategoryString,
            new DS_RateUSGlobalPersistent { RateUs1Shown = true, LastRateUsShownAttempt = runs });
    }
}
