using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The real game, for places that take the unit over.</summary>
public abstract class PlaceVisit : GameStart
{
    protected static IActor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    protected static Body Body => Unit.MovementTransform.GetComponent<Body>()!;
    protected static IBlastrixMovementController Movement => Unit.GetDataSet<IBlastrixMovementController>();
    protected static Vector2 Position => PlayerStatus.Position;
    protected static float Health => Unit.GetDataSet<INumericAttribute>().Current;

    protected void Visit(string commands, params ContentFile[] more)
    {
        Start(more: more);
        Play($"state Release\nnolevels\npower 1000\n{commands}");
    }

    protected void Restart(string commands)
    {
        Kill();
        Start();
        Play($"wait 1\n{commands}");
    }

    protected static int Owned(string item) => Assets.Find<ItemKeyProvider>(item)!.GetCountInDefaultInventory();

    protected static void AssertFree()
    {
        Assert.False(Movement.IsMovementFrozen);
        Assert.Same(Movement.DefaultModule, Movement.ActiveModule);
        Assert.Empty(PlayerStatus.Unit.ExplosionBlockers);
        Assert.Equal(PlayerStatus.Unit.DefaultBomb, PlayerStatus.Unit.SelectedBombKey);
        Assert.Equal(1, Body.GravityScale);
    }
}

public class HiddenRoomTests : PlaceVisit
{
    const string IntoPlinko = "map FirstMap -10 -144\ndown A\nwait 2\nup A\n";
    const string Drop = "wait 0.3\ndown S\nwait 0.1\nup S\nuntil DropAgain\n";

    [Fact]
    public void The_plinko_room_opens_to_a_blast_pays_each_cell_once_and_lets_go_at_home()
    {
        Visit(IntoPlinko);
        var radius = Body.GetComponent<CircleCollider>()!.Radius;
        Assert.True(Position.X > -12, "the cover is solid");

        Play("tap Space\nuntil \"2870m\"\nwait 1\n" + IntoPlinko + "down S\nwait 0.5");
        Play("up S\nuntil DropAgain");
        var paid = Owned("Coin");
        Assert.Contains(paid, new[] { 200, 400, 900 });
        var cell = Position;

        Play("push DropAgain\n" + Drop + "tap H\nstate Base\nmap FirstMap");
        AssertFree();
        Assert.Equal(radius, Body.GetComponent<CircleCollider>()!.Radius);

        paid = Owned("Coin");
        Restart(IntoPlinko + Drop);
        Assert.True(Owned("Coin") >= paid);
        paid = Owned("Coin");
        Play($"put {cell.X} {cell.Y + 2} 0\nput {cell.X} {cell.Y} 0\nuntil DropAgain");
        Assert.Equal(paid, Owned("Coin"));
    }
}
