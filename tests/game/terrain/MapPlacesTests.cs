using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class MapPlacesTests : GameStart
{
    static readonly ContentFile[] places = GameContent.PlacesOn("Beach", "TestPlaces", """
        { "blueprint": {
            "components": ["PlaceList"],
            "children": [
              { "name": "Beacon", "position": [0, -800], "components": [{ "type": "PlaceReach", "isAlwaysAwake": true }] },
              { "name": "TestCrate", "blueprint": "Crate", "position": [15, -34],
                "components": [{ "type": "Hollow", "at": [0, 1.5], "size": [8, 4], "isRoom": true }] },
              { "name": "FarCrate", "blueprint": "Crate", "position": [15, -600] } ] } }
        """);

    static Actor? Placed(string name) => Objects.FindAll<Actor>().Find(actor => actor.name == name);
    static bool IsSolid(float x, float y) => Physics.OverlapCircle(new Vector2(x, y), 0.05f,
        BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround)) is { IsTrigger: false };

    [Fact]
    public void A_place_wakes_and_sleeps_with_its_ground_and_keeps_its_hollow()
    {
        Start(more: places);
        Play("map Beach\nwait 1");
        var crate = Placed("TestCrate")!;
        Assert.Equal((true, "Beach", "TestCrate"), (crate.IsRunning, crate.CategoryID, crate.PersistenceID));
        Assert.Equal(new Vector2(15, -34), crate.transform.Position.XY());
        Assert.Null(Placed("FarCrate"));
        Assert.Contains(Objects.FindAll<PlaceReach>(), reach => reach.name == "Beacon");
        AssertRoom();

        crate.GetDataSet<IVar<bool>>().Value = true; // broken
        Play("put 0 -600\nwait 6");
        Assert.True(Placed("FarCrate")!.IsRunning);
        Assert.False(crate.IsRunning || crate.sceneObject.IsActive);

        EventRegistry<ResetMapRequestArgs>.Raise("ResetMap", new());
        Play("put 0 -30");
        Assert.True(crate.IsRunning);
        Assert.Equal(20, crate.GetDataSet<INumericAttribute>().Current);
        AssertRoom();
        Assert.Empty(errors);

        static void AssertRoom()
        {
            Assert.False(IsSolid(11.6f, -34.3f) || IsSolid(18.4f, -30.9f) || IsSolid(13, -32));
            Assert.True(IsSolid(13, -34.7f) && IsSolid(19.3f, -32));
        }
    }
}
