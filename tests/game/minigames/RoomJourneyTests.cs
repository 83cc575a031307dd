/*
 * Sends a scripted player through the ground to hidden rooms and back out, to prove that each can
 * be reached and left in play. SetOut starts a visit and creates the player; then each room has
 * its own method, built from DigTo, Enter, Uncover and Open. DigTo repeats a cycle of closing
 * dialogs, restocking, looking and walking until it arrives or runs out of time. The player's
 * actions are tasks that advance only while Run plays frames, so they must go through Run.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>
/// From the platform above it, the unit digs to each room and cave, solves it and leaves, using only keys and buttons. It is healed and
/// resupplied on the way, because the test is about the ground and not about a single run's supplies.
/// </summary>
public class RoomJourneyTests : PlaceVisit
{
    /// <summary>
    /// Buttons that only move a dialog on, in the order in which they are tried.
    /// </summary>
    static readonly string[] answers = ["OpenBox", "NextItem", "Collect", "Great", "Continue", "Okay", "NextLine"];

    ScriptedPlayer player = null!;

    /// <summary>By default, only the nearest one is tested; BLASTRIX_ROOMS=all tests all of them.</summary>
    public static IEnumerable<object[]> Rooms =>
        new[] { "QuarryCave", "KeyCave", "DozidirerCave", "BeachCave", "MoonCave", "Electric", "Nest", "Plinko", "Rings", "Platformer" }
            .Take(Environment.GetEnvironmentVariable("BLASTRIX_ROOMS") == "all" ? int.MaxValue : 1).Select(room => new object[] { room });

    static IEnumerable<string> Taken => GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobalPersistent>().CollectedTerrainSpawns;
    static int CavesOpened => GlobalDataSets.GetDataSet<DS_HiddenRewardCavesGlobalPersistent>().CollectedHiddenCaves.Count;

    [Theory]
    [MemberData(nameof(Rooms))]
    public void A_hidden_room_can_be_reached_by_digging_solved_and_left(string room)
    {
        // The numbers are the depth of the platform to start from and the place of the cave.
        switch (room)
        {
            case "QuarryCave": TicketCave("FirstMap", 89.5f, new(15, -140)); break;
            case "DozidirerCave": TicketCave("Dozidirer", 0, new(13, -153)); break;
            case "BeachCave": TicketCave("Beach", 215.5f, new(-20, -384)); break;
            case "MoonCave": TicketCave("Moon", 0, new(-6, -26)); break;
            case "KeyCave": KeyCave(); break;
            case "Electric": Electric(); break;
            case "Nest": Nest(); break;
            case "Plinko": Plinko(); break;
            case "Rings": Rings(); break;
            case "Platformer": Platformer(); break;
        }
        AssertFree();
    }

    void TicketCave(string map, float platformDepth, Vector2 cave)
    {
        SetOut(map, platformDepth);
        // The ticket has to be owned before the cave offers to take it.
        Play("own RewardedVideoTicket 1");
        Open(cave, "SpendTicket");
        // Digging on to a place below the cave shows that the unit can get out of it.
        DigTo(cave + new Vector2(3, -5));
    }

    void KeyCave()
    {
        SetOut("FirstMap", 215.5f);
        // Stops as soon as the key is owned, even if the unit hasn't quite reached the place.
        DigTo(new(-4, -258), () => Count("CaveKey") > 0);
        Open(new(-17, -275), "OpenCave");
        DigTo(new(-9, -281));
    }

    void Electric()
    {
        var cave = new Vector2(18, -443);
        SetOut("FirstMap", 383.5f, act: 4);
        // This place has a button of its own, which is pushed before the cave further right can be
        // opened.
        Uncover(new(8, -439.6f), "Confirm");
        Play("push \"Confirm\"\nwait 7");
        Open(cave, "Confirm");
        DigTo(new(9, -451));
    }

    void Nest()
    {
        SetOut("Dozidirer", 215.5f);
        DigTo(new(8.5f, -268.5f));
        // Walks right in short pushes and throws dynamite while the rune is out of reach. The
        // limit of 30 turns an endless search into a failure that names the place.
        for (var sticks = 0; sticks < 30 && Count("ClimberRune") == 0; sticks++)
        {
            Restock();
            Play("down D\nwait 1.5\nup D");
            if (Count("ClimberRune") == 0) Play("bomb DynamiteLauncher\nwait 1.5\ndown D\nwait 0.05\ntap Space\nup D\ncalm");
        }
        Assert.True(Count("ClimberRune") == 1, $"the unit is at {Position}");
        // The dynamite is still selected, and the way back is to be shot free with the default
        // bomb.
        PlayerStatus.Unit.SelectedBombKey = PlayerStatus.Unit.DefaultBomb;
        for (var i = 0; i < 30 && Position.X > 7; i++)
        {
            Restock();
            Answer();
            Play("down A\nwait 1\nup A\ntap Space\nwait 0.5"); // spiders block the way
        }
        Assert.True(Item("ClimberRune").GetDataSet<DS_LockedItem>().IsUnlocked);
        DigTo(new(3, -275));
    }

    // The unit is caught by the rail.
    void Plinko()
    {
        SetOut("FirstMap", 89.5f);
        // Being caught changes the movement module, which tells more surely than a position that
        // the unit is inside.
        Enter(new(-10, -143.8f), () => Movement.ActiveModule != Movement.DefaultModule);
        var coins = Count("Coin");
        Play("wait 1.5\ntap Space\nuntil DropAgain");
        Assert.True(Count("Coin") > coins);
        Play("push Leave\nwait 1\nhaul Gold\ntap H\npush Sell\nstate Base\nmap FirstMap");
    }

    void Rings()
    {
        var centre = new Vector2(-14, -622);
        SetOut("FirstMap", 593.5f);
        // A box just behind the door, so that standing at the porch doesn't count.
        Enter(new(-5.6f, -615.4f), () => Position.X < -8.5f && Position.Y is < -614 and > -618);
        for (var i = 0; i < 120 && Vector2.Distance(Position, centre) > 1.2f; i++) SteerTo(centre.X, 0.5f);
        Play("push Great\nwait 1");
        Assert.Contains(Taken, id => id.EndsWith("RingPrize"));
        for (var i = 0; i < 12 && Position.Y > -629; i++)
        {
            SteerTo(centre.X, 1);
            Play("tap Space\nwait 2");
        }
        DigTo(new(-4, -634));
    }

    void Platformer()
    {
        SetOut("Beach", 215.5f);
        // The room replaces the selected bomb, which marks the unit as inside.
        Enter(new(-1.6f, -284.8f), () => PlayerStatus.Unit.SelectedBombKey!.name == "RoomShotgun");
        SteerTo(-6, 3);
        CrossLedges();
        Play("push Great\nwait 3\ndown A");
        Assert.True(game.Until(() => Position.X > -3.5f, 8), $"the unit is at {Position}");
        Play("up A");
        Assert.Contains(Taken, id => id.EndsWith("PlatformerPrize"));
        DigTo(new(2, -294));
    }

    void SetOut(string map, float platformDepth, int act = 0)
    {
        // Height is negative depth, and 0.6 puts the unit on top of the platform: 89.5 becomes
        // -88.9. Act 0 leaves the story line empty.
        Visit($"met-turret\nwait 1\n{(act > 0 ? $"story {act}" : "")}\nmap {map}\nput 0.6 {0.6f - platformDepth} 0");
        player = new();
    }

    /// <summary>Digs to the entrance, breaks the seal and enters. All doors face right.</summary>
    void Enter(Vector2 porch, Func<bool> isInside)
    {
        // Each attempt walks left for up to three seconds. If the unit is still outside, it blasts
        // the seal and digs to the porch again, as the blast may have moved it.
        for (var attempt = 0; attempt < 5 && !isInside(); attempt++)
        {
            DigTo(porch, isInside);
            Play("down A");
            game.Until(isInside, 3);
            Play("up A");
            if (!isInside()) Play("tap Space\nwait 2");
        }
        Assert.True(isInside(), $"the unit is at {Position}");
    }

    void Open(Vector2 cave, string button)
    {
        Uncover(cave, button);
        Play($"push {(button == "Confirm" ? "\"Confirm\"" : button)}\nwait 7");
        Answer();
        // Expects that no cave was opened before in this visit.
        Assert.Equal(1, CavesOpened);
    }

    /// <summary>Blasts from both sides until the button appears.</summary>
    void Uncover(Vector2 place, string button)
    {
        Vector2[] sides = [new(0, 1), new(-1, 0.5f), new(0, 0), new(1, 0.5f)];
        // The distance matters because a button with the same text could belong to something else.
        bool IsOffered() => Vector2.Distance(Position, place) < 4 && (player.Hands.CanPush(button) || PlayTargetShows(button));
        for (var i = 0; i < 12 && !IsOffered(); i++)
        {
            // Goes above, left, to the middle and right in turn; the fifth attempt is above again.
            // Coming within 1.6 is enough, since the blast does the rest.
            DigTo(place + sides[i % sides.Length], IsOffered, near: 1.6f);
            if (!IsOffered()) Play("tap Space\nwait 2");
            Answer();
        }
    }

    static bool PlayTargetShows(string text) => Objects.FindAll<Label>().Exists(label => label.sceneObject.IsActive && label.Text == text);

    void DigTo(Vector2 goal, Func<bool>? isDone = null, float near = 1)
    {
        // Thirty seconds of game time plus three for each unit of distance, so 100 units allow 330
        // seconds.
        var patience = 30 + 3 * Vector2.Distance(Position, goal);
        isDone ??= () => false;
        bool HasArrived() => Vector2.Distance(Position, goal) < near || isDone();
        for (var end = Clock.Now + patience; !HasArrived();)
        {
            if (Clock.Now > end || !PlayerStatus.IsInRun)
                Assert.Fail($"Stuck at {Position}, on the way to {goal}. Buttons: {string.Join(", ", player.Hands.ButtonsInReach)}");
            // Dialogs are closed before walking, and the look comes before the route so that it is
            // planned with what is visible now.
            Answer();
            Restock();
            player.Mine.Look();
            var stride = player.Legs.HeadFor(MineMemory.CellOf(goal), HasArrived);
            Run(stride);
            // Run has completed the task, so reading its result doesn't block. After a failed
            // stride the remembered obstacles are forgotten and the next one gets a fresh start.
            if (stride.Result) continue;
            player.Mine.Obstacles.Clear();
            game.Seconds(1);
        }
        // Without this the last direction would stay held and carry the unit past the goal.
        player.Hands.Steer(Vector2.Zero);
        Answer();
    }

    void Answer()
    {
        // Repeats because one answer can bring up the next dialog. Steering stops first, so the
        // unit doesn't walk on meanwhile.
        while (Array.Find(answers, player.Hands.CanPush) is { } answer)
        {
            player.Hands.Steer(Vector2.Zero);
            Run(player.Hands.Push(answer, patience: 0));
            game.Seconds(1);
        }
    }

    void Restock()
    {
        Play("repair\ncharge 100");
        PlayerStatus.Unit.DefaultBomb!.SetToDefaultInventory(20);
    }

    void Run(Task task)
    {
        // Waiting for the task would hang, because nothing moves without frames. Resume lets the
        // player's code go on after each of them.
        while (!task.IsCompleted)
        {
            game.Frames();
            player.Hands.Resume();
        }
        // Rethrows the exception of a failed task, which would otherwise go unnoticed.
        task.GetAwaiter().GetResult();
    }
}
