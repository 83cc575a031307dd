/*
 * Checks how a bomb's explode service turns depth, upgrades and authored data into a blast, and
 * when it asks for that blast. Each test calls Load, with extra JSON for the bomb where needed,
 * before it makes a bomb. It then calls Explode and compares the returned value with the requests
 * collected in blasts. Delays only pass while the test lets game time run.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class ExplodeServiceTests : BombYard
{
    static IBlastrixBombExplodeService Service(IActor bomb) => bomb.GetService<IBlastrixBombExplodeService>();

    [Theory]
    [InlineData(0, 0, 6, 6)]
    [InlineData(20, 0, 3, 6)]   // reduced to half its radius by the pressure
    [InlineData(20, 1, 4.5, 9)] // enlarged by an upgrade
    public void Level_unit_and_depth_make_the_radius(float depth, int level, float radius, float unpressed)
    {
        Load("");
        var inventory = new InventoryData();
        unit.SetDataSet<IInventory>(inventory);
        // The upgrade level is the number of TestItem in the unit's inventory, so the inventory
        // has to be on the unit before the radius is worked out.
        inventory.SetItemCount(Item("TestItem"), level, false);
        var bomb = Throw(depth);
        Assert.Equal((10f, 3f), (Service(bomb).BlastrixPower, Service(bomb).BlastrixRadiusMultiplier));
        // The multiplier scales ExplosionRadius only. At depth 20 and level 1, the blast gets 4.5
        // / 2 = 2.25, while OriginalExplosionRadius stays 9 and GetCalculatedRadius still gives
        // 4.5.
        var blast = Service(bomb).Explode(radiusMultiplier: 0.5f);
        Assert.Equal((radius / 2, unpressed), (MathF.Round(blast.ExplosionRadius, 4), blast.OriginalExplosionRadius));
        Assert.Equal(radius, Service(bomb).GetCalculatedRadius(new(0, -depth, 0)), 0.0001f);
    }

    [Fact]
    public void A_bomb_without_a_user_has_its_authored_radius()
    {
        Load("");
        var bomb = Bomb(20, user: null);
        bomb.UserActor = null;
        bomb.BeginIfNot();
        var blast = Service(bomb).Explode();
        Assert.Equal((0.1f, 2f, 1f), (MathF.Round(blast.ExplosionRadius, 4), blast.OriginalExplosionRadius, Service(bomb).BlastrixPower));
    }

    [Theory]
    [InlineData("", 0)]
    [InlineData(""" "ExplosionDelay": 0.2, """, -0.3f)]
    public void Without_a_delay_all_happens_within_the_call(string bombData, float extraDelay)
    {
        ExpectError("a broken look");
        Load("", bombData);
        var bomb = Throw(depth: 10);
        List<string> told = [];
        var usable = bomb.GetDataSet<DS_BlastrixUsable>();
        usable.onExploded += _ => throw new("a broken look");
        // A handler that throws must not keep the next one from running. "0 asked for" shows that
        // onExploded comes before the request, and the ended callback after it.
        usable.onExploded += _ => told.Add($"{blasts.Count} asked for");
        usable.onExplosionCalculated += _ => told.Add("calculated");
        var blast = Service(bomb).Explode(extraDelay, onExplosionEnded: () => told.Add($"{blasts.Count} asked for"), customDamage: 0);
        // Nothing answers requests here, so the test itself calls back as the explosion control
        // would.
        blasts[0].OnExplosionCalculated!(default);
        Assert.Equal(["0 asked for", "1 asked for", "calculated"], told);
        Assert.Equal(["Exception: a broken look"], errors);
        Assert.Equal(blast, blasts[0]);
        Assert.Equal((new Vector3(0, -10, 0), 0f, 2, 0.5f, bomb),
            (blast.Position, blast.Damage, blast.ExplosionShape, blast.ShakeScreen, blast.RequestingActor));
        Assert.InRange(blast.Rotation, 0, 360);
    }

    [Fact]
    public void A_delayed_blast_happens_where_the_bomb_is_by_then()
    {
        Load("", """ "ExplosionDelay": 0.5, """);
        var bomb = Throw(depth: 20);
        var ended = 0;
        var radius = Service(bomb).Explode(onExplosionEnded: () => ended++).ExplosionRadius;
        // The bomb is at the surface by now, but the blast keeps the radius worked out at depth
        // 20.
        bomb.transform.Position = new(3, 0, 0);
        game.Seconds(0.4f);
        Assert.Empty(blasts);
        game.Seconds(0.2f);
        Assert.Equal((new(3, 0, 0), radius, 7f, 1), (blasts.Single().Position, blasts[0].ExplosionRadius, blasts[0].Damage, ended));

        Service(bomb).Explode(customPosition: new(1, -20, 0));
        bomb.transform.Position = new(9, 0, 0);
        game.Seconds(0.6f);
        Assert.Equal((new(1, -20, 0), radius), (blasts[1].Position, blasts[1].ExplosionRadius));
    }

    [Fact]
    public void Only_one_blast_of_a_bomb_waits()
    {
        Load("", """ "ExplosionDelay": 0.5, """);
        var bomb = Throw();
        List<string> ended = [];
        Service(bomb).Explode(onExplosionEnded: () => ended.Add("first"));
        game.Seconds(0.3f);
        Service(bomb).Explode(onExplosionEnded: () => ended.Add("second"));
        // 0.5 - 1 is negative, so this one explodes at once and leaves "second" waiting. "second"
        // replaced "first" at 0.3 s and is due at 0.8 s, between the checks at 0.7 and 0.9 s.
        Service(bomb).Explode(-1, onExplosionEnded: () => ended.Add("at once"));
        game.Seconds(0.4f);
        Assert.Equal(["at once"], ended);
        game.Seconds(0.2f);
        Assert.Equal(["at once", "second"], ended);

        Service(bomb).Explode();
        // Stopping the bomb drops its waiting blast, so the count stays at two.
        bomb.StopIfNot();
        game.Seconds(1);
        Assert.Equal(2, blasts.Count);
    }
}
