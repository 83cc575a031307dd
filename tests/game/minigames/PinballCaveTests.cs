/*
 * Plays visits to the pinball cave by feeding scripts of game commands to Play and comparing the
 * inventory, the labels on screen and the state of the unit and physics. One test follows a single
 * player through a win, a kill and restart, a lost game and the last prize. The other cuts visits
 * short and checks that everything borrowed for pinball is given back. Scripts are joined from the
 * constants, so each must end with a line break.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>Visits to the pinball cave in the real game.</summary>
public class PinballCaveTests : PlaceTestBase
{
    const string ToCave = "nofinds\nmap FirstMap -14.5 -514.9\nwait 1.5\n", Accept = "push PinballOffer/Play\n";
    const string StartGame = "until FlipLesson\nwait 2.2\ntap Space\nwait 0.3\ntap Space\nwait 0.7\n";
    const string GetPrizes = "wait 1\ntap Enter\nwait 1\n";

    static readonly Vector2 start = new(-14.5f, -514.9f);

    public static IEnumerable<object[]> Interruptions
    {
        get
        {
            var moments = new Dictionary<string, string>
            {
                ["leaving"] = "wait 1.3",
                ["arriving"] = "wait 3.5",
                ["playing"] = StartGame + "pinball 4"
            };
            // A sweep tries every moment with each way out except "wreck"; otherwise four chosen
            // pairs cover all three moments.
            return IsSweep ? from moment in moments.Values from way in WaysOut where way != "wreck" select new object[] { moment, way }
                : [[moments["leaving"], "home"], [moments["arriving"], "quit"], [moments["playing"], "home"], [moments["playing"], "kill"]];
        }
    }

    [Fact]
    public void The_keeper_introduces_himself_once_and_each_prize_is_paid_once()
    {
        Begin(ToCave + "read\n" + Accept + StartGame);
        var (coins, tickets, boxes) = (CountOf("Coin"), CountOf("RewardedVideoTicket"), CountOf("GoldenCardBox"));
        Play("pinball-score 290000\nwait 0.2");
        Assert.Equal((coins + 4000, tickets + 2), (CountOf("Coin"), CountOf("RewardedVideoTicket")));

        // They are saved together with the record.
        Kill();
        // The script after the restart has no "read", so the keeper must be silent for Accept to
        // follow directly.
        Start();
        Play("wait 1\nnolevels\n" + ToCave);
        Assert.False(IsTalking);
        Assert.Equal((coins + 4000, tickets + 2), (CountOf("Coin"), CountOf("RewardedVideoTicket")));
        // 1000 points on the new visit pay nothing, and the label already names 330K, the one
        // target left.
        Play(Accept + StartGame + "pinball-score 1000\nwait 0.2");
        Assert.Equal("330K", TextOf("Score/Next"));
        Play("pinball-balls 0\nuntil End/Retry\nwait 1.5");
        Assert.Equal("GAME OVER", TextOf("End/Title"));
        Play("push End/Retry\nwait 0.5\npinball-score 330000\nwait 0.2");
        Assert.Equal("MAX", TextOf("Score/Next"));
        Play("pinball-balls 0\nuntil End/Leave\nwait 1");
        Assert.Equal("YOU WIN!", TextOf("End/Title"));
        Assert.Empty(OnScreen.FindShowing("End/Retry")); // nothing is left to win
        Assert.Equal((coins + 4000, tickets + 2, boxes + 1), (CountOf("Coin"), CountOf("RewardedVideoTicket"), CountOf("GoldenCardBox")));

        Play("push End/Leave\nuntil GoHome\n" + GetPrizes + "until PinballOffer/Won");
        Assert.Empty(OnScreen.FindShowing("PinballOffer/Play"));
        AssertUnitIsFree();
        Assert.True(Vector2.Distance(start, Position) < 1.5f, $"The unit is at {Position}.");

        static string TextOf(string label) => OnScreen.FindShowing(label).First().GetComponent<Label>()!.Text;
    }

    [Theory, MemberData(nameof(Interruptions))]
    public void A_visit_that_is_cut_short_gives_everything_back(string moment, string way)
    {
        Begin(ToCave + "read\n" + Accept + moment);
        EndRunAndGoOutAgain(way);
        AssertAllIsGivenBack();
        var body = Movement.Rigidbody!;
        Assert.Equal((1, 1, true), (body.Mass, body.Drag, body.Simulated));
        // The table plays with its own gravity, top speed and time step, which would upset digging
        // if they stayed.
        Assert.Equal((new Vector2(0, -9.81f), 2, 0.02f), (Physics.Gravity, Physics.TopSpeed, Clock.FixedStep));
        Assert.Empty(GlobalDataSets.GetDataSet<DS_BrixCamera>().CameraLimitReleaseReqesting);

        // A second visit shows that the interruption has not left the cave unplayable.
        Play(ToCave + Accept + StartGame + "pinball 2\npush Score/Close\nuntil GoHome");
        AssertUnitIsFree();
    }
}
