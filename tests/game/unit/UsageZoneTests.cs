/*
 * Tests the areas that limit which bombs can be used and make some of them free. The first test
 * asks Zones about single points, the second moves the unit into an area and watches its loaded
 * bomb and a dropped one. Both build their areas with Area, after Start.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class UsageZoneTests : UnitYard
{
    /// <summary>
    /// The rules are set while the object is inactive, so they are complete when it is activated.
    /// The area is two units wide around x: 10 covers 9 up to 11.
    /// </summary>
    static UsableItemModificationArea Area(float x, Action<UsableItemModificationArea> rules)
    {
        var home = new SceneObject("Area");
        home.SetActive(false);
        (home.transform.Position, home.transform.LocalScale) = (new(x, 0, 0), new(2, 2, 1));
        var area = home.AddComponent<UsableItemModificationArea>();
        area.AllUsageBlocked = false;
        rules(area);
        home.SetActive(true);
        return area;
    }

    static DS_BlastrixUsageModificationZones Zones => GlobalDataSets.GetDataSet<DS_BlastrixUsageModificationZones>();

    [Fact]
    public void Areas_say_which_bombs_may_be_used_where_and_which_are_free()
    {
        Start();
        var (blast, sticky, chain) = (Item("Blast"), Item("Sticky"), Item("Chain"));
        // Side by side, each two units wide: everything blocked, Sticky blocked, and only Sticky and Chain allowed, with only Chain in its
        // right half.
        var blocked = Area(0, area => (area.AllUsageBlocked, area.OnlyAllowedItems) = (true, [blast]));
        Area(10, area => (area.BlockedItems, area.ConsumptionInfiniteItems) = ([sticky, null!], [blast]));
        // This area and the next overlap from 20 to 21. There a bomb must be allowed by both, but
        // is free if one says so: 20.5 gives C and BSC.
        Area(20, area => (area.OnlyAllowedItems, area.AllConsumptionInfinite) = ([sticky, chain], true));
        Area(21, area => area.OnlyAllowedItems = [chain]);

        // At 0 the general block wins over the list that allows Blast, and at 19.5 Blast is free
        // though forbidden.
        foreach (var (x, allowed, free) in (ReadOnlySpan<(float, string, string)>)[
            (0, "", ""), (10, "BC", "B"), (19.5f, "SC", "BSC"), (20.5f, "C", "BSC"), (21.5f, "C", ""), (5, "BSC", ""),
            (-1, "", ""), (1, "BSC", "")]) // the left edge is part of the area, the right one is not
        {
            Vector2 place = new(x, -1);
            Assert.Equal((x, allowed, free),
                (x, Named(item => Zones.IsCapableOfUsing(place, item)), Named(item => Zones.IsInfiniteUsage(place, item))));
        }

        // If it is registered twice, it must be removed twice.
        Zones.AddBlastrixUsageModificationZone(blocked);
        // Deactivation takes back only one of the two registrations, so the area still blocks.
        blocked.sceneObject.SetActive(false);
        Assert.False(Zones.IsCapableOfUsingAny(default));
        Zones.RemoveBlastrixUsageModificationZone(blocked);
        Assert.True(Zones.IsCapableOfUsingAny(default));

        string Named(Func<ItemKeyProvider, bool> holds) =>
            string.Concat(new[] { blast, sticky, chain }.Where(holds).Select(item => item.name[0]));
    }

    /// <summary>
    /// Blast replaces a forbidden selection; if Blast is forbidden too, as with "none", the
    /// selection stays. The dropped bomb is judged by its own key.
    /// </summary>
    [Theory]
    // The loaded bomb, the dropped bomb and the rules; then the bomb that is still loaded, and whether the dropped one continues.
    [InlineData("Sticky", "Sticky", "only Blast Chain", "Blast", false)]
    [InlineData("Sticky", "Chain", "only Blast Chain", "Blast", true)]
    [InlineData("Chain", "Chain", "only Blast Chain", "Chain", true)]
    [InlineData("Sticky", "Sticky", "not Sticky", "Blast", false)]
    [InlineData("Sticky", "Blast", "not Chain", "Sticky", true)]
    [InlineData("Sticky", "Sticky", "none", "Sticky", false)]
    public void A_forbidden_bomb_is_deselected_when_the_unit_enters_the_area(string selected, string dropped, string rules,
        string selectedAfter, bool goesOn)
    {
        Start();
        unit.transform.Position = new(-5, 0, 0);
        Data.SelectedBombKey = Item(selected);
        Assert.True(Drop("Sticky", out var bomb));
        bomb!.GetDataSet<IVar<ItemKeyProvider>>().Value = Item(dropped);
        var items = rules.Split(' ')[1..].Select(Item).ToList();
        Area(0, area =>
        {
            if (rules.StartsWith("only")) area.OnlyAllowedItems = items;
            else if (rules.StartsWith("not")) area.BlockedItems = items;
            else area.AllUsageBlocked = true;
        });
        game.Frames(3);
        // Only now does the unit enter, coming from -5, so the loaded bomb was still permitted
        // until here.
        unit.transform.Position = Vector3.Zero;
        game.Frames(3);
        Assert.Equal((Item(selectedAfter), goesOn, goesOn), (Data.SelectedBombKey, bomb.IsRunning, Data.ActiveUsableInstance is not null));
    }
}
