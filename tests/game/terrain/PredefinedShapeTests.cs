using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class PredefinedShapeTests : BlastVisit
{
    static List<ExplosionSignalArgs> ShapeBlasts()
    {
        var blasts = new List<ExplosionSignalArgs>();
        EventRegistry<ExplosionSignalArgs>.Register("ExplosionRequest", (_, blast) =>
        {
            if (blast.RequestingActor is TerrainPredefinedShapeActor) blasts.Add(blast);
        });
        return blasts;
    }

    [Fact]
    public void A_tile_cuts_its_shape_once_and_again_after_a_reset()
    {
        const string ToPit = "map Moon 10 -56\nwait 2";
        Visit("");
        var blasts = ShapeBlasts();
        Play(ToPit);
        Assert.Equal(2, blasts.Count);
        Assert.Equal("PreDefinedShape_2_0", blasts[0].RequestingActor!.ActorID);
        var nearby = Objects.FindAll<CoreActor>().Select(actor => actor.TryGetDataSet<DS_TerrainSpawnedItemPack>())
            .OfType<DS_TerrainSpawnedItemPack>()
            .Where(pack => pack.SpawnedActors.Any(item => item is not null));
        Assert.DoesNotContain(nearby.SelectMany(pack => pack.SpawnedItemsSave.Positions),
            place => Vector2.Distance(place, new(4, -62)) < 3);
        DefaultPlayerInventory.Data.SaveData(null);

        Restart("");
        blasts = ShapeBlasts();
        Play(ToPit);
        Assert.Empty(blasts);
        Assert.False(IsRock(4, -62));

        EventRegistry<ResetMapRequestArgs>.Raise("ResetMap", new());
        Restart(ToPit);
        Assert.False(IsRock(4, -62));
    }

    [Theory]
    [InlineData(2, 10, 2.4f, 6)]
    [InlineData(0, 0, 0, 0)] // it would never advance
    public void A_tunnel_is_blasted_every_half_radius_and_widens(float radius, int count, float first, float last)
    {
        Start();
        if (radius == 0) ExpectError("needs a spline, a radius");
        var spline = new SceneObject("Tunnel").AddComponent<Spline>();
        spline.SetPositions([Vector3.Zero, new(9.999f, 0, 0)]);
        var shape = new DS_TerrainPredefinedShape { Spline = spline, Radius = radius, LengthRadiusMultiplier = new(1, 3) };
        var radii = new List<float>();
        for (var cut = shape.Cut(spline.transform, 0, blast => radii.Add(blast.ExplosionRadius)); cut.MoveNext();) { }
        Assert.Equal(count, radii.Count);
        Assert.Equal(first, radii.FirstOrDefault(), 0.01f);
        Assert.Equal(last, radii.LastOrDefault(), 0.01f);
    }
}
