namespace Blastrix;

/// <summary>Halves the progress in the season pass, which had 40 levels. Each of the 20 has the rewards of two of those.</summary>
public class MigrateSeasonPass : InitializeSaveFileProcess
{
    public string ProcessName => "The season pass has half as many levels";

    public void Process()
    {
        if (SaveMigrations.Load<DS_BattlePassGlobalPersistent>(DataSet.DefaultCategoryString) is not { } pass) return;
        foreach (var count in new[] { pass.BattlePassLevel, pass.RegularRewardedCollectCount, pass.PremiumRewardedCollectCount })
            count.Value /= 2;
        SaveMigrations.Save(DataSet.DefaultCategoryString, pass);
    }
}
