/*
 * Fires the machine gun and the shotgun in a started game and checks their blasts, recoil, cost
 * and damage. Equip starts the game, prepares the place, selects the gun and then begins to record
 * explosion requests. Fire sends a FireRequest to the unit, which starts a burst that goes on over
 * the next frames, so tests let time pass before they look at the blasts, the inventory or the
 * health of a target.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The machine gun and the shotgun in the real game.</summary>
public class GunTests : SavedDig
{
    readonly List<ExplosionSignalArgs> blasts = [];
    ItemKeyProvider gun = null!;

    static Actor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    static DS_Blastrix Slots => Unit.GetDataSet<DS_Blastrix>();
    static Vector3 Place => Unit.MovementTransform.Position;

    /// <summary>Selects a gun, which points to the right.</summary>
    void Equip(string name, string setUp = "wait 1")
    {
        // The steps depend on their order: setUp runs in the started game before the gun is
        // selected, and the recording starts last, so blasts of the preparation do not count.
        Start();
        Play($"state Release\ntap F\n{setUp}\nbomb {name}\nwait 0.2"); // so requests count without a press
        gun = Item(name);
        EventRegistry<ExplosionSignalArgs>.Register("ExplosionRequest", (_, blast) => blasts.Add(blast));
    }

    static void Fire() => EventRegistry<FireRequest>.Raise(Unit, "FireRequest", default);

    [Fact]
    public void The_machine_gun_bores_along_its_aim_with_every_shot()
    {
        Equip("MachineGun", "pocket 0 -30\nwait 1.5");
        Fire();
        Play("wait 0.1\ncalm");
        // Each projectile of the burst makes one blast.
        Assert.Equal(gun.GetDataSet<DS_BombAttributesItem>().GetBaseBomAttributesAtLevel(0).ProjectileCount, blasts.Count);
        Assert.True(blasts[^1].Position.X > blasts[0].Position.X + 3, "The tunnel is too short.");
        Assert.All(blasts, blast => Assert.InRange(blast.Position.Y, -33, -30));
        // The burst may disable the fall stick while it runs, but must leave no entry behind.
        Assert.Empty(Unit.GetDataSet<DS_BlastrixFallStick>().DisablingMains);
    }

    [Fact]
    public void Missed_shots_only_push_the_unit_and_a_stopped_burst_leaves_no_tracer()
    {
        Equip("MachineGun");
        Play("press 2150 1344\nwait 2 frames\nmove 2150 1800\nwait 0.5");
        Fire();
        game.Seconds(1);
        // Tracers must exist first, or their absence after the change of bomb would prove nothing.
        Assert.NotEmpty(Tracers());

        // Selecting another bomb stops the burst.
        Play("bomb TripleExplosion\nwait 0.2");
        Assert.Empty(Tracers());
        Assert.Empty(blasts);
        Assert.Empty(Unit.GetDataSet<DS_BlastrixFallStick>().DisablingMains);

        static List<ParticleSystem> Tracers() =>
            Objects.FindAll<ParticleSystem>().FindAll(found => found.name.StartsWith("MachineGunTracer"));
    }

    [Fact]
    public void A_shotgun_burst_costs_one_item_and_ignores_requests_while_it_runs()
    {
        Equip("Shotgun");
        var (stock, shots, uses, start) = (gun.GetCountInDefaultInventory(), 0, 0, Place);
        Slots.onBlastrixSpawnedUsableItem += _ => shots++;
        Slots.onBlastrixUsedUsableItem += _ => uses++;

        Fire();
        game.Seconds(0.1f);
        // This request comes during the burst, as does the one after the gun is put away and
        // selected again. Neither may add a shot or a second use.
        Fire();
        Play("bomb TripleExplosion");
        Slots.SelectedBombKey = gun;
        Fire();
        Assert.Equal(0, uses);

        game.Seconds(1);
        // Each shot spawns an item, but the burst counts as one use, reported only after the check
        // above, and takes one from the stock.
        Assert.Equal(3, shots);
        Assert.Equal(1, uses);
        Assert.Equal(stock - 1, gun.GetCountInDefaultInventory());
        Assert.True(Place.X < start.X - 0.5f, "There is no recoil.");
    }

    [Theory]
    [InlineData("Shotgun", 15)]
    [InlineData("MachineGun", 26)]
    public void The_last_item_fires_its_whole_burst_before_the_default_bomb_returns(string name, int count)
    {
        Equip(name, "pocket 0 -30\nwait 1.5");
        // The burst takes the last item, so the gun runs out of stock while it is still firing.
        gun.SetToDefaultInventory(1);
        Fire();
        game.Seconds(4);
        Assert.Equal(count, blasts.Count);
        Assert.Equal(Slots.DefaultBomb, Slots.SelectedBombKey);
    }

    [Fact]
    public void A_shotgun_shot_along_the_floor_hurts_each_enemy_once_and_less_from_afar()
    {
        Equip("Shotgun");
        var health = Unit.GetDataSet<IBlastrixAttributeProvider>().HealthAttribute!;
        var before = health.Current;
        var (near, far) = (DamageAt(1.6f), DamageAt(4.8f));
        Assert.Equal(30, near, 0.01f);
        Assert.InRange(far, 9, 20);
        Assert.Equal(before, health.Current);
    }

    /// <summary>Returns the damage of a burst's first shot to a target at that distance.</summary>
    float DamageAt(float distance)
    {
        // Both measurements start at the same place and in regrown ground, so only the distance
        // differs.
        Unit.MovementTransform.Position = new(0, 0.4f, 0);
        Play("regrow\nwait 1");
        var target = Objects.Clone(Assets.Find<SceneObject>("PracticeBalloon")!).GetComponent<Actor>()!;
        target.transform.Position = Place + new Vector3(distance, 0.2f, 0);
        game.Seconds(0.2f);
        var health = target.GetDataSet<NumericAttributeDataSet>();
        // Far more health than a shot takes, so the target survives and the loss equals the
        // damage.
        health.CurrentMax = 1000;
        health.Current = 1000;
        Fire();
        game.Seconds(0.2f);
        var damage = 1000 - health.Current;
        Objects.Destroy(target.sceneObject);
        // Lets the rest of the burst end, so that it cannot hit the next target or block the next
        // request.
        game.Seconds(2);
        return damage;
    }
}
