using Engine;

namespace Blastrix.Tests;

/// <summary>
/// Adds up what is free beside digging, for a player who uses all of it. <c>--logger "console;verbosity=detailed"</c> shows the sums.
/// </summary>
public class ExtrasWorthTests(ITestOutputHelper output) : GameStart
{
    /// <summary>About half an hour of digging. The story takes six such days.</summary>
    const int HaulsADay = 15, DaysOfStory = 6;
    const int ChallengePoints = 5000;
    /// <summary>An event takes a minute.</summary>
    const float HaulsInAnEvent = 0.5f;
    /// <summary>Half of the games of all events but plinko, which cannot be lost.</summary>
    const float WonEvents = 4 / 7f;
    /// <summary>The leaderboards send one after each week, and three after each month.</summary>
    const float SeasonBoxesADay = 1 / 7f + 3 / 30f;

    static ItemKeyProviderCountPack One(string item) => new(Item(item), 1);

    /// <param name="act">The player has the upgrades of this act's beginning.</param>
    /// <param name="experience">The experience of a haul, measured with the scripted player.</param>
    [Theory]
    [InlineData(3, 1, 1300), InlineData(8, 2, 2600), InlineData(13, 4, 2600), InlineData(18, 5, 4500), InlineData(22, 6, 4000)]
    public void The_free_extras_of_a_day_are_worth_at_most_two_thirds_of_its_hauls(int level, int act, int experience)
    {
        if (act > 1) StartFromAct(act);
        else Start();
        Play($"{(act > 1 ? "" : "state Release\npower 100\nown CountUpgrade 2\nown CargoUpgrade 2\n")}level {level}");
        Dictionary<string, float> day = new()
        {
            ["spin machine"] = SpinMachineTests.AverageSpin(), ["events"] = Events(), ["challenge"] = Challenge(), ["letters"] = Letters(),
            ["season pass"] = SeasonPass(HaulsADay * experience), ["clips for coins"] = Clips(),
        };
        output.WriteLine($"level {level}: {string.Join(", ", day.Select(extra => $"{extra.Key} {extra.Value:0.00}"))}, together {day.Values.Sum():0.00}");
        Assert.InRange(day.Values.Sum(), 1, HaulsADay * 2 / 3f);

        // Pocket money only buys it once, but then all of it arrives at the same time.
        var trader = Assets.Find<ItemKeyProvider>("TraderChest")!.GetDataSet<DS_IAPGivenItems>().ConsumableItems.Sum(Worth.InHauls);
        output.WriteLine($"the trader's chest: {trader:0.00}");
        Assert.InRange(trader, 1, 2);
    }

    /// <summary>
    /// Counts the clip that triples the coins, and further entries, as long as they bring more than their tickets and digging for as long.
    /// </summary>
    static float Events()
    {
        var cheapest = BRIXPlayerHelper_Upgrade.MinCoinCostOfAllAttributeUpgrades;
        var coins = State_EventWinPanelDefaultReward.RewardFor(cheapest, PlayerStatus.Coins);
        var entry = WonEvents * (Worth.InHauls(new(DS_BlastrixCurrencyProvider.CoinKey, 3 * coins)) + Worth.InHauls(One("SilverCardBox")));
        return 24 / DS_EventMapGlobal.GlobalSingle.EventCooldown * (entry + Enumerable.Range(1, 3).Sum(tickets =>
            Math.Max(0, entry - HaulsInAnEvent - Worth.InHauls(new(DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey, tickets)))));
    }

    /// <summary>One a day: a player who digs for half an hour has no points in the next one.</summary>
    static float Challenge()
    {
        var (rules, prizes) = (DS_CollectChallengeGlobal.GlobalSingle, DS_CollectChallengeMineGlobal.GlobalSingle);
        var pot = ChallengePoints * prizes.MoneyPerScoreBase * prizes.MoneyAsShareOfHaul;
        var places = rules.ChallengeConditions[^1].GetPlaceProbabilities().ToList();
        var worth = places.Zip(prizes.PlaceRewards, (place, prize) =>
            place.Weight * (pot * prize.MoneyPercentage / 100 + prize.Items.Sum(item => Worth.InHauls(new(item.ItemKey!, item.Count)))));
        return worth.Sum() / places.Sum(place => place.Weight);
    }

    static float Clips()
    {
        var haul = GlobalServices.GetService<IPlayerExpService>().GetPlayerLevelBasedCoinCount();
        var dearest = BRIXPlayerHelper_Upgrade.MaxCoinCostOfAllAttributeUpgrades;
        return (float)State_MoreCoinsPanel.AmountFor(dearest, PlayerStatus.Coins, haul) / haul
            * GlobalServices.GetService<IBlastrixAdsService>().GetRewardedBoostData(RewardedPlacementType.ExtraCoins)!.MaxCountInDay;
    }

    static float Letters() => SeasonBoxesADay * Worth.InHauls(One("WoodenBox"))
        + Assets.Find<RobotLetterList>("RobotLetters")!.Letters.Sum(letter => letter.Hauls + letter.Items.Sum(Worth.InHauls)) / DaysOfStory;

    /// <summary>The average of yesterday, today and tomorrow, because the rewards differ.</summary>
    static float SeasonPass(int experienceADay)
    {
        var pass = DS_BattlePassGlobal.GlobalSingle;
        var today = Enumerable.Range(0, PlayerStatus.Level).Sum(DS_PlayerExpGlobal.GlobalSingle.GetRequiredExp);
        var (worth, reached) = (0f, 0);
        for (var i = 0; i < pass.BattlePassRewards.Length; i++)
        {
            reached += pass.GetRequiredPoints(i);
            if (reached > today - experienceADay && reached <= today + 2 * experienceADay)
                worth += Worth.InHauls(pass.BattlePassRewards[i].RegularReward) / 3;
        }
        return worth;
    }
}
