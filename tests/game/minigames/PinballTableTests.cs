/*
 * Plays the real pinball table in simulated time and judges both its rules and its difficulty.
 * Begin builds the unit and the table and must come first in each test; Launch then brings the
 * ball into play. Some tests put the ball at an exact place with an exact velocity and watch the
 * score or the contacts. Others play hundreds of balls through PlayGames, which calls a flipping
 * strategy once per frame, and check the shares of games that reach the prizes.
 */
using System.Numerics;
using Engine;
using Norvane;

namespace Blastrix.Tests;

/// <summary>
/// The real table with a plain unit as its ball, without the rest of the game. The games print how long balls lasted and what they scored.
/// BLASTRIX_PINBALL=5000 plays that many balls.
/// </summary>
public class PinballTableTests(ITestOutputHelper output) : GameTest
{
    /// <summary>
    /// All in seconds. Step is both the physics step and the frame length in PlayBall and Hit, so
    /// each frame there is one step. LongestBall is judged after the statistics are printed, while
    /// EndlessBall and LongestRest stop a game at once.
    /// </summary>
    const float Step = 0.01667f, LongestBall = 180, EndlessBall = 1000, LongestRest = 5;

    Body ball = null!;
    PinballActor table = null!;

    DS_PinballGlobal Pinball => table.PinballGlobal;
    /// <summary>
    /// Read from the cave's own prizes, so the tests follow the game's data. The first is taken as
    /// the easiest and the last as the hardest.
    /// </summary>
    static double[] Targets =>
        [.. Assets.Find<SceneObject>("PinballCave")!.GetComponent<Actor_PinballCave>()!.Prizes.Select(prize => prize.ScoreTarget)];

    [Fact]
    public void Balls_neither_hang_nor_escape_and_the_prizes_are_within_reach()
    {
        Begin();
        // The fixed seed gives the same pulls and flips on each run, so a changed result comes
        // from the table or the engine and not from luck.
        var random = new Random(1);
        double nextLeft = 0, nextRight = 0;
        var (lives, scores) = PlayGames(random, 1000, () =>
        {
            Toggle(Key.A, ref nextLeft, random, 0.15, 0.15);
            Toggle(Key.D, ref nextRight, random, 0.15, 0.15);
        });
        // Print has sorted the list, so the last entry is the longest life.
        Assert.True(lives[^1] < LongestBall, $"A ball has been in play for {lives[^1]:0} s.");

        // Blind flipping should win the first prize in about half of the games and the last in
        // about a tenth. A change to the table that moves these shares has changed its difficulty.
        Assert.InRange(ShareAbove(Targets[0], scores), 0.4, 0.6);
        Assert.InRange(ShareAbove(Targets[^1], scores), 0.05, 0.15);
    }

    [Fact]
    public void A_decent_player_has_a_good_game_and_soon_wins_all_prizes()
    {
        Begin();
        var player = new PinballPlayer(table);
        var (lives, scores) = PlayGames(new(1), 500, player.Play);
        // The average life of a ball times the balls of a game is the length of an average game,
        // which should be two to five minutes.
        Assert.InRange(lives.Average() * Pinball.StartBallCount, 120, 300);
        Assert.InRange(ShareAbove(Targets[^1], scores), 0.8, 1);
    }

    [Fact]
    public void Hardly_a_launch_is_lost_before_the_ball_comes_to_a_flipper()
    {
        const int launches = 300;
        const float longEnough = 30;
        Begin();
        var isAtFlipper = false;
        // Registered once for all launches, so the flag must be cleared for each of them.
        ball.GetComponent<Collision2DEnterCollector>()!
            .Register(contact => isAtFlipper |= contact.Other.GetComponent<PinballFlipper>() is not null);
        var random = new Random(1);
        var lost = 0;
        for (var i = 0; i < launches; i++)
        {
            Pinball.RequestRestart();
            Launch((float)random.NextDouble() * 1.6f);
            // Cleared only after the launch, so that a contact from before it doesn't count.
            isAtFlipper = false;
            // Ends at a flipper, at the loss of the ball or after 30 seconds. Only a lower ball
            // count is a lost launch.
            game.Until(() => isAtFlipper || Pinball.CurrentBallCount < Pinball.StartBallCount, longEnough);
            if (Pinball.CurrentBallCount == Pinball.StartBallCount) continue;
            lost++;
            // The next restart should find a ball that is ready to be launched, not one that is
            // still on its way.
            Assert.True(game.Until(() => table.IsWaitingForLaunch, 2), "The next ball is not served.");
        }
        output.WriteLine($"{lost} of {launches} launches are lost.");
        // At most 7 %, which is about 21 of the 300 launches.
        Assert.InRange(lost / (float)launches, 0, 0.07f);
    }

    [Fact]
    public void The_way_over_the_bridge_leads_to_the_star_and_then_to_the_gong()
    {
        const double star = 20000, gong = 75000;
        Begin();
        Launch();
        game.Seconds(0.2f);
        // Out of reach for balls that come from elsewhere.
        Assert.Equal((0, 0), (Hit("BridgeStar", new(0, -0.9f)), Hit("Gong", new(0, -0.9f))));
        // A tuple is evaluated from left to right, so these are three crossings in a row: the
        // first hits the star, the second the gong that it covered, and the third finds nothing.
        Assert.Equal((star, gong, 0), (CrossBridge(), CrossBridge(), CrossBridge()));

        // The next ball doesn't bring them back, but switching off the other stars does.
        LoseBall();
        Assert.True(game.Until(() => table.IsWaitingForLaunch, 3), "The next ball is not served.");
        Launch();
        game.Seconds(0.2f);
        Assert.Equal(0, CrossBridge());
        // Block1 goes off and on again, then Block2 and Block3 go off. One star is still on, so
        // there is no reset and the next crossing scores nothing. Only the hit on Block1 after
        // that switches off the last one.
        foreach (var block in (ReadOnlySpan<string>)["Block1", "Block1", "Block2", "Block3"]) // the second hit switches it on again
            Assert.InRange(Hit(block, new(0, -0.7f)), 1000, star / 2);
        Assert.Equal(0, CrossBridge());
        Assert.InRange(Hit("Block1", new(0, -0.7f)), 1000, star / 2);
        Assert.Equal((star, gong, 0), (CrossBridge(), CrossBridge(), CrossBridge()));

        double CrossBridge()
        {
            (ball.Position, ball.Velocity) = (new(0, -0.9f), new(0, -1));
            game.Seconds(0.1f);
            // Hit drops small steps, but ordinary points can fall into the same step as a prize.
            // Rounding down removes them: 20,150 would become 20,000.
            return Math.Floor(Hit("Bridge", new(0.12f, -1.2f), 0.4f, 12) / 1000) * 1000;
        }
    }

    [Fact]
    public void The_bridge_is_see_through_while_it_hides_the_ball()
    {
        Begin();
        Launch();
        // Without gravity the ball stays where it is put while the colour changes.
        ball.GravityScale = 0;
        var bridge = table.transform.Find("Bridge")!;
        Assert.InRange(OpacityAfter(new(0, 0)), 0.2f, 0.7f);
        Assert.Equal(1, OpacityAfter(new(0, -2)));
        // Five steps at 12 units per second take the ball about one unit up. The same place that
        // made the bridge see-through before must now leave it opaque, because the ball is on top
        // of it.
        Hit("Bridge", new(0.12f, -1.2f), 0.08f, 12); // up the ramp
        Assert.Equal(1, OpacityAfter(new(0, 0)));

        float OpacityAfter(Vector2 offset)
        {
            (ball.Position, ball.Velocity) = (bridge.Position.XY() + offset, default);
            game.Seconds(0.2f);
            return bridge.GetComponent<SpriteRenderer>()!.Color.A;
        }
    }

    [Fact]
    public void Holding_both_flippers_up_does_not_close_the_gap()
    {
        Begin();
        Launch();
        Devices.Set(Key.A, true);
        Devices.Set(Key.D, true);
        // The flippers need this time to come up; only then is the gap as narrow as it gets.
        // LoseBall itself asserts that the ball falls through.
        game.Seconds(0.3f);
        LoseBall();
    }

    [Fact]
    public void The_trail_disappears_with_the_last_ball_and_returns_in_the_next_game()
    {
        Begin();
        var trail = ball.GetComponentInChildren<SmoothLineTrailController>()!.GetComponent<LineRenderer>()!;
        Launch();
        // Makes the ball in play the last one, so its loss ends the game.
        Pinball.CurrentBallCount = 1;
        LoseBall();
        game.Seconds(0.5f);
        Assert.Equal(0, trail.PointCount);
        StartAgain();
        game.Seconds(0.2f);
        Assert.True(trail.PointCount > 2);
    }

    [Fact]
    public void The_unit_and_the_physics_are_restored_even_if_the_ball_is_being_held()
    {
        Begin();
        var hole = Objects.FindAll<PinballWormHole>().Find(hole => hole.name == "WormHole")!;
        Launch();
        (ball.Position, ball.Velocity) = (hole.transform.Position.XY(), default);
        // The hole holds a ball by taking it out of the simulation, which is what the test waits
        // for.
        Assert.True(game.Until(() => !ball.Simulated, 1), "The hole does not catch the ball.");
        game.Seconds(0.5f);

        // Stops the table in the middle of the hold, when the ball's body and scale are in the
        // hands of the hole. They must return to the values with which Begin created the unit.
        table.StopIfNot();
        Assert.Equal((1, 1, true, false), (ball.Mass, ball.Drag, ball.Simulated, ball.IsBullet));
        Assert.Equal(Vector3.One, ball.transform.LocalScale);
        Assert.Equal((new Vector2(0, -9.81f), 2), (Physics.Gravity, Physics.TopSpeed));
        Assert.Empty(ball.GetComponent<IActor>()!.GetDataSet<DS_Blastrix>().ExplosionBlockers);

        // The next visit finds the hole open.
        table.BeginIfNot();
        Launch();
        (ball.Position, ball.Velocity) = (hole.transform.Position.XY(), default);
        Assert.True(game.Until(() => !ball.Simulated, 1), "The hole remains busy.");
    }

    [Fact]
    public void Keys_and_mouse_buttons_move_the_flippers_and_launch_the_ball()
    {
        Begin();
        ball.GravityScale = 0; // it stays away from the flippers
        // Both places are 100 pixels from a side of the screen.
        var (left, right) = (new Vector2(100, 1000), new Vector2(Screen.Width - 100, 1000));
        Launch();
        Assert.Equal("right", Raised(() => Devices.Set(Key.D, true), () => Devices.Set(Key.D, false)));
        Assert.Equal("left", Raised(() => Devices.Set(Key.Left, true), () => Devices.Set(Key.Left, false)));
        Assert.Equal("left right", Raised(() => Press(Key.A, Key.D, true), () => Press(Key.A, Key.D, false)));
        Assert.Equal("left", Raised(() => Click(MouseButton.Left, left, true), () => Click(MouseButton.Left, left, false)));
        Assert.Equal("right", Raised(() => Click(MouseButton.Right, right, true), () => Click(MouseButton.Right, right, false)));

        // Returns the names of the flippers that are up while the input is held, from left to
        // right.
        string Raised(Action press, Action release)
        {
            press();
            game.Seconds(0.2f);
            // The flippers turn in opposite directions, hence the absolute angle. The query runs
            // only when the names are joined, so that must happen before the release.
            var raised = Objects.FindAll<PinballFlipper>().Where(flipper => MathF.Abs(flipper.GetComponent<HingeJoint>()!.Angle) > 40);
            var names = string.Join(' ', raised.OrderBy(flipper => flipper.transform.Position.X)
                .Select(flipper => flipper.name == "LeftFlipper" ? "left" : "right"));
            release();
            // Gives the flippers time to fall back, or the next call would still count them as
            // raised.
            game.Seconds(0.6f);
            return names;
        }

        static void Press(Key one, Key other, bool down)
        {
            Devices.Set(one, down);
            Devices.Set(other, down);
        }

        static void Click(MouseButton button, Vector2 place, bool down)
        {
            Devices.Move(place);
            Devices.Set(button, down);
        }
    }

    [Theory]
    [InlineData(0.02f, 0.7f, 1.9f)]    // hardly a touch: it also gets into play, beside the lanes
    [InlineData(0.5f, 0, 0.7f)]
    [InlineData(0.9f, -0.8f, 0)]
    [InlineData(2, -1.6f, -0.8f)]      // held for longer than the spring takes
    public void The_pull_chooses_the_lane_that_the_ball_falls_through(float seconds, float left, float right)
    {
        // The height of the lanes. The ball starts below it, so the test first waits until it is
        // clearly above and only then for its way down. A longer pull carries it further to the
        // left.
        const float lanes = 3.488f;
        Begin();
        Launch(seconds);
        Assert.True(game.Until(() => ball.Position.Y > lanes + 0.3f, 2), "The ball does not reach the top.");
        Assert.True(game.Until(() => ball.Position.Y < lanes, 3), "The ball does not come down.");
        Assert.InRange(ball.Position.X, left, right);
    }

    // The sooner it flips, the straighter the ball goes.
    [Theory]
    [InlineData(Key.A, 0.28f, "BridgeStar")]    // the ramp leaves room for a bad aim
    [InlineData(Key.A, 0.35f, "BridgeStar")]
    [InlineData(Key.A, 0.32f, "Lit")]           // the gong behind it takes a better one
    [InlineData(Key.A, 0.35f, "Lit")]
    [InlineData(Key.A, 0.53f, "Block")]
    [InlineData(Key.A, 0.63f, "LaneSling")]
    [InlineData(Key.D, 0.34f, "Block3")]
    [InlineData(Key.D, 0.4f, "Block1")]
    [InlineData(Key.D, 0.63f, "hole")]
    public void The_moment_of_the_flip_decides_where_a_caught_ball_goes(Key key, float hitAt, string target)
    {
        Begin();
        // Mirrors the distances, so that they count from the hinge towards the tip on both sides.
        var side = key == Key.A ? 1 : -1;
        var hinge = Objects.FindAll<PinballFlipper>()
            .Find(flipper => flipper.name == (side > 0 ? "LeftFlipper" : "RightFlipper"))!.transform.Position.XY();
        Launch();
        Devices.Set(key, true);
        game.Seconds(0.3f);
        // Takes the star away as if it had been hit, because it would stop the ball before what
        // lies behind it.
        if (target == "Lit") table.transform.Find("BridgeStar")!.sceneObject.SetActive(false);
        (ball.Position, ball.Velocity) = (hinge + new Vector2(0.5f * side, 1), default);
        game.Seconds(1.5f);
        Assert.True(ball.Velocity.Length() < 0.1f, "The raised flipper does not hold the ball.");
        // A ball at rest on a raised flipper must not go on earning points.
        var score = Pinball.TotalScore;
        game.Seconds(1);
        Assert.Equal(score, Pinball.TotalScore);

        var hit = "";
        // Collects the names of everything touched. The target has to be only a part of this text,
        // so "Block" accepts any block while "Block1" needs that one.
        ball.GetComponent<Collision2DEnterCollector>()!.Register(contact => hit += contact.Other.sceneObject.name + ' ');
        Devices.Set(key, false);
        // The lowered flipper lets the ball roll towards the tip. On the right, a ball 0.4 to the
        // left of the hinge gives -0.4 times -1, which is 0.4.
        Assert.True(game.Until(() => (ball.Position.X - hinge.X) * side > hitAt, 2));
        Devices.Set(key, true);
        // Being caught in a hole is no contact, so it is noted separately. The result of the wait
        // is ignored because the final assertion also shows what was hit instead.
        game.Until(() =>
        {
            if (!ball.Simulated) hit += "hole";
            return hit.Contains(target);
        }, 0.6f);
        Assert.Contains(target, hit);
    }

    void Begin()
    {
        // A minimal unit with the parts that the table works with; its drag of 1 is also what it
        // must get back after a visit.
        GameContent.Load(ContentFile.FromText("test/PinballUnit.json", """
            { "blueprint": {
                "layer": "Player",
                "components": [
                  { "type": "CoreActor", "tags": ["Player"] }, "CoreManifest", "Collision2DEnterCollector",
                  { "type": "MNF_Blastrix", "physicsDataset": { "Collision2DCollector": "." } },
                  { "type": "ACS_BlastrixMovementController", "defaultMovementModule": "Crawl" },
                  { "type": "Body", "drag": 1 }, { "type": "CircleCollider", "radius": 0.32 } ],
                "children": [{ "name": "Crawl", "components": ["CoreActor", "CoreManifest", "MNF_BlastrixMovementModule"] }] } }
            """));
        GlobalDataSets.SetDataSet(new MainFlowDataSet { IsApplicationInjected = true, IsApplicationPrepared = true });
        GameContent.InstallItemRegistry();
        GlobalDataSets.SetDataSet<IGOPool>(new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>());
        Clock.FixedStep = Step;

        var unit = Start<CoreActor>("PinballUnit");
        // The table is not handed its ball, so the unit has to be known as the player's before the
        // table begins.
        BRIXPlayerHelper_Blastrix.BlastrixActor = unit;
        ball = unit.GetComponent<Body>()!;
        table = Start<PinballActor>("PinballTable");
        Pinball.CanInput = true;
    }

    /// <summary>
    /// Clones the blueprint, so the asset stays unchanged, and initializes the actor before it
    /// begins.
    /// </summary>
    static T Start<T>(string blueprint) where T : Actor
    {
        var actor = Objects.Clone(Assets.Find<SceneObject>(blueprint)!).GetComponent<T>()!;
        actor.InitializeIfNot();
        actor.BeginIfNot();
        return actor;
    }

    /// <summary>
    /// Holds the plunger's key for that time and waits until the ball has left. Fails if no ball is
    /// launched within a second of the release.
    /// </summary>
    void Launch(float seconds = 1.6f)
    {
        Pinball.CanInput = true;
        Devices.Set(Key.Space, true);
        game.Seconds(seconds);
        Devices.Set(Key.Space, false);
        Assert.True(game.Until(() => !table.IsWaitingForLaunch, 1));
    }

    void StartAgain()
    {
        Pinball.RequestRestart();
        Launch();
    }

    /// <summary>Drops the ball between the flippers.</summary>
    void LoseBall()
    {
        var balls = Pinball.CurrentBallCount;
        (ball.Position, ball.Velocity) = (new(-0.392f, -2.5f), default);
        Assert.True(game.Until(() => Pinball.CurrentBallCount < balls, 2), "The ball does not fall through.");
    }

    /// <summary>
    /// Shoots the ball upwards from that offset to a part of the table. Returns the points, without those of ordinary hits.
    /// </summary>
    double Hit(string part, Vector2 from, float seconds = 0.1f, float speed = 8)
    {
        // Gains are judged step by step: steps of 150, 20,000 and 300 points return 20,000.
        const int ordinary = 1000;
        var (points, score) = (0.0, Pinball.TotalScore);
        (ball.Position, ball.Velocity) = (table.transform.Find(part)!.Position.XY() + from, new(0, speed));
        for (var time = 0f; time < seconds; time += Step)
        {
            game.Frames(1, Step);
            if (Pinball.TotalScore - score >= ordinary) points += Pinball.TotalScore - score;
            score = Pinball.TotalScore;
        }
        return points;
    }

    /// <summary>Returns the sorted seconds of all balls and points of all games.</summary>
    (List<double> Lives, List<double> Scores) PlayGames(Random random, int balls, Action flip)
    {
        // The number is a minimum, because a game that has begun is played to its end.
        if (int.TryParse(Environment.GetEnvironmentVariable("BLASTRIX_PINBALL"), out var asked)) balls = asked;
        List<double> lives = [], scores = [];
        while (lives.Count < balls)
        {
            Pinball.RequestRestart();
            while (Pinball.CurrentBallCount > 0) lives.Add(PlayBall(random, flip));
            scores.Add(Pinball.TotalScore);
        }
        // Print sorts these lists in place, and the callers rely on that order.
        Print("seconds per ball", lives);
        Print("points per game", scores);
        output.WriteLine($"Games that win each prize: {string.Join(", ", Targets.Select(target => $"{ShareAbove(target, scores):0%}"))}");
        return (lives, scores);
    }

    /// <summary>Launches with a random pull and plays until the ball is lost. Returns its seconds in play.</summary>
    double PlayBall(Random random, Action flip)
    {
        var (balls, seconds, rest, nextPull) = (Pinball.CurrentBallCount, 0.0, 0.0, 0.0);
        while (Pinball.CurrentBallCount == balls)
        {
            // Zero in nextPull lets the key go down at once. The average pull is itself drawn
            // between 0.8 and 1.8 seconds, so weak and full launches both occur.
            if (table.IsWaitingForLaunch) Toggle(Key.Space, ref nextPull, random, 0.8 + random.NextDouble(), 0.1);
            else
            {
                Devices.Set(Key.Space, false);
                flip();
                seconds += Step;
                // Counts only uninterrupted rest; one faster step sets it back to zero.
                rest = ball.Velocity.Length() < 0.3f ? rest + Step : 0;
            }
            game.Frames(1, Step);
            // Slightly outside the walls, so a ball that gets through one is reported with its
            // place.
            Assert.True(MathF.Abs(ball.Position.X) < 2.8f && MathF.Abs(ball.Position.Y) < 4.8f,
                $"The ball has left the table at {ball.Position}.");
            Assert.True(rest < LongestRest && seconds < EndlessBall,
                $"The ball has been in play for {seconds:0} s and hangs at {ball.Position}.");
        }
        return seconds;
    }

    /// <summary>Holds and releases the key for random times around these averages.</summary>
    static void Toggle(Key key, ref double next, Random random, double held, double released)
    {
        if (Clock.Now < next) return;
        var isHeld = !Keyboard.IsHeld(key);
        Devices.Set(key, isHeld);
        // Between zero and twice the average, evenly spread: an average of 0.15 gives 0 to 0.3
        // seconds. The caller keeps the time of the next change for each key.
        next = Clock.Now + (isHeld ? held : released) * 2 * random.NextDouble();
    }

    /// <summary>
    /// A score equal to the target counts as reached. The list must not be empty, and the cast
    /// avoids an integer division.
    /// </summary>
    static double ShareAbove(double target, List<double> scores) => scores.Count(score => score >= target) / (double)scores.Count;

    void Print(string what, List<double> values)
    {
        values.Sort();
        // The index is rounded down: of 1000 values, the 25% mark is at 0.25 * 999, so entry 249.
        var shares =
            new[] { 0, 0.1, 0.25, 0.5, 0.75, 0.9, 1 }.Select(share => $"{share:0%}: {values[(int)(share * (values.Count - 1))]:0}");
        output.WriteLine($"{values.Count} {what}: {string.Join(", ", shares)}");
    }
}
