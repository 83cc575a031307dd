using System.Text.Json.Nodes;
using Engine;

namespace Blastrix.Tests;

/// <summary>Tests the challenge against rivals in the running game.</summary>
public class CollectChallengeTests : GameStart
{
    const string User = "Player";

    static DS_CollectChallengeGlobal Rules => DS_CollectChallengeGlobal.GlobalSingle;
    static DS_CollectChallengeGlobalPersistent Saved => DS_CollectChallengeGlobalPersistent.GlobalSingle;
    static CollectChallengeData Challenge => Saved.CurrentChallenge!;
    static int Tickets => DS_CollectChallengeMineGlobalPersistent.GlobalSingle.UnNotifiedCurrencyCount;
    static int Coins => Count("Coin");
    static bool IsMarkedAsNew => Objects.FindAll<Actor_CollectChallengeNotification>().Single().NewChallenge.ActiveSelf;

    /// <summary>Starts a game at the base, without a challenge.</summary>
    void StartAtBase()
    {
        Start();
        Play("state Release\nlevel 3\nruns 12\nnolevels\npush GoHome\npush LevelUpPanel/Collect\npush Great\nstate Base\nuntil gone LevelUpPanel/Dialog");
        Quit();
        Start();
        Play("state Base\nwait 1");
    }

    static CollectChallengeData StartChallenge()
    {
        EventRegistry<NewCollectChallengeRequest>.Raise("StartChallenge", default);
        return Challenge;
    }

    static void Sell(string ore, int count) =>
        EventRegistry<ItemSoldArgs>.Raise("ItemSold", new("Test", Item(ore), null!, count, false));

    [Fact]
    public void A_challenge_is_joined_won_and_paid_once()
    {
        StartAtBase();
        Play("push PrizePotButton(Clone)\npush ChallengeJoinPanel/Join\ntimeout 30\nuntil ChallengePanel/Ranking\npush ChallengePanel/Close");
        Assert.Equal((4, 1), (Challenge.Bots.Select(bot => bot.ID).Distinct().Count(), Saved.ChallengeStartCount));
        Play("push Dig\nstate Release\nwait 1\nhaul Copper 30\npush GoHome\npush Sell\nstate Base\nwait 1");
        Assert.Equal(30, Challenge.Score);

        Play("end-challenge 1\npush PrizePotButton(Clone)\nuntil ChallengePanel/Won/Collect\nwait 1");
        var coins = Coins;
        OnScreen.FindShowing("ChallengePanel/Won/Collect").Single().GetComponent<Button>()!.Click();
        // The prize and the claim are in the same save.
        Kill();
        Start();
        Play("state Base\nwait 1");
        Assert.InRange(Coins, coins + 500, coins + 3000);
        Assert.Equal((1, 2), (Count("GoldenCardBox"), Saved.ChallengeStartCount)); // the next challenge starts by itself
        Assert.True(Saved.IsChallengeRunning);
    }

    [Fact]
    public void A_challenge_that_ends_while_the_game_is_closed_shows_its_result()
    {
        StartAtBase();
        StartChallenge();
        Quit();
        Start(Simulation.StartDate.LocalDateTime.AddDays(2));
        Play("state Base\nwait 1\npush NotificationPermission(Clone)/Continue\nuntil PrizePotButton(Clone)/Complete\npush PrizePotButton(Clone)\nuntil ChallengePanel/Lost/Own\nwait 1\npush ChallengePanel/Lost/Collect");
        Assert.Equal(5, Challenge.OnChallengeCompletedPlayerSortedIDList.Count);
        Play("until PrizePotButton(Clone)/Searching\ntimeout 50\nuntil PrizePotButton(Clone)/Left");
        Assert.False(Challenge.IsCompleted);
    }

    [Fact]
    public void A_search_that_is_cut_short_can_be_started_again_and_is_news_again_after_a_restart()
    {
        StartAtBase();
        Assert.True(IsMarkedAsNew);
        Play("push PrizePotButton(Clone)\npush ChallengeJoinPanel/Join\nwait 3\npush ChallengeSearchPanel/Close\nwait 1\npush PrizePotButton(Clone)\nuntil ChallengeSearchPanel/Status");
        Quit();
        Start();
        Play("state Base\nwait 1");
        Assert.True(IsMarkedAsNew);
        Play("push PrizePotButton(Clone)\nuntil ChallengeJoinPanel/Join");
    }

    [Fact]
    public void Ore_and_tickets_count_only_during_a_challenge()
    {
        StartAtBase();
        Sell("Copper", 5);
        Assert.Equal((0f, 0), (Saved.CurrentChallengeScore, Tickets));
        StartChallenge();
        Sell("Copper", 12);
        Sell("DynamiteLauncher", 3);
        Play("give ChallengeTicket 4");
        Assert.Equal((16f, 12), (Saved.CurrentChallengeScore, Tickets));
        Play("later 13 hours");
        Sell("Copper", 7);
        Play("give ChallengeTicket 4");
        Assert.Equal((16f, 12), (Saved.CurrentChallengeScore, Tickets));
    }

    [Fact]
    public void A_clock_that_is_set_back_does_not_prolong_a_challenge_or_hide_its_result()
    {
        StartAtBase();
        Play("later 100 hours");
        var challenge = StartChallenge();
        Simulation.SetDate(Simulation.StartDate);
        EventRegistry.Raise("UpdateChallenge");
        Assert.Equal(12, challenge.GetTimeLeft(Clock.LocalTime).TotalHours, 0.01);

        Play("end-challenge 2");
        Simulation.SetDate(Simulation.StartDate.AddDays(-1));
        Sell("Copper", 5);
        Assert.Equal((true, false, 1270f), (challenge.IsCompleted, Saved.IsChallengeRunning, challenge.Score));
        Play("until PrizePotButton(Clone)/Complete\npush PrizePotButton(Clone)\nuntil ChallengePanel/Won/Collect");
    }

    [Fact]
    public void Opponents_that_no_longer_exist_are_replaced_also_in_the_result()
    {
        Start();
        Play("state Release");
        var challenge = StartChallenge();
        Play("end-challenge 3");
        ExpectError("Invalid bot id: gone");
        challenge.Bots[2].ID = challenge.OnChallengeCompletedPlayerSortedIDList[3] = "gone";
        EventRegistry.Raise("UpdateChallenge");
        Assert.Equal(5, Rules.ChallengePlayerScores.Count);
        Assert.Equal(Rules.ChallengePlayerScores.Keys.Select(player => player.ID), challenge.OnChallengeCompletedPlayerSortedIDList);
    }

    [Fact]
    public void Remote_values_replace_the_rules_within_limits()
    {
        Start();
        Play("state Release");
        Rules.NotifyRemoteFetchCompleted(JsonNode.Parse("""
            { "CollectChallenge": { "PlayerCount": 40, "ChallengeDurationInHours": 6.5, "ChallengeConditions": [
              { "$type": "Any.Place.ChallengeConditionMineStandard, Any", "SecondPlace": 1 }, { "$type": "FromALaterVersion" }] } }
            """)!);
        Assert.Equal((5, 6.5f), (Rules.PlayerCount, Rules.ChallengeDurationInHours));
        Assert.Equal([(0, 0f), (1, 1f), (2, 0f), (3, 0f), (4, 0f)], Assert.Single(Rules.ChallengeConditions).GetPlaceProbabilities());
        Assert.Equal(User, (StartChallenge(), Saved.ExpectedSorting[1]).Item2);
    }

    /// <summary>The player sells some hauls after the start of a challenge, and comes back after its end.</summary>
    [Theory]
    [InlineData(1, 3)]   // a few minutes
    [InlineData(4, 13)]  // an ordinary session
    [InlineData(30, 60)] // an evening
    public void Rivals_are_about_as_good_as_the_player_who_wins_about_half_of_the_challenges(int fewestHauls, int mostHauls)
    {
        const int Days = 300;
        Start();
        Play("state Release");
        var random = new Random(1);
        var places = new int[5];
        for (var day = 0; day < Days; day++)
        {
            var challenge = StartChallenge();
            var scores = new float[4];
            for (var (minute, hauls) = (3, random.Next(fewestHauls, mostHauls)); hauls > 0; hauls--, minute += 3)
                Play(random.Next(60, 200), minute);
            Play(0, minute: 12 * 60 + 1);
            places[challenge.OnChallengeCompletedPlayerSortedIDList.IndexOf(User)]++;
            Assert.All(challenge.Bots, bot => Assert.InRange(bot.BotScore / challenge.Score, 0.4f, 2));

            void Play(int ore, int minute)
            {
                Simulation.SetDate(new(challenge.StartTime.AddMinutes(minute)));
                Saved.CurrentChallengeScore += ore;
                EventRegistry.Raise("UpdateChallenge");
                Assert.All(challenge.Bots.Zip(scores), pair => Assert.True(pair.First.BotScore >= pair.Second));
                scores = [.. challenge.Bots.Select(bot => bot.BotScore)];
            }
        }
        Assert.InRange(places[..3].Sum() / (float)Days, 0.35f, 0.65f);
        Assert.InRange(places[0] / (float)Days, 0.05f, 0.35f);
    }
}
