using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class FluidTests : SavedDig
{
    const int PocketSize = 40;
    const string AbovePocket = "state Release\nnolevels\nmap Beach -4 -446\nwait 1";

    static readonly Vector2 centre = new(-4, -452);

    static Actor_FluidGroup Pocket => Objects.FindAll<Actor_FluidGroup>().Single(group => group.transform.Position.XY() == centre);
    static FluidActor[] Drops => [.. Pocket.SpawnedFluids.OfType<FluidActor>()];
    static int Collected => Pocket.GetDataSet<DS_FluidGroupControlPersistent>().FluidCollected.Count(isCollected => isCollected);
    static int Carried => Haul.GetItemCount(Item("RocketFuel"));

    static IEnumerable<MiniMapContent> Icons =>
        DS_MiniMapGlobal.GlobalSingle.MiniMapActorContent.Values.Where(content => content.WorldPosition == centre);

    static Body BodyOf(FluidActor drop) => drop.PhysicsData.Rigidbody!;
    static void MoveUnitIntoPocket() => BRIXPlayerHelper_Blastrix.MovementTransform.Position = centre.XYZ();

    [Fact]
    public void A_pocket_thaws_from_the_touched_drop_stays_in_its_hollow_and_remembers_what_was_taken()
    {
        Start();
        Play(AbovePocket);
        Assert.Equal(PocketSize, Drops.Count(drop => BodyOf(drop).IsStatic));
        Assert.Equal(0, Carried);

        var (touched, farthest) =
            (Drops[^1], Drops.MaxBy(drop => Vector3.Distance(drop.transform.Position, Drops[^1].transform.Position))!);
        Pocket.GetDataSet<DS_FluidGroupControl>().RequestActivation(touched);
        Assert.Same(touched, Assert.Single(Drops, drop => !BodyOf(drop).IsStatic));
        game.Frames(PocketSize / 2);
        Assert.True(BodyOf(farthest).IsStatic);
        Play("wait 3");
        Assert.All(Drops, drop => Assert.InRange(Vector2.Distance(BodyOf(drop).Position, centre), 0, 2.2f));

        MoveUnitIntoPocket();
        Play("wait 8");
        Assert.InRange(Carried, PocketSize / 2, PocketSize);
        Assert.Equal(Carried, Collected);
        var taken = Carried;

        Kill();
        Start();
        Play("wait 3");
        Assert.Equal(taken, Carried + RocketProgress.Fuel);
        Play("map Beach -4 -446\nwait 1");
        Assert.Equal(PocketSize - taken, Drops.Length);
        Assert.Equal(taken < PocketSize, Pocket.GetComponent<ACM_MiniMapContent>()!.IsActive);
    }

    [Fact]
    public void A_pocket_is_on_the_minimap_from_anywhere_until_it_is_empty()
    {
        Start();
        Play($"{AbovePocket}\nput -4 -449\nwait 1.5\nput 0 -30\nwait 2\nraise RequestRebase\nwait 2");
        AssertIsMarked();
        Quit();

        Start();
        Play("map Beach\nwait 2");
        AssertIsMarked();
        Play("put -4 -446\nwait 2");
        AssertIsMarked();
        foreach (var drop in Drops) drop.Fluid.IsCollected = true;
        Assert.Empty(Icons);
        Play("put 0 -30\nwait 2");
        Assert.Empty(Icons);

        static void AssertIsMarked() => Assert.Equal("FuelMapIcon", Assert.Single(Icons).MiniMapPanelBlueprint!.name);
    }

    [Fact]
    public void Drops_on_their_way_are_not_paid_when_the_pocket_or_the_run_ends()
    {
        Start();
        Play(AbovePocket);
        Action[] interruptions =
        [
            () => { Pocket.StopIfNot(); Pocket.BeginIfNot(); },
            () => Play("raise RequestRebase"),
        ];
        foreach (var interrupt in interruptions)
        {
            Play("put -4 -446 0");
            MoveUnitIntoPocket();
            Assert.True(game.Until(() => Drops.Count(drop => !drop.PhysicsData.Collider!.enabled) > 2));
            interrupt();
            Assert.All(Drops, drop => Assert.True(drop.PhysicsData.Collider!.enabled));
            game.Frames();
            Assert.Equal(Collected, Carried);
        }
    }
}
