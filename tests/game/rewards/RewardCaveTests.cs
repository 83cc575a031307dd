using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class RewardCaveTests : PlaceVisit
{
    const string DigTicketCave = "put 15 -140 2.2\n", DigKeyCave = "put -17 -275 2.2\n";

    static DS_HiddenRewardCavesGlobalPersistent Caves => GlobalDataSets.GetDataSet<DS_HiddenRewardCavesGlobalPersistent>();

    [Fact]
    public void A_cave_must_be_dug_free_and_pays_once_even_if_the_unit_leaves_and_the_game_is_killed()
    {
        Visit("own RewardedVideoTicket 1\nwait 1");
        // From anywhere.
        Assert.Contains(DS_MiniMapGlobal.GlobalSingle.MiniMapActorContent.Keys, marked => marked is Actor_HiddenRewardCave);
        Play("put 13 -139\nwait 2");
        Assert.Empty(Caves.RevealedHiddenCaves);

        Play(DigTicketCave + "until SpendTicket");
        Play("push SpendTicket\nwait 1.2");
        Unit.MovementTransform.Position = new(0, 1, 0);
        Assert.True(game.Until(() => Caves.CollectedHiddenCaves.Count == 1, 5));

        Restart("map FirstMap\n" + DigTicketCave + "wait 2\nuntil gone OpenCave");
        Assert.InRange(Count("RewardedVideoTicket"), 0, 1); // the box may hold another one
        Assert.InRange(Count("Coin"), 1, 190); // a box, with less than a haul
        AssertFree();
    }

    [Fact]
    public void Every_cave_can_be_dug_free_with_plain_bombs()
    {
        Visit("");
        foreach (var map in new[] { "FirstMap", "Dozidirer", "Beach", "Moon" })
        {
            Play($"map {map}\nwait 0.2");
            var doors = MapPlaces.Of(Assets.Find<ItemKeyProvider>(map))
                .SelectMany(place => place.GetComponentsInChildren<Actor_HiddenRewardCave>(true))
                .Where(door => door.name != "Crypt").ToArray(); // in the maze, where digging is not possible
            Assert.NotEmpty(doors);
            foreach (var corner in new Vector2[] { new(-1.6f, -1.5f), new(1.6f, -1.5f), new(-1.6f, 1.2f), new(1.6f, 1.2f) })
                Assert.All(doors, door =>
                    Assert.True(DS_MapHollows.GlobalSingle.IsSoftRock(door.transform.Position.XY() + corner), $"{map}: {door.name}"));
        }
    }

    [Fact]
    public void A_door_opens_for_a_unit_that_fell_below_it_but_not_through_a_wall_of_the_maze()
    {
        Visit(DigTicketCave + "put 15 -146\nuntil OpenCave\nmap FirstMap 2.4 -322.6\nuntil OpenCave");
        Play("put 6.7 -323.5 0\nuntil gone OpenCave\nput 0 -323 0\nuntil OpenCave\nput 2.4 -326 0\nuntil gone OpenCave");
    }

    [Fact]
    public void The_key_cave_waits_for_its_key_and_going_home_during_its_opening_frees_the_unit()
    {
        Visit(DigKeyCave + "push OpenCave\nwait 3");
        Assert.Empty(Caves.CollectedHiddenCaves);

        Play("put -4 -258\npush Great\nwait 1\n" + DigKeyCave + "push OpenCave");
        Assert.True(game.Until(() => Movement.IsMovementFrozen, 5));
        Play("raise RequestRebase\nstate Base\nwait 5");
        Assert.True(Position.Y > -5);
        Assert.Equal(0, Count("CaveKey"));
        Assert.InRange(Count("Coin"), 1, 190);
        Play("map FirstMap");
        AssertFree();
    }

    [Fact]
    public void Later_caves_give_the_later_rewards_and_tickets_when_no_rune_is_left()
    {
        const string Ticket = "own RewardedVideoTicket 1\n", Open = "push SpendTicket\nwait 3\n";
        Visit("");
        foreach (var earlier in new[] { "A", "B", "C" }) Caves.CollectHiddenCave(earlier);
        Play($"{Ticket}map Dozidirer\nput 13 -153 2.2\n{Open}");
        Assert.Equal(1, Count("ThunderRune"));

        Caves.CollectedHiddenCaves.Remove("A");
        Caves.SaveData(null);
        Restart($"give VaultRune\ngive FortuneRune\n{Ticket}map Beach\nput -20 -384 2.2\n{Open}");
        Assert.Equal(3, Count("RewardedVideoTicket"));

        foreach (var earlier in new[] { "D", "E", "F" }) Caves.CollectHiddenCave(earlier);
        Restart("map Moon\nput -6 -26 2.2\npush OpenCave\nwait 7\ntap Escape\nwait 1"); // paid by watching an ad
        Assert.InRange(Count("Coin"), 1, 190); // the last entry of the table
    }

    [Fact]
    public void A_panel_lock_opens_for_a_win_but_not_for_one_after_its_panel_was_abandoned()
    {
        Visit("put 14 -40 2.2\npush OpenCave\npush Okay\nwait 1\nraise CavePanelCompleted",
            GameContent.PlacesOn("FirstMap", "PanelCave", """
            { "blueprint": {
                "components": ["PlaceList"],
                "children": [{ "name": "PanelCave", "blueprint": "RewardCave", "position": [14, -40],
                  "components": [{ "type": "ACS_HiddenCaveLockWithPanel", "panelKey": "VoidLesson" }] }] } }
            """));
        Assert.Empty(Caves.CollectedHiddenCaves);

        Play("put 0 1 0\nput 14 -40 0\npush OpenCave\nuntil Okay\nraise CavePanelCompleted\nraise CavePanelCompleted");
        Assert.InRange(Count("Coin"), 1, 190);
    }
}
