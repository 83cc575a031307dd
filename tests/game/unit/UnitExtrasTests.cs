/*
 * Runs the real game up to a released unit and checks its jump, crawl, bumps, damping, wind and
 * lamp over simulated time. Each test calls StartRun first, because the static accessors look up
 * the current player unit and have nothing to return before that. Tests then steer through Play
 * scripts, by raising events, or by writing to the physics body, and advance the clock with
 * game.Seconds or game.Frames. Many checks come in pairs around a moment, one shortly before an
 * effect should end and one shortly after, so changed durations in the content can break them.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The jump and the small states for the unit's movement, on the real unit.</summary>
public class UnitExtrasTests : SavedDig
{
    /// <summary>
    /// Looked up on each use, so the accessors below follow whichever unit is current.
    /// </summary>
    static Actor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    static IBlastrixMovementController Movement => Unit.GetDataSet<IBlastrixMovementController>();
    static Body Body => Movement.Rigidbody!;

    [Fact]
    public void A_jump_slims_the_unit_while_it_rises_and_leaves_nothing_behind()
    {
        StartRun();
        var jumper = Unit.GetDataSet<IBlastrixJumpservice>();
        var collider = Unit.GetDataSet<BasePhysicsDataSet>().CircleCollider!;
        var crawl = (DS_BlastrixMovementModule_Default)Movement.ActiveModuleData!;
        var skin = Unit.GetDataSet<DS_BlastrixSkinOwner>().ActiveSkinInstance!.GetDataSet<DS_BlastrixSkin>();
        // These are the values before the jump. The end of the test compares with them, so they
        // must be read before the first Jump call.
        var (radius, push, jumps) = (collider.Radius, crawl.VerticalMovementSpeedMultiplier, 0);
        jumper.OnJump += () => jumps++;

        Body.Velocity = new(1, 0);
        jumper.Jump(1);
        // The speed that Jump(1) gives without multipliers serves as the unit of measure below.
        // The sideways speed of 1 must survive the jump.
        var plain = Body.Velocity.Y;
        Assert.Equal(1, Body.Velocity.X);
        game.Seconds(0.1f);

        // A second jump replaces the first one instead of adding to it.
        (jumper.JumpSpeedMultipliers[Unit], jumper.JumpSpeedMultipliers[Body]) = (1.5f, 2);
        // The multipliers of different requesters are multiplied together: 0.5 * 1.5 * 2 = 1.5
        // times the plain jump. If the second jump added to the speed that was left from the
        // first, the result would be higher.
        jumper.Jump(0.5f);
        Assert.Equal(1.5f * plain, Body.Velocity.Y, 0.001f);
        game.Seconds(0.1f);
        // During the rise the collider has half its radius and the crawl has no vertical push. Two
        // overlapping jumps make this delicate: had the second one saved the halved values as its
        // originals, the checks below would fail.
        Assert.Equal(radius / 2, collider.Radius);
        Assert.Equal(0, crawl.VerticalMovementSpeedMultiplier);

        game.Seconds(1.5f);
        Assert.Equal(2, jumps);
        Assert.Equal(radius, collider.Radius);
        Assert.Equal(push, crawl.VerticalMovementSpeedMultiplier);
        Assert.Equal(ShellVisualPartsStatus.Dynamic, skin.Status);
        // A requester left over in this collection would mean that a jump has not given back its
        // hold on the skin's turning.
        Assert.Empty(skin.TurnRequesters);
    }

    [Theory]
    [InlineData(true, 0.25f)] // the stop starts again
    [InlineData(false, 0.1f)] // without a touch, it ends immediately
    public void The_crawl_halts_after_a_bomb_and_always_comes_back(bool touchesAtSecondBomb, float haltedFor)
    {
        StartRun();
        var (input, slots) = (Unit.GetDataSet<DS_InputDataset>(), Unit.GetDataSet<DS_Blastrix>());
        slots.ExplosionBlockers.Add(Unit);
        input.HasInput = true;
        // The event is raised by hand, so the halt is tested without an actual bomb.
        slots.onBlastrixUsedUsableItem!(new());
        game.Seconds(0.1f);
        Assert.NotSame(Movement.DefaultModule, Movement.ActiveModule);

        input.HasInput = touchesAtSecondBomb;
        slots.onBlastrixUsedUsableItem!(new());
        // The time runs from the first event, and 0.1 s of it have passed. With a touch, the
        // module is still halted 0.15 s after the second event and back at 0.25 s; without one,
        // zero seconds pass here and the default module must already be active.
        game.Seconds(haltedFor - 0.1f);
        Assert.Equal(touchesAtSecondBomb, Movement.ActiveModule != Movement.DefaultModule);
        game.Seconds(0.1f);
        Assert.Same(Movement.DefaultModule, Movement.ActiveModule);
    }

    [Fact]
    public void The_unit_bumps_into_walls_and_floors_but_not_along_them()
    {
        StartRun();
        Play("range BombRangeMap\nwait 1");
        // Recording begins only after the wait, so sounds from arriving on the map are not
        // counted.
        using var recorder = new SoundRecorder();
        Play("down D\nwait 1.5\nup D\nwait 0.5");
        Assert.InRange(Body.Position.X, 4, 13); // the range is flat up to there
        Assert.Equal(0, Bumps());

        Body.Position += new Vector2(0, 3);
        // A fall from 3 units up must be heard, but rebounds may add a bump or two, hence a range
        // instead of an exact count.
        game.Seconds(1.5f);
        Assert.InRange(Bumps(), 1, 3);

        int Bumps() => recorder.Started.Count(start => start.Clip.name == "UnitBump");
    }

    [Fact]
    public void High_above_the_ground_only_rising_is_damped()
    {
        StartRun();
        (Body.GravityScale, Body.Drag) = (0, 0);
        // Gravity and drag are off, so a change in speed comes from the damping alone. A rise of 4
        // is untouched at height 9, halved to 2 at 17.5 and stopped at 30, whereas a fall at 30
        // keeps its full speed.
        foreach (var (height, speed, expected) in new[] { (9f, 4f, 4f), (17.5f, 4, 2), (30, 4, 0), (30, -4, -4) })
        {
            (Body.Position, Body.Velocity) = (new Vector2(0, height), new Vector2(0, speed));
            game.Frames(1, Clock.FixedStep);
            Assert.Equal(expected, Body.Velocity.Y, 0.01f);
        }
    }

    [Fact]
    public void The_joint_crawl_rolls_the_unit_in_place_and_adds_its_joints_once()
    {
        StartRun(ContentFile.FromText("Roller.json", """
            { "blueprint": { "components": [
                { "type": "CoreActor", "running": "." }, "CoreManifest", { "type": "MNF_BlastrixMovementModule_Default", "ModulePriority": "Rune" },
                { "type": "State_BlastrixJointMovementControl", "movementSpeed": "MoveSpeed", "fuel": "Fuel" } ] } }
            """));
        Play("pocket 0 -30\nwait 1");
        var roller = Objects.Clone(Assets.Find<SceneObject>("Roller")!).GetComponent<Actor>()!;
        // The user has to be known before the roller is initialized and begun, as its state works
        // on that unit's body.
        roller.UserActor = Unit;
        roller.InitializeIfNot();
        roller.BeginIfNot();
        // Stopping and beginning again must not pile up joints: the body has 36 afterwards, not
        // 72.
        roller.StopIfNot();
        roller.BeginIfNot();
        Movement.TryRequestTakeControl(roller);
        Play("down D\nwait 0.2");
        Assert.Equal(36, Body.GetComponents<HingeJoint>().Count());
        Assert.True(Body.AngularVelocity > 0);
        // The unit turns but stays within 2 units of the pocket's centre at -30, so it rolls
        // without travelling up or down.
        Assert.InRange(Body.Position.Y, -32, -28);

        var link = Body.sceneObject.AddComponent<JointEventProvider>();
        link.AttachedJoint = Body.GetComponents<HingeJoint>().First();
        link.BreakJoint();
        Assert.False(link.IsJointed);
        link.JointTo(new SceneObject("Hook").AddComponent<Body>());
        Assert.Equal("Hook", link.ConnectedBody!.name);
    }

    [Theory]
    [InlineData(0, 5)] // no timer
    [InlineData(2, 2)]
    public void Wind_blows_as_long_as_its_effect_is_timed_for(float timer, float lasts)
    {
        StartRun(ContentFile.FromText("Gust.json", """
            { "blueprint": { "extends": "Effect", "children": [{ "name": "Passed", "components": [
                { "type": "State_EffectTimer", "duration": 10 },
                { "type": "State_SpeedCameraVFX", "windEffectBlueprint": "SpeedWind", "offset": [0, 0, 5] } ] }] } }
            """));
        // The effect is not begun at once, because a timer has to be registered before the effect
        // reads its duration.
        var gust = Unit.TryAddEffect(Unit, Unit, Assets.Find<SceneObject>("Gust")!, beginEffect: false, setParentOnEnter: true,
            snapPosRotToParent: true)!;
        if (timer > 0) gust.GetDataSet<EffectApplierDataset>().DurationDelegation.Register(new TimerDelegation(timer));
        gust.BeginIfNot();
        var camera = GlobalDataSets.GetDataSet<EnCameraDataset>().GamePlayCamera!;
        // The wind must still blow 0.1 s before its end and be gone 0.1 s after it. The 10 s of
        // the blueprint's State_EffectTimer set neither case: without a registered timer the wind
        // lasts 5 s.
        game.Seconds(lasts - 0.1f);
        Assert.True(camera.GetComponentInChildren<ParticleSystem>()!.ParticleCount > 0);
        game.Seconds(0.2f);
        Assert.Null(camera.GetComponentInChildren<ParticleSystem>());
    }

    [Fact]
    public void The_lamp_opens_in_a_fall_and_narrows_again_at_rest()
    {
        StartRun();
        var lamp = Objects.FindAll<PlayerSpotLight>().Single().GetComponent<Light>()!;
        Play("wait 1");
        var resting = lamp.OuterAngle;
        // Lifting the unit to height 9 makes it fall. The angle is read during or just after that
        // fall, and again 4 s later, when it must be within 1 of the resting angle.
        Play("put 0 9 0\nwait 1");
        Assert.True(lamp.OuterAngle > resting + 4);
        Play("wait 4");
        Assert.Equal(resting, lamp.OuterAngle, 1f);
    }

    void StartRun(params ContentFile[] more)
    {
        Start(null, more);
        Play("state Release\nwait 0.5");
    }
}
