using System.Numerics;
using Engine;
using Norvane;

namespace Blastrix.Tests;

/// <summary>Starts a run with a strong unit, for tests of things in their real places.</summary>
public abstract class PlaceTestBase : GameStart
{
    protected static Actor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    protected static Vector2 Position => Unit.MovementTransform.Position.XY();

    protected static int CountOf(string item) => Assets.Find<ItemKeyProvider>(item)!.GetCountInDefaultInventory();

    protected static void Hit(IActor target, float damage, IActor? by = null) =>
        target.GetDataSet<IAttributeModificationHandler>().RequestHandle(new(-damage, by ?? Unit, by ?? Unit, by ?? Unit));

    protected static void AssertUnitIsFree()
    {
        Assert.False(Unit.GetDataSet<IBlastrixMovementController>().IsMovementFrozen);
        Assert.Empty(Unit.GetDataSet<DS_Blastrix>().ExplosionBlockers);
        Assert.Equal(Vector3.One, Unit.MovementTransform.LocalScale);
    }

    protected void Begin(string commands)
    {
        Start();
        Play($"state Release\nnolevels\npower 1000\n{commands}");
    }

    /// <summary>Ends the run by "home", "wreck" or "quit", and plays on until the HUD of the next one shows.</summary>
    protected void EndRunAndGoOutAgain(string way)
    {
        if (way == "quit")
        {
            Quit();
            Start();
            Play("wait 3");
        }
        else Play(way == "home" ? "raise RequestRebase" : "wreck");

        var wasHome = way == "quit";
        Assert.True(game.Until(() =>
        {
            Objects.FindAll<Button>().Find(button => button.name is "Sell" or "Release" or "Great" && button.IsActiveAndEnabled)?.Click();
            wasHome |= !BrixGameStateProvider.IsPlayerReleased;
            if (BrixGameStateProvider.PlayerInBase && Unit.IsAlive()) EventRegistry.Raise("RequestRelease");
            return wasHome && BrixGameStateProvider.IsPlayerReleased;
        }, 40), "The next run never begins.");
        Play("until GoHome\nwait 1");
    }
}
