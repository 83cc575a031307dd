/*
 * Tests the states that make a bomb explode or react to its blast, one or two at a time. Load
 * receives the states as JSON, and where needed bomb properties and components. Bomb returns a
 * bomb that has not begun, so a test can subscribe first, while Throw returns one that is already
 * running. The tests raise events, call the bomb's delegates directly or let time pass, then
 * compare the collected blasts with the finished flags of the bomb and of its state.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class BombStateTests : BombYard
{
    /// <summary>
    /// Has no braces of its own, so that a test can append further properties before closing the
    /// object.
    /// </summary>
    const string control = """ "type": "State_BombExplosionControlBase", "explodeOnEnter": true """;

    static IActorState State(Actor bomb) => bomb.GetComponentInChildren<MultiStateComponent>()!;

    [Theory]
    [InlineData("", true, true)]
    [InlineData(""" , "deActivateAfterExplosion": false """, false, true)]
    public void A_bomb_can_explode_as_it_begins(string more, bool isOver, bool isFinished)
    {
        Load($$"""{ {{control}} {{more}} }""");
        var bomb = Bomb();
        List<string> ends = [];
        // Subscribed before the bomb begins, because the blast and the end come within BeginIfNot,
        // without any game time passing.
        bomb.onActorFinished += end => ends.Add(end.EventID);
        bomb.BeginIfNot();
        Assert.Equal((1, isOver, isFinished), (blasts.Count, ends is ["Explosion"], State(bomb).IsFinished));
    }

    [Fact]
    public void A_delayed_bomb_frees_the_hand_at_once_and_is_done_with_its_blast()
    {
        Load($$"""{ {{control}} }""", """ "ExplosionDelay": 0.3, """);
        var bomb = Throw();
        // Two different flags: the bomb already counts as finished, which frees the hand, while
        // its state stays unfinished until the blast after 0.3 s.
        Assert.Equal((true, false, 0), (bomb.IsFinishedOrCancelled, State(bomb).IsFinished, blasts.Count));
        game.Seconds(0.35f);
        Assert.Equal((true, 1), (State(bomb).IsFinished, blasts.Count));
    }

    [Theory]
    [InlineData(false, 2)]
    [InlineData(true, 1)]
    public void A_bomb_explodes_when_it_is_told(bool once, int count)
    {
        Load($$"""{ "type": "EventTriggeredBombExplosionState", "explodeOnce": {{(once ? "true" : "false")}}, "finishAfterExplosion": false }""",
            """ "ExplosionDelay": 0.1, """);
        Actor bomb = Throw(), other = Throw();
        for (var i = 0; i < 2; i++)
        {
            EventRegistry.Raise(bomb, "ExplodeBomb");
            game.Seconds(0.2f);
        }
        Assert.Equal((count, false), (blasts.Count(blast => blast.RequestingActor == bomb), State(bomb).IsFinished));
        // The total equals the count of the first bomb alone, so the event did not reach the other
        // one.
        Assert.Equal(count, blasts.Count);

        // The other event has its own force, and makes the bomb explode immediately.
        EventRegistry<BombProperties>.Raise(other, "ExplodeBombWithForce", new(0, null, true, 0.9f, true));
        Assert.Equal((other, 2f, 2f, 0.9f, 7f), (blasts[^1].RequestingActor, blasts[^1].ExplosionRadius, blasts[^1].OriginalExplosionRadius,
            blasts[^1].ShakeScreen, blasts[^1].Damage));
        // Unlike the plain event above, this one finishes the state although finishAfterExplosion
        // is false.
        Assert.True(State(other).IsFinished);

        other.StopIfNot();
        EventRegistry.Raise(other, "ExplodeBomb");
        Assert.Equal(count + 1, blasts.Count);
    }

    [Fact]
    public void A_reused_bomb_waits_for_its_own_blast_whatever_arrives_from_its_last_use()
    {
        Load("""{ "type": "State_BombPresence", "look": "." }, "EventTriggeredBombExplosionState" """);
        var bomb = Throw();
        EventRegistry.Raise(bomb, "ExplodeBomb");
        bomb.StopIfNot();
        Assert.Same(bomb, Throw());
        EventRegistry.Raise(bomb, "ExplodeBomb");
        var working = bomb.GetDataSet<DS_BlastrixUsable>().ComponentsWorkingOnExplosion;

        // This is the callback of the blast from the first use. It must not complete the work of
        // the second use, so one entry remains until the callback of the second blast arrives.
        blasts[0].OnExplosionCalculated!(new());
        Assert.Single(working);
        blasts[1].OnExplosionCalculated!(new());
        Assert.Empty(working);
    }

    [Fact]
    public void A_bomb_can_explode_after_a_random_delay_or_on_an_event()
    {
        Load("""{ "type": "RandomDelayedBombExplosionState", "minDelay": 0.5, "maxDelay": 1 }""");
        Actor bomb = Throw(), told = Throw(), stopped = Throw();
        EventRegistry.Raise(told, "ExplodeBomb");
        stopped.StopIfNot();
        // Just below the shortest delay of 0.5 s, so only the bomb that was told can have
        // exploded.
        game.Seconds(0.45f);
        Assert.Equal([told], blasts.Select(blast => blast.RequestingActor));
        told.StopIfNot();
        // Now 1.05 s have passed, more than the longest delay of 1 s. The untouched bomb must have
        // exploded, and the one stopped early must not.
        game.Seconds(0.6f);
        Assert.Equal([told, bomb], blasts.Select(blast => blast.RequestingActor));
    }

    [Theory]
    [InlineData(0.01f, 0.05f)]
    [InlineData(1.5f, 1.5f)]
    public void The_bang_follows_the_radius_and_the_damage_is_asked_for(float radius, float volume)
    {
        Load("""{ "type": "BombExplosionSoundState", "volumeScale": 0.5 }, "DamageOnExplosionState" """, components: """
            { "type": "DamagerManifest", "Damage": 12 }, { "type": "GlobalDamagerManifest", "DamageRadius": 4, "DamageDelay": 0.2 }
            """);
        List<PlaySoundArgs> sounds = [];
        List<GlobalDamageArgs> hits = [];
        EventRegistry<PlaySoundArgs>.Register("PlaySound", (_, sound) => sounds.Add(sound));
        EventRegistry<GlobalDamageArgs>.Register("DamageArea", (_, hit) => hits.Add(hit));
        var bomb = Bomb(5);
        bomb.BeginIfNot();
        // Called directly instead of causing a blast, so that the radius can be chosen freely.
        bomb.GetDataSet<DS_BlastrixUsable>().onExploded!(new() { ExplosionRadius = radius });
        // The radius serves as the volume, but 0.01 is raised to 0.05. It is then multiplied by
        // the volumeScale of 0.5 and by 0.8, so a radius of 1.5 gives 0.6.
        Assert.Equal(volume * 0.5f * 0.8f, sounds.Single().Volume, 0.0001f);
        Assert.Equal((new Vector3(0, -5, 0), true), (sounds[0].Position, sounds[0].IsVolumeDependOnDistance));
        Assert.Equal((12f, 4f, 0.2f, unit, bomb),
            (hits.Single().DamageAmount, hits[0].DamageRadius, hits[0].DamageDelay, hits[0].DamagerFinalActor, hits[0].DamagerActor));
        Assert.True(State(bomb).IsFinished);
        bomb.StopIfNot();
        // Null means that no handler is left. One that stayed would react again when the bomb is
        // reused.
        Assert.Null(bomb.GetDataSet<DS_BlastrixUsable>().onExploded);
    }

    [Theory]
    [InlineData(true, 3)]
    [InlineData(false, 0)] // the bomb stopped before the ground was cut
    public void A_blast_pushes_to_where_the_bomb_was_aimed(bool stays, float speed)
    {
        Load("""
            { "type": "State_AddDirectionalForceOnExploded", "rigidbodyDataset": { "address": "FinalUser" },
              "xForceCurve": [[0, 0], [1, 3, "Linear"]], "yForceCurve": [[0, 0], [1, 0]] }
            """);
        var bomb = Throw();
        bomb.GetDataSet<DS_Bomb>().SpawnedDirection = Vector3.UnitX;
        bomb.GetDataSet<DS_BlastrixUsable>().onExplosionCalculated!(default);
        var body = unit.GetDataSet<BasePhysicsDataSet>();
        // The push does not come with the first frame, which leaves time to stop the bomb and
        // thereby cancel it.
        game.Frames();
        Assert.Equal(0, body.Velocity.X);
        if (!stays) bomb.StopIfNot();
        game.Seconds(0.1f);
        // Velocity times mass is the impulse, so the expected 3, the end of the x curve, does not
        // depend on the unit's mass.
        Assert.Equal(speed, body.Velocity.X * body.Mass, 0.01f);
    }

    /// <summary>
    /// The places are pairs of x and y around the bomb, at a distance of 4. The arc is divided by
    /// one less than the count: three blasts over 360 degrees are 180 apart, so up, down and up
    /// again. Two blasts over -90 degrees go up and then, clockwise, to the right.
    /// </summary>
    [Theory]
    [InlineData(3, 360, new float[] { 0, 4, 0, -4, 0, 4 })]
    [InlineData(2, -90, new float[] { 0, 4, 4, 0 })]
    [InlineData(1, 360, new float[] { 0, 4 })] // a single explosion needs no arc
    public void Blasts_go_around_the_bomb(int count, float arc, float[] places)
    {
        Load($$"""{ "type": "RadialExplosionBombState", "TotalRadius": {{arc}}, "DelayPerExplosion": 0.1, "InitialDirection": [0, 7, 0] }""");
        var bomb = Throw(depth: -30); // high up, without any pressure
        bomb.GetDataSet<IVar<BombAttributes>>().Value.SpawnCount = count;
        // Allows 0.11 s for each delay of 0.1 s and a little more at the end, so 0.43 s for three
        // blasts.
        game.Seconds(0.11f * count + 0.1f);
        Assert.Equal(places.Length / 2, blasts.Count);
        // A depth of -30 is a height of 30, which is added to y. The initial direction has length
        // 7, but the distance stays 4, so only its angle counts.
        for (var i = 0; i < count; i++) Assert.True(
            Vector3.Distance(new(places[2 * i], places[2 * i + 1] + 30, 0), blasts[i].Position) < 0.001f, blasts[i].Position.ToString());
        Assert.Equal((true, true), (bomb.IsFinishedOrCancelled, State(bomb).IsFinished));
    }

    [Fact]
    public void The_depth_pulls_blasts_towards_the_bomb()
    {
        Load("""{ "type": "RadialExplosionBombState", "InitialDirection": [0, -1, 0] }""");
        Throw(depth: 16);
        game.Seconds(0.1f);
        // At a depth of 20, the bomb withstands half of the pressure. So the explosion is at a quarter of the range, with a quarter of the
        // radius at that place.
        Assert.Equal(-17, blasts[0].Position.Y, 0.001f);
        Assert.Equal(6 * 0.65f * 0.25f, blasts[0].ExplosionRadius, 0.001f);
    }
}
