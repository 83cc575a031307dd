using System.Numerics;
using Engine;
using Norvane;
using Xunit.Abstractions;

namespace Blastrix.Tests;

/// <summary>
/// The real table with a plain unit as its ball, without the rest of the game. BLASTRIX_PINBALL=1000 plays that many balls, and prints how long
/// they lasted and what the games scored.
/// </summary>
public class PinballTableTests(ITestOutputHelper output) : GameTest
{
    const float Step = 0.01667f, LongestBall = 180, EndlessBall = 1000, LongestRest = 5;
    const int SampledBalls = 300;

    Body ball = null!;
    PinballActor table = null!;

    DS_PinballGlobal Pinball => table.PinballGlobal;

    [Fact]
    public void Balls_neither_hang_nor_escape_and_the_prizes_are_within_reach()
    {
        Begin();
        var random = new Random(1);
        double nextLeft = 0, nextRight = 0;
        var (lives, scores) = PlayGames(random, SampledBalls, () =>
        {
            Toggle(Key.A, ref nextLeft, random, 0.2, 0.7);
            Toggle(Key.D, ref nextRight, random, 0.2, 0.7);
        });
        Assert.True(lives[^1] < LongestBall, $"A ball has been in play for {lives[^1]:0} s.");

        var targets = Assets.Find<SceneObject>("PinballCave")!.GetComponent<Actor_PinballCave>()!.Prizes.Select(prize => prize.ScoreTarget).ToArray();
        // Half of them, and a tenth.
        Assert.InRange(ShareAbove(targets[0]), 0.35, 0.65);
        Assert.InRange(ShareAbove(targets[^1]), 0.02, 0.2);

        double ShareAbove(double target) => scores.Count(score => score >= target) / (double)scores.Count;
    }

    [Fact]
    public void A_beginner_has_time_to_play()
    {
        Begin();
        var random = new Random(1);
        var beginner = new Beginner(table, ball, random);
        var (lives, _) = PlayGames(random, SampledBalls / 3, beginner.Play);
        Assert.InRange(lives[lives.Count / 2], 20, 60);
        Assert.True(lives[lives.Count / 10] > 10, "Some balls are lost almost at once.");
    }

    [Fact]
    public void The_worm_saves_each_ball_once()
    {
        Begin();
        for (var balls = Pinball.StartBallCount; balls > Pinball.StartBallCount - 2; balls--)
        {
            Launch();
            Drop();
            Assert.True(game.Until(() => !ball.Simulated, 1), "The worm does not catch the ball.");
            Assert.True(game.Until(() => ball.Simulated, 3) && ball.Position.Y > 0, "The ball does not come back.");
            Assert.Equal(balls, Pinball.CurrentBallCount);

            Drop();
            Assert.True(game.Until(() => Pinball.CurrentBallCount < balls, 1), "The ball is not lost.");
            Assert.True(game.Until(() => table.IsWaitingForLaunch, 3));
        }

        // A new game begins while the worm still has the ball.
        Launch();
        Drop();
        Assert.True(game.Until(() => !ball.Simulated, 1));
        Pinball.RequestRestart();
        game.Seconds(3);
        Assert.True(table.IsWaitingForLaunch);
        Assert.Equal(0, Vector2.Distance(Pinball.KickStartPoint.Position.XY(), ball.Position), 0.1f);

        void Drop() => (ball.Position, ball.Velocity) = (new(-0.392f, -3.9f), new(0, -4));
    }

    [Fact]
    public void Holding_both_flippers_up_does_not_close_the_gap()
    {
        Begin();
        Launch();
        Devices.Set(Key.A, true);
        Devices.Set(Key.D, true);
        game.Seconds(0.3f);
        (ball.Position, ball.Velocity) = (new(-0.392f, -2.5f), default);
        Assert.True(game.Until(() => !ball.Simulated, 2), "The ball rests on the tips.");
    }

    [Fact]
    public void The_unit_and_the_physics_are_restored_even_if_the_ball_is_being_held()
    {
        Begin();
        var hole = Objects.FindAll<PinballWormHole>().Find(hole => hole.name == "WormHole")!;
        Launch();
        (ball.Position, ball.Velocity) = (hole.transform.Position.XY(), default);
        Assert.True(game.Until(() => !ball.Simulated, 1), "The hole does not catch the ball.");
        game.Seconds(0.5f);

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
    public void A_repeated_shot_pays_less_and_the_others_more_until_the_next_game()
    {
        Begin();
        var (hole, block) = (Find<PinballWormHole>("WormHole"), Find<PinballYellowBlockBouncer>("Block2"));
        var values = new[] { "WormHoleValue", "BellValue", "BlocksValue" }.Select(Find<PinballShot>).ToArray();
        Launch();
        Assert.Equal("5K 5K 15K", Printed());
        Assert.Equal(5000, Swallow());
        Assert.Equal("1K 10K 25K", Printed());
        Assert.Equal(1000, Swallow());
        Assert.Equal("1K 20K 35K", Printed());

        (ball.Position, ball.Velocity) = (block.transform.Position.XY() - new Vector2(0, 0.6f), new(0, 6));
        Assert.True(game.Until(() => !block.IsToggleActive, 1));
        Pinball.RequestRestart();
        game.Frames(2, Step);
        Assert.True(block.IsToggleActive);
        Assert.Equal("5K 5K 15K", Printed());

        string Printed() => string.Join(' ', values.Select(value => value.GetComponent<WorldText>()!.Text));

        double Swallow()
        {
            (ball.Position, ball.Velocity) = (hole.transform.Position.XY(), default);
            var score = Pinball.TotalScore;
            Assert.True(game.Until(() => !ball.Simulated, 1), "The hole does not catch the ball.");
            var gain = Pinball.TotalScore - score;
            Assert.True(game.Until(() => ball.Simulated, 3));
            ball.Position = Vector2.Zero;
            ball.Simulated = false;
            game.Seconds(1.5f); // until the hole is open again
            ball.Simulated = true;
            return gain;
        }

        static T Find<T>(string name) where T : Component => Objects.FindAll<T>().Find(part => part.name == name)!;
    }

    [Fact]
    public void A_target_that_is_hit_again_remains_lit()
    {
        Begin();
        var block = Objects.FindAll<PinballYellowBlockBouncer>().Find(block => block.name == "Block2")!;
        Launch();
        for (var hit = 0; hit < 2; hit++)
        {
            var score = Pinball.TotalScore;
            (ball.Position, ball.Velocity) = (block.transform.Position.XY() - new Vector2(0, 0.6f), new(0, 6));
            Assert.True(game.Until(() => Pinball.TotalScore > score, 1), "The ball does not reach the target.");
            Assert.Equal((false, true), (block.IsToggleActive, block.GetComponentInChildren<PinballLight>()!.IsOn));
        }
    }

    [Fact]
    public void Keys_and_mouse_buttons_move_the_flippers_and_launch_the_ball()
    {
        Begin();
        ball.GravityScale = 0; // it stays away from the flippers
        var (left, right) = (new Vector2(100, 1000), new Vector2(Screen.Width - 100, 1000));
        Launch();
        Assert.Equal("right", Raised(() => Devices.Set(Key.D, true), () => Devices.Set(Key.D, false)));
        Assert.Equal("left", Raised(() => Devices.Set(Key.Left, true), () => Devices.Set(Key.Left, false)));
        Assert.Equal("left right", Raised(() => Press(Key.A, Key.D, true), () => Press(Key.A, Key.D, false)));
        Assert.Equal("left", Raised(() => Click(MouseButton.Left, left, true), () => Click(MouseButton.Left, left, false)));
        Assert.Equal("right", Raised(() => Click(MouseButton.Right, right, true), () => Click(MouseButton.Right, right, false)));

        string Raised(Action press, Action release)
        {
            press();
            game.Seconds(0.2f);
            var raised = Objects.FindAll<PinballFlipper>().Where(flipper => MathF.Abs(flipper.GetComponent<HingeJoint>()!.Angle) > 40);
            var names = string.Join(' ', raised.OrderBy(flipper => flipper.transform.Position.X).Select(flipper => flipper.name == "LeftFlipper" ? "left" : "right"));
            release();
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
        const float lanes = 3.488f;
        Begin();
        Launch(seconds);
        Assert.True(game.Until(() => ball.Position.Y > lanes + 0.3f, 2), "The ball does not reach the top.");
        Assert.True(game.Until(() => ball.Position.Y < lanes, 3), "The ball does not come down.");
        Assert.InRange(ball.Position.X, left, right);
    }

    // The sooner it flips, the straighter the ball goes.
    [Theory]
    [InlineData(Key.A, 0.36f, "Bell")]
    [InlineData(Key.A, 0.55f, "Block2")]
    [InlineData(Key.A, 0.7f, "Bumper3")]
    [InlineData(Key.D, 0.35f, "Block2")]
    [InlineData(Key.D, 0.49f, "Block1")]
    [InlineData(Key.D, 0.73f, "WormHole")]
    public void The_moment_of_the_flip_decides_where_a_caught_ball_goes(Key key, float hitAt, string target)
    {
        Begin();
        var side = key == Key.A ? 1 : -1;
        var hinge = Objects.FindAll<PinballFlipper>().Find(flipper => flipper.name == (side > 0 ? "LeftFlipper" : "RightFlipper"))!.transform.Position.XY();
        Launch();
        Devices.Set(key, true);
        game.Seconds(0.3f);
        (ball.Position, ball.Velocity) = (hinge + new Vector2(0.7f * side, 1), default);
        game.Seconds(1.5f);
        Assert.True(ball.Velocity.Length() < 0.1f, "The raised flipper does not hold the ball.");
        var score = Pinball.TotalScore;
        game.Seconds(1);
        Assert.Equal(score, Pinball.TotalScore);

        var hit = "";
        ball.GetComponent<Collision2DEnterCollector>()!.Register(contact => hit += contact.Other.sceneObject.name + ' ');
        Devices.Set(key, false);
        Assert.True(game.Until(() => (ball.Position.X - hinge.X) * side > hitAt, 2));
        Devices.Set(key, true);
        game.Seconds(0.6f);
        if (!ball.Simulated) hit += "WormHole";
        Assert.Contains(target, hit);
    }

    void Begin()
    {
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
        BRIXPlayerHelper_Blastrix.BlastrixActor = unit;
        ball = unit.GetComponent<Body>()!;
        table = Start<PinballActor>("PinballTable");
        Pinball.CanInput = true;
    }

    static T Start<T>(string blueprint) where T : Actor
    {
        var actor = Objects.Clone(Assets.Find<SceneObject>(blueprint)!).GetComponent<T>()!;
        actor.InitializeIfNot();
        actor.BeginIfNot();
        return actor;
    }

    void Launch(float seconds = 1.6f)
    {
        Pinball.CanInput = true;
        Devices.Set(Key.Space, true);
        game.Seconds(seconds);
        Devices.Set(Key.Space, false);
        Assert.True(game.Until(() => !table.IsWaitingForLaunch, 1));
    }

    /// <summary>Returns the sorted seconds of all balls and points of all games.</summary>
    (List<double> Lives, List<double> Scores) PlayGames(Random random, int balls, Action flip)
    {
        if (int.TryParse(Environment.GetEnvironmentVariable("BLASTRIX_PINBALL"), out var asked)) balls = asked;
        List<double> lives = [], scores = [];
        while (lives.Count < balls)
        {
            Pinball.RequestRestart();
            while (Pinball.CurrentBallCount > 0) lives.Add(PlayBall(random, flip));
            scores.Add(Pinball.TotalScore);
        }
        Print("seconds per ball", lives);
        Print("points per game", scores);
        return (lives, scores);
    }

    /// <summary>Launches with a random pull and plays until the ball is lost. Returns its seconds in play.</summary>
    double PlayBall(Random random, Action flip)
    {
        var (balls, seconds, rest, nextPull) = (Pinball.CurrentBallCount, 0.0, 0.0, 0.0);
        while (Pinball.CurrentBallCount == balls)
        {
            if (table.IsWaitingForLaunch) Toggle(Key.Space, ref nextPull, random, 0.8 + random.NextDouble(), 0.1);
            else
            {
                Devices.Set(Key.Space, false);
                flip();
                seconds += Step;
                rest = ball.Velocity.Length() < 0.3f ? rest + Step : 0;
            }
            game.Frames(1, Step);
            Assert.True(MathF.Abs(ball.Position.X) < 2.8f && MathF.Abs(ball.Position.Y) < 4.8f, $"The ball has left the table at {ball.Position}.");
            Assert.True(rest < LongestRest && seconds < EndlessBall, $"The ball has been in play for {seconds:0} s and hangs at {ball.Position}.");
        }
        return seconds;
    }

    /// <summary>Holds and releases the key for random times around these averages.</summary>
    static void Toggle(Key key, ref double next, Random random, double held, double released)
    {
        if (Clock.Now < next) return;
        var isHeld = !Keyboard.IsHeld(key);
        Devices.Set(key, isHeld);
        next = Clock.Now + (isHeld ? held : released) * 2 * random.NextDouble();
    }

    void Print(string what, List<double> values)
    {
        values.Sort();
        var shares = new[] { 0, 0.1, 0.25, 0.5, 0.75, 0.9, 1 }.Select(share => $"{share:0%}: {values[(int)(share * (values.Count - 1))]:0}");
        output.WriteLine($"{values.Count} {what}: {string.Join(", ", shares)}");
    }

    /// <summary>Flips when the ball arrives, on average 0.15 seconds too early or too late, and never catches it.</summary>
    class Beginner(PinballActor table, Body ball, Random random)
    {
        const double Attention = 0.2, Pause = 0.15, LargestError = 0.45;

        readonly Side[] sides = [.. table.GetComponentsInChildren<PinballFlipper>().Select(flipper => new Side(flipper.transform.Position.XY()))];

        class Side(Vector2 hinge)
        {
            public readonly Vector2 Hinge = hinge;
            public double? FlipsAt;
            public double HeldUntil;
        }

        public void Play()
        {
            foreach (var side in sides)
            {
                if (side.FlipsAt is null && Clock.Now > side.HeldUntil + Pause && SecondsToReach(side) is { } seconds)
                    side.FlipsAt = Clock.Now + seconds + LargestError * (random.NextDouble() + random.NextDouble() + random.NextDouble() - 1.5) / 1.5;
                if (Clock.Now >= side.FlipsAt) (side.FlipsAt, side.HeldUntil) = (null, Clock.Now + 0.12 + 0.15 * random.NextDouble());
                Devices.Set(side.Hinge.X < -0.392f ? Key.A : Key.D, Clock.Now < side.HeldUntil);
            }
        }

        /// <summary>Returns null if the ball will not soon touch the flipper.</summary>
        double? SecondsToReach(Side side)
        {
            const float slope = 0.53f;
            var (way, velocity) = (ball.Position - side.Hinge, ball.Velocity);
            if (side.Hinge.X > -0.392f) (way.X, velocity.X) = (-way.X, -velocity.X);
            var (height, fall) = (way.Y + slope * way.X - 0.5f, -velocity.Y - slope * velocity.X);
            if (way.Y > 1.6f || fall < -0.3f) return null;
            var seconds = height <= 0 ? 0 : height / Math.Max(fall, 0.01f);
            return seconds < Attention && way.X + velocity.X * seconds is > -0.2f and < 1.35f ? seconds : null;
        }
    }
}
