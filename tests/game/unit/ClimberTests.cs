/*
 * Checks how the player's unit and a climbing enemy get up walls, with and without the rune for
 * it. All tests use the same small level, and the player's tests drive the unit with key commands
 * while they read its body. Climb and CrossRoof do one measured run each: they reset the body,
 * hold the keys, measure and release the keys again, so that runs can follow one another. The
 * rune's times are judged against a plain climb in the same run, not against fixed numbers.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The player's unit between two walls with a height of 10, under a roof at 20.</summary>
public class ClimberTests : GameStart
{
    /// <summary>
    /// Positions are centres. The walls are 40 wide at -23 and 23, so their inner edges are at -3
    /// and 3. The floor's top is at 0 and the roof's underside at 20.
    /// </summary>
    static readonly ContentFile level = ContentFile.FromText("maps/FirstMap.json", """
        { "scene": [
            { "name": "Level", "components": [{ "type": "AmbrelGameModeBehaviourController", "initializeASAP": true }] },
            { "blueprint": "LevelCycle" }, { "blueprint": "LevelCameras" }, { "blueprint": "RunHud" },
            { "name": "Floor", "layer": "ForeGround", "position": [0, -1], "components": [{ "type": "BoxCollider", "size": [80, 2] }] },
            { "name": "Left", "layer": "ForeGround", "position": [-23, 5], "components": [{ "type": "BoxCollider", "size": [40, 10] }] },
            { "name": "Right", "layer": "ForeGround", "position": [23, 5], "components": [{ "type": "BoxCollider", "size": [40, 10] }] },
            { "name": "Roof", "layer": "ForeGround", "position": [0, 21], "components": [{ "type": "BoxCollider", "size": [80, 2] }] },
            { "blueprint": "Blastrix", "position": [0, 0.5] } ] }
        """);

    static IActor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    static Body Body => Unit.GetComponent<Body>()!;
    /// <summary>
    /// Null without the rune. SingleOrDefault throws if there are two, so this also checks that
    /// giving the rune twice does not leave a second set on the unit.
    /// </summary>
    static SawBlades? Spikes => Unit.GetComponentsInChildren<SawBlades>().SingleOrDefault(blades => blades.name == "Spikes");

    [Fact]
    public void The_climber_rune_runs_up_walls_much_faster_crosses_roofs_and_leaves_nothing_behind()
    {
        Start(more: level);
        Play("state Release\nwait 1");
        // The reference for the later climbs. It has to be measured before the rune is given.
        var plain = Climb("D");

        // The second command reuses the pooled actor.
        Play("rune ClimberRune\nrune ClimberRune");
        foreach (var keys in new[] { "D", "A", "D W" })
        {
            var climb = Climb(keys);
            // When steering upwards too, the unit is pressed less against the wall, so the rune has less effect.
            Assert.InRange(climb.Seconds, 0.8f, plain.Seconds * (keys == "D W" ? 0.8f : 0.5f));
            Assert.InRange(climb.Highest, 10, 12.5f);
            Assert.True(climb.HadSpikes);
            // Climb has released the keys and waited 0.3 seconds by now, so the spikes must be
            // withdrawn.
            Assert.False(Spikes!.IsActive);
            Assert.InRange(CrossRoof(keys), 1.5f, 6);
        }

        Play("rune SatchelRune");
        Assert.Null(Spikes);
        // Another rune replaces the first one, and the climbing time must return to the plain one
        // within 0.15 seconds.
        Assert.Equal(plain.Seconds, Climb("D").Seconds, 0.15f);
    }

    /// <summary>
    /// The start at 2.4 is 0.6 away from the wall's edge at 3, which is within reach. From the
    /// middle, both walls are 3 away.
    /// </summary>
    [Theory]
    [InlineData("", 2.4f, 1)]
    [InlineData("", -2.4f, -1)]
    [InlineData("ClimberRune", 2.4f, 1)]
    [InlineData("ClimberRune", -2.4f, -1)]
    [InlineData("", 0, 0)] // no wall in reach
    public void Up_alone_climbs_the_wall_beside_the_unit(string rune, float start, int side)
    {
        Start(more: level);
        Play("state Release\nwait 1");
        if (rune != "") Play($"rune {rune}");
        (Body.Position, Body.Velocity) = (new(start, 0.4f), default);
        game.Seconds(0.5f);
        Play("down W");

        // Without a wall, the condition must stay false for the whole 8 seconds.
        Assert.Equal(side != 0, game.Until(() => Body.Position.Y > 10, 8));
        game.Seconds(1);
        // Multiplying by the side mirrors the left wall onto the right one, so one range serves
        // both.
        if (side != 0) Assert.InRange(Body.Position.X * side, 3, 8); // it comes to rest behind the edge
        else Assert.InRange(Body.Position.X, -0.1f, 0.1f);
    }

    /// <summary>
    /// The same input first moves nothing and then carries the enemy over the wall. The difference
    /// is IsControlling alone.
    /// </summary>
    [Fact]
    public void A_climbing_enemy_gets_over_a_wall_only_while_its_module_is_in_control()
    {
        Start(null, level, ContentFile.FromText("Crawler.json", """
            { "blueprint": { "layer": "Player", "components": [
                { "type": "EnemyActor_Climber", "movementModule": { "baseVerticalMovementSpeedMultiplier": 0.6 } },
                "CoreManifest", "BasePhysicsManifest", "MNF_Input",
                { "type": "AttributeHandleManifest", "useSuperClass": true, "superClass": { "current": 3 } },
                { "type": "Body", "drag": 1, "freezeRotation": true },
                { "type": "CapsuleCollider", "size": [0.5, 1], "surface": "UnitSkin" } ] } }
            """));
        Play("state Release");
        var enemy = Objects.Clone(Assets.Find<SceneObject>("Crawler")!).GetComponent<EnemyActor_Climber>()!;
        enemy.transform.Position = new(1.5f, 0.6f, 0);
        enemy.InitializeIfNot();
        enemy.BeginIfNot();
        var input = enemy.GetDataSet<DS_InputDataset>();
        (input.InputDirection, input.Input) = (Vector2.UnitX, 1);
        game.Seconds(1);
        Assert.Equal(1.5f, enemy.transform.Position.X, 0.05f);

        enemy.MovementModule.IsControlling = true;
        // The wall begins at x = 3 and stands on the floor, so the enemy can get past 4 only over
        // its top.
        Assert.True(game.Until(() => enemy.transform.Position.X > 4, 8));
    }

    /// <summary>Returns how far the unit moves along the roof in a second, or 0 if it falls.</summary>
    float CrossRoof(string keys)
    {
        // The keys are pressed before the unit is put under the roof, so that it is already
        // steering when it touches it and does not drop first.
        foreach (var key in keys.Split(' ')) Play("down " + key);
        game.Seconds(0.3f);
        (Body.Position, Body.Velocity) = (new(0, 20 - Unit.GetComponent<CircleCollider>()!.Radius), default);
        game.Seconds(1);
        foreach (var key in keys.Split(' ')) Play("up " + key);
        // The unit starts with its centre one radius below 20. A centre at 19.5 or lower after the
        // second counts as fallen.
        return Body.Position.Y > 19.5f ? MathF.Abs(Body.Position.X) : 0;
    }

    (float Seconds, float Highest, bool HadSpikes) Climb(string keys)
    {
        (Body.Position, Body.Velocity) = (new(0, 0.4f), default);
        game.Seconds(0.5f);
        foreach (var key in keys.Split(' ')) Play("down " + key);
        Assert.True(game.Until(() => MathF.Abs(Body.Position.X) > 2.6f, 3));
        var start = Clock.Now;
        Assert.True(game.Until(() => Body.Position.Y > 5, 4));
        // Looked up halfway, while the unit is on the wall, as the spikes are withdrawn later.
        var hadSpikes = Spikes is { IsActive: true };
        Assert.True(game.Until(() => Body.Position.Y > 10, 4));
        // The time is taken before the 60 extra frames, which serve to find how high the unit
        // flies beyond the edge.
        var (seconds, highest) = (Clock.Now - start, 0f);
        for (var frame = 0; frame < 60; frame++, game.Frames()) highest = Math.Max(highest, Body.Position.Y);
        foreach (var key in keys.Split(' ')) Play("up " + key);
        // Gives the unit time to react to the released keys before the caller looks at the spikes.
        game.Seconds(0.3f);
        return (seconds, highest, hadSpikes);
    }
}
