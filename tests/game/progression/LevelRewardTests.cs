using Engine;

namespace Blastrix.Tests;

public class LevelRewardTests : GameTest
{
    [Theory]
    [InlineData(2, 1, 100)]    // the first level of a range; 125 is rounded to the even 100
    [InlineData(3, 1, 150)]    // counts are truncated
    [InlineData(4, 2, 200)]    // 175 is rounded to the even 200
    [InlineData(6, null, null)]    // no coins if the result is below one
    [InlineData(9, 9, 300)]    // the last range returns its end values
    [InlineData(1, 9, 300)]    // a level below the first range does too
    public void Rewards_rise_within_their_band(int level, int? gears, int? coins)
    {
        var (coin, gear) = (new ItemKeyProvider(), new ItemKeyProvider());
        LevelRewardData rewards = new()
        {
            LevelUpRewards =
            [
                new() { Level = 2, CoinRateRange = new(1.25f, 2.25f), ItemPacks = [new() { ItemKey = gear, CountRange = new(1, 4) }] },
                new() { Level = 6 },
                new() { Level = 8, CoinRateRange = new(1, 3), ItemPacks = [new() { ItemKey = gear, CountRange = new(5, 9) }] },
            ],
        };
        FieldTable.Find(typeof(LevelRewardData), "coinKey")!.Set(rewards, coin);
        GlobalDataSets.SetDataSet(new DS_PlayerExpGlobal { PlayerLevelBaseCurrencyCurve = AnimationCurve.Linear(0, 100, 1, 100) });

        var given = rewards.GetRewardItemsByLevel(level);
        Assert.Equal(gears, given.TryGetValue(gear, out var count) ? count : null);
        Assert.Equal(coins, given.TryGetValue(coin, out count) ? count : null);
    }

    [Theory]
    [InlineData(null, null, true, false)]
    [InlineData(3, 3, true, false)]
    [InlineData(2, 3, false, true)]
    [InlineData(null, 3, false, true)]
    [InlineData(null, 0, false, false)]    // there is nothing to restore in the backup
    public void A_level_that_went_backwards_calls_for_the_backup(int? saved, int? backedUp, bool isHealthy, bool needsBackup)
    {
        var checker = new SaveHealth_PlayerExp();
        Store("File.save", saved);
        Store("Backup.save", backedUp);
        Assert.Equal(isHealthy, checker.IsSaveFileHealthy("File.save", "Backup.save"));
        Assert.Equal(needsBackup, checker.IsSaveBackupRequired("File.save", "Backup.save"));

        void Store(string file, int? level)
        {
            if (level is null) return;
            var progress = new DS_PlayerExpGlobalPersistent();
            progress.OnVariablesFetched(new() { ["PlayerLevel"] = level });
            SaveStore.Local.Save(checker.GetSaveKey(), file, progress);
        }
    }
}
