/*
 * Sends a loose crate and the player's unit through a teleporter and checks that they come out
 * with their normal size and free to move. Build starts the game, places the gate and records its
 * two events in a list, which the tests compare with what should have been announced. The second
 * test interrupts a jump, first by disabling the teleporter and then by returning to the base, and
 * expects no arrival.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class TeleporterTests : UnitAtWork
{
    /// <summary>
    /// The gate stands at -6 and its exit is 14 further on, so arrivals are expected at 8.
    /// </summary>
    static readonly ContentFile gate = ContentFile.FromText("Gate.json", """
        { "blueprint": { "extends": "Teleporter", "position": [-6, 0.65], "set": { "Exit.position": [14, 0], "BlastrixTeleporter.useTeleportPanel": true } } }
        """);
    /// <summary>
    /// Starts right above the gate and falls into it. It has a body but is not a unit.
    /// </summary>
    static readonly ContentFile crate = ContentFile.FromText("TestCrate.json", """
        { "blueprint": { "layer": "Player", "position": [-6, 2],
            "components": [{ "type": "StatelessActor", "beginOnEnabled": true }, "Body", { "type": "CircleCollider", "radius": 0.2 }] } }
        """);

    readonly List<string> events = [];

    static bool IsScreenDark => Objects.FindAll<ToggleableActor_RebasePanel>().Any(panel => panel.RebaseBlack.IsActiveAndEnabled);

    [Fact]
    public void Units_and_other_bodies_arrive_whole_and_only_units_are_announced()
    {
        var teleporter = Build();
        var body = Objects.Clone(Assets.Find<SceneObject>("TestCrate")!).GetComponent<Body>()!;
        game.Seconds(2.5f);
        Assert.Equal(8, body.Position.X, 0.1f);
        Assert.Equal(BodyType.Dynamic, body.Type);
        Assert.Equal(Vector3.One, body.transform.LocalScale);
        Assert.Empty(events);
        // Removed so that the crate cannot get in the unit's way at the exit.
        Objects.Destroy(body.sceneObject);

        // Moving the unit onto the gate is enough to start the jump. After 0.8 seconds it is still
        // under way, hence the dark screen.
        Unit.MovementTransform.Position = teleporter.transform.Position;
        game.Seconds(0.8f);
        Assert.True(IsScreenDark);
        teleporter.TeleportBlastrix(Unit); // ignored, because it is already being teleported
        game.Seconds(2);
        Assert.Equal(["started", "arrived"], events);
        Assert.Equal(8, UnitPosition.X, 0.1f);
        AssertUnitIsFree();
    }

    [Fact]
    public void A_jump_that_is_cut_short_leaves_the_unit_whole_and_the_screen_bright()
    {
        var teleporter = Build();
        teleporter.TeleportBlastrix(Unit);
        game.Seconds(0.2f);
        teleporter.enabled = false;
        teleporter.TeleportBlastrix(Unit);
        game.Seconds(2);
        Assert.Single(events); // a disabled teleporter does nothing
        // The exit is at 8, so a position below 1 shows that the unit never got there.
        Assert.True(UnitPosition.X < 1);
        AssertUnitIsFree();

        teleporter.enabled = true;
        teleporter.TeleportBlastrix(Unit);
        // The base is requested 0.2 seconds into the jump. The new run must start at the usual
        // place near 0.6, and the old jump must not finish later.
        Play("wait 0.2\nraise RequestRebase\nstate Base\nraise RequestRelease\nstate Release\nwait 1");
        Assert.Equal(0.6f, UnitPosition.X, 0.5f);
        AssertUnitIsFree();
        Assert.DoesNotContain("arrived", events);
    }

    BlastrixTeleporter Build()
    {
        StartIn("wait 0.1", gate, crate);
        var teleporter = Objects.Clone(Assets.Find<SceneObject>("Gate")!).GetComponent<BlastrixTeleporter>()!;
        teleporter.OnActorTeleportStarted += _ => events.Add("started");
        teleporter.OnActorTeleported += _ => events.Add("arrived");
        return teleporter;
    }

    static void AssertUnitIsFree()
    {
        Assert.Equal(Vector3.One, Unit.MovementTransform.LocalScale);
        Assert.False(Movement.IsMovementFrozen);
        Assert.False(IsScreenDark);
    }
}
