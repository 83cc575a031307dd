using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>Plays the story's chapters in their real places, and cuts them short in every way.</summary>
public class ChapterTests : GameStart
{
    const string Right = "down D\nuntil DialoguePanel/Bubble\nup D";

    /// <summary>What must have happened before a chapter, its steps in order, and the mission that it completes.</summary>
    record Chapter(string Before, string[] Steps, string Mission);

    static readonly Dictionary<string, Chapter> chapters = new()
    {
        ["Robot"] = new("unlock MiniMapAbility",
            ["map FirstMap\nput -7.5 -24.5 0\nuntil Rescue", "push Rescue\nwait 1.3", "until DialoguePanel/Bubble", "read"], "RescueRobot"),
        ["Cell"] = new("story 2", ["map Dozidirer\nput -0.5 -385.5 0", "until DialoguePanel/Bubble", "read"], "FindEnergyCell"),
        ["Door"] = new("story 2\ncomplete FindEnergyCell",
            ["map FirstMap\nput 0.6 -389.5 0", "until DialoguePanel/Bubble", "read", "wait 1\nput -3.8 -390 0", "wait 4"], "BringEnergyCell"),
        ["Wings"] = new("story 4", ["map Dozidirer\nput -3 -655.5 0\ndown D\nwait 0.8\nup D", "push Great"], "FindWings"),
        ["Rocket"] = new("story 5\ngive RocketFuel 210", [$"map Beach\nput -1.5 -365.5 0\n{Right}", "read\nwait 3", "state Base"], "LaunchRocket"),
        ["Moon"] = new("story 5\ncomplete FindRocket\ncomplete LaunchRocket\nopen-section LavaSkinStory",
            [$"map Moon\nput -3.5 -230.5 0\n{Right}", "read\nwait 1", "wait 2"], "FindLavaSkin"),
        ["Core"] = new("story 6\nskin LavaSkin\ncomplete PassLavaGate",
            ["map FirstMap\nput 0 -990 0\nwait 0.5", "until DialoguePanel/Bubble", "read"], "ReachCore"),
    };

    static Actor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    static IBlastrixMovementController Movement => Unit.GetDataSet<IBlastrixMovementController>();
    static IMissionsController Missions => GlobalServices.GetService<IMissionsController>();
    static float Health => Unit.GetDataSet<IBlastrixAttributeProvider>().HealthAttribute!.Current;
    static string Line => DS_DialogueSystem.GlobalSingle.ActiveDialogue?.DialogueText ?? "";

    /// <summary>By default each chapter is cut short once; BLASTRIX_STORY=all tries every way out at every step.</summary>
    public static IEnumerable<object[]> Interruptions => Environment.GetEnvironmentVariable("BLASTRIX_STORY") == "all"
        ? from chapter in chapters
          from steps in Enumerable.Range(1, chapter.Value.Steps.Length - 1)
          from way in new[] { "home", "wreck", "quit" }
          select new object[] { chapter.Key, steps, way }
        : [["Robot", 2, "home"], ["Cell", 2, "wreck"], ["Door", 3, "home"], ["Wings", 1, "home"], ["Rocket", 2, "wreck"], ["Moon", 1, "quit"], ["Core", 2, "home"]];

    [Theory, MemberData(nameof(Interruptions))]
    public void A_chapter_that_is_cut_short_frees_the_unit_and_can_be_finished(string name, int stepsPlayed, string way)
    {
        var (before, steps, mission) = chapters[name];
        Begin(before);
        Play(string.Join('\n', steps[..stepsPlayed]));
        if (way == "quit")
        {
            Quit();
            Start();
            Play("wait 3");
        }
        else Play(way == "home" ? "raise RequestRebase" : "wreck");
        GoOutAgain(isHome: way == "quit");

        Assert.False(Movement.IsMovementFrozen);
        Assert.Same(Movement.DefaultModule, Movement.ActiveModule);
        Assert.False(Unit.GetDataSet<BasePhysicsDataSet>().Collider!.IsTrigger);
        Assert.Empty(Unit.GetDataSet<DS_Blastrix>().ExplosionBlockers);
        Assert.Equal(Vector3.One, Unit.MovementTransform.LocalScale);
        Assert.DoesNotContain(Objects.FindAll<RigCamera>(), camera => camera.IsActiveAndEnabled && camera.Priority > EnCameraDataset.ActivePriority);

        if (!Missions.IsMissionCompleted(Item(mission))) Play(string.Join('\n', steps));
        Assert.True(Missions.IsMissionCompleted(Item(mission)));
        if (name == "Rocket") Assert.True(Item("Moon").GetDataSet<DS_LockedItem>().IsUnlocked);
        if (name != "Door") return;
        Play("put -3.8 -390 0\nwait 5\nput 0 -390 0\nwait 1");
        Assert.True(BRIXPlayerHelper_Blastrix.Depth > 392, "The door is still shut.");
    }

    [Fact]
    public void The_great_door_opens_Dozidirer_and_reminds_once_in_45_seconds()
    {
        Begin("put 0.6 -389.5 0\nread");
        Assert.True(Item("Dozidirer").GetDataSet<DS_LockedItem>().IsUnlocked);
        Play("put 0.6 -386.5 0\nwait 4");
        Assert.Equal("", Line);
        Play("wait 45\nput 0.6 -386.5 0\nwait 4");
        Assert.Contains("Dozidirer", Line);
    }

    [Fact]
    public void The_lava_gate_says_once_a_run_what_is_left_to_do_and_lets_only_the_lava_skin_through()
    {
        Begin("story 4\nown CountUpgrade 15\nown CargoUpgrade 15"); // enough to dig through the river's bed in one run
        (string Progress, string Advice)[] visits =
        [
            ("", "sitting in"),
            ("", "Still lava"),
            ("complete FindRocket\ncomplete LaunchRocket", "came back without"),
            ("story 6", "when worn"),
        ];
        foreach (var (progress, advice) in visits)
        {
            Play($"{progress}\nput 0 -837 0\nuntil DialoguePanel/Bubble");
            Assert.Contains(advice, Line);
            var health = Health;
            Play("read\nput 0 -837 0\nwait 2");
            Assert.Equal("", Line);
            Assert.True(Health < health, "The lava does not burn.");
            Assert.InRange(BRIXPlayerHelper_Blastrix.Depth, 839, 840);
            Play("raise RequestRebase");
            GoOutAgain();
        }

        Play("skin LavaSkin\nput 0 -837 0\nread\nwait 2\ntap Space\ntimeout 240\nautostory ReachCore");
        Assert.True(Missions.IsMissionCompleted(Item("PassLavaGate")));
        Assert.True(Missions.IsMissionCompleted(Item("ReachCore")));
    }

    [Fact]
    public void No_bomb_carries_the_unit_through_a_closed_gate()
    {
        Begin("put 0.6 -389.5 0\nread");
        var everything = Environment.GetEnvironmentVariable("BLASTRIX_STORY") == "all";
        foreach (var bomb in BombPlayCommands.AllBombs.Where(bomb => everything || bomb.name is "Sawing" or "DeadlyWorm" or "DemolitionDriller"))
        {
            Play($"put 0.6 -389.5 0\nbomb {bomb.name}\ndown S\nwait 0.3\ntap Space");
            for (var frame = 0; frame < 300; frame++)
            {
                game.Frames();
                Assert.True(BRIXPlayerHelper_Blastrix.Depth < 391, $"{bomb.name} gets through.");
                if (Line != "") Play("read");
            }
            Play("up S\nbomb DefaultBomb");
            Assert.True(game.Until(() => Unit.GetDataSet<DS_Blastrix>().ActiveUsableInstance is null, 45), $"{bomb.name} never ends.");
        }
    }

    [Fact]
    public void Fuel_that_was_lost_returns_to_the_first_pockets()
    {
        Begin("map Beach");
        foreach (var pocket in Pockets())
        {
            var (saved, drops) = (pocket.GetDataSet<DS_FluidGroupControlPersistent>(), pocket.GetDataSet<DS_FluidGroupControl>().FluidDefaultPositions);
            (saved.FluidPositions, saved.FluidCollected) = (drops, [.. drops.Select((_, index) => pocket.name != "FuelPocket6" || index >= 3)]);
            saved.SaveData(null);
        }

        ExpectError("Existing: 3, Required: 5");
        Play("give RocketFuel 205\nmap Moon\nmap Beach");
        Assert.Equal([2, 0, 0, 0, 0, 3], Pockets().Select(pocket => pocket.GetDataSet<DS_FluidGroupControlPersistent>().FluidCollected.Count(taken => !taken)));

        static List<Actor_FluidGroup> Pockets() => Objects.FindAll<State_RunMapPlaces>().Single().PreparePlaces<Actor_FluidGroup>();
    }

    [Fact]
    public void The_Beach_lends_its_gun_for_one_run()
    {
        Begin("map Beach\nput 0 -102.5 0\nwait 1");
        Assert.Equal(3, Item("MobileLaserGun").GetCountInDefaultInventory());
        Play("raise RequestRebase");
        GoOutAgain();
        Assert.Equal(0, Item("MobileLaserGun").GetCountInDefaultInventory());
    }

    static ItemKeyProvider Item(string name) => Assets.Find<ItemKeyProvider>(name)!;

    void Begin(string commands)
    {
        Start();
        Play($"state Release\nnolevels\npower 1000\n{commands}");
    }

    /// <summary>Answers whatever stands between the end of a run and the HUD of the next one.</summary>
    void GoOutAgain(bool isHome = false)
    {
        var wasHome = isHome;
        Assert.True(game.Until(() =>
        {
            Objects.FindAll<Button>().Find(button => button.name is "Sell" or "Release" or "Great" && button.IsActiveAndEnabled)?.Click();
            wasHome |= !BrixGameStateProvider.IsPlayerReleased;
            if (BrixGameStateProvider.PlayerInBase && Unit.IsAlive()) EventRegistry.Raise("RequestRelease");
            return wasHome && BrixGameStateProvider.IsPlayerReleased;
        }, 40), "The next run never begins.");
        Play("until GoHome\nwait 1");
    }
}
