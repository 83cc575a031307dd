using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The defence units on the bomb range's platform.</summary>
public class DefenceUnitTests : GameStart
{
    readonly List<IActor[]> launches = [];
    Actor platform = null!;

    IActor Launcher => platform.GetDataSet<LaunchPlatformDataset>().LauncherInstance!;
    LauncherDataset Data => Launcher.GetDataSet<LauncherDataset>();
    DS_InputDataset Input => platform.GetDataSet<DS_InputDataset>();

    static List<Actor> Running(string blueprint) =>
        Objects.FindAll<Actor>().FindAll(actor => actor.IsRunning && actor.name.StartsWith(blueprint));

    void Open(string unit)
    {
        Start();
        Play("state Release\nrange BombRangeMap\nwait 0.2");
        platform = Running("Platform").Single();
        Mount(unit);
        EventRegistry<LauncherSpawnArgs, IEnumerable<IActor>>.Register(Launcher, "Launched",
            (_, _, missiles) => launches.Add([.. missiles]));
    }

    void Mount(string unit) => platform.GetDataSet<IVar<ItemKeyProvider>>().Value = Item("Defence" + unit);

    void Launch(LauncherSpawnArgs args = default) => EventRegistry<LauncherSpawnArgs>.Raise(Launcher, "Launch", args);

    void Tap()
    {
        Input.HasInput = true;
        Input.HasInput = false;
    }

    [Fact]
    public void A_launcher_turns_within_its_limit_and_uses_its_barrels_and_ammunition_in_turn()
    {
        Open("MachineGun");
        foreach (var (stick, expected) in new[] { (-20f, -20f), (-110, -70), (170, 70), (0, 0) })
        {
            (Input.InputDirection, Input.HasDirectionalInput) = (Vector2.UnitY.Rotate(stick), true);
            game.Seconds(0.05f);
            Assert.Equal(0, Vector2.Distance(Vector2.UnitY.Rotate(expected), Data.DirectionTransform!.Up.XY()), 0.001f);
        }

        List<Vector3> places = [];
        Data.AmmoCount = 3;
        for (var i = 0; i < 4; i++) Launch(new(missile => places.Add(missile.transform.Position), null, useAmmo: true));
        Assert.Equal([1, 0, 1], places.Select(place => place.X > platform.transform.Position.X ? 1 : 0));
        Assert.Equal(3, launches.Count);
        Assert.Equal(0, Data.AmmoCount);
    }

    [Fact]
    public void The_shotgun_fires_a_fan_from_each_barrel_and_a_refused_launch_costs_nothing()
    {
        Open("Shotgun");
        Launcher.GetDataSet<RadialLauncherDataset>().AngleRandomness = 0;
        Data.AmmoCount = 5;
        Launch(new(null, null, useAmmo: true));
        var fan = Running("DefencePellet").Select(pellet => MathF.Asin(pellet.transform.Up.X) * HMath.RadiansToDegrees).Order().ToList();
        Assert.Equal(-17, fan[0], 0.1f);
        Assert.Equal(17, fan[^1], 0.1f);

        Launch(new(null, null, useAmmo: true));
        game.Seconds(1);
        Assert.Equal([7, 7], launches.Select(burst => burst.Length));
        Assert.Equal(4, Data.AmmoCount);
        Assert.Empty(Running("DefencePellet"));

        // If the pooled launcher is removed during a burst, it must work when it is mounted again.
        Tap();
        Mount("Drones");
        Mount("Shotgun");
        game.Seconds(1);
        launches.Clear();
        Tap();
        game.Seconds(1);
        Assert.Equal(2, launches.Count);
        Assert.Single(Running("Defence"), actor => actor.name.Contains("Model"));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(0.4f)] // as many frames per second as at 150 Hz
    public void The_machine_gun_overheats_and_resumes_after_the_same_time_at_any_frame_rate(float timeScale)
    {
        Open("MachineGun");
        var heat = Launcher.GetDataSet<AutomatedLauncherDataset>();
        Clock.Scale = timeScale;
        Input.HasInput = true;
        game.Seconds(0.2f);
        Assert.Empty(launches);

        Assert.True(game.Until(() => heat.IsOverHeated, 20));
        var (shots, start) = (launches.Count, Clock.Now);
        Assert.True(game.Until(() => launches.Count > shots, 20));
        Assert.Equal(1.95f, Clock.Now - start, 0.15f);

        Input.HasInput = false;
        shots = launches.Count;
        game.Seconds(0.5f);
        Assert.Equal(shots, launches.Count);
    }

    [Fact]
    public void Drones_spread_over_all_enemies_before_they_share_one()
    {
        Open("Drones");
        var enemies = ActorUtility.GetGlobalList("Enemy")!;
        var count = enemies.Count;
        Tap();
        game.Seconds(0.15f);
        var targets = Running("DefenceDrone").Select(actor => actor.TryGetDataSet<LockableLaunchedEnemyDataset>())
            .OfType<LockableLaunchedEnemyDataset>().Select(drone => drone.LockedTarget).ToList();
        Assert.Equal(count + 1, targets.Count);
        Assert.DoesNotContain(null, targets);
        Assert.Equal(count, targets.Distinct().Count());
        Assert.True(game.Until(() => enemies.Count < count, 2), "No drone hits.");
    }

    [Fact]
    public void Arcs_cost_the_inventorys_charges_and_end_with_them_the_touch_or_the_launcher()
    {
        Open("Electric");
        var charge = Item("DefenceCharge");
        charge.AddToDefaultInventory(100);
        charge.RemoveFromDefaultInventory(60);
        Assert.Equal(40, Data.AmmoCount);

        Tap();
        game.Seconds(0.5f);
        Assert.Empty(Running("ElectricArc"));

        Action[] endings = [() => Input.HasInput = false, () => charge.SetToDefaultInventory(0), () => Mount("Shotgun")];
        foreach (var end in endings)
        {
            charge.SetToDefaultInventory(40);
            Input.HasInput = true;
            Assert.True(game.Until(() => charge.GetCountInDefaultInventory() < 40, 3), "The arcs cost nothing.");
            Assert.NotEmpty(Running("ElectricShock"));
            end();
            game.Seconds(0.05f);
            Assert.Empty(Running("Electric"));
            Input.HasInput = false;
            game.Seconds(0.3f);
        }
    }
}
