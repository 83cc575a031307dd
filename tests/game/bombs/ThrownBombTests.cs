/*
 * Tests thrown bombs in an empty yard, with blueprints put together from JSON fragments.
 * LoadSticky and LoadFan wrap the fragment of a test case into a whole bomb and hand it to Load.
 * The sticky tests add rock with Ground before they create the bomb, while the fan tests count the
 * running sparks. Time only advances through game, and blasts collects the explosions.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class ThrownBombTests : BombYard
{
    /// <summary>Creates rock below a height of 0, without a unit.</summary>
    void Ground()
    {
        // Moves the unit aside, away from the place where the bomb comes down.
        unit.transform.Position = new(20, 0, 0);
        var ground = new SceneObject("Ground") { Layer = (int)BrixLayersHelper.KnownLayers.ForeGround };
        // The box is 10 high, so with its centre at -5 its top lies at 0.
        ground.transform.Position = new(0, -5, 0);
        ground.AddComponent<BoxCollider>().Size = new(100, 10);
    }

    /// <summary>
    /// The data goes last into the component. If it is empty, a trailing comma remains, which the
    /// JSON reader has to accept.
    /// </summary>
    void LoadSticky(string data = "", string bomb = "") => Load(""" "StickyBombExplosionState" """, bomb, $$"""
        "BasePhysicsManifest", { "type": "Body", "gravityScale": 1 }, { "type": "CircleCollider", "radius": 0.2 }, { "type": "MNF_StickyBomb", {{data}} }
        """);

    [Fact]
    public void A_sticky_bomb_flies_until_it_touches_rock()
    {
        LoadSticky(""" "UseColliderValuesForOverlap": true """, """ "ExplosionDelay": 0.3, """);
        Ground();
        // The reused bomb must behave like a new one.
        for (var life = 1; life <= 2; life++)
        {
            var bomb = Bomb(depth: -2);
            var body = bomb.GetComponent<Body>()!;
            var sticky = bomb.GetDataSet<DS_StickyBomb>();
            bomb.BeginIfNot();
            Assert.Equal((BodyType.Dynamic, true), (body.Type, sticky.ExplodeDelayTimer.IsRunning));
            Assert.True(game.Until(() => sticky.IsStuck, 1));
            // Sticking must stop the body completely, and this life's blast must not have happened
            // yet.
            Assert.Equal((BodyType.Kinematic, default, life - 1), (body.Type, body.Velocity, blasts.Count));
            // The collider has a radius of 0.2, so a bomb resting on rock at 0 has its centre near
            // 0.2.
            Assert.InRange(bomb.transform.Position.Y, 0.1f, 0.25f);
            game.Seconds(0.35f);
            Assert.Equal((life, true), (blasts.Count, bomb.GetComponentInChildren<MultiStateComponent>()!.IsFinished));
            bomb.StopIfNot();
            // Stopping must clear the stuck flag, or the second life would count as stuck before
            // it lands.
            Assert.False(sticky.IsStuck);
        }
        // The same actor behind both blasts proves that the second life really reused the first
        // bomb.
        Assert.Equal(blasts[0].RequestingActor, blasts[1].RequestingActor);
    }

    [Theory]
    [InlineData("", 0.1f, 0.2f)]                         // lies on rock from the start, and can't stick before it is armed
    [InlineData(""" "OverlapSphere": false """, 0.1f, 0.2f)]
    // Detects nothing, since it only checks every second frame.
    [InlineData(""" "OverlapRadius": 0.01, "SelfExplosionTimer": 0.4 """, 0.85f, 1)]
    [InlineData(""" "OverlapRadius": 0.01, "SelfExplosionTimer": 0.4, "OverlapDelay": 1 """, 0.45f, 0.6f)]
    public void A_sticky_bomb_explodes_within_its_time_limit(string data, float from, float to)
    {
        LoadSticky(data);
        Ground();
        var bomb = Bomb(depth: -0.06f);
        bomb.GetComponent<CircleCollider>()!.Radius = 0.05f;
        bomb.BeginIfNot();
        // Both waits add up to the upper limit. For 0.85 and 1, nothing may explode in the first
        // 0.83 seconds, and one blast must follow in the next 0.17.
        game.Seconds(from - 0.02f);
        Assert.Empty(blasts);
        game.Seconds(to - from + 0.02f);
        Assert.Single(blasts);
    }

    /// <summary>
    /// The blueprint name must match the file Spark.json, and Sparks finds the copies by the same
    /// prefix.
    /// </summary>
    const string spawner = """ "ACS_SubBombSpawner", { "type": "MNF_SubBombSpawner", "DefaultBombBlueprint": "Spark" } """;

    static readonly ContentFile spark = ContentFile.FromText("Spark.json", """
        { "blueprint": { "components": [
            { "type": "CoreActor", "stopActions": "ReturnPool", "poolMember": "." }, "GOPoolMember", "BasePhysicsManifest", { "type": "Body", "gravityScale": 0, "_type": "Kinematic" },
            { "type": "MNF_Bomb", "explosionDataset": { "HasOwnProperties": true } }] } }
        """);

    List<IActor> LoadFan(string state, int count)
    {
        Load($$"""
            { "type": "RadialSpawningBombState", {{state}},
              "spawnedBomb": { "SpawnRadius": 2, "TotalRadius": 90, "Force": 3, "MiddleDirection": [0, 1, 0], "DelayPerSpawn": 0.05 } }
            """, components: spawner, others: spark);
        unit.transform.Position = new(5, 40, 0);
        var bomb = Bomb(depth: -30);
        bomb.BeginIfNot();
        // Set after the bomb has begun but before time advances, so the count must be read no
        // earlier than the first wave.
        bomb.GetDataSet<IVar<BombAttributes>>().Value.SpawnCount = count;
        return [];
    }

    /// <summary>
    /// Stopped sparks return to a pool and may still be found, so only running ones count.
    /// </summary>
    static Actor[] Sparks() =>
        [.. Objects.FindAll<Actor>().Where(actor => actor.name.StartsWith("Spark", StringComparison.Ordinal) && actor.IsRunning)];

    /// <summary>
    /// In the last case, a count of 5 with 2 per wave needs three waves, and the last one is filled
    /// up as well, which makes 6 sparks. This case also leaves out startWithExplosion and still
    /// expects a blast.
    /// </summary>
    [Theory]
    [InlineData(""" "startWithExplosion": false """, 3, 3, 0)]
    [InlineData(""" "startWithExplosion": true """, 1, 1, 1)]
    [InlineData(""" "startWithExplosion": false, "autoSpawn": false """, 3, 0, 0)]
    // Three waves of two.
    [InlineData(""" "limitSpawnedBombCountOnOneIteration": true, "maxSpawnedBombCountOnOneIteration": 2, "iterationDelay": 0.2 """, 5, 6,
        1)]
    public void Smaller_bombs_fan_out_in_waves(string state, int count, int sparks, int explosions)
    {
        LoadFan(state, count);
        game.Seconds(1.5f);
        Assert.Equal((sparks, explosions, 0), (Sparks().Length, blasts.Count, errors.Count));
    }

    [Fact]
    public void The_parts_of_a_fan_fly_in_different_directions_until_the_player_dies()
    {
        LoadFan(""" "startWithExplosion": false, "followPlayer": true """, 5);
        // With 0.05 seconds between sparks, they appear at about 0, 0.05 and 0.1, so three of the
        // five exist by now.
        game.Seconds(0.14f);
        var sparks = Sparks();
        Assert.Equal(3, sparks.Length);
        // From the right edge of the fan to the left, away from the unit that the bomb follows.
        var directions = sparks.Select(one => Vector2.Normalize(one.GetComponent<Body>()!.Velocity))
            .OrderByDescending(way => way.X).ToArray();
        // Five sparks over 90 degrees are 22.5 degrees apart. The first three point 45, 22.5 and 0
        // degrees away from straight up, and the sines of these angles are the expected values.
        Assert.Equal([0.707f, 0.383f, 0], directions.Select(way => MathF.Round(way.X, 3)));
        Assert.All(sparks, one => Assert.InRange(Vector3.Distance(one.transform.Position, unit.transform.Position), 2, 3));

        EventRegistry.Raise("PlayerDied");
        game.Seconds(1);
        // The two sparks that are still due must not appear after the player's death.
        Assert.Equal(3, Sparks().Length);
    }
}
