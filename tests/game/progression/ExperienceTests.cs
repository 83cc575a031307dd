using Engine;

namespace Blastrix.Tests;

public class ExperienceTests : LevelledGame
{
    public class Listener : Component
    {
        public AsyncEventField<PlayerLevelChangedArgs> LevelChanged = new();
    }

    static int[] FloatingScores => [.. Objects.FindAll<FloatingScoreText>()
        .Where(text => text.sceneObject.IsActive && text.name.StartsWith("ScoreText"))
        .Select(text => int.Parse(text.GetComponent<WorldText>()!.Text)).Order()];

    static void RaiseOnUnit<T>(string key, T argument) => EventRegistry<T>.Raise(BRIXPlayerHelper_Blastrix.BlastrixActor!, key, argument);

    [Fact]
    public void The_first_blast_floats_its_score_and_replayed_holes_earn_nothing()
    {
        StartRun();
        Play("down S\ntap Space\nup S");
        Assert.True(game.Until(() => FloatingScores.Length > 0, 3));
        game.Seconds(0.4f);
        var earned = Exp.TotalExpCount;
        Assert.Equal(earned, FloatingScores.Sum());

        Quit();
        StartAndLoadMap();
        Play("push Dig\nstate Release\nwait 2");
        Assert.Equal(earned, Exp.TotalExpCount);
    }

    [Fact]
    public void Score_that_arrives_in_pieces_counts_once_and_is_shared_out_over_the_walls()
    {
        StartRun();
        List<int> gains = [];
        Exp.OnExpGained += gains.Add;
        RaiseOnUnit("GainScore", 3);
        game.Frames();
        RaiseOnUnit("GainScore", 4);
        game.Seconds(0.2f);
        Assert.Equal([7], gains);
        Assert.Equal([7], FloatingScores);

        Play("put -10 -12 1.5\nwait 2");
        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        RaiseOnUnit<RadialScoreRequest>("GainRadialScore", new(unit, 60, 1, new(-10, -12, 0)));
        RaiseOnUnit<RadialScoreRequest>("GainRadialScore", new(unit, 40, 5, new(-10, -12, 0)));
        game.Seconds(0.9f);
        Assert.Equal([7, 100], gains);
        Assert.Equal([14, 14, 14, 14, 14, 14, 16], FloatingScores);
    }

    // The zigzag crosses the borders of cells, where an explosion touches some cells without removing anything.
    [Fact]
    public void A_score_floats_where_its_blast_was()
    {
        StartRun();
        Play("power 40\nput 0 -1 0.5\nwait 1\ndown S");
        for (var i = 0; i < 14; i++)
        {
            Play(i % 6 == 0 ? "up A\ndown D" : i % 6 == 3 ? "up D\ndown A" : "wait 0");
            Play("tap Space\nwait 0.4");
            var unit = BRIXPlayerHelper_Blastrix.BlastrixActor!.MovementTransform.Position;
            foreach (var text in Objects.FindAll<FloatingScoreText>())
                if (text.sceneObject.IsActive && text.name.StartsWith("ScoreText"))
                    Assert.InRange((text.transform.Position - unit).Length(), 0, 2.2f);
            game.Seconds(0.7f);
        }
    }

    [Fact]
    public void Levels_are_paid_one_by_one_and_each_waits_for_the_listeners_of_the_last()
    {
        StartRun(ContentFile.FromText("LevelListener.json", """
            { "blueprint": { "components": [{ "type": "Listener", "LevelChanged": { "key": "PlayerLevelChanged", "address": "Global" } }] } }
            """));
        var listener = Objects.Clone(Assets.Find<SceneObject>("LevelListener")!).GetComponent<Listener>()!.LevelChanged;
        List<int> levels = [];
        listener.TryRegisterEvent(null, (_, args) => levels.Add(args.NewLevel), 1, null);

        Exp.AddExp(Table.GetRequiredExp(0) + Table.GetRequiredExp(1));
        Exp.AddExp(Table.GetRequiredExp(2) + 5);
        game.Seconds(0.5f);
        Assert.Equal([1], levels);
        Assert.Equal(CoinsOfLevels(1, 1), Coins);

        for (var frame = 0; frame < 10; frame++)
        {
            listener.FinishOperation();
            game.Frames();
        }
        Assert.Equal([1, 2, 3], levels);
        Assert.Equal(CoinsOfLevels(1, 3), Coins);
        Play($"until \"5/{Table.GetRequiredExp(3)}\"\nuntil NewLevel/Look\nshow PausePanel\nwait 0.5");
        Assert.Empty(OnScreen.FindShowing("NewLevel/Look")); // it would stand still over the panel
    }

    [Fact]
    public void A_failing_listener_costs_no_reward_and_stops_no_later_level()
    {
        StartRun();
        ExpectError("broken listener");
        Exp.OnLevelChanged += (_, _) => throw new InvalidOperationException("broken listener");
        Play("level 2");
        Assert.Equal(CoinsOfLevels(1, 2), Coins);
    }

    [Fact]
    public void Blocked_experience_is_dropped_and_a_loss_stops_at_the_start_of_the_level()
    {
        StartRun();
        Table.IsExpGainBlocked = true;
        Exp.AddExp(100_000);
        Table.IsExpGainBlocked = false;
        Exp.AddExp(3);
        Exp.AddExp(-5);
        Assert.Equal(0, Exp.PlayerLevel);
        Assert.Equal(0, Exp.ExpCountInLevel);
        Assert.Equal(-2, Exp.TotalExpCount);
    }

    [Fact]
    public void The_level_of_an_older_save_is_taken_over_once()
    {
        var old = new SaveStore(saves);
        old.Save("Global-IntVar-PlayerLevel", "Default.save", new IntVar { Value = 7 });
        old.Flush();
        StartAndLoadMap();
        Kill();
        Assert.False(new SaveStore(saves).Contains("Global-IntVar-PlayerLevel", "Default.save"));
        StartAndLoadMap();
        Assert.Equal(7, Exp.PlayerLevel);
    }
}
