using System.Numerics;
using Engine;
using Norvane;

namespace Blastrix.Tests;

/// <summary>Starts a run with a strong unit, for tests of things in their real places.</summary>
public abstract class PlaceTestBase : GameStart
{
    protected static Actor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    protected static Vector2 Position => Unit.MovementTransform.Position.XY();
    protected static IMissionsController Missions => GlobalServices.GetService<IMissionsController>();
    protected static IBlastrixMovementController Movement => Unit.GetDataSet<IBlastrixMovementController>();
    protected static IActor? Boss => ActorUtility.GetGlobalList("AliveBoss")?.FirstOrDefault();
    protected static bool IsTalking => DS_DialogueSystem.GlobalSingle.ActiveDialogue is not null;

    /// <summary>With BLASTRIX_STORY=all, all combinations are tested instead of samples.</summary>
    protected static bool IsSweep => Environment.GetEnvironmentVariable("BLASTRIX_STORY") == "all";
    protected static string[] WaysOut => ["home", "wreck", "quit", "kill", "prestige"];

    protected static int CountOf(string item) => Count(item);
    protected static bool IsUnlocked(string item) => Item(item).GetDataSet<DS_LockedItem>().IsUnlocked;
    protected static bool IsCompleted(string mission) => Missions.IsMissionCompleted(Item(mission));
    protected static void Heal(IActor? actor) => actor?.GetDataSet<NumericAttributeDataSet>().SetCurrentMaximum();

    protected static void Hit(IActor target, float damage, IActor? by = null) =>
        target.GetDataSet<IAttributeModificationHandler>().RequestHandle(new(-damage, by ?? Unit, by ?? Unit, by ?? Unit));

    protected static void MoveTo(Vector2 place) => (Unit.MovementTransform.Position, Movement.Rigidbody!.Velocity) = (place.XYZ(), default);

    /// <summary>Clicks the first of these buttons that can be clicked.</summary>
    protected static void Click(params string[] names) => Objects.FindAll<Button>()
        .Find(button => names.Contains(button.name) && button.IsActiveAndEnabled
            && OnScreen.ObstacleToPressing(button.transform) is null)?.Click();

    protected static void AssertUnitIsFree()
    {
        Assert.False(Movement.IsMovementFrozen);
        Assert.Same(Movement.DefaultModule, Movement.ActiveModule);
        Assert.Empty(PlayerStatus.Unit.ExplosionBlockers);
        Assert.Equal(Vector3.One, Unit.MovementTransform.LocalScale);
    }

    /// <summary>
    /// For the start of a run: the unit responds to the keys, and nothing that a cut-scene or a fight has blocked is still blocked.
    /// </summary>
    protected void AssertAllIsGivenBack()
    {
        AssertUnitIsFree();
        Assert.False(Movement.Rigidbody!.GetComponent<Collider>()!.IsTrigger);
        Assert.False(Unit.ContainsTag("FreeDefaultBomb"));
        Assert.DoesNotContain([.. PlayerStatus.Unit.SelectedBombKeys, PlayerStatus.Unit.SelectedBombKey!],
            bomb => bomb.name is "BossGun" or "WingGun");
        Assert.Null(Boss);
        Assert.False(IsTalking);
        Assert.Equal(1, Clock.Scale);
        Assert.Equal(EnCameraDataset.ActivePriority, Objects.FindAll<CameraRig>().Single().ActiveCamera!.Priority);
        Assert.True(Camera.Main!.Sees(Unit.MovementTransform.Position));
        Assert.Null(OnScreen.ObstacleToPressing(Assert.Single(OnScreen.Find("GoHome"))));
        Assert.DoesNotContain(Objects.FindAll<MNF_InGamePanel>().Single().GetComponent<IActor>()!
            .GetDataSet<DS_InGamePanel>().MinimizeRequests,
            request => request.IsMinimized);

        var x = Position.X;
        Play("down D");
        Assert.True(game.Until(() => Position.X > x + 0.1f, 2), "The unit does not move.");
        Play("up D");
    }

    protected void Begin(string commands)
    {
        Start();
        Play($"state Release\nnolevels\npower 1450\n{commands}");
    }

    /// <summary>Ends the run in one of the <see cref="WaysOut"/>, and continues until the HUD of the next one is visible.</summary>
    protected void EndRunAndGoOutAgain(string way)
    {
        var wasHome = way is "quit" or "kill";
        if (wasHome)
        {
            if (way == "quit") Quit();
            else Kill();
            Start();
            Play("wait 3\nnolevels");
        }
        else Play(way == "wreck" ? "wreck" : "raise RequestRebase");

        var isResetDue = way == "prestige";
        Assert.True(game.Until(() =>
        {
            if (Clock.Frame % 5 != 0) return false;
            Click("Sell", "Next", "Great", "Continue", "Okay");
            wasHome |= !BrixGameStateProvider.IsPlayerReleased;
            if (PlayerStatus.IsAtBase && isResetDue) EventRegistry<ResetMapRequestArgs>.Raise("ResetMap", new());
            else if (PlayerStatus.IsAtBase) EventRegistry.Raise("RequestRelease");
            isResetDue &= !PlayerStatus.IsAtBase;
            return wasHome && BrixGameStateProvider.IsPlayerReleased;
        }, 40), "The next run never begins.");
        for (var beat = 0; beat < 5; beat++)
        {
            game.Seconds(0.3f);
            Click("Great", "Continue", "Okay");
        }
        Play("until GoHome");
    }
}
