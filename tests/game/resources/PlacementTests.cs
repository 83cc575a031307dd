/*
 * Checks the positions that ore placements calculate, mostly without starting a level. Strewn
 * builds a band of ore from a density, a range and a start depth, and CalculatePositions turns it
 * into points whose heights are negative depths. Further tests cover rows that share free places,
 * shapes, a grid loaded from JSON, and a manifest that merges three sets of ore. The constructor
 * registers the curves and seeds the random generator before a test runs, so the bands have curves
 * to look up and the results can be repeated.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The placement of ore, with curves that were made for these tests.</summary>
public class PlacementTests : GameTest
{
    /// <summary>
    /// The keys run from 0 at the top of a band to 1 at its end, with the value as the relative
    /// amount of ore there.
    /// </summary>
    readonly TerrainSpawnedPlacementCurves curves = new()
    {
        name = "TerrainSpawnedPlacementCurves",
        Start7Mid1End2 = new(new Keyframe(0, 0.7f), new Keyframe(0.5f, 0.1f), new Keyframe(1, 0.2f)),
        // Far higher at the end than anywhere before.
        Start1Mid9End0 = new(new Keyframe(0, 0.1f, 0, 0), new Keyframe(0.995f, 0.1f, 0, 2000), new Keyframe(1, 10, 2000, 0)),
        HorizontalDensity = AnimationCurve.Linear(-1, -1, 1, 1),
    };

    /// <summary>
    /// The test framework makes a new instance for each case, so each starts from the same seed,
    /// whatever ran before it.
    /// </summary>
    public PlacementTests()
    {
        Assets.Add(curves);
        Chance.Generator = new Random(7);
    }

    static MineResourcePlacementCurve Strewn(float density, float range, float start = 20, TerrainSpawnedPlacementCurve curve =
        TerrainSpawnedPlacementCurve.Flat1) =>
            new() { StartDepth = start, Range = range, Density = density, AnimationCurve = curve, HorizontalBoundWidth = 24 };

    /// <summary>
    /// Density 0.05 gives one piece per 2 units of depth. From 20 over 9.9 the band ends at 29.9,
    /// so the piece at 28 is the last and 30 falls outside.
    /// </summary>
    [Theory]
    [InlineData(20)]
    [InlineData(-20)] // the same range by its world height
    public void A_flat_curve_spaces_ore_evenly(float start) =>
        Assert.Equal([-20, -22, -24, -26, -28], Strewn(0.05f, 9.9f, start).CalculatePositions().Select(ore => MathF.Round(ore.Y, 3)));

    [Theory]
    [InlineData(TerrainSpawnedPlacementCurve.Start7Mid1End2)]
    [InlineData(TerrainSpawnedPlacementCurve.Start1Mid9End0)]
    public void A_curve_leads_down_through_its_band_and_leaves_room_between_neighbours(TerrainSpawnedPlacementCurve curve)
    {
        var band = Strewn(0.03f, 100, curve: curve);
        var ores = band.CalculatePositions();
        Assert.InRange(ores.Count, 20, 1000);
        // Laying the band again must give the same count, even though chance is involved in the
        // places.
        Assert.Equal(ores.Count, band.CalculatePositions().Count);
        for (var i = 1; i < ores.Count; i++)
        {
            var gap = ores[i - 1].Y - ores[i].Y;
            Assert.InRange(gap, 0.001f, 100);
            Assert.InRange(ores[i].Y, -120, -20);
            // Where a piece has less than 1 of height to both the one above and the one below, it
            // must make up for it sideways, by at least 1 from the one above.
            if (gap < 1 && i + 1 < ores.Count && ores[i].Y - ores[i + 1].Y < 1) Assert.True(MathF.Abs(ores[i].X - ores[i - 1].X) >= 1);
        }
        // The other curve has its peak at the end, so the comparison below holds only for this
        // one. It sets the top fifth of the band, depths 20 to 40, against the middle fifth, 60 to
        // 80.
        if (curve != TerrainSpawnedPlacementCurve.Start7Mid1End2) return;
        // Seven to one at the top.
        Assert.True(ores.Count(ore => ore.Y > -40) > 2 * ores.Count(ore => ore.Y is < -60 and > -80));
    }

    [Fact]
    public void Ore_in_pockets_is_as_much_as_before_but_lies_close_together()
    {
        // The same band is calculated twice, and only IsInPockets differs, so the counts can be
        // compared directly.
        var band = Strewn(1, 60);
        var strewn = band.CalculatePositions();
        band.IsInPockets = true;
        var ores = band.CalculatePositions();
        Assert.Equal(strewn.Count, ores.Count);
        Assert.All(ores, ore => Assert.True(MathF.Abs(ore.X) <= 24 && ore.Y is <= -20 and >= -80));
        Assert.True(ToNeighbour(strewn) > 0.9f);
        Assert.InRange(ToNeighbour(ores), 0.4f, 0.8f);

        // Averages the distance from a piece to its nearest neighbour. A piece is kept from
        // finding itself by comparing positions, so two pieces at exactly the same place would
        // ignore each other as well.
        static float ToNeighbour(List<Vector2> ores) =>
            ores.Average(ore => ores.Min(other => other == ore ? float.MaxValue : Vector2.Distance(ore, other)));
    }

    /// <summary>
    /// At the rate of the flat curve above, ten times the density per unit of depth, this band
    /// would hold 100,000 pieces. The calculation stops at 1001 instead.
    /// </summary>
    [Fact]
    public void A_band_too_dense_for_the_game_ends_early() => Assert.Equal(1001, Strewn(100, 100).CalculatePositions().Count);

    [Fact]
    public void Rows_keep_to_free_places_and_lose_none_of_them_when_they_are_laid_anew()
    {
        var lines = new DS_TerrainSpawnedResourcePlacementDLCMap { HorizontalBoundWidth = 5 };
        // Both rows belong to one map and cover the same depths, so they compete for the same
        // places.
        for (var i = 0; i < 2; i++) lines.LineResourcePlacements.Add(new LineMineResourcePlacement { StartDepth = 2, Range = 30 });
        lines.InitializeActiveList();
        var (one, other) = (lines.LineResourcePlacements[0], lines.LineResourcePlacements[1]);
        List<Vector2> first = one.CalculatePositions(), second = [];
        // Laying a row again must first give back the places it held.
        for (var i = 0; i < 30; i++) second = other.CalculatePositions();

        // If the old places were still occupied, it would be full after a few pieces.
        Assert.InRange(second.Count, 40, 15 * 8);
        // No place may occur twice, neither within a row nor between the two. Places are whole
        // numbers, so comparing them exactly is sound.
        Assert.Equal(first.Count + second.Count, first.Concat(second).Distinct().Count());
        Assert.All(second, ore =>
            Assert.True(ore.X is >= -5 and <= 5 && ore.Y is <= 0 and >= -33 && ore == new Vector2(MathF.Round(ore.X), MathF.Round(ore.Y))));
        Assert.Equal((true, true, false, false), (other.Fits(second.Count), other.Fits(1), other.Fits(0), other.Fits(15 * 8 + 1)));
    }

    /// <summary>
    /// The count is area times density, rounded: 10 x 4 x 0.5 = 20 for the rectangle, and about
    /// 31.4 x 0.5 = 15.7, so 16, for the ellipse. A shape without area still gives one piece. The
    /// middle is the start depth of 30 plus half the height of 4, also for turned shapes. Each read
    /// builds new shapes, which matters because a calculation moves them.
    /// </summary>
    public static TheoryData<ISpawnShape, float, int, string> Shapes => new()
    {
        { new RotatedRectData(default, new(10, 4), 0), 0.5f, 20, "0, -32" },
        { new RotatedRectData(default, new(10, 4), 90), 0.5f, 20, "0, -32" },
        { new EllipseData(default, new(10, 4), 30), 0.5f, 16, "0, -32" },
        { new EllipseData(default, default, 0), 3, 1, "0, -30" },
    };

    [Theory]
    [MemberData(nameof(Shapes))]
    public void Shapes_hang_from_the_top_of_their_band(ISpawnShape shape, float density, int count, string middle)
    {
        var band = new ShapeMineResourcePlacementGeneric
        {
            SpawnShape = shape, StartDepth = 30, Density = density, RandomXPos = false, HorizontalBoundWidth = 24
        };
        var ores = band.CalculatePositions();
        Assert.Equal(count, ores.Count);
        Assert.Equal(middle, $"{shape.Position.X}, {shape.Position.Y}");
        // A shape without area is left out here, as its one piece lies on a point and not within a
        // surface.
        if (shape.Area > 0) Assert.All(ores, ore => Assert.True(shape.IsPointInside(ore)));
        // With a random X the middle keeps the shape's whole width from the bounds: for a width of
        // 10 it stays within -14 and 14.
        band.RandomXPos = true;
        for (var i = 0; i < 20; i++)
        {
            band.CalculatePositions();
            Assert.InRange(shape.Position.X, -24 + shape.Size.X, 24 - shape.Size.X);
        }
    }

    [Fact]
    public void A_grid_fills_cell_by_cell()
    {
        GameContentOf("""
            { "type": "Grids", "grid": { "dimensions": [2, 3], "gridSize": [1, 1], "position": [5, 0] } }
            """);
        var points = new List<Vector2>();
        Assets.Find<Grids>("Grids")!.grid.FillWithRandomPoints(points, 0.1f);
        // Two columns around X 5 span 4 to 6, so their edges are whole numbers and X is rounded
        // down. Three rows around 0 have whole numbers as their middles, so Y is rounded to the
        // nearest. The order is column by column from the left, and from top to bottom within one.
        Assert.Equal([(4, 1), (4, 0), (4, -1), (5, 1), (5, 0), (5, -1)],
            points.Select(point => ((int)MathF.Floor(point.X), (int)MathF.Round(point.Y))));
    }

    class Grids : DataAsset
    {
        public GridRectData grid = new();
    }

    /// <summary>
    /// The JSON names its type as text, so the assembly of this test is passed along for Grids to
    /// be found.
    /// </summary>
    static void GameContentOf(string text) => Content.Load([ContentFile.FromText("Grids.json", text)], typeof(Actor).Assembly,
        typeof(DS_MineResource).Assembly, typeof(Grids).Assembly);

    // The main set's flags apply to more ore if it uses a curve. The buried set always buries, and removes flags.
    [Theory]
    [InlineData(false, false, "main... over... deep!..")]
    [InlineData(true, false, "main!.. over!.. deep!..")]
    [InlineData(false, true, "main... over... deep!+.")]
    public void Three_sets_of_ore_become_one(bool isMainBuried, bool isDeepImportant, string expected)
    {
        // In the expected text, ! means buried, + important and * VIP. The last case reads deep!+.
        // because the set's own important flag is applied, while the VIP flag put on its single
        // piece of ore is removed.
        var map = new SceneObject("Map");
        var actor = map.AddComponent<CoreActor>();
        var manifest = map.AddComponent<MNF_TerrainSpawnedResourcePlacementMinesCurve>();
        var main = manifest.ResourcePlacementDatasetInstaller.DataSet!;
        var deep = manifest.BuriedResourcePlacementDatasetInstaller.DataSet!;
        main.IsBuried = isMainBuried;
        deep.IsImportantBury = isDeepImportant;
        main.ResourcePlacements.Add(Strewn(1, 1));
        manifest.OverlayResourcePlacementDatasetInstaller.DataSet!.ResourcePlacements.Add(Strewn(1, 1));
        deep.ResourcePlacements.Add(Strewn(1, 1));
        deep.ResourcePlacements[0].IsVIPBury = true;
        // This merges the sets, so they must be filled and flagged before it.
        actor.PrepareDataIfNot();

        var all = actor.GetDataSet<DS_TerrainSpawnedResourcePlacement>();
        // The merged set is the main set's own object, not a fourth one.
        Assert.Same(main, all);
        string[] names = ["main", "over", "deep"];
        Assert.Equal(expected, string.Join(' ', all.ActiveResourcePlacements.Select((ore, i) =>
            names[i] + (ore.IsBuried ? '!' : '.') + (ore.IsImportantBury ? '+' : '.') + (ore.IsVIPBury ? '*' : '.'))));
        // Strewn gave them 24, so the width is overwritten in the merge.
        Assert.All(all.ActiveResourcePlacements, ore => Assert.Equal(25, ore.HorizontalBoundWidth));
        Assert.Equal(all.ActiveResourcePlacements.Where(ore => ore.IsBuried), all.BuriedResourcePlacements);
    }
}
