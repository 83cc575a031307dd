/*
 * Tests behaviours that accompany a blast: a countdown text, spawning on request, launching in
 * turns and muting creatures. Each test describes its bomb in JSON for Load and gets it from
 * Throw, which returns it begun, or from Bomb, which still needs BeginIfNot. It then lets game
 * time pass and reads the results from the bomb, the unit or the list of blasts.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class BombCompanionTests : BombYard
{
    [Fact]
    public void The_countdown_shows_flight_and_fuse_in_quarter_seconds_and_ends_at_zero()
    {
        Load("""
            "StickyBombExplosionState", { "type": "BombDynamiteTimerVisualState", "stickyBombExplosion": ".", "text": "/WorldText" }
            """, """ "ExplosionDelay": 1 """, """
            "BasePhysicsManifest", { "type": "Body", "gravityScale": 0 }, "WorldText", { "type": "MNF_StickyBomb", "SelfExplosionTimer": 1.5, "OverlapDelay": 1 }
            """);
        // The blasts are not cleared between the two lives, so the number of the life is also the
        // number of blasts expected so far.
        for (var life = 1; life <= 2; life++)
        {
            var bomb = Throw(depth: 5);
            var (text, shown) = (bomb.GetComponent<WorldText>()!, new List<string>());
            // The condition records the text before it looks for the blast, so the text at the
            // moment of the blast, 00, is included. The timer of 1.5 s and the delay of 1 s make
            // 2.5 s, or ten quarters, so the count starts at 10.
            Assert.True(game.Until(() =>
            {
                shown.Add(text.Text);
                return blasts.Count == life;
            }));
            Assert.Equal("10 09 08 07 06 05 04 03 02 01 00", string.Join(' ', shown.Where(count => count != "").Distinct()));
            bomb.StopIfNot();
        }
    }

    [Fact]
    public void A_requested_bomb_is_spawned_for_the_unit_with_the_given_resistance()
    {
        Load("""{ "type": "BombSpawnOnEventState", "spawnBombEvent": "SpawnBomb" }""", """ "HasOwnProperties": true """,
            others: ContentFile.FromText("Spawn.json", """{ "list": "EventKey", "assets": ["SpawnBomb"] }"""));
        unit.SetDataSet(new DS_Blastrix());
        var responder = Throw();
        var info = new BombSpawnInfo(Assets.Find<SceneObject>("TestBomb")!, new Vector3(3, -4, 0), SetAsActiveBomb: true,
            PressureResistance: 77);

        // The event returns the object that the responder spawned, so the bomb can be checked
        // without searching for it.
        var bomb = ReturnEventRegistry<BombSpawnInfo, SceneObject>.Raise(responder, "SpawnBomb", info)!.GetComponent<Actor>()!;
        Assert.True(bomb.IsRunning);
        Assert.Equal(info.SpawnedPosition, bomb.transform.Position);
        Assert.Same(unit, bomb.UserActor);
        Assert.Same(bomb, unit.GetDataSet<DS_Blastrix>().ActiveUsableInstance);
        Assert.Equal(77, bomb.GetDataSet<DS_Bomb>().GetBombProperties(0).PressureResistance);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void A_spawning_bomb_explodes_then_launches_in_turns_and_frees_its_slot_after_the_first(int count)
    {
        Load($$"""{ "type": "SpawningBombState", "iterationCount": {{count}}, "iterationDelay": 0.2, "releaseBombSlotAfterFirstIteration": true }""",
            others: GameFile("signals/Launchers.json"));
        var (bomb, wasFree) = (Bomb(), new List<bool>());
        // Registered before the bomb begins, so that no launch is missed. Each launch notes
        // whether the slot is free by then: three launches give false, true, true. Without
        // launches the list stays empty, but the single blast is still required.
        EventRegistry<LauncherSpawnArgs>.Register(bomb, "Launch", (_, _) => wasFree.Add(bomb.IsFinishedOrCancelled));
        bomb.BeginIfNot();
        Assert.True(game.Until(() => bomb.GetComponentInChildren<SpawningBombState>()!.IsFinished));
        Assert.Single(blasts);
        Assert.Equal(Enumerable.Range(0, count).Select(i => i > 0), wasFree);
    }

    [Fact]
    public void Only_the_nearest_creature_is_heard_also_when_the_bomb_is_reused()
    {
        Load(""" "ControlMultipleSpawnedCreatureSounds" """, components: """ "MNF_CreatureSpawner" """,
            unitComponents: """ "AudioSource", "TimelineDirector", { "type": "BrixTimelineManifest", "Director": ".", "AudioSource": "." }, "MNF_BlastrixCreature" """);
        GlobalDataSets.SetDataSet(new AudioListenerDataset { AudioListener = new SceneObject("Ear").AddComponent<AudioListener>() });
        Actor[] creatures = [Place(9, 0), Place(4, 0), Place(20, 0)];
        bool[] Muted() => [.. creatures.Select(creature => creature.GetComponent<AudioSource>()!.Mute)];
        for (var life = 0; life < 2; life++)
        {
            var bomb = Throw();
            var spawned = bomb.GetDataSet<DS_CreatureSpawner>().SpawnedCreatures;
            foreach (var creature in creatures) spawned.Add(creature);
            game.Frames(5);
            // Of the creatures at 9, 4 and 20, the one at 4 is the nearest and the only one heard.
            // After its removal the one at 9 takes over, and the removed one must get its sound
            // back, hence false, false, true.
            Assert.Equal([true, false, true], Muted());
            spawned.Remove(creatures[1]);
            game.Frames(5);
            Assert.Equal([false, false, true], Muted());
            bomb.GetDataSet<DS_CreatureSpawner>().ClearCreatures(); // as when the bomb stops before them
            Assert.Equal([false, false, false], Muted());
            bomb.StopIfNot();
        }
    }
}
