/*
 * Checks when a unit may use a bomb, where the bomb appears, how long it blocks the next one and
 * what it costs. Some tests go through Drop and Control, which depend on the state in Data: the
 * active bomb, the remaining cooldown and the blockers. Others ask the unit's blueprint controller
 * directly, which hands out a bomb and charges the inventory for it. Start has to run before a
 * test touches the unit, because the data sets are read from it.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class BombUseTests : UnitYard
{
    [Fact]
    public void A_bomb_is_alive_until_its_work_is_done_and_only_then_the_cooldown_runs()
    {
        Start();
        Assert.True(Drop("Sticky", out var bomb));
        var usable = bomb!.GetDataSet<DS_BlastrixUsable>();
        // An entry in this list keeps the bomb running after its explosion. The test object itself
        // serves as the entry, so the test decides when the work is done.
        usable.ComponentsWorkingOnExplosion.Add(this);
        var (relations, dropper) = (bomb.GetDataSet<RelationDataSet>(), Assets.Find<RelationKey>("Unit")!);
        Assert.Same(unit, Assert.Single(relations.GetRelationRelativeList(dropper)));

        game.Seconds(0.8f); // it has exploded, but its smoke is still visible
        Assert.True(bomb.IsRunning);
        // The cooldown is still at its full 0.5 after 0.8 seconds, so it does not count down while
        // the bomb is active.
        Assert.Equal(0.5f, Data.RemainingCooldown, 0.001f);
        Assert.False(Drop("Blast", out _));

        usable.ComponentsWorkingOnExplosion.Clear();
        game.Frames(2);
        Assert.False(bomb.IsRunning);
        Assert.Null(Data.ActiveUsableInstance);
        // 0.3 of the 0.5 seconds pass here, so the next drop is refused. The further 0.25 seconds
        // bring the total to 0.55, and the drop succeeds.
        game.Seconds(0.3f);
        Assert.False(Drop("Blast", out _));
        game.Seconds(0.25f);
        // Pooled, so that another unit may have used it before.
        relations.TryRemoveRelation(dropper, unit);
        // Leaves a wrong dropper in the pooled bomb. The next drop has to replace it, not add to
        // it, or Assert.Single below fails.
        relations.TryAddRelation(dropper, bomb);
        Assert.True(Drop("Blast", out var next));
        Assert.Same(bomb, next);
        Assert.Same(unit, Assert.Single(relations.GetRelationRelativeList(dropper)));
        // The cooldown is set at the drop and depends on the bomb: 0.1 for this one, 0.5 for the
        // one before.
        Assert.Equal(0.1f, Data.RemainingCooldown, 0.001f);
        Assert.Empty(errors);
    }

    [Theory]
    [InlineData("", true)]
    [InlineData("fuel", false)]
    [InlineData("sky", false)]
    [InlineData("off", false)]
    [InlineData("cooldown", false)]
    [InlineData("cooldown bypass", true)]
    [InlineData("bomb bypass", false)]
    [InlineData("blocker", false)]
    [InlineData("zone", false)]
    public void The_unit_fires_only_when_nothing_forbids_it(string what, bool fires)
    {
        Start();
        // The words are looked up with Contains, so one row can combine a hindrance with "bypass".
        // The two combined rows show that the bypass lifts the cooldown but not the block by an
        // active bomb.
        if (what.Contains("fuel")) Set("Fuel", 0);
        if (what.Contains("sky")) unit.transform.Position = new(0, 55, 0);
        if (what.Contains("off")) unit.GetDataSet<IVar<bool>>("CanFire").Value = false;
        if (what.Contains("cooldown")) Data.RemainingCooldown = 0.05f;
        if (what.Contains("bomb")) Assert.True(Drop("Sticky", out _));
        if (what.Contains("blocker")) Data.ExplosionBlockers.Add(unit);
        if (what.Contains("zone")) new SceneObject("Zone").AddComponent<UsableItemModificationArea>();
        Assert.Equal(fires, Control.IsExplosionCapableWithUsable(Item("Blast"), what.Contains("bypass")));
        // This check has no bypass parameter, so it is comparable only in the rows without one.
        if (!what.Contains("bypass")) Assert.Equal(fires, Control.IsExplosionCapableWithAnyUsable());
    }

    /// <summary>
    /// The force (3, 4) has length 5 and so the direction (0.6, 0.8). The expected shift of (0.6,
    /// 0.4) is that direction times 1 across and times 0.5 upwards. A force of 0.05 counts as
    /// standing still and shifts nothing.
    /// </summary>
    [Theory]
    [InlineData("Sticky", 0.05f, 0, 0, 0, 1)]   // without movement, at the unit's position
    [InlineData("Sticky", 3, 4, 0.6f, 0.4f, 1)] // ahead of the unit, by the offsets and half a radius
    [InlineData("Chain", 3, 4, 0, 0, 0)]        // no bomb, no offset, no push
    public void A_bomb_falls_ahead_of_a_moving_unit_and_turns_it(string item, float forceX, float forceY, float x, float y, int turn)
    {
        Start();
        unit.transform.Position = new(1, -2, 0);
        unit.GetDataSet<IBlastrixMovementController>().ActiveModuleData!.LastAppliedForce = new(forceX, forceY);
        Assert.True(Drop(item, out var bomb, Vector2.UnitX));
        var place = bomb!.MovementTransform.Position;
        Assert.Equal((1 + x, -2 + y), (MathF.Round(place.X, 3), MathF.Round(place.Y, 3)));
        // The chain has no DS_Bomb, so its row skips this check. For a bomb, the up axis must
        // point along the direction passed to Drop.
        if (bomb.TryGetDataSet<DS_Bomb>(out var data))
            Assert.Equal((Vector3.UnitX, 1), (data.SpawnedDirection, MathF.Round(bomb.MovementTransform.Up.X)));
        Assert.Same(bomb, Data.ActiveUsableInstance);
        // The push shows in the body's angular velocity after the physics has had frames to run.
        game.Frames(2);
        Assert.Equal(turn, MathF.Sign(unit.GetComponent<Body>()!.AngularVelocity));
    }

    /// <summary>
    /// A price of 100 / 30 is charged as 3, so 10 becomes 7. With 1 left, the price is cut to 1 and
    /// the currency ends at 0, not below. With no currency at all, the stock pays instead: 5
    /// becomes 4.
    /// </summary>
    [Theory]
    // The player's stock, where or how the bomb is used, and the stock after one use. Below 0, there was none to use.
    [InlineData("Sticky", 2, 0, "", 1, 0)]
    [InlineData("Sticky", 0, 9, "", -1, 9)]
    [InlineData("Sticky", 0, 0, "free", 0, 0)]
    [InlineData("Chain", 0, 0, "", 0, 0)]     // is never used up
    [InlineData("Blast", 5, 10, "", 5, 7)]    // 100 / 30 of the currency
    [InlineData("Blast", 5, 1, "", 5, 0)]     // the last one costs the rest
    [InlineData("Blast", 5, 0, "", 4, 0)]
    [InlineData("Blast", 0, 0, "", -1, 0)]
    [InlineData("Blast", 5, 10, "free", 5, 10)]
    [InlineData("Blast", 5, 10, "boost", 5, 10)]
    [InlineData("Sticky", 2, 0, "boost", 1, 0)] // the boost only applies to the default bomb
    public void Each_use_takes_the_bomb_or_its_price_unless_it_is_free(string item, int count, int currency, string how, int countAfter,
        int currencyAfter)
    {
        Start();
        inventory.SetItemCount(Item(item), count, false);
        inventory.SetItemCount(Item("Currency"), currency, false);
        if (how == "boost") unit.AddTag("FreeBlasts");
        if (how == "free")
        {
            var home = new SceneObject("Zone");
            // The zone is inactive while its flags are set, so that it does not start with its
            // defaults, which forbid use.
            home.SetActive(false);
            var zone = home.AddComponent<UsableItemModificationArea>();
            (zone.AllUsageBlocked, zone.AllConsumptionInfinite) = (false, true);
            home.SetActive(true);
        }
        var source = unit.GetDataSet<IBlastrixBombBlueprintController>();
        // Without consume, the lookup succeeds even with an empty stock, and the totals below show
        // that it takes nothing.
        Assert.True(source.TryGetBombBlueprint(Item(item), consume: false, out _));
        Assert.Equal(countAfter >= 0, source.TryGetBombBlueprint(Item(item), consume: true, out var bomb));
        Assert.Equal(countAfter >= 0, bomb is not null);
        // A countAfter of -1 marks a refused use. Math.Max turns it into the real count, which
        // stays at 0.
        Assert.Equal((Math.Max(countAfter, 0), currencyAfter),
            (inventory.GetItemCount(Item(item)), inventory.GetItemCount(Item("Currency"))));
    }

    [Fact]
    public void An_item_that_is_not_a_bomb_cannot_be_thrown()
    {
        ExpectError("Invalid item key");
        Start();
        Assert.False(unit.GetDataSet<IBlastrixBombBlueprintController>().TryGetBombBlueprint(Item("Currency"), true, out _));
        Assert.Contains("Invalid item key provided to TryGetBombBlueprint: ", Assert.Single(errors));
        // Blast is a valid bomb, but a request that sets nothing except the item is refused.
        Assert.False(Control.TryExplode(new() { UsedBombItemKeyProvider = Item("Blast") }, out _));
    }
}
