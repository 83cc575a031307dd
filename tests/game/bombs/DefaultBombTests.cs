/*
 * Checks how the default bomb pushes its unit upwards and how the unit then clings to rock. The
 * constructor loads the bomb and gives the unit the data that the bomb's state reads. Most tests
 * build a Ceiling and call Lift, which throws a bomb, hands it an explosion result directly and
 * returns the speed gained. The fields are shared between the lifts of a test, so the rhythm of
 * taps carries over from one to the next.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>A unit with mass 1, and bombs that push it up with a force of 5, or up to three times that next to a wall.</summary>
public class DefaultBombTests : BombYard
{
    readonly Body body;
    readonly DS_Blastrix blastrix = new();
    readonly DS_PlayerBlastrix player = new();
    readonly IBlastrixMovementController movement;
    /// <summary>
    /// The number of effects now on the unit: raised when one is added and lowered when one is
    /// removed.
    /// </summary>
    int helps;

    public DefaultBombTests()
    {
        // The upward force grows with the upward part of the aim, from 0 to 5. The boost for a
        // radius of 2 is 3, hence at most 5 * 3 = 15. With mass 1, the push equals the speed
        // gained.
        Load("""
            { "type": "State_Bomb_DefaultBomb", "rigidbodyDataset": { "address": "FinalUser" }, "stickEffectBlueprint": "ClimbHelp",
              "xForceCurve": [[0, 0], [1, 0]], "yForceCurve": [[0, 0], [1, 5, "Linear"]], "climbingBoostCurveOverExplosionRadius": [[0, 1], [2, 3, "Linear"]] }
            """, "", "", """
            "EffectApplyAbleManifest", { "type": "ACS_BlastrixMovementController", "defaultMovementModule": "Crawl" }, "Collision2DEnterCollector"
            """, """{ "name": "Crawl", "components": ["CoreActor", "CoreManifest", "MNF_BlastrixMovementModule"] }""",
            GameFile("core/effects/Effect.json"), GameFile("bombs/default/ClimbHelp.json"));
        body = unit.GetComponent<Body>()!;
        unit.SetDataSet(blastrix);
        unit.SetDataSet(player);
        unit.GetDataSet<BasePhysicsDataSet>().Collision2DCollector = unit.GetComponent<Collision2DEnterCollector>();
        movement = unit.GetDataSet<IBlastrixMovementController>();
        // The starting point to which Lift adds its pauses.
        blastrix.LastUsableItemUseTime = 5;
        var effects = unit.GetDataSet<EffectApplyAbleDataset>();
        effects.onEffectAdded += _ => helps++;
        effects.onEffectRemoved += _ => helps--;
    }

    /// <summary>
    /// The box is 10 high and centred 5 above the given height, which is therefore its lower edge.
    /// </summary>
    static void Ceiling(float height)
    {
        var rock = new SceneObject("Rock") { Layer = (int)BrixLayersHelper.KnownLayers.ForeGround };
        rock.transform.Position = new(0, height + 5, 0);
        rock.AddComponent<BoxCollider>().Size = new(100, 10);
    }

    /// <summary>Uses a bomb this many seconds after the last one, and returns the unit's speed.</summary>
    float Lift(float pause = 3, float x = 0, float y = 1)
    {
        // The pause is simulated by shifting the time of last use, not by letting the game run.
        // Velocity and position are reset so that each lift is measured alone.
        blastrix.LastUsableItemUseTime += pause;
        blastrix.onBlastrixUsedUsableItem?.Invoke(default);
        (body.Velocity, unit.transform.Position) = (default, default);
        var bomb = Throw();
        bomb.GetDataSet<DS_Bomb>().SpawnedDirection = new(x, y, 0);
        bomb.GetDataSet<DS_BlastrixUsable>().onExplosionCalculated!(new() { Explosion = new() { ExplosionRadius = 2 } });
        var state = bomb.GetComponentInChildren<MultiStateComponent>()!;
        // The state must still be working after the result has arrived, and finish shortly
        // afterwards. The bomb is then stopped by hand, which frees it for the next lift.
        Assert.False(state.IsFinished);
        Assert.True(game.Until(() => state.IsFinished, 0.1f));
        bomb.StopIfNot();
        return MathF.Round(body.Velocity.Y, 3);
    }

    [Theory]
    [InlineData(5, 0, 1, MovementModulePriority.Base, false, 5)]     // nothing to climb
    [InlineData(1.5f, 0, 1, MovementModulePriority.Base, false, 7)]  // a single tap gets a fifth of the boost
    [InlineData(1.5f, 0, 1, MovementModulePriority.Rune, true, 15)]  // automatic bombs get all of it
    [InlineData(1.5f, 0, 1, MovementModulePriority.Bomb, true, 5)]   // another feature moves the unit
    [InlineData(1.5f, 1, 0.2f, MovementModulePriority.Base, true, 1)] // aimed to the side
    public void A_blast_lifts_the_unit_further_beside_a_wall(float ceiling, float x, float y, MovementModulePriority module,
        bool isAutomatic, float speed)
    {
        // The boost adds up to 10 to the plain 5. A single tap gets a fifth of that, 5 + 2 = 7.
        // Aimed to the side with y = 0.2, only 5 * 0.2 = 1 remains.
        Ceiling(ceiling);
        movement.ActiveModuleData!.ModulePriority = module;
        if (isAutomatic) player.ExplodeInputState = PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput;
        Assert.Equal(speed, Lift(x: x, y: y));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_result_that_arrives_after_the_bomb_has_stopped_pushes_nothing(bool isReused)
    {
        var bomb = Throw();
        bomb.GetDataSet<DS_Bomb>().SpawnedDirection = Vector3.UnitY;
        // The callback is taken before the stop, like a calculation that is still under way. In
        // the second case it belongs to the bomb's previous use and must not push during the new
        // one.
        var deliver = bomb.GetDataSet<DS_BlastrixUsable>().onExplosionCalculated!;
        bomb.StopIfNot();
        if (isReused) Assert.Same(bomb, Throw());

        deliver(new() { Explosion = new() { ExplosionRadius = 2 } });
        game.Seconds(0.1f);
        Assert.Equal(default, body.Velocity);
    }

    [Fact]
    public void Quick_taps_lift_further_and_further()
    {
        Ceiling(1.5f);
        // Each quick tap adds a tenth of the boost: 0.2 gives 7, 0.3 gives 8, and from the ninth
        // tap on the full boost gives 15.
        Assert.Equal([7, 8, 9, 10, 11, 12, 13, 14, 15, 15], Enumerable.Range(0, 10).Select(tap => Lift(tap == 0 ? 3 : 0.4f)).ToArray());
        // In the open, the rhythm is lost gradually; after a pause, immediately.
        Lift(0.4f, y: 0.1f);
        Lift(0.4f, y: 0.1f);
        // Evaluated from left to right: the quick tap still reaches 14, and only then does the
        // default pause of 3 seconds bring the speed back to 7.
        Assert.Equal((14, 7), (Lift(0.4f), Lift()));
        Assert.Empty(errors);
    }

    [Theory]
    [InlineData("wait", 0.25f, 0.4f)]  // holds on for a moment
    [InlineData("fire", 0, 0.05f)]     // or until the next bomb
    public void A_lifted_unit_holds_on_where_it_bumps_into_rock(string then, float atLeast, float atMost)
    {
        Ceiling(1.5f);
        Lift();
        Assert.True(game.Until(() => movement.IsMovementFrozen, 1));
        // The unit stops half a unit below the rock at 1.5, which is where its own upper edge
        // touches.
        Assert.Equal(1, body.Position.Y, 0.05f);
        var since = Clock.Now;
        if (then == "fire") blastrix.onBlastrixUsedUsableItem!(default);
        Assert.True(game.Until(() => !movement.IsMovementFrozen, 1));
        Assert.InRange(Clock.Now - since, atLeast, atMost);
        // After letting go, neither the earlier speed nor the climbing effect may remain.
        Assert.Equal((default, 0), (body.Velocity, helps));
    }

    [Fact]
    public void The_unit_only_clings_to_ceilings_and_only_for_a_limited_time()
    {
        Ceiling(1.9f);
        Lift();
        // Without speed, the unit does not bump into the ceiling, so the effect has to run out by
        // itself, after about 2 seconds.
        body.Velocity = default;
        game.Seconds(1.8f);
        Assert.Equal(1, helps);
        game.Seconds(0.3f);
        Assert.Equal(0, helps);

        Lift();
        var floor = new SceneObject("Floor") { Layer = (int)BrixLayersHelper.KnownLayers.ForeGround };
        floor.transform.Position = new(0, -2, 0);
        floor.AddComponent<BoxCollider>().Size = new(10, 1);
        // The floor's upper edge is at -1.5, so the falling unit lands well within the 0.4
        // seconds. That ends the effect, but must not freeze the unit as a ceiling would.
        body.Velocity = new(0, -6);
        game.Seconds(0.4f);
        Assert.Equal((0, false), (helps, movement.IsMovementFrozen));
    }
}
