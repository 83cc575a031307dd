using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class SpiderNestTests : BlastVisit
{
    const string ToNest = "map Dozidirer 8.5 -268\nwait 2\n";

    static Actor_SpiderNest Nest => Objects.FindAll<Actor_SpiderNest>().Single();

    [Fact]
    public void Only_dynamite_hurts_the_webs_and_they_keep_their_damage()
    {
        Visit("wait 12\n" + ToNest + "down D\nwait 1\nup D");
        Assert.True(Position.X < 10, "the web is solid");
        var requested = RequestedBombs();
        Blast(10, -267, "HeavyDamage");
        Blast(18.6f, -267);
        Assert.Equal(["DynamiteLauncher"], requested);
        Assert.Equal([36, 36], Nest.SpiderWebHealths);

        Blast(10, -267, "DynamiteDamage", amount: 36);
        Blast(18.6f, -267, "DynamiteDamage", amount: 10);
        Play("down D\nwait 0.8\nup D");
        Assert.True(Position.X > 10.5f);
        DefaultPlayerInventory.Data.SaveData(null);

        Restart(ToNest);
        Assert.False(Nest.SpiderWebs[0].sceneObject.IsActive);
        Assert.Equal(26, Nest.SpiderWebs[1].GetDataSet<INumericAttribute>().Current);
    }

    [Fact]
    public void Spiders_come_until_the_rune_is_taken()
    {
        Visit(ToNest + "put 12 -268.5 0");
        Assert.True(game.Until(() => Nest.SpiderNest.EnemySpawner!.GetDataSet<DS_EnemySpawner>().AliveEnemyCount > 0, 5));
        Play("put 20.7 -268.5 0\npush RuneUnlockedPanel/Great\nwait 3.5");
        Assert.False(Nest.SpiderNest.EnemySpawner!.IsRunning);

        Restart(ToNest + "put 20.7 -268.5 0");
        Assert.False(Nest.SpiderNest.EnemySpawner!.IsRunning);
        Assert.Equal(1, Count("ClimberRune"));
    }

    [Fact]
    public void Young_hatch_from_blasted_eggs_climb_after_the_unit_and_are_gone_when_it_leaves()
    {
        Visit("power 320\nmap Dozidirer 0.5 -241\nput 0.5 -240 1\nput 0.5 -239 1\nput 1.9 -238.8 1\nwait 1");
        Assert.Empty(Young);
        Blast(-4, -244.2f);
        Assert.Equal(3, Young.Length);
        Assert.True(
            game.Until(() => Young.Any(young => Vector3.Distance(young.transform.Position, Unit.MovementTransform.Position) < 1), 60));

        Play("put 0 -60 1\nwait 3");
        Assert.Empty(Young);
        Play("put -4 -241 1\nwait 3");
        Blast(-4, -244.2f);
        Assert.Equal(3, Young.Length);
    }

    static EnemyActor_Climber[] Young => [.. Objects.FindAll<EnemyActor_Climber>().Where(young => young.IsRunning)];
}
