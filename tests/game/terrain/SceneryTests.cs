using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class SceneryTests : GameStart
{
    [Fact]
    public void Ornaments_stay_inside_their_cell_and_in_place_and_leave_hard_rock_bare()
    {
        Start();
        var cells = (from column in Enumerable.Range(-4, 8)
                     from row in Enumerable.Range(0, 12)
                     select new Vector2(column * 6 + 3, row * -6 - 3)).ToArray();
        foreach (var kind in Assets.FindAll<GroundKind>())
        {
            foreach (var cell in cells)
            {
                Assert.Equal(kind.RelicAt(cell), kind.RelicAt(cell));
                // A relic is only cut by the field of its own cell. Parts beyond the cell would float in the neighbour's holes.
                foreach (var ornament in new[] { kind.RelicAt(cell), kind.MuralAt(cell) }.OfType<Ornament>())
                {
                    var reach = Vector2.Abs(ornament.Position - cell) + ornament.Area.Size / 2;
                    Assert.True(reach is { X: <= 3.001f, Y: <= 3.001f }, $"{ornament.Sprite.name} leaves a cell of {kind.name}.");
                }
            }
            if (kind.TerrainCell.DataSet!.HasFilter) Assert.All(cells, cell => Assert.Null(kind.RelicAt(cell)));
        }

        var soil = Assets.Find<GroundKind>("SoilGround")!;
        var shown = cells.Select(cell => soil.RelicAt(cell)?.Sprite).OfType<Sprite>().ToArray();
        Assert.InRange(shown.Length, cells.Length / 2, cells.Length - 1);
        Assert.True(shown.Distinct().Count() > 4);
    }

    [Fact]
    public void Caves_and_rooms_cut_no_relic_off_and_ore_hardly_covers_any()
    {
        Start();
        var (relics, covered, over) = (0, 0, new List<Rect>());
        foreach (var depth in new[] { 30, 130, 480 })
        {
            Play($"map FirstMap 0 -{depth}\nwait 1");
            var hollows = GlobalDataSets.GetDataSet<DS_MapHollows>();
            foreach (var relic in Objects.FindAll<RelicRenderer>().Where(relic => relic.IsActiveAndEnabled))
            {
                var (centre, reach) = (relic.transform.Position.XY(), relic.Sprite!.Area.Size * relic.transform.LocalScale.XY() * 0.3f);
                Assert.All([centre, centre + reach, centre - reach],
                    point => Assert.True(hollows.IsRock(point), $"{relic.Sprite.name} at {point}"));
                DS_TerrainSpawnedResourcesGlobal.GlobalSingle.FindSpacing.FindWithin(Rect.FromCenter(centre, reach), over);
                if (over.Count > 0) covered++;
                over.Clear();
                relics++;
            }
        }
        Assert.True(relics > 30);
        Assert.InRange(covered, 0, relics / 10); // ore from caves can still be moved there
    }

    [Fact]
    public void Decorations_disappear_with_the_rock_that_holds_them()
    {
        Start();
        Play("map Beach 0 -5\nwait 1");
        Assert.All(Objects.FindAll<Rooted>(), rooted => Assert.NotEqual(0, rooted.transform.LocalScale.X));
        var growth = Objects.FindAll<Rooted>().Find(rooted => rooted.name == "TidePool1")!;

        Play("put 5 -14.5 1.2\nwait 1");
        Assert.Equal(0, growth.transform.LocalScale.X);
        Play("put 5 -300\nwait 2\nput 0 -5\nwait 1");
        Assert.Equal(0, growth.transform.LocalScale.X);
        Assert.Empty(errors);
    }

    [Fact]
    public void Light_and_weather_follow_the_depth_and_a_new_map_brings_its_own()
    {
        Start();
        Play("map FirstMap 0 -270\nwait 1");
        var catacombs = Lighting.DeepColor;
        Assert.Equal(["Dust"], Falling());

        Play("put 0 -650\nwait 1");
        Assert.True(Lighting.DeepColor.R > catacombs.R);
        Assert.Equal(["Embers"], Falling());

        Play("map Dozidirer\nwait 1");
        Assert.Equal(["Snow"], Falling());
        Assert.Empty(errors);

        static IEnumerable<string> Falling() =>
            Objects.FindAll<Weather>().Where(weather => weather.GetComponent<ParticleSystem>()!.Emits).Select(weather => weather.name);
    }
}
