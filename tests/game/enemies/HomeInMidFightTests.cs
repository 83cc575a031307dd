using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>Presses the HUD's home button at the worst moment of each fight, and checks the next run.</summary>
public class HomeInMidFightTests : GameStart
{
    static IActor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    static Body UnitBody => Unit.GetDataSet<BasePhysicsDataSet>().Rigidbody!;
    static string? Camera => Objects.FindAll<CameraRig>().Single().ActiveCamera?.name;

    /// <summary>A script that leads to the moment, and a condition that must also be true then.</summary>
    sealed record Moment(string Name, string Script, Func<bool>? IsThere = null);

    [Fact]
    public void Creatures() =>
        GoHomeAt("unlock JumpAbility\npush AbilityUnlockedPanel/Great\nunlock FrostSkin\nplayed 1200\nmet-turret\npower 100",
            new("a treasure bug runs", "put 0 -54\nwait 2\nput 0 -58\nchase"),
            new("a skeleton strikes", "put 0 -99\nwind-up\nwait 0.6"),
            new("the chief has stopped the clock", "put -1.7 -142", () => Clock.Scale == 0),
            new("a mine bug darts", "put -6 -237 2\nwind-up\nwait 0.8"),
            new("a turret's shell flies", "put 2.5 -443\nwind-up\nwait 0.9"),
            new("a salvo flies", "put -1 -487\nwind-up\nwait 1.9"),
            new("worms dart", "put 12 -603 2\nwind-up\nwait 0.8"),
            new("the unit is pulled onto the chief", "put -1.7 -142", CounterDash),
            new("a chaser bites", "map Dozidirer 3 -21\nwind-up\nwait 0.5"),
            new("spiders bite", "put -4.5 -244\nwind-up\nwait 0.5"),
            new("an imp's fuse burns", "put -7.5 -436\nwind-up\nwait 2.5"),
            new("a crab slams", "map Beach -3 -32\nwind-up\nwait 1"),
            new("missiles circle", "map Moon 0 -46\nwind-up\nwait 1.9"));

    [Fact]
    public void Waves() => GoHomeAt("story 5\npower 770",
        new("skeletons", "put 1.4 -195.9 0.1\nchamber 6", HasWave),
        new("the skeletons' chief", "put 1.4 -195.9 0.1\nchamber-until WaveSkeletonChief"),
        new("the mounted gun", "put 1.4 -573.9 0.1\nchamber-until Wave\nchamber 2", HasWave),
        new("spiders at the hook gate", "map Dozidirer 1.4 -290.7\nchamber-until WaveSpider"),
        new("the king crab", "map Beach 1.4 -615.9\nchamber-until WaveKingCrab"));

    [Fact]
    public void Bosses() => GoHomeAt("story 4\ncomplete FindWings",
        new("the long fall", "put 0 -712", () => DS_StoryFlowGlobal.GlobalSingle.RazivodFallPercentage > 0.2f),
        new("Razivod's entry", "put -3 -783\nread", () => Objects.FindAll<TimelineFootstepActions>().Count > 0),
        new("Razivod's laser", "put -3 -783\nboss-health 0.45\nboss-attack RazivodLaserAbility\nwait 1.3"),
        new("Razivod's whip", "put -3 -783\nboss-health 0.45\nput -8 -783\nboss-attack RazivodWhipAbility\nwait 1.5"),
        new("frozen by the golem", "map Dozidirer -4 -362\nboss-attack GolemSlamAbility",
            () => Objects.FindAll<Actor>().Exists(actor => actor.IsRunning && actor.name.StartsWith("Frozen"))));

    bool CounterDash()
    {
        if (!Objects.FindAll<State_DashCounterPlayHandler>().Exists(counter => counter.IsRunning)) return false;
        Play("tap Digit1\ntap Space");
        return game.Until(() => UnitBody.Type == BodyType.Kinematic, 1);
    }

    static bool HasWave() =>
        Objects.FindAll<State_SpawnActivationDecider>().Exists(waves => waves.IsRunning && waves.SpawnerData.AliveEnemyCount > 0);

    void GoHomeAt(string preparation, params Moment[] moments)
    {
        Start();
        Play($"state Release\nnolevels\n{preparation}\nwait 1");
        var runCamera = Camera;
        var blasts = 0;
        EventRegistry<ExplosionSignalArgs>.Register("ExplosionRequest", (_, _) => blasts++);
        List<string> faults = [];
        foreach (var (name, script, isThere) in moments)
        {
            Play("timeout 180\n" + script);
            Assert.True(game.Until(isThere ?? (() => true), 15), $"Never came: {name}.");
            Play("timeout 3\npush GoHome");
            Assert.True(game.Until(() => !PlayerStatus.IsInRun, 5), $"The run goes on: {name}.");
            StartRun();
            Play("put -16 -30 2\nwait 2");

            var movement = Unit.GetService<IBlastrixMovementController>();
            Expect(Clock.Scale == 1 && Clock.FixedStep == 0.02f, "the clock is off");
            Expect(Camera == runCamera, $"the camera is {Camera}");
            Expect(movement.ActiveModule == movement.DefaultModule && UnitBody.Type == BodyType.Dynamic, "the unit moves differently");
            Expect(PlayerStatus.Unit.SelectedBombKey == PlayerStatus.Unit.DefaultBomb, "a lent gun is left");
            var (start, blastsBefore) = (PlayerStatus.Position, blasts);
            Play("down D\nwait 0.5\nup D");
            Expect(Vector2.Distance(start, PlayerStatus.Position) > 0.3f, "the unit does not steer");
            Play("tap Space\nwait 0.3\nregrow");
            Expect(blasts > blastsBefore, "the unit does not fire");

            void Expect(bool holds, string fault)
            {
                if (!holds) faults.Add($"{name}: {fault}");
            }
        }
        Assert.Empty(faults);
        Assert.Empty(errors);
    }

    /// <summary>Closes the panels at the base, and presses Dig.</summary>
    void StartRun()
    {
        string[] buttons = ["NoThanks", "Sell", "Next", "Continue", "Great", "Collect", "MapPanel/Close", "Dig"];
        for (var tries = 0; tries < 60 && !PlayerStatus.IsInRun; tries++)
        {
            game.Seconds(0.4f);
            if (buttons.FirstOrDefault(name => OnScreen.Find(name).Any(button => OnScreen.ObstacleToPressing(button) is null)) is { } next)
                Play("click " + next);
        }
        Play("state Release");
    }
}
