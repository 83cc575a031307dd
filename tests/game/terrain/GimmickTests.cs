using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class GimmickTests : PlaceTestBase
{
    const string IntoPortal = "put -5.5 -475.8 0\ndown A\nwait 0.7\nup A";

    static List<Portal2D> Portals => Objects.FindAll<Portal2D>().FindAll(portal => portal.transform.Parent!.name == "UpperPortals");

    [Fact]
    public void A_portal_carries_the_unit_to_its_other_end_and_lets_go_of_it_however_the_trip_ends()
    {
        Begin($"map Beach\n{IntoPortal}");
        Assert.All(Portals, portal => Assert.True(portal.InTeleportProcess));
        Assert.NotEmpty(Unit.GetDataSet<DS_Blastrix>().ExplosionBlockers);
        Play("wait 3");
        Assert.True(Vector2.Distance(new(19.4f, -490), Position) < 1, $"It came out at {Position}.");
        AssertUnitIsFree();

        foreach (var end in Portals)
        {
            Play(IntoPortal);
            end.sceneObject.SetActive(false);
            Play("wait 2 frames");
            AssertUnitIsFree();
            end.sceneObject.SetActive(true);
            Assert.All(Portals, portal => Assert.False(portal.InTeleportProcess));
        }

        Play(IntoPortal);
        EndRunAndGoOutAgain("home");
        AssertUnitIsFree();
    }

    [Fact]
    public void A_ledge_bears_a_unit_that_keeps_moving_drops_one_that_stays_and_comes_back()
    {
        Begin("map Dozidirer\nput -6.4 -54.8 0\ndown D");
        Assert.True(game.Until(() => Position.X > 11, 12), $"It fell at {Position}.");
        Assert.True(Position.Y > -56.5f);

        Play("up D\nput 0 -54.8 0\nwait 3.2");
        Assert.True(Position.Y < -58);
        Play("wait 3\nput 0 -54.8 0\nwait 0.9");
        Assert.InRange(Position.Y, -56, -55);
    }
}
