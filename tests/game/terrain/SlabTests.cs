using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>What the game says about slabs, which the default bomb cannot cut, must be true on all maps.</summary>
public class SlabTests : GameStart
{
    const float HalfCell = 3;

    static readonly string[] maps = ["FirstMap", "Dozidirer", "Beach", "Moon", "Forest"];

    static ItemKeyProvider TripleBlast => Item("TripleExplosion");

    static float LastPower
    {
        get
        {
            var power = Item("PowerUpgrade");
            return power.GetDataSet<DS_NumericAttributeItem>()
                .GetAttributeValue(power.GetDataSet<UpgradeAbleItemDataset>().MaxUpgradeLevel);
        }
    }

    /// <summary>Starts a run on the map and returns the centres of its slabs, from the top.</summary>
    List<Vector2> SlabsOf(string map)
    {
        Play($"regrow\nmap {map}\nwait 0.5\nnofinds"); // a haul would have to be sold first
        return [.. from tile in Objects.FindAll<TerrainTileInstantiateSetup>()
            from cell in tile.InstantiateData
            where cell.ItemKeyProvider.GetDataSet<DS_TerrainCellItem>().AcceptedDamageBlueprints.Any(damage => damage.name == "HeavyDamage")
            select tile.AreaOf(cell).Center into center
            orderby -center.Y
            select center];
    }

    [Fact]
    public void The_bomb_that_a_slab_names_breaks_it_and_more_Power_helps_if_it_names_none()
    {
        consent = null; // the question would cover the second map
        Start();
        Play("push AcceptAll\nstate Release\nstory 6\nskin LavaSkin\nnolevels");
        ItemKeyProvider? named = null;
        var asksForPower = false;
        EventRegistry<ItemKeyProvider>.Register("RequiredBombBadge", (_, bomb) => named = bomb);
        EventRegistry<string>.Register("ShowTextNotice",
            (_, text) => asksForPower |= text.StartsWith("Your Power", StringComparison.Ordinal));

        var wrong = new List<string>();
        foreach (var map in maps)
        {
            var slabs = SlabsOf(map);
            Assert.NotEmpty(slabs);
            foreach (var slab in slabs)
                if (!DS_PlayerLogic.IsStrongEnough(TripleBlast.GetDataSet<DS_BombItem>(), DS_MapLoad.GlobalSingle.ActiveMapItem!,
                    HalfCell - slab.Y, LastPower))
                    wrong.Add($"No Power is enough for the slab at {slab} on {map}.");

            foreach (var (slab, power) in from slab in new[] { slabs[0], slabs[^1] }
                                          from power in new[] { 100, 970, 1450 }
                                          select (slab, power))
            {
                (named, asksForPower) = (null, false);
                Play($"regrow\nown TripleExplosion 0\nbomb DefaultBomb\npower {power}\nput {slab.X} {slab.Y + HalfCell + 0.4f}\nwait 7\ntap Space\nwait 1");
                if (named is null && !asksForPower) wrong.Add($"The slab at {slab} on {map} says nothing with a Power of {power}.");
                if (named is null) continue;
                Play($"bomb {named.name}\nwait 0.5\ntap Space\nwait 2\ntap Space\nwait 2\ncalm");
                if (IsRock(slab + new Vector2(0, HalfCell - 0.5f)))
                    wrong.Add($"{named.name} does not break the slab at {slab} on {map} with a Power of {power}.");
            }
        }
        Assert.True(wrong.Count == 0, string.Join('\n', wrong));
    }

    static bool IsRock(Vector2 point) =>
        Physics.OverlapCircle(point, 0.05f, BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround)) is not null;
}
