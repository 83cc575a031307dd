using Engine;
using static Blastrix.CompareVersionUtils;
using static Blastrix.RewardedBoostCooldownType;

namespace Blastrix.Tests;

public class AdRuleTests
{
    const double Day = 86400;

    // Last used at noon, in run 5, for the third time that day.
    [Theory]
    [InlineData(ConstantTime, 59.9, 0, 5, false)]
    [InlineData(ConstantTime, 60, 0, 5, true)]
    [InlineData(ConstantTime, -Day, 0, 5, false)]   // the clock was set back
    [InlineData(ConstantTime, -500 * Day, 0, 5, true)] // or was wrong before
    [InlineData(PerPlayerLevel, 100, 0, 5, false)]  // only after the given time
    [InlineData(PerPlayerLevel, 101, 0, 5, true)]
    [InlineData(PerPlayerLevel, 101, 10, 5, false)]
    [InlineData(PerCycle, Day, 0, 5, false)]
    [InlineData(PerCycle, 0, 0, 6, true)]
    [InlineData(TimesPerDay, Day / 2 - 1, 0, 5, false)]
    [InlineData(TimesPerDay, Day / 2, 0, 5, true)]
    [InlineData(TimesPerDay, -Day, 0, 5, false)]
    [InlineData(TimesPerDay, -500 * Day, 0, 5, true)]
    [InlineData(TimesPerDay, 365 * Day, 0, 5, true)] // the same day of the next year
    public void A_cooldown_ends_by_its_rule(RewardedBoostCooldownType type, double secondsLater, int level, int run, bool isAllowed)
    {
        RewardedBoostData boost = new()
        {
            CooldownType = type, ConstantCooldown = 60, MaxCountInDay = 3, CooldownPerPlayerLevel = new([new(0, 100), new(10, 200)])
        };
        RewardedBoostPersistentData record =
            new() { LastRewardedAdsDateTime = new(2025, 3, 10, 12, 0, 0), LastShownCycle = 5, CountInDay = 3 };
        Assert.Equal(isAllowed, boost.Allows(record, record.LastRewardedAdsDateTime.AddSeconds(secondsLater), level, run));
    }

    [Theory]
    [InlineData("1.2.0", "1.2", 0)]
    [InlineData("1.10", "1.9", 1)]
    [InlineData("2.0-beta1", "2.0", -1)]
    [InlineData("2.0-beta2", "2.0-beta10", -1)]
    [InlineData("1.a", "1.0", 0)]
    public void Versions_compare_piece_by_piece(string a, string b, int expected) => Assert.Equal(expected, (int)CompareVersions(a, b));

    [Theory]
    [InlineData("android_1.0_ios_2.0", "android_1.0_ios_1.0", 1)]
    [InlineData("android_1.0", "ios_1.0", 1)]
    [InlineData("android_1.0_ios_1.0", "android_1.1_ios_1.0", -1)]
    public void An_adapter_is_newer_if_it_is_ahead_on_either_platform(string a, string b, int expected) =>
        Assert.Equal(expected, (int)CompareEngineMediationVersions(a, b));
}
