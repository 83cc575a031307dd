/*
 * Checks that a bomb which takes over a unit returns what it borrowed: the body, the camera and
 * the movement. A greedy bomb state claims these through its lease and makes no call to give them
 * back, so whatever is restored when the bomb ends is restored without its help. StartRun has to
 * come first, because Throw clones the GreedyBomb blueprint that StartRun loads.
 */
using Engine;

namespace Blastrix.Tests;

public class MovementLeaseTests : GameStart
{
    /// <summary>Uses everything that a bomb can control, and never releases it.</summary>
    public class State_GreedyBomb : State_SpecialBomb
    {
        protected override void OnEnter()
        {
            base.OnEnter();
            if (!TakeControl()) return;
            FollowUnit();
            Lease.Constrain(position: true, rotation: true);
            Lease.HoldBody();
            Lease.ChangeCamera(Assets.Find<GenericKey>("BombFarCamera")!);
            Lease.Follow(transform);
        }
    }

    static IBlastrixMovementController Movement => BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixMovementController>();
    static EnCameraDataset Cameras => GlobalDataSets.GetDataSet<EnCameraDataset>();

    static Actor Throw(IActor? unit = null)
    {
        var bomb = Objects.Clone(Assets.Find<SceneObject>("GreedyBomb")!).GetComponent<Actor>()!;
        // The state goes into the bomb's "Action" group before the actor is initialized and begun,
        // and the user is set before that too, since taking control needs a unit. Single throws
        // unless exactly one group has that name.
        bomb.GetComponentsInChildren<MultiStateComponent>().Single(group => group.name == "Action").sceneObject
            .AddComponent<State_GreedyBomb>();
        bomb.UserActor = unit ?? BRIXPlayerHelper_Blastrix.BlastrixActor;
        bomb.InitializeIfNot();
        bomb.BeginIfNot();
        return bomb;
    }

    void StartRun()
    {
        Start(null, ContentFile.FromText("GreedyBomb.json", """
            { "blueprint": { "extends": "SpecialBomb", "set": { "BrixItemKeyManifest.value": "DefaultBomb" } } }
            """));
        Play("state Release\nwait 0.5");
    }

    [Fact]
    public void A_rivals_bomb_leaves_the_camera_with_the_player()
    {
        StartRun();
        var rival = Objects.Clone(Assets.Find<SceneObject>("UnitCopy")!).GetComponent<Actor>()!;
        rival.InitializeIfNot();
        Throw(rival);
        // The kinematic body proves that the bomb did get control of the rival, so the unchanged
        // camera below is not merely the result of a refused lease.
        Assert.Equal(BodyType.Kinematic, rival.GetComponent<Body>()!.Type);
        Assert.Equal("NearCamera", Cameras.ActiveCameraKey);
        Assert.Same(Cameras.DefaultFollowedTransform, Cameras.ActiveCamera!.Follow);
    }

    [Fact]
    public void A_lease_gives_back_what_it_took_and_nothing_else()
    {
        StartRun();
        var body = Movement.Rigidbody!;

        var first = Throw();
        Assert.Equal(BodyType.Kinematic, body.Type);
        // The newer of two bombs gets control of the unit, and the older one ends by itself.
        var second = Throw();
        game.Frames(3);
        Assert.False(first.IsRunning);
        Assert.Equal(BodyType.Kinematic, body.Type);
        Assert.Equal("BombFarCamera", Cameras.ActiveCameraKey);

        // This second claim on the body overlaps with the bomb's. Stopping the bomb must therefore
        // reveal Static, not Dynamic, and the body moves freely again only after the cutscene's
        // own key is released.
        Movement.RequestFreezeMovement("Cutscene", resetVelocity: true);
        second.StopIfNot();
        Assert.Equal(BodyType.Static, body.Type);
        Movement.RequestUnFreezeMovement("Cutscene");
        Assert.Equal(BodyType.Dynamic, body.Type);
        Assert.False(body.FreezePosition || body.FreezeRotation);
        Assert.Same(Movement.DefaultModule, Movement.ActiveModule);
        Assert.Equal("NearCamera", Cameras.ActiveCameraKey);
        Assert.Same(Cameras.DefaultFollowedTransform, Cameras.ActiveCamera!.Follow);
    }
}
